/*
 * Pushes buildings as the server would and checks what the city's slots then show: state, level,
 * looks and whether a slot is visible. Hut() makes one building in its various stages, always with
 * the same id, so that each push changes the same building. Further tests cover buildings that lie
 * over several slots, the lists of free and occupied slots, a refused order, and the end of a
 * session.
 */
#include "city/ground/CityMapView.h"

#include "city/ground/BuildingTileValidator.h"
#include "city/ground/CityTest.h"
#include "engine/language/CRCUtils.h"
#include "engine/values/EnumInfo.h"
#include "enums/EntityPlacementTypes.h"
#include "model/entities/CityFacts.h"
#include "protocol/Definitions.h"
#include "protocol/Entities.h"
#include "views/entities/EntityUpgradeView.h"

namespace {

using enum CityTiles;
using State = CityTile::State;

// Makes an entity type from the hash of its name, for types that the tests refer to by name.
constexpr Entities Kind(std::string_view name) { return Entities(CRCUtils::GenerateInt(name)); }

class CityMapViewTest : public CityTest {
 protected:
  // Without a target the hut is at rest. With one it has an upgrade that runs for 100 seconds, and
  // the target's level tells the direction: 0 to 1 builds, 1 to 2 upgrades, 3 to 0 removes.
  static Server::Entity Hut(int level, std::optional<int> upgradesTo = {}) {
    Server::Entity hut{
        .id = "hut", .type = Entities::Residence, .level = level, .location = {Plot56}};
    if (upgradesTo) {
      hut.upgrades = {{.id = "u", .startTime = In(0), .endTime = In(100), .level = *upgradesTo}};
    }
    return hut;
  }
};

TEST_F(CityMapViewTest, ASlotShowsWhatTheServerTells) {
  EXPECT_TRUE(Tile(Plot56).IsType(Entities::EmptyInner));
  EXPECT_TRUE(Tile(Plot52).IsType(Entities::EmptyOuter));
  // The last number is the level whose looks are shown. It stays 0 for a hut of level 1, also
  // while it grows to 2, and becomes 3 at level 3. During removal the looks remain those of level
  // 3.
  const std::tuple<Server::Entity, State, int> steps[] = {{Hut(0, 1), State::Building, 0},
                                                          {Hut(1), State::Idle, 0},
                                                          {Hut(1, 2), State::Upgrading, 0},
                                                          {Hut(3), State::Idle, 3},
                                                          {Hut(3, 0), State::Removing, 3}};
  for (const auto& [building, state, looks] : steps) {
    PushBuilding(building);
    EXPECT_EQ(StateOf(Plot56), state);
    EXPECT_EQ(Tile(Plot56).Building()->Level, building.level);
    EXPECT_EQ(Tile(Plot56).BuildingObject()->upgradeLevel, looks);
  }
  // Level 0 without an upgrade means that there is no building, unlike the first step above, where
  // level 0 comes with one.
  PushBuilding(Hut(0));
  EXPECT_FALSE(Tile(Plot56).Building());
  EXPECT_EQ(StateOf(Plot56), State::None);
}

TEST_F(CityMapViewTest, WhatIsNewIsHiddenWhateverItsType) {
  // Same stage as a hut under construction, but of another type, so that the hiding is shown not
  // to depend on the residence.
  Server::Entity lab = Hut(0, 1);
  lab.type = Entities::MonsterResearchLab;
  PushBuilding(lab);
  EXPECT_FALSE(Tile(Plot56).BuildingObject()->Object().ActiveSelf());
}

TEST_F(CityMapViewTest, TheLabGoesOnTellingOfTheResearch) {
  // Hidden objects are included, so the test finds the sign whether or not it is shown at the
  // moment.
  const auto sign = [] { return Search("research_info", SceneObject::Inactive::Included); };
  ASSERT_TRUE(Until([&] { return bool(sign()); }));
  // The message tells of the lab again without naming any research. The sign must keep its item,
  // and the two frames give the view the chance to lose it.
  server.Push(Server::UpdateEntityState{
      .entities = {
          {.id = "c7", .type = Entities::MonsterResearchLab, .level = 1, .location = {Plot12}}}});
  Frames(2);
  EXPECT_TRUE(sign()->Get<EntityUpgradeView>()->ValidItemSet);
}

TEST_F(CityMapViewTest, EveryArkHasItsDock) {
  for (const CityTiles station : {ArkStationAClear, ArkStationBClear, ArkStationCClear}) {
    PushBuilding(
        {.id = EnumName(station), .type = Entities::Dock, .level = 1, .location = {station}});
  }
  EXPECT_TRUE(IsShown(ArkStationAClear) && IsShown(ArkStationBClear) && IsShown(ArkStationCClear));
}

TEST_F(CityMapViewTest, WhatWasNeverLockedLiesOnItsPlot) {
  const auto plotIsSeen = [](CityTiles tile) {
    // ActiveInHierarchy also takes the parents into account, so a plot under a hidden tile would
    // not count as seen.
    return Tile(tile).Object().Find("empty")->ActiveInHierarchy();
  };
  EXPECT_TRUE(plotIsSeen(Plot63));
  EXPECT_FALSE(plotIsSeen(Plot42));
}

TEST_F(CityMapViewTest, ARefusedBuildingLeavesAnEmptyPlot) {
  const Ref<Entity> planned = New<Entity>(Entities::Residence, Plot56, 0);
  world.game.Refuse<Server::RequestEntityUpgrade>();
  EntityState::Instance->RequestEntityUpgrade(planned, false);
  // The slot shows the building before the server has answered. Once the request is no longer busy
  // the refusal has arrived, and the planned building must be gone again.
  EXPECT_EQ(StateOf(Plot56), State::Building);
  EXPECT_TRUE(Until([&] { return !planned->NetworkBusy; }));
  EXPECT_FALSE(Tile(Plot56).Building());
}

TEST_F(CityMapViewTest, WhatLiesOverSeveralSlotsHidesThemUntilItIsGone) {
  EXPECT_TRUE(IsShown(Rockfall));
  EXPECT_FALSE(IsShown(Plot64) || IsShown(Plot65));
  const auto free = [] { return CityFacts::FreeTiles(EntityPlacementTypes::Inner); };
  EXPECT_EQ(std::ranges::count(free(), Plot64), 0);
  // The same id at level 0 takes the rockfall away from all three slots at once. The slot named
  // after it has no plot of its own to show and is hidden, while the two it covered appear and
  // Plot64 is counted as free.
  PushBuilding(Server::Entity{
      .id = "c18", .type = Kind("Rockfall"), .level = 0, .location = {Rockfall, Plot64, Plot65}});
  EXPECT_FALSE(IsShown(Rockfall));
  EXPECT_TRUE(IsShown(Plot64) && IsShown(Plot65));
  EXPECT_EQ(std::ranges::count(free(), Plot64), 1);
}

/// The server's data may lead a slot back to itself.
TEST_F(CityMapViewTest, SlotsThatCoverOneAnotherEndNoSearch) {
  // Each of the two types names both plots, in opposite order, so following who covers whom goes
  // from Plot42 to Plot62 and back. Reaching the end of the test is the main point; the list must
  // also not be empty.
  server.Push(Server::UpdateGameDefinitions{
      .entityPreExisting = {{.type = Kind("Boulders"), .cityLocation = {Plot42, Plot62}},
                            {.type = Kind("Nest"), .cityLocation = {Plot62, Plot42}}}});
  PushBuilding(Server::Entity{
      .id = "c12", .type = Kind("Boulders"), .level = 1, .location = {Plot42, Plot62}});
  PushBuilding(
      Server::Entity{.id = "c17", .type = Kind("Nest"), .level = 1, .location = {Plot62, Plot42}});
  EXPECT_FALSE(CityFacts::OccupiedTiles(EntityPlacementTypes::Outer).empty());
}

TEST_F(CityMapViewTest, WhatCanBeClearedNowComesBeforeWhatMustBeBeaten) {
  // The order is part of the check: Plot62 comes last although its number is lower than that of
  // Plot63. In the inner list the rockfall stands once, under its own slot, and not again for the
  // plots it covers.
  EXPECT_EQ(CityFacts::OccupiedTiles(EntityPlacementTypes::Outer),
            (std::vector{Plot42, Plot63, Plot62}));
  EXPECT_EQ(CityFacts::OccupiedTiles(EntityPlacementTypes::Inner), std::vector{Rockfall});
}

TEST_F(CityMapViewTest, TheNextPlayerFindsNothingOfTheFormerOne) {
  // Ending the session empties the slots. The castle's slot is then hidden, and Plot64 is shown
  // because no rockfall lies over it any more.
  SessionEvents::_onShutdown();
  EXPECT_FALSE(Tile(Castle).Building());
  EXPECT_FALSE(IsShown(Castle));
  EXPECT_TRUE(IsShown(Plot64));
}

TEST(BuildingTileValidator, FindsItsTemplateByTypeAndLevel) {
  // The key is the hash of a text made from the type's name, the word "Tile", a hyphen and the
  // level, so a change in any of these parts leads to a different template.
  EXPECT_EQ(BuildingTileValidator::CalculateCRC(Entities::Castle, 3),
            CRCUtils::GenerateInt("CastleTile-3"));
}

}  // namespace
