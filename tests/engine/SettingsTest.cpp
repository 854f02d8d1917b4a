/*
 * Checks which source of a setting wins: the environment, then the file in the persistent data
 * folder, then the one in the content. A damaged file costs one log entry and the rest still
 * answer.
 */
#include "engine/platform/Settings.h"

#include <cstdlib>

#include "engine/platform/Files.h"
#include "support/EngineTest.h"

namespace {

class SettingsTest : public EngineTest {};

TEST_F(SettingsTest, TheNearestPlaceCounts) {
  WriteContent("settings.json", R"({"a": "build", "b": "build", "c": "build"} // comment)");
  Folders::persistentData = folder / "data";
  Files::Write(folder / "data/settings.json", R"({"a": "device", "b": "device", "on": "true"})");
  // The variable is the prefix followed by the key. It belongs to the whole process, so it is
  // removed again before the next source is checked.
  setenv("VESHMOOR_a", "environment", 1);
  EXPECT_EQ(Settings::Text("a"), "environment");
  unsetenv("VESHMOOR_a");
  EXPECT_EQ(Settings::Text("a"), "device");
  EXPECT_EQ(Settings::Text("c"), "build");
  EXPECT_EQ(Settings::Text("d"), "");
  EXPECT_TRUE(Settings::Flag("on"));
  EXPECT_FALSE(Settings::Flag("off"));
}

TEST_F(SettingsTest, ADamagedFileIsReportedAndLeftOut) {
  WriteContent("settings.json", R"({"a": "build"})");
  Folders::persistentData = folder / "data";
  Files::Write(folder / "data/settings.json", R"({"a": )");
  EXPECT_EQ(Settings::Text("a"), "build");
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_NE(logged[0].find("data/settings.json is left out"), std::string::npos);
}

}  // namespace
