/*
 * Tests the signs over buildings that tell the player of something to do. Each sits on a marker
 * object and follows the pushed state: gifts, resources, equipment or cards. An alert can be
 * activated, which starts its action and then a cooldown before it may be activated again. A
 * notification only counts or reports. Many expectations follow a push without a wait, as the
 * signs must react to it at once.
 */
#include "city/alerts/AuctionAlert.h"
#include "city/alerts/CommanderNotification.h"
#include "city/alerts/CraftingAlert.h"
#include "city/alerts/CraftingNotification.h"
#include "city/alerts/CrystalAlert.h"
#include "city/alerts/DungeonNotification.h"
#include "city/alerts/TradeResourcesAlert.h"
#include "definitions/GameDefinitions.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/InterstitialTypes.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/EntityState.h"
#include "model/heroes/Equipment.h"
#include "model/heroes/EquipmentState.h"
#include "protocol/Bases.h"
#include "protocol/Definitions.h"
#include "protocol/Equipment.h"
#include "protocol/Interstitials.h"
#include "protocol/Resources.h"
#include "protocol/Rewards.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

namespace {

class BuildingAlertTest : public StateTest {
 protected:
  static constexpr int kCooldown = 20;

  BuildingAlertTest() {
    server.Push(Server::UpdateGameDefinitions{
        .globalSettings = {{.type = GlobalSettings::EntityBuildingAlertCooldownSeconds,
                            .value = std::to_string(kCooldown)}}});
    // Removes a gift that is there from the start, so that the tests count only what they have won
    // themselves.
    server.Push(Server::UpdateGiftState{.giftsRemoved = {"g2"}});  // won before
    // The marker sleeps until a test has added its sign and, where one is needed, set the
    // building. The sign thus never wakes half prepared.
    object.SetActive(false);
  }
  void Won(const char* id) {
    server.Push(Server::UpdateGiftState{
        .giftsAdded = {{.id = id, .cards = {MonsterTypes(11)}, .sentTime = 1}}});
  }
  // The latest dialog in the queue is the question. The reference belongs to that dialog's data,
  // so it is fetched anew for each answer.
  static const ConfirmationDialogParameters& Question() {
    return *DialogSystem::GetAllPageDatas().back().parameters.As<ConfirmationDialogParameters>();
  }

