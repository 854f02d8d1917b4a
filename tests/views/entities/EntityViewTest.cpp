/*
 * Checks the view of one entity in the local world's city: what it tells about the next level, and
 * what it asks of the server when the player upgrades, buys or cancels. Some of these steps go
 * through a dialog that keeps a callback. Several tests give the view another entity before
 * calling it, because the answer must still concern the one the player was asked about. Server
 * messages reach the view through the entity state, and taking a request off the server removes
 * it, so requests must be taken in the order they were sent.
 */
#include "views/entities/EntityView.h"

#include <gmock/gmock.h>

#include "core/TimeUtils.h"
#include "engine/language/CRCUtils.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "model/MapPageTest.h"
#include "model/entities/EntityPageParameters.h"
#include "model/store/SpendGate.h"
#include "protocol/Definitions.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"

namespace {

using enum EntityCategories;
using Page = GuiPageIdentifier;

// An entity's type is the checksum of its name, so the name is enough to get the number.
constexpr auto kSaws = Entities(CRCUtils::GenerateInt("SharpSaws"));
constexpr auto kGore = Entities(CRCUtils::GenerateInt("Gore"));

/// The city of the local world, in which nothing is being built.
class EntityViewTest : public MapPageTest {
 protected:
  EntityViewTest() {
    // The dialogs must exist as pages before a view can open them; plain ones will do, since the
    // tests read just their parameters.
    for (const char* page : {"s_dialog_speedup", "s_dialog_speedup_request",
                             "s_dialog_confirmation", "s_dialog_purchase_confirm"}) {
      WritePage(page, "Dialog");
    }
  }
  static Ref<Entity> Get(const std::string& id) { return EntityState::Instance->EntitiesById[id]; }
  static EntityView& ViewOf(const Ref<Entity>& entity) {
    auto& view = SceneObject::New("view").Add<EntityView>();
    view.SetItem(entity);
    return view;
  }
};

TEST_F(EntityViewTest, TellsWhatTheNextLevelGivesAndAsksFor) {
  EntityView& view = ViewOf(Get("c2"));
  EXPECT_EQ(*view.Labels[LabelTypes::Name], "Homestead");
  EXPECT_EQ(view.Category, City);
  EXPECT_EQ(view.CurrentLevel, 3);
  EXPECT_EQ(view.NextLevel, 4);
  EXPECT_EQ(view.MaxLevel, 6);
  EXPECT_EQ(view.NextLevelEffects->size(), 1u);
  EXPECT_EQ(view.NextLevelPrerequisites->size(), 3u);
  // Three things are asked for and one of them is no resource, which leaves two costs. The higher
  // one is 440 wood.
  EXPECT_EQ(view.NextLevelNonResourcePrerequisites->size(), 1u);
  EXPECT_EQ(*view.HighestResourceCostForUpgrade, ResourceAmount(Resources::Wood, 440));
  EXPECT_EQ(view.SkipCost->Amount, EntityState::MainSkipCost(Get("c2")->NextLevelDefinition()));
  EXPECT_TRUE(view.CanAffordRegularUpgrade);
  EXPECT_TRUE(view.InstantUpgradeAllowed);
  EXPECT_FALSE(view.QueueFull);

  // At the highest level, what removes it.
  view.SetItem(New<Entity>(Entities::Residence, 6));
  EXPECT_TRUE(view.MaxedOut);
  EXPECT_FALSE(view.InstantUpgradeAllowed);
  // With no next level there is no cost, and an empty amount is expected in place of an old one:
  // the same view has just shown 440 wood.
  EXPECT_EQ(*view.HighestResourceCostForUpgrade, ResourceAmount());
  EXPECT_EQ(view.UpgradeDuration->TotalSeconds(), 30);
  EXPECT_TRUE(view.NextLevelPrerequisites->empty());

  // A skill whose monster has not come yet has no levels.
  view.SetItem(New<Entity>(Server::Entity{.id = "early", .type = kGore, .level = 2}));
  EXPECT_EQ(*view.Labels[LabelTypes::Name], "Empty");
  EXPECT_FALSE(view.MaxedOut);

  // Without an entity the labels fall back to "Empty", and the effects of earlier items must be
  // gone.
  view.SetItem({});
  EXPECT_EQ(*view.Labels[LabelTypes::Name], "Empty");
  EXPECT_EQ(view.CurrentLevel, 0);
  EXPECT_TRUE(view.NextLevelEffects->empty());
}

/// A monument, for example.
TEST_F(EntityViewTest, WhatHasNoLevelsIsShownByItsName) {
  constexpr auto kStatue = Entities(4711);
  Server::EntityDefinition statue{.type = kStatue};
  statue.category = City;
  statue.label = {{.type = LabelTypes::Name, .id = Strings::BUTTON_OK}};
  server.Push(Server::UpdateGameDefinitions{.entities = {statue}});
  EntityView& view = ViewOf(New<Entity>(Server::Entity{.id = "x1", .type = kStatue, .level = 1}));
  EXPECT_EQ(view.Type, kStatue);
  EXPECT_EQ(*view.Labels[LabelTypes::Name], StringTable::GetString(Strings::BUTTON_OK));
  // The definition brings a name and a category but no levels, so there is no upgrade to afford.
  EXPECT_FALSE(view.CanAffordRegularUpgrade);
}

/// Its number may be that of something else on the server.
TEST_F(EntityViewTest, WhatTheClientHasMadeUpIsNotLookedUp) {
  const Ref<Entity> planned = New<Entity>(kSaws, 0);
  // The server now has a house under the very id of the planned research. If the view looked its
  // entity up by id, it would ask for the house.
  server.Push(Server::UpdateEntityState{
      .entities = {{.id = planned->ID, .type = Entities::Residence, .level = 0}}});
  EntityView& view = ViewOf(planned);
  view.OnRequestResearch(false);
  // The request may go out directly or wait behind a dialog. Either way one must arrive, so the
  // dialog is answered if it is there.
  if (const auto* wanted = Shown<SpeedupRequestParameters>(Page::s_dialog_speedup_request)) {
    wanted->Callback();
  }
  EXPECT_EQ(server.Next<Server::RequestEntityUpgrade>().type, kSaws);
}

TEST_F(EntityViewTest, BonusesShortenTheTimeThatIsShown) {
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GlobalSettings::ResearchSpeedBonus, .value = "25"},
                         {.type = GlobalSettings::SkillResearchSpeedBonus, .value = "50"},
                         {.type = GlobalSettings::EntityBuildSpeedBonus, .value = "10"}}});
  // The factor is what remains after the bonus: 25 percent leaves 0.75, 50 leaves 0.5 and 10
  // leaves 0.9. The category picks the setting, and alliance research, for which none is pushed,
  // keeps the full time.
  EXPECT_FLOAT_EQ(EntityView::GetEntityResearchSpeedBonus(ResearchTree), 0.75f);
  EXPECT_FLOAT_EQ(EntityView::GetEntityResearchSpeedBonus(MonsterSkillSlot), 0.5f);
  EXPECT_FLOAT_EQ(EntityView::GetEntityResearchSpeedBonus(City), 0.9f);
  EXPECT_FLOAT_EQ(EntityView::GetEntityResearchSpeedBonus(AllianceResearch), 1);
}

