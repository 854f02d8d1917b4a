/*
 * Checks how a battle report from the server is turned into what the player reads: where the
 * battle was, who defended, who won and which actions are open. The report is built from one
 * message, and its values are fixed or worked out from that alone, apart from names, which are
 * looked up in the game definitions. For this reason the tests about names push definitions before
 * they build a report.
 */
#include "model/battles/BattleLogReport.h"

#include "enums/BattleLogColourTypes.h"
#include "enums/BattleTypes.h"
#include "enums/Entities.h"
#include "enums/HeroStates.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "enums/Terrains.h"
#include "model/StateTest.h"
#include "protocol/Definitions.h"
#include "texts/StringTable.h"

namespace {

using Battle = Server::BattleLogReport;

class BattleLogReportTest : public StateTest {
 protected:
  // Wraps the battle in a report that has nothing else, since the constructor takes the outer
  // message.
  static BattleLogReport Of(Battle battle) {
    return BattleLogReport(Server::Report{.battleLogReport = std::move(battle)});
  }
};

TEST_F(BattleLogReportTest, ABattleWasFoughtOnTheMapInTheCityOrInAnArena) {
  constexpr auto nest = Entities(77);
  const Server::Coord there{.x = 7, .y = 9};
  // Each row expects one origin at most. from is put together from all three flags, so two that
  // are set at once would give "mapcity" and fail.
  struct Case {
    BattleTypes type;
    Entities entity;
    OptionalRecord<Server::Coord> place, start;
    std::string from;
    Vector2 expectedPlace, expectedStart;
  };
  for (const Case& c : {
           // A nest battle with an entity took place in the city, and its map places are left out.
           // Without the entity it was on the map, and the missing start is filled with the place
           // itself, (7, 9). An arena drops entity and places alike. The horde keeps its own
           // start, (1, 0), and ignores the entity, and without a place the start alone does not
           // make it a battle on the map.
           Case{BattleTypes::MonsterNest, nest, there, {}, "city", {}, {}},
           Case{BattleTypes::MonsterNest, {}, there, {}, "map", {7, 9}, {7, 9}},
           Case{BattleTypes::Arena, nest, there, there, "arena", {}, {}},
           Case{BattleTypes::Horde, nest, there, Server::Coord{.x = 1}, "map", {7, 9}, {1, 0}},
           Case{BattleTypes(), nest, {}, there, "", {}, {}},
       }) {
    const BattleLogReport report = Of({.mapLocation = c.place,
                                       .cityEntity = c.entity,
                                       .battleType = c.type,
                                       .mapStartLocation = c.start});
    const std::string from = std::string(report.IsFromMap ? "map" : "") +
                             (report.IsFromCity ? "city" : "") +
                             (report.IsFromArena ? "arena" : "");
    EXPECT_EQ(from, c.from) << int(c.type);
    EXPECT_EQ(report.MapLocation, c.expectedPlace) << c.from;
    EXPECT_EQ(report.MapStartLocation, c.expectedStart) << c.from;
    // The entity is passed on for city battles alone; elsewhere it is empty even if the server
    // sent one.
    EXPECT_EQ(report.CityEntity, c.from == "city" ? nest : Entities()) << c.from;
  }
}

TEST_F(BattleLogReportTest, WhoeverIsNoPlayerIsCalledByTheKindOfBattle) {
  server.Push(Server::UpdateGameDefinitions{
      .battleTypes = {{.battleTypes = BattleTypes::MapTile,
                       .label = {{.type = LabelTypes::Name, .id = Strings::MENU_CITY}}}}});
  // Read from the same table as the report reads, so the test does not depend on the wording.
  const std::string name = StringTable::GetString(Strings::MENU_CITY);
  EXPECT_EQ(Of({.defenderName = "Bram"}).defenderName, "Bram");
  // A name that the server sends is replaced when the defender is no player. An empty one is
  // replaced too, also without that flag, and a report without a type is read as MapTile, which
  // has a name here.
  EXPECT_EQ(Of({.defenderName = "Bram", .defenderNPC = true}).defenderName, name);
  EXPECT_EQ(Of({}).defenderName, name);
  EXPECT_EQ(Of({.battleType = BattleTypes::Guardian}).defenderName, "");  // not defined
}

TEST_F(BattleLogReportTest, LandDefendsItselfUnlessSomethingStandsThere) {
  constexpr auto kForest = Terrains(77);
  const auto label = [](Strings name) {
    return std::vector<Server::Label>{{.type = LabelTypes::Name, .id = name}};
  };
  // Terrain and battle types get different labels, so the text shows which of the two a name was
  // taken from.
  server.Push(Server::UpdateGameDefinitions{
      .terrain = {{.type = kForest, .label = label(Strings::MENU_ALL)}},
      .battleTypes = {{.battleTypes = BattleTypes::RaidBoss, .label = label(Strings::MENU_CITY)},
                      {.battleTypes = BattleTypes::Horde, .label = label(Strings::MENU_CITY)}}});
  // The raid boss and the horde are called by their battle type. The guardian has no definition to
  // take a name from, so the name of the land is used, as it is for a plain map tile.
  for (const auto& [type, name] :
       {std::pair(BattleTypes::RaidBoss, Strings::MENU_CITY),
        std::pair(BattleTypes::Horde, Strings::MENU_CITY),
        std::pair(BattleTypes::Guardian, Strings::MENU_ALL),  // not defined
        std::pair(BattleTypes::MapTile, Strings::MENU_ALL)}) {
    EXPECT_EQ(Of({.mapLocation = Server::Coord{1, 2},
                  .mapLocationTerrainType = kForest,
                  .defenderNPC = true,
                  .battleType = type})
                  .GetDefenderName(),
              StringTable::GetString(name));
  }
}

TEST_F(BattleLogReportTest, WhatIsMissingHasANameOrNoText) {
  // There is no battle in this report at all, which has to give the same kind of defaults as a
  // battle with empty fields.
  const BattleLogReport report(Server::Report{.reportId = "r"});
  EXPECT_EQ(report.ID, "r");
  EXPECT_EQ(report.battleType, BattleTypes::MapTile);
  EXPECT_EQ(report.mapLocationTerrainType, Terrains::None);
  EXPECT_EQ(report.defenderHeroStateType, HeroStates::Free);
  EXPECT_EQ(report.titleColourType, BattleLogColourTypes::Standard);
  // Joined, the two texts are empty only if both are.
  EXPECT_EQ(report.Title + report.SubTitle, "");
  EXPECT_EQ(Of({.title = Server::OptionallyLocalisedString{.content = "Won"}}).Title, "Won");
}

TEST_F(BattleLogReportTest, TellsWhoWonAndWhatMayFollow) {
  struct Case {
    const char* victor;
    bool asAttacker, overwhelming, victorious, visible;
  };
  // Victory means that the victor is the one on whose side the report is told: "a" for the
  // attacker, "d" for the defender. The battle cannot be viewed by an attacker who was
  // overwhelmed, the fourth case. A defender who was overwhelmed, the second case, can still view
  // it.
  for (const Case& c : {Case{"a", true, false, true, true}, Case{"a", false, true, false, true},
                        Case{"d", true, false, false, true}, Case{"d", true, true, false, false},
                        Case{"d", false, true, true, true}}) {
    const BattleLogReport report = Of({.attackerPlayerId = "a",
                                       .defenderPlayerId = "d",
                                       .victorId = c.victor,
                                       .attackersPerspective = c.asAttacker,
                                       .overwhelmingDefeat = c.overwhelming});
    EXPECT_EQ(report.IsVictorious(), c.victorious) << c.victor << c.asAttacker;
    EXPECT_EQ(report.CanViewBattle(), c.visible) << c.victor << c.asAttacker;
  }
  // A victor is named, but while the battle is unfinished it is neither won nor lost for anybody.
  const BattleLogReport undecided = Of(
      {.attackerPlayerId = "a", .victorId = "a", .attackersPerspective = true, .unfinished = true});
  EXPECT_FALSE(undecided.IsVictorious() || undecided.IsDefeat() || undecided.AttackerWon());
  using enum BattleTypes;
  EXPECT_TRUE(Of({.battleType = Ruin}).IsSiegable());
  EXPECT_TRUE(Of({.battleType = PlayerTile}).IsSiegable());
  // The same tile that can be besieged above is ruled out as soon as its defender is an ally.
  EXPECT_FALSE(Of({.defenderAllied = true, .battleType = PlayerTile}).IsSiegable());
  EXPECT_FALSE(Of({.battleType = Horde}).IsSiegable());
}

}  // namespace
