/*
 * Tests a quest row and the navigation behind its button: claiming a reward, whether a quest has a
 * place to show, and which page, city tile or map tile a prerequisite leads to. The navigation
 * tests put lambdas into the delegates of CityFacts and MapFacts, which record what gets selected
 * or return chosen tiles. They then call ShowMe and wait, since the selection can come some frames
 * later.
 */
#include "views/quests/QuestView.h"

#include "engine/language/CRCUtils.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/MapPageTest.h"
#include "model/entities/CityFacts.h"
#include "model/entities/EntityState.h"
#include "model/map/Tile.h"
#include "model/quests/QuestState.h"
#include "model/store/StoreHubParameters.h"
#include "protocol/Quests.h"
#include "views/quests/QuestNavigation.h"

namespace {

using Page = GuiPageIdentifier;
using enum PrerequisiteTypes;

class QuestViewTest : public MapPageTest {
 protected:
  static Prerequisite Needs(PrerequisiteTypes type, int level = 0) {
    Prerequisite needed;
    needed.prerequisiteType = type;
    needed.level = level;
    return needed;
  }
};

/// The view may show another quest by the time of the answer.
TEST_F(QuestViewTest, ARefusedClaimFreesTheQuestThatWasClaimed) {
  const QuestState::List& quests = QuestState::Instance->IncompleteQuests;
  ASSERT_GE(quests.size(), 2u);
  const Ref<Quest> claimed = quests[0], other = quests[1];
  auto& view = SceneObject::New("quest").Add<QuestView>();
  view.SetItem(claimed);
  EXPECT_FALSE(view.CanClaim);
  view.ClaimReward();
  // A claim made while CanClaim is false must leave no busy mark behind.
  EXPECT_FALSE(claimed->NetworkBusy);
  claimed->Completed = true;  // the server does not agree
  view.Refresh();
  view.ClaimReward();
  EXPECT_TRUE(view.NetworkBusy);
  // The busy state belongs to the quest and not to the row: with another quest the row is free at
  // once, while the claimed one is followed through its own reference until the refusal has come.
  view.SetItem(other);
  EXPECT_FALSE(view.NetworkBusy);
  EXPECT_TRUE(Until([&] { return !claimed->NetworkBusy; }));
}

/// Otherwise its button closes the dialog, and nothing else.
TEST_F(QuestViewTest, OnlyWhatHasAPlaceIsShown) {
  auto& view = SceneObject::New("quest").Add<QuestView>();
  for (const auto& [name, hasPlace] :
       {std::pair("RoofOverTheMoor", true), {"ANameToRemember", false}}) {
    const Ref<Quest> quest =
        QuestState::Instance->FindQuestById(Quests(CRCUtils::GenerateInt(name)));
    // Both quests are made incomplete, so that the two passes differ in nothing but the quest
    // itself.
    quest->Completed = false;
    view.SetItem(quest);
    EXPECT_EQ(view.CanShowMe, hasPlace) << name;
  }
}

TEST_F(QuestViewTest, AnyBuildingOfAKindHasNoPlace) {
  Prerequisite needed = Needs(EntityLevel, 3);
  // A tag alone means any building of a kind, so there is no single one to go to. Once entityType
  // names one, there is a place, although the tag is still set.
  needed.entityTag = EntityTags(7);
  EXPECT_FALSE(QuestNavigation::HasPlace(needed));
  needed.entityType = Entities::MagicPrison;
  EXPECT_TRUE(QuestNavigation::HasPlace(needed));
}

TEST_F(QuestViewTest, LeadsToWhereAQuestGoesOn) {
  WritePage("s_menu_store_hub", "Menu");
  WritePage("s_menu_hero", "Menu");
  QuestNavigation::ShowMe(Needs(MonsterLevel, 1));
  EXPECT_EQ(Shown<StoreHubParameters>(Page::s_menu_store_hub)->storeHubPage,
            StoreHubPages::MonsterStore);
  Prerequisite spend = Needs(PlayerStats);
  spend.statType = Stats::ResourceConsumed;
  spend.resource = Resources::Gold;
  QuestNavigation::ShowMe(spend);
  // The store hub is already open from the step before, so a wrong page gets a few frames to
  // appear before the check.
  Frames(3);
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_store_hub);
  // The resource decides where spending leads: gold to the store hub, hero points to the hero
  // menu.
  spend.resource = Resources::HeroPoints;
  QuestNavigation::ShowMe(spend);
  Shown<StoreHubParameters>(Page::s_menu_hero);
}

TEST_F(QuestViewTest, OffersAPlaceForWhatIsMissingInTheCity) {
  WritePage("s_menu_city_map", "Menu");
  std::vector<CityTiles> free;
  CityTiles selected{};
  Entities toBuild{};
  // The list is captured by reference, so the test can change the answer between two calls. It is
  // empty at first, and ShowMe has to fall back on the occupied tiles 5 and 6, of which it takes
  // the first.
  CityFacts::FreeTiles = {kNoOwner, [&](EntityPlacementTypes) { return free; }};
  CityFacts::OccupiedTiles = {kNoOwner, [](EntityPlacementTypes) {
                                return std::vector{CityTiles(5), CityTiles(6)};
                              }};
  CityFacts::SelectTile = {kNoOwner, [&](CityTiles slot, Entities build) {
                             selected = slot;
                             toBuild = build;
                             return true;
                           }};
  Prerequisite prison = Needs(EntityLevel, 1);
  prison.entityType = Entities::MagicPrison;
  ASSERT_FALSE(EntityState::Instance->EntitiesByType[Entities::MagicPrison]);
  QuestNavigation::ShowMe(prison);
  EXPECT_TRUE(Until([&] { return selected == CityTiles(5); }));
  EXPECT_EQ(toBuild, Entities::MagicPrison);
  // Now that a tile is free, 9 goes before the occupied ones.
  free = {CityTiles(9)};
  QuestNavigation::ShowMe(prison);
  EXPECT_TRUE(Until([&] { return selected == CityTiles(9); }));
  // Without this reset the 9 of the last step would end the wait before anything new was selected.
  selected = {};
  Prerequisite captures = Needs(PlayerStats);
  captures.statType = Stats::HeroCaptures;
  QuestNavigation::ShowMe(captures);
  EXPECT_TRUE(Until([&] { return selected == CityTiles(9); })) << "what is done in that building";
}

TEST_F(QuestViewTest, SelectsTheNearestTileOnceTheMapShowsTheCity) {
  WritePage("s_menu_main_map", "Menu");
  const Ref<Tile> city = New<Tile>(1, 2, nullptr), horde = New<Tile>(7, 8, nullptr);
  bool isLoaded = false;
  MapViewPageParameters view;
  MapFacts::MoveView = {kNoOwner, [&](const MapViewPageParameters& to) { view = to; }};
  // While no tile can be had, the map counts as not loaded. The nearest horde is known all along,
  // so loading is the one thing that holds the selection back.
  MapFacts::GetTile = {kNoOwner, [&](int, int) { return isLoaded ? city : nullptr; }};
  MapFacts::GetNearestToPlayer = {kNoOwner, [&](const MapFacts::TileTest&, int) { return horde; }};
  QuestNavigation::ShowMe(Needs(HordesDefeated, 1));
  Shown<MapViewPageParameters>(Page::s_menu_main_map);
  Frames(5);
  // The page is open by now, but selecting must wait for the city's tile.
  EXPECT_FALSE(view.SelectTile);
  isLoaded = true;
  EXPECT_TRUE(Until([&] { return view.SelectTile; }));
  EXPECT_EQ(view.DesiredFocusPoint, horde->Location);
}

}  // namespace
