#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/frame/FrameLoop.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"

/// Runs the engine without a window or a clock: frames pass when the test says so. Every test
/// starts with the process as new. What is logged is kept.
class EngineTest : public testing::Test {
 protected:
  EngineTest() {
    // Tests run beside each other, also those of several checkouts.
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    std::size_t program =
        std::filesystem::hash_value(std::filesystem::read_symlink("/proc/self/exe"));
    folder = std::filesystem::path(testing::TempDir()) /
             (std::string(test.test_suite_name()) + test.name() + std::to_string(program));
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    BaseHook::watching = true;
    Restart();
  }
  ~EngineTest() override {
    ResetProcess();
    std::filesystem::remove_all(folder);
  }

  /// Ends the process as far as its state goes, and starts the next. What it kept on the device is
  /// in the test's folder.
  void Restart() {
    ResetProcess();
    Folders::persistentData = Folders::temporaryCache = folder;
    Log::Written += {kNoOwner, [this](const LogLine& line) { logged.push_back(line.text); }};
  }

  void Frames(int count, double seconds = 1.0 / 30) {
    for (int i = 0; i < count; ++i) FrameLoop::Step(seconds);
  }

  /// A content folder of the test's own. What it has links to stays as it is.
  void WriteContent(const std::filesystem::path& file, std::string_view text) {
    Folders::content = folder;
    std::filesystem::path parent = folder;
    for (const auto& part : file.parent_path()) OwnFolder(parent /= part);
    std::filesystem::remove(folder / file);
    std::ofstream(folder / file) << text;
  }

  /// Loads a scene and answers with its error, if any.
  std::string Load(const std::string& scene) {
    auto change = Scenes::Load(scene);
    Frames(1);
    EXPECT_TRUE(change->done);
    return change->error;
  }

  /// Makes a folder of its own out of a link to one, with links to what that holds.
  static void OwnFolder(const std::filesystem::path& path) {
    if (!std::filesystem::is_symlink(path)) {
      std::filesystem::create_directory(path);
      return;
    }
    std::filesystem::path linked = std::filesystem::read_symlink(path);
    std::filesystem::remove(path);
    std::filesystem::create_directory(path);
    for (const auto& entry : std::filesystem::directory_iterator(linked)) {
      std::filesystem::create_symlink(entry.path(), path / entry.path().filename());
    }
  }

  std::filesystem::path folder;
  std::vector<std::string> logged;
};
