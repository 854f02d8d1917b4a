/*
 * Sends definition messages through the test server and reads the results from the static tables
 * of GameDefinitions. Messages add to or replace what is there, and those with a hash are also
 * kept on the device for LoadFromCache. An empty Hash means that the device knows no version.
 * Overrides lie on top of the definitions until a reset brings back the earlier values. The tables
 * are shared state, so the order of the messages matters in each test.
 */
#include "definitions/GameDefinitions.h"

#include <gmock/gmock.h>

#include "definitions/EntityDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/SettingDefinition.h"
#include "engine/platform/Files.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/MonsterTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "protocol/Definitions.h"
#include "support/GameTest.h"

namespace {

using enum GlobalSettings;
using Message = Server::UpdateGameDefinitions;

class GameDefinitionsTest : public GameTest {
 protected:
  // The file that the cache is kept in, below the folder that persistentData points to.
  std::filesystem::path cache = folder / "Definitions";
};

TEST_F(GameDefinitionsTest, ReadsSettingsAsNumbersAndFlags) {
  struct Case {
    std::string text;
    int asInt;
    float asFloat;
    bool asBool;
  };
  // The order of the cases matters. A text that is no number leaves the last int and float in
  // place, so the 1000 of "1e3" lasts to the end, while the flag and the text are taken anew each
  // time. Ints are rounded down, which makes -0.5 a -1. The flag is true for the positive numbers
  // here and for "true" in any case with blanks around it.
  for (const Case& c : {Case{"1.5", 1, 1.5f, true}, Case{"-0.5", -1, -0.5f, false},
                        Case{"1,250", 1250, 1250, true}, Case{"1e3", 1000, 1000, true},
                        Case{" TRUE ", 1000, 1000, true}, Case{"false", 1000, 1000, false},
                        Case{"soon", 1000, 1000, false}, Case{"", 1000, 1000, false}}) {
    server.Push(Message{.globalSettings = {{.type = LevelCap, .value = c.text}}});
    EXPECT_EQ(GameDefinitions::GlobalSettingAsInt(LevelCap), c.asInt) << c.text;
    EXPECT_EQ(GameDefinitions::GlobalSettingAsFloat(LevelCap), c.asFloat) << c.text;
    EXPECT_EQ(GameDefinitions::GlobalSettingAsBool(LevelCap), c.asBool) << c.text;
    EXPECT_EQ(GameDefinitions::GlobalSettingAsString(LevelCap), c.text);
  }
  constexpr auto kUnsent = GlobalSettings(1);
  // A setting that was not sent reads as zero and as empty text, and asking for it is no error.
  EXPECT_EQ(GameDefinitions::GlobalSettingAsInt(kUnsent), 0);
  EXPECT_EQ(GameDefinitions::GlobalSettingAsString(kUnsent), "");
}

TEST_F(GameDefinitionsTest, KeepsTheLastVersionOnTheDevice) {
  auto settings = [](std::string value) {
    return std::vector<Server::Settings>{{.type = LevelCap, .value = std::move(value)}};
  };
  server.Push(Message{.hash = "first", .globalSettings = settings("1")});
  server.Push(Message{.hash = "second", .globalSettings = settings("2")});
  server.Push(Message{.globalSettings = settings("3")});  // of no version: used, not kept
  EXPECT_EQ(GameDefinitions::GlobalSettingAsInt(LevelCap), 3);
  // The message without a hash leaves the known version alone, so Hash still names what is in the
  // cache and not what is in use.
  EXPECT_EQ(GameDefinitions::Hash, "second");

  // Loading puts the kept values over those in use, so the 3 gives way to the 2 of the second
  // version.
  GameDefinitions::LoadFromCache();
  EXPECT_EQ(GameDefinitions::GlobalSettingAsInt(LevelCap), 2);
  EXPECT_EQ(GameDefinitions::Hash, "second");

  // What could not be kept counts as unknown to the device, and so does what it replaces.
  Folders::persistentData = "/proc/none";  // a folder that takes nothing
  server.Push(Message{.hash = "third", .globalSettings = settings("4")});
  // The new values are in use even though they could not be written. If the hash stayed, it would
  // claim a version that the cache cannot bring back.
  EXPECT_EQ(GameDefinitions::Hash, "");
  EXPECT_EQ(GameDefinitions::GlobalSettingAsInt(LevelCap), 4);
  Folders::persistentData = folder;

  // Whatever is wrong with the file, the server is asked for the definitions.
  for (const std::string& damage : {std::string("\x0A\xFF"
                                                "damaged"),
                                    std::string("\x0A")}) {
    // Each damaged form replaces the whole file, and loading it must neither throw nor leave a
    // hash.
    Files::Write(cache, damage);
    GameDefinitions::LoadFromCache();
    EXPECT_EQ(GameDefinitions::Hash, "");
  }
  std::filesystem::remove(cache);
  // The hash is empty already, so it is filled first to show that a missing file clears it.
  GameDefinitions::Hash = std::string("old");
  GameDefinitions::LoadFromCache();
  EXPECT_EQ(GameDefinitions::Hash, "");
}

TEST_F(GameDefinitionsTest, LaterMessagesReplaceEntriesAndTakeNoneAway) {
  server.Push(Message{.resources = {{.type = Resources::Wood, .maxAmount = 10},
                                    {.type = Resources::Wood, .maxAmount = 20},
                                    {.type = Resources::Iron, .maxAmount = 30}}});
  // This reference is held over the next message to tell a replaced record from a changed one.
  Ref<ResourceDefinition> held = GameDefinitions::Resources[Resources::Wood];
  EXPECT_EQ(held->maxAmount, 20);
  int heard = 0;
  GameDefinitions::_onDefinitionsUpdated += {kNoOwner, [&] { ++heard; }};
  server.Push(Message{.resources = {{.type = Resources::Wood, .maxAmount = 40}}});
  EXPECT_EQ(heard, 1);
  // The update put a new record into the table and left the old one alone. Code that holds a
  // reference keeps the old figures until it looks the resource up again.
  EXPECT_EQ(held->maxAmount, 20);
  EXPECT_EQ(GameDefinitions::Resources[Resources::Wood]->maxAmount, 40);
  // Iron was not in the second message and stays as it was.
  EXPECT_EQ(GameDefinitions::Resources[Resources::Iron]->maxAmount, 30);
}

TEST_F(GameDefinitionsTest, TakesTerrainCodesAndRacesInTheServersOrder) {
  constexpr auto Beast = MonsterTypes::Beast, Giant = MonsterTypes(2), Undead = MonsterTypes(3);
  server.Push(Message{.monsterTypes = {{.monsterType = Beast, .isActive = true, .isRace = true},
                                       {.monsterType = Giant, .isActive = false, .isRace = true},
                                       {.monsterType = Undead, .isActive = true, .isRace = true}},
                      .terrainIndexRemap = {{.index = 1, .enumValue = Terrains(5)},
                                            {.index = 0, .enumValue = Terrains(6)},
                                            {.index = 9, .enumValue = Terrains(7)}}});
  // The list is as long as the message has entries, and each value goes to its index: 6 to place 0
  // and 5 to place 1. Index 9 lies outside three places and is dropped, so place 2 keeps the
  // default.
  EXPECT_THAT(GameDefinitions::terrainRemap,
              testing::ElementsAre(Terrains(6), Terrains(5), Terrains()));
  // A race must also be active, which leaves out the second type. Races beyond these two are
  // allowed.
  EXPECT_THAT(GameDefinitions::Races, testing::IsSupersetOf({Beast, Undead}));
  EXPECT_THAT(GameDefinitions::Races, testing::Not(testing::Contains(Giant)));
}

TEST_F(GameDefinitionsTest, OverridesChangeWhatTheyNameUntilTheyAreReset) {
  // The hash makes this the version kept on the device. Its 7 and 10 are the values expected after
  // the reset.
  server.Push(Message{.hash = "kept",
                      .globalSettings = {{.type = LevelCap, .value = "7"}},
                      .resources = {{.type = Resources::Wood, .resourceRate = 1, .maxAmount = 10}},
                      .monsterTypes = {{.monsterType = MonsterTypes::Beast}}});
  std::vector<Resources> changed;
  // Listeners are told which resources were overridden, so they can refresh just those.
  GameDefinitions::_onResourcesOverridden +=
      {kNoOwner, [&](const std::vector<Resources>& types) { changed = types; }};
  server.Push(Server::GameDefinitionsOverrides{
      .globalSettings = {{.type = LevelCap, .value = "1.5"}, {.type = MapSize, .value = "9"}},
      .resources = {{.type = Resources::Wood, .resourceRate = 2, .maxAmount = 20}},
      .monsterTypes = {
          {.monsterType = MonsterTypes::Beast, .stat = {{.type = Stats::Attack, .value = 5}}}}});
  EXPECT_EQ(changed, std::vector{Resources::Wood});
  EXPECT_EQ(GameDefinitions::GlobalSettingAsFloat(LevelCap), 1.5f);
  EXPECT_EQ(GameDefinitions::Resources[Resources::Wood]->maxAmount, 20);
  EXPECT_EQ(GameDefinitions::MonsterTypes[MonsterTypes::Beast]->Stats[Stats::Attack], 5);

  // The reset carries no values of its own, yet the setting and the resource both return to what
  // they were before the overrides.
  server.Push(Server::GameDefinitionsOverrides{.resetDefinitions = true});
  EXPECT_EQ(GameDefinitions::GlobalSettingAsInt(LevelCap), 7);
  EXPECT_EQ(GameDefinitions::Resources[Resources::Wood]->maxAmount, 10);
}

}  // namespace
