/*
 * Tests what a battle report row does with its report: it finds the city tiles that belong to a
 * nest, opens the full report or the place on the map, and sums up the outcome in one sentence.
 * Definitions are pushed as server messages and the tiles of the city come from a delegate, while
 * the reports are built by hand and set on the view.
 */
#include "views/reports/BattleLogReportView.h"

#include "enums/BattleTypes.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/MapPageTest.h"
#include "model/entities/CityFacts.h"
#include "protocol/Definitions.h"
#include "protocol/Reports.h"
#include "texts/StringTable.h"

namespace {

/// Two nests that say of each other that they stand on their place.
TEST_F(MapPageTest, ANestIsFoundThroughWhatStandsThere) {
  constexpr auto kNest = Entities(8101), kOther = Entities(8102);
  constexpr auto kPlace = CityTiles(1), kOtherPlace = CityTiles(2);
  Server::EntityDefinition nest{.type = kNest};
  nest.monsterNestLevel = 1;
  // Each of the two lists the other's tile, so a search that goes from nest to nest must come to
  // an end by itself.
  server.Push(Server::UpdateGameDefinitions{
      .entityPreExisting = {{.type = kNest, .cityLocation = {kPlace, kOtherPlace}},
                            {.type = kOther, .cityLocation = {kOtherPlace, kPlace}}}});
  server.Push(Server::UpdateGameDefinitions{.entities = {nest}});
  std::vector<CityTiles> shown;
  // The beaten nest has no tile of its own here; only the other one can have any. While that has
  // none either, the answer is the first location in the nest's definition. Once the other stands
  // on its tile, that tile is the answer.
  CityFacts::TilesOf = {
      kNoOwner, [&](Entities type) { return type == kOther ? shown : std::vector<CityTiles>(); }};
  EXPECT_EQ(BattleLogReportView::GetDependentCityTiles(kNest), std::vector{kPlace})
      << "where it was before it was beaten";
  shown = {kOtherPlace};
  EXPECT_EQ(BattleLogReportView::GetDependentCityTiles(kNest), shown);
}

TEST_F(MapPageTest, ABattleLeadsToItsReportAndItsPlace) {
  WritePage("s_dialog_battle_report", "Dialog");
  WritePage("s_menu_main_map", "Menu");
  auto& view = SceneObject::New("battle").Add<BattleLogReportView>();
  Server::BattleLogReport battle{.battleLogId = "b7",
                                 .mapLocation = Server::Coord{.x = 1200, .y = 40}};
  // Attacker and victor are the same, so the attack succeeded and the defender, who reads this,
  // has lost.
  battle.attackerPlayerId = battle.victorId = "x";
  battle.battleType = BattleTypes::PlayerTile;
  view.SetItem(New<BattleLogReport>(Server::Report{.battleLogReport = battle}));
  EXPECT_EQ(*view.MapLocation, "1,200,40");
  EXPECT_FALSE(view.IsVictorious);  // it was written for the defender
  // The 20 comes back below as the total count, while the list of ids holds just the report's own.
  view.SetBattleRequest(3, 20, {}, {}, {});
  view.RequestViewDetails();
  const auto* shown =
      Shown<BattleLogDisplayDialogParameters>(GuiPageIdentifier::s_dialog_battle_report);
  ASSERT_TRUE(shown);
  EXPECT_EQ(shown->logData->logIds, std::vector<std::string>{"b7"});
  EXPECT_EQ(shown->totalLogCount, 20);
  view.RequestGotoCoords();
  EXPECT_EQ(ShownOnMap().DesiredFocusPoint, (Vector2{1200, 40}));
}

TEST_F(MapPageTest, ABattleTellsWhatBecameOfTheLand) {
  const Server::BattleLogReport won{
      .mapLocation = Server::Coord{.x = 2, .y = 3}, .attackerPlayerId = "a", .victorId = "a"},
      lost{.attackerPlayerId = "a", .victorId = "d"};
  // Works on a copy, so won and lost stay as they are for the next case. Passing
  // defenderMonstersDefeated itself gives a battle where this is the only flag raised.
  const auto with = [](Server::BattleLogReport battle, bool Server::BattleLogReport::*flag) {
    battle.*flag = battle.defenderMonstersDefeated = true;
    return battle;
  };
  auto& view = SceneObject::New("battle").Add<BattleLogReportView>();
  using Battle = Server::BattleLogReport;
  // The flag alone does not decide: with nothing but the monsters defeated, a won battle tells
  // that the land is not beside, and a lost one that the attacker was beaten.
  for (const auto& [battle, reason] :
       {std::pair(with(won, &Battle::linkedLand), Strings::BATTLE_LAND_TAKEN),
        std::pair(with(won, &Battle::defenderMonstersDefeated), Strings::BATTLE_WHY_NOT_BESIDE),
        std::pair(with(won, &Battle::attackerReignInsufficient), Strings::BATTLE_WHY_REIGN),
        std::pair(with(won, &Battle::nonTraversableLand), Strings::BATTLE_WHY_NO_WAY),
        std::pair(with(lost, &Battle::defenderMonstersDefeated), Strings::BATTLE_WHY_BEATEN)}) {
    view.SetItem(New<BattleLogReport>(Server::Report{.battleLogReport = battle}));
    EXPECT_EQ(*view.Summary, StringTable::GetString(reason));
  }
}

}  // namespace
