#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/frame/FrameLoop.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"

/// Runs the engine without a window or a clock: frames pass when the test says so. Every test
/// starts with the process as new. What is logged is kept.
class EngineTest : public testing::Test {
 protected:
  EngineTest();
  ~EngineTest() override;

  /// Ends the process as far as its state goes, and starts the next. What it kept on the device is
  /// in the test's folder.
  void Restart();
  void Frames(int count, double seconds = 1.0 / 30);

  /// A content folder of the test's own. What it has links to stays as it is.
  void WriteContent(const std::filesystem::path& file, std::string_view text);

  /// Loads a scene and answers with its error, if any.
  std::string Load(const std::string& scene);

  std::filesystem::path folder;
  std::vector<std::string> logged;
};