TEST_F(EntityViewTest, WhatIsUpgradedKeepsTheOthersWaiting) {
  EntityView& first = ViewOf(Get("c2"));
  EntityView& second = ViewOf(Get("c3"));
  first.OnRequestResearch(false);
  EXPECT_TRUE(first.NetworkBusy);
  // Both views are waited for, because the second has to learn from the first one's upgrade that
  // the queue is full.
  ASSERT_TRUE(Until([&] { return first.CurrentlyUpgrading && second.QueueFull; }));
  EXPECT_EQ(first.CurrentUpgradeLevel, 4);

  // With the queue full, this opens a dialog in place of sending a request.
  second.OnRequestResearch(false);
  const auto* wanted = Shown<SpeedupRequestParameters>(Page::s_dialog_speedup_request);
  ASSERT_TRUE(wanted);
  EXPECT_EQ(wanted->DesiredCategory, City);
  second.SetItem(Get("c4"));  // its list has used it for another one
  // Takes the first view's request for "c2" off the server, so that the next one read is what the
  // callback sends.
  server.Next<Server::RequestEntityUpgrade>();
  wanted->Callback();
  EXPECT_EQ(server.Next<Server::RequestEntityUpgrade>().id, "c3");

  // On an entity that is already being upgraded, the same call offers to speed it up.
  first.OnRequestResearch(false);
  const auto* running = Shown<EntitySpeedupParameters>(Page::s_dialog_speedup);
  ASSERT_TRUE(running);
  EXPECT_EQ(running->entity, Get("c2"));
}

TEST_F(EntityViewTest, StopsWhatThePlayerWasAskedAbout) {
  EntityView& view = ViewOf(Get("r3"));
  ASSERT_TRUE(view.CurrentlyUpgrading);
  view.RequestEntityCancelUpgrade();
  const auto* question = Shown<ConfirmationDialogParameters>(Page::s_dialog_confirmation);
  ASSERT_TRUE(question);
  // The view shows another entity by the time the player agrees; the cancel must still name "r3".
  view.SetItem(Get("c2"));
  question->okAction();
  EXPECT_EQ(server.Next<Server::RequestEntityCancelUpgrade>().entityId, "r3");
}

TEST_F(EntityViewTest, BuysWhatThePlayerWasAskedAbout) {
  EntityView& view = ViewOf(Get("c3"));
  // True asks for the level at once, which is paid for and so needs a confirmation.
  view.OnRequestResearch(true);
  const auto* question =
      Shown<PurchaseConfirmationDialogParameters>(Page::s_dialog_purchase_confirm);
  ASSERT_TRUE(question);
  EXPECT_EQ(question->PurchaseName, "Homestead, level 2, at once");
  view.SetItem(Get("c2"));
  question->Callback();
  EXPECT_TRUE(Until([] { return Get("c3")->Level == 2; }));
  // "c2" is in the view when the purchase is confirmed and must keep its level 3.
  EXPECT_EQ(Get("c2")->Level, 3);
}

TEST_F(EntityViewTest, FollowsItsEntity) {
  EntityView& view = ViewOf(Get("r1"));
  int destroyed = 0;
  view.EntityDestroyed += {kNoOwner, [&] { ++destroyed; }};
  // The view is not given its item again, yet it must show level 3 and hold the same entity that
  // the state now has.
  server.Push(Server::UpdateEntityState{.entities = {{.id = "r1", .type = kSaws, .level = 3}}});
  EXPECT_EQ(view.CurrentLevel, 3);
  EXPECT_EQ(view.Item(), Get("r1"));

  EntityState::EntitiesDestroyed({Get("r1")});
  EXPECT_EQ(destroyed, 1);
  // After the end the type is still known, but the level falls to 0.
  EXPECT_EQ(view.Type, kSaws);
  EXPECT_EQ(view.CurrentLevel, 0);
}

}  // namespace
