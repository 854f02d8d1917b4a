/*
 * Checks the views of running upgrades: a single one, a sorted list of them, the one at work in a
 * category, and the table of an entity's levels. Upgrades come from the entity state, which the
 * tests change by pushing server messages; the views are expected to follow without being given
 * their item again. When an upgrade ends or its entity is destroyed, the view must let go of it
 * and show empty values.
 */
#include "views/entities/EntityUpgradeView.h"

#include "engine/language/CRCUtils.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Languages.h"
#include "enums/Resources.h"
#include "model/StateFacts.h"
#include "model/StateTest.h"
#include "model/entities/EntityState.h"
#include "protocol/StringTable.h"
#include "views/entities/CurrentUpgradeView.h"
#include "views/entities/EntityDefinitionUpgradeView.h"

namespace {

using enum EntityCategories;

constexpr auto kGore = Entities(CRCUtils::GenerateInt("Gore"));

class EntityUpgradeViewTest : public StateTest {
 protected:
  static Ref<Entity> Get(const std::string& id) { return EntityState::Instance->EntitiesById[id]; }
  // Makes a house of level 1 whose upgrade to level 2 began 60 seconds ago and ends after the
  // given seconds. With the last argument true, the upgrade runs outside the queue.
  Server::Entity Home(const std::string& id, double secondsLeft, bool beside = false) {
    return {.id = id,
            .type = Entities::Residence,
            .level = 1,
            .upgrades = {{.startTime = In(-60),
                          .endTime = In(secondsLeft),
                          .level = 2,
                          .excludeFromQueue = beside}}};
  }
};

TEST_F(EntityUpgradeViewTest, ShowsAnUpgradeUntilItsEnd) {
  auto& view = SceneObject::New("upgrade").Add<EntityUpgradeView>();
  view.SetItem(Get("r3")->CurrentUpgrade());
  EXPECT_EQ(*view.Labels[LabelTypes::Name], "Marching songs");
  EXPECT_EQ(view.Category, ResearchTree);
  EXPECT_EQ(view.Level, 2);
  EXPECT_FALSE(view.CanSpeedUpForFree);
  // Time alone brings the upgrade into the span that may be finished for free; the refresh makes
  // the view look at the clock again.
  Skip(850);
  view.Refresh();
  EXPECT_TRUE(view.CanSpeedUpForFree);
  view.RequestInstantComplete();
  EXPECT_EQ(server.Next<Server::RequestEntitySpeedup>().speedupType, Resources::InstantComplete);
  // The entity arrives at level 2 with no upgrade left, which is how the view learns that its item
  // is over.
  server.Push(
      Server::UpdateEntityState{.entities = {{.id = "r3", .type = Get("r3")->Type, .level = 2}}});
  EXPECT_FALSE(view.ValidItemSet);
  EXPECT_EQ(view.Level, 0);
}

TEST_F(EntityUpgradeViewTest, ItsNameFollowsThePlayersLanguage) {
  auto& view = SceneObject::New("upgrade").Add<EntityUpgradeView>();
  view.SetItem(Get("r3")->CurrentUpgrade());
  server.Push(Server::StringTable{
      .language = Languages::EnglishUS,
      .strings = {{.id = "RESEARCH_MARCHING_SONGS", .content = "Marschlieder"}}});
  // Only the text table was pushed: the label has to change without a refresh or a new item.
  EXPECT_EQ(*view.Labels[LabelTypes::Name], "Marschlieder");
}

TEST_F(EntityUpgradeViewTest, WhatIsGivenUpIsNoLongerShown) {
  Server::Entity skill = Home("new", 600);
  skill.type = kGore;
  skill.level = 0;
  server.Push(Server::UpdateEntityState{.entities = {skill}});
  auto& view = SceneObject::New("upgrade").Add<EntityUpgradeView>();
  view.SetItem(Get("new")->CurrentUpgrade());
  ASSERT_TRUE(view.ValidItemSet);
  EXPECT_TRUE(view.Images[ImageTypes::Main].Value()) << "skills have only a sign";
  // The entity handed over is a new object that shares just the id with the one shown, so the view
  // must recognise it by id and not by pointer.
  EntityState::EntitiesDestroyed({New<Entity>(Server::Entity{.id = "new", .type = kGore})});
  EXPECT_FALSE(view.ValidItemSet);
}

TEST_F(EntityUpgradeViewTest, WhatCanBeHelpedComesFirstThenWhatIsFree) {
  server.Push(Server::UpdateEntityState{
      .entities = {Home("free", 30), Home("late", 7200), Home("soon", 3600)}});
  // Help counts as already requested for "soon" alone, so that one can no longer be helped.
  StateFacts::AllianceHelpRequested = {kNoOwner,
                                       [](const std::string& id) { return id == "soon"; }};
  SceneObject& row = SceneObject::New("row");
  row.SetActive(false);
  auto& list = SceneObject::New("list").Add<DynamicListView<EntityUpgradeView>>();
  list.ViewPrefab = &row.Add<EntityUpgradeView>();
  // Handed over in an order that is not the expected one. "late" can still be helped and leads,
  // "free" with its 30 seconds left follows, and "soon" has neither advantage.
  list.SetItems({Get("free")->CurrentUpgrade(), Get("soon")->CurrentUpgrade(),
                 Get("late")->CurrentUpgrade()});
  std::string order;
  for (const EntityUpgradeView& view : list.SortedViews()) {
    order += view.Item()->Parent()->ID + " ";
  }
  EXPECT_EQ(order, "late free soon ");
}

TEST_F(EntityUpgradeViewTest, TheQueueComesBeforeWhatIsBesideIt) {
  auto& view = SceneObject::New("current").Add<CurrentUpgradeView>();
  view.category = City;
  int empty = 0;
  view.onQueueEmpty += {kNoOwner, [&] { ++empty; }};
  view.Refresh();
  EXPECT_FALSE(*view.CurrentUpgrade);
  // An empty category is reported once by the refresh.
  EXPECT_EQ(empty, 1);
  server.Push(Server::UpdateEntityState{.entities = {Home("a", 60, true)}});
  EXPECT_EQ((*view.CurrentUpgrade)->Parent()->ID, "a");
  // Both upgrades end after 60 seconds and "a" is already shown, yet "b" takes its place because
  // it belongs to the queue.
  server.Push(Server::UpdateEntityState{.entities = {Home("b", 60)}});
  EXPECT_EQ((*view.CurrentUpgrade)->Parent()->ID, "b");
}

TEST_F(EntityUpgradeViewTest, TheTableOfLevelsKnowsThePresentOne) {
  SceneObject& row = SceneObject::New("row");
  row.SetActive(false);
  auto& list = SceneObject::New("list").Add<EntityDefinitionUpgradeListView>();
  list.ViewPrefab = &row.Add<EntityDefinitionUpgradeView>();
  list.SetEntity(Get("c2"));
  std::string levels;
  for (const EntityDefinitionUpgradeView& view : list.Views()) {
    levels += std::to_string(view.Level) + (view.IsCurrent ? "! " : " ");
  }
  // The mark follows the entity's present level, 3 of 6.
  EXPECT_EQ(levels, "1 2 3! 4 5 6 ");
  list.IncludeLevelZero = true;
  // The entity is given again after the flag is set, so that the list is filled anew: levels 0 to
  // 6 make seven rows.
  list.SetEntity(Get("c2"));
  EXPECT_EQ(list.ListSize, 7);
}

}  // namespace
