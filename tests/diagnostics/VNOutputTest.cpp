/*
 * Checks which lines the diagnostics let through in each build, how byte counts are written, and
 * how the debug log file starts, changes its name and fails. The tests compare the lines gathered
 * in logged, and read the log files back from the fixture's folder.
 */
#include "diagnostics/VNOutput.h"

#include "diagnostics/VNAssert.h"
#include "diagnostics/VNBuildConfiguration.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "support/EngineTest.h"

namespace {

using Build = VNBuildConfiguration::Build;

class VNOutputTest : public EngineTest {};

TEST_F(VNOutputTest, OnlyDevelopersSeeItsLines) {
  Frames(2);
  for (Build build : {Build::QA, Build::Distribution, Build::Beta, Build::Development}) {
    VNBuildConfiguration::Current = build;
    VNOutput::Log("one");
    VNOutput::LogWarning("");
    VNAssert::True(true, "holds");
  }
  VNOutput::LogError("three");
  VNAssert::True(false, "fails");
  // Four builds run the loop, yet one pair of lines is expected: that of Development, which stands
  // last and so still holds for the error and the failed assertion.
  EXPECT_EQ(logged, (std::vector<std::string>{"2: one", "2: ", "LogError: 2: three", "fails"}));
}

TEST_F(VNOutputTest, MemorySizes) {
  struct Case {
    std::int64_t size;
    std::string_view text;
  } cases[] = {{-5, "-5B"},
               {1024, "1024B"},
               {1025, "1.00KB"},
               {1536, "1.50KB"},
               {1048576, "1024.00KB"},
               {1048577, "1.00MB"},
               {1073741824, "1024.00MB"},
               {4294967295, "4.00GB"}};
  // The unit changes above a power of 1024, not at it: 1024 stays in bytes, while 1025 / 1024
  // rounds to 1.00KB.
  for (auto [size, text] : cases) EXPECT_EQ(VNOutput::FormatMemorySize(size), text);
}

TEST_F(VNOutputTest, TheDebugLogFileBeginsAnewAndFollowsItsName) {
  Folders::persistentData = folder;
  Files::Write(folder / "debug_output.txt", "of an earlier run");
  VNOutput::Log("before");
  VNOutput::SetLoggingEnabled(true);
  VNOutput::SetLoggingEnabled(true);
  VNOutput::LogWarning("first");
  VNOutput::SetLoggingEnabled(true, "other.txt");
  VNOutput::LogError("second");
  VNOutput::SetLoggingEnabled(false);
  VNOutput::Log("after");
  std::string first = Files::Read(folder / "debug_output.txt").value_or("");
  std::string other = Files::Read(folder / "other.txt").value_or("");
  // The header has to stand at position 0, so the text of the earlier run must be gone and not
  // merely added to.
  EXPECT_EQ(first.find(" ------ " + Device::facts.name + " @ "), 0u) << first;
  EXPECT_TRUE(first.ends_with("version: 1.0\n\n* 0: first\n")) << first;
  EXPECT_TRUE(other.ends_with("version: 1.0\n\n*** 0: second\n")) << other;

  // Nothing can be created below /proc, so opening fails and logging to a file must stay off.
  VNOutput::SetLoggingEnabled(true, "/proc/nowhere/log.txt");
  EXPECT_FALSE(VNOutput::LogToFileEnabled());
  EXPECT_EQ(logged.back(), "Could not create debug output log: /proc/nowhere/log.txt");
}

}  // namespace