  SceneObject& object = SceneObject::New("marker");
  Ref<Entity> building = New<Entity>(Entities::Castle, 1);
};

TEST_F(BuildingAlertTest, WonCardsWaitForThePlayer) {
  EXPECT_EQ(Load("s_gui"), "");
  auto& alert = object.Add<AuctionAlert>();
  alert.Building = building;
  object.SetActive(true);
  EXPECT_FALSE(alert.Activate());
  Won("a");
  EXPECT_TRUE(alert.CanActivate);
  EXPECT_EQ(alert.NumAuctionsToCollect, 1);

  EXPECT_TRUE(alert.Activate());
  // A gift won while the question stands open must not change the number that the player is being
  // asked about. It shows only after he has answered.
  Won("b");
  EXPECT_FALSE(alert.CanActivate);
  EXPECT_EQ(alert.NumAuctionsToCollect, 1) << "the player is asked about one";
  Question().cancelAction();
  EXPECT_EQ(alert.NumAuctionsToCollect, 2);
  EXPECT_FALSE(alert.CanActivate) << "it has asked just now";
  // The clock is moved on by the cooldown and then 200 frames of 0.1 seconds, 20 seconds in all,
  // are played, so the cooldown is over by either measure.
  Skip(kCooldown);
  Frames(10 * kCooldown, 0.1);
  EXPECT_TRUE(alert.Activate());
  Question().okAction();
  EXPECT_FALSE(alert.IsActivating);
  EXPECT_TRUE(Until([] {
    return MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_player_inventory;
  }));
}

TEST_F(BuildingAlertTest, ABuildingAtWorkHasNothingToCollect) {
  Won("a");
  auto& alert = object.Add<AuctionAlert>();
  alert.Building = EntityState::Instance->EntitiesById["c3"];
  object.SetActive(true);
  // The alert is ready before the upgrade begins, so what takes it away can only be the work on
  // the building.
  EXPECT_TRUE(alert.CanActivate);
  EntityState::Instance->RequestEntityUpgrade(alert.Building, false);
  EXPECT_TRUE(Until([&] { return !alert.CanActivate; }));
}

TEST_F(BuildingAlertTest, ATapCollectsWhatAResidenceHasGathered) {
  auto& alert = object.Add<CrystalAlert>();
  alert.onTaken += {kNoOwner, [this] { heard += "flies "; }};
  alert.Building = EntityState::Instance->EntitiesById["c2"];
  object.SetActive(true);
  const int before = Me().GetResourceCurrentAmount(Resources::CrystalTickets);
  // Remembered before activating, since the alert's own number falls to zero once the crystals are
  // taken.
  const int gathered = alert.CrystalsToCollect;
  EXPECT_GT(gathered, 10);
  ASSERT_TRUE(alert.Activate());
  EXPECT_TRUE(Until([&] { return heard == "flies "; }));
  // The crystals are already his at this point, but the alert stays busy until its show is over.
  // Only then does its number drop to zero.
  EXPECT_TRUE(alert.IsActivating) << "the player sees what he got";
  EXPECT_EQ(Me().GetResourceCurrentAmount(Resources::CrystalTickets), before + gathered);
  EXPECT_TRUE(Until([&] { return !*alert.IsActivating; }));
  EXPECT_EQ(alert.CrystalsToCollect, 0);

  // An hour lets the residence gather again and the frames use up the cooldown, so the only
  // obstacle left is the refusal below.
  Skip(3600);
  Frames(10 * kCooldown, 0.1);
  world.game.Refuse<Server::CollectCrystals>();
  ASSERT_TRUE(alert.Activate());
  EXPECT_TRUE(Until([&] { return !*alert.IsActivating; }));
  // Still only one "flies", so nothing is shown as taken when the server refuses. The cooldown
  // runs all the same, as the next line shows.
  EXPECT_EQ(heard, "flies ");
  EXPECT_FALSE(alert.Activate()) << "not again so soon";
}

TEST_F(BuildingAlertTest, TheAllianceSendsResources) {
  auto& alert = object.Add<TradeResourcesAlert>();
  alert.Building = building;
  object.SetActive(true);
  ASSERT_TRUE(Until([&] { return *alert.CanActivate; }));
  EXPECT_EQ(alert.TotalResources, 165);
  const int stone = Me().GetResourceCurrentAmount(Resources::Stone);
  EXPECT_TRUE(alert.Activate());
  EXPECT_TRUE(Until([&] { return !*alert.IsActivating; }));
  // The stock may grow by itself while the alert is busy, so the 45 from the alliance are the
  // least that must have been added.
  EXPECT_GE(Me().GetResourceCurrentAmount(Resources::Stone), stone + 45);
  EXPECT_EQ(alert.TotalResources, 0);
}

/// The player has not been told yet.
TEST_F(BuildingAlertTest, TheForgeHasMadeSomething) {
  EXPECT_EQ(Load("s_gui"), "");
  auto& alert = object.Add<CraftingAlert>();
  auto& notification = object.Add<CraftingNotification>();
  alert.Building = building;
  object.SetActive(true);
  EXPECT_TRUE(notification.CraftingAvailable);
  EXPECT_FALSE(alert.CanActivate);
  server.Push(Server::UpdateInterstitialState{
      .added = {{.id = "made",
                 .type = InterstitialTypes::CraftingComplete,
                 .craftingData = Server::CraftingInterstitialData{.equipmentIds = {"new"}}}}});
  // The news names a piece by its id. The alert waits until the piece itself is among the
  // equipment, whichever of the two messages comes first here.
  EXPECT_FALSE(alert.CanActivate) << "the piece is not here yet";
  server.Push(Server::UpdateEquipmentState{
      .equipmentAdded = {{.equipmentId = "new",
                          .level = 1,
                          .type = EquipmentState::Instance->HeroEquipment["helm"]->Type}}});
  EXPECT_TRUE(alert.CanActivate);
  // The notification invites the player to craft, so it gives way when the alert has something
  // finished to show.
  EXPECT_FALSE(notification.CraftingAvailable);
}

TEST_F(BuildingAlertTest, CountsWhatThePlayerCanDoToHisSubjects) {
  auto& notification = object.Add<DungeonNotification>();
  object.SetActive(true);
  EXPECT_TRUE(Until([&] { return notification.NumPlayerActions > 0; }));
}

TEST_F(BuildingAlertTest, CountsTheCommandersThatThePlayerCouldHire) {
  auto& notification = object.Add<CommanderNotification>();
  object.SetActive(true);
  const int affordable = CardInventoryState::Instance->NumAffordableCommanders();
  EXPECT_GT(affordable, 0);
  EXPECT_EQ(notification.NumAffordableCommanders, affordable);
  notification.ActivateCooldown();
  EXPECT_EQ(notification.NumAffordableCommanders, 0);
  Skip(kCooldown);
  // Started again just as the first cooldown has run out on the clock, so the number stays at zero
  // for another full period.
  notification.ActivateCooldown();
  EXPECT_EQ(notification.NumAffordableCommanders, 0);
  // Switching the marker off and on must not end the cooldown early.
  object.SetActive(false);  // the player looks at something else
  object.SetActive(true);
  EXPECT_EQ(notification.NumAffordableCommanders, 0);
  // 201 frames of 0.1 seconds are 20.1 seconds, one frame beyond the cooldown of 20.
  Frames(10 * kCooldown + 1, 0.1);
  EXPECT_EQ(notification.NumAffordableCommanders, affordable);
  // This resource works against the number: with 100000 of it the count falls to zero instead of
  // rising.
  server.Push(Server::UpdatePlayerResources{
      .resources = {{.type = Resources::CommanderPoints, .amount = 100000, .lastUpdate = In(0)}}});
  EXPECT_TRUE(Until([&] { return notification.NumAffordableCommanders == 0; })) << "none is left";
}

}  // namespace
