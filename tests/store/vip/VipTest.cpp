// The player's VIP membership, by touches.
#include "definitions/ResourceDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "enums/QuestSets.h"
#include "enums/Resources.h"
#include "model/GivenOnceTest.h"
#include "model/player/VipState.h"
#include "model/quests/QuestSetRules.h"
#include "model/store/StoreDialogParameters.h"
#include "protocol/Resources.h"
#include "protocol/Vip.h"
#include "store/vip/VipProtectionDialog.h"
#include "store/vip/VipRewardsDialog.h"
#include "ui/scrolling/ScrollRectSnap.h"
#include "views/spending/ConsumeMultipleDialog.h"
#include "views/store/ItemUse.h"

namespace {

using enum GuiPageIdentifier;

// Each test starts on the VIP page. Messages pushed through the server set the membership's state,
// and presses on the page's buttons do the rest.
class VipTest : public PagesTest {
 protected:
  VipTest() { OpenPage(s_menu_vip); }
  static int Stock(Resources type) { return PlayerState::StockOf(type); }
};

TEST_F(VipTest, ItemsRaiseTheLevelAndItsRewardsShowAtOnce) {
  const ScrollRectSnap& levels = The<ScrollRectSnap>("levels");
  // The row rests on the level after the current one, so it stands at page 1 here and must move to
  // page 2 once level 2 is reached.
  EXPECT_TRUE(Until([&] { return levels.CurrentPage == 1; })) << "the next one";
  const int gold = Stock(Resources::Gold), seals = Stock(Resources::VipXp1);
  Press("raise");
  ASSERT_TRUE(Shows(s_dialog_vipxp));
  Press("use");
  ASSERT_TRUE(Shows(s_dialog_consume_multiple));
  // The dialog starts with one item and this makes it two, which is why the stock falls by 2
  // below.
  Press("plus");
  Press("consume/use");

  ASSERT_TRUE(Shows(s_dialog_vip_rewards));
  const VipRewardsDialog& risen = The<VipRewardsDialog>("risen");
  EXPECT_EQ(risen.NewLevel, 2);
  // Reaching level 2 brings a day of membership and 40 gold, and both must be in place as soon as
  // the dialog shows.
  EXPECT_EQ(*risen.TimeAdded, TimeSpan::FromDays(1));
  EXPECT_EQ(Me().VipState->XpLevel, 2);
  EXPECT_EQ(Stock(Resources::VipXp1), seals - 2);
  EXPECT_EQ(Stock(Resources::Gold), gold + 40);
  Press("risen/ok");
  EXPECT_TRUE(Until([&] { return levels.CurrentPage == 2; }));
}

TEST_F(VipTest, NoMorePointsAreUsedThanTheHighestLevelTakes) {
  // Ninety items are far more than needed, so it is the level and not the stock that limits the
  // count.
  server.Push(Server::UpdatePlayerResources{.resources = {{Resources::VipXp1, 90}}});
  const auto reach = [this](int level, int xp) {
    server.Push(Server::UpdateVipState{.vipState = Server::VipState{.xp = xp, .xpLevel = level}});
  };
  reach(4, 1890);  // 110 are missing, and each gives 50
  Press("raise");
  ASSERT_TRUE(Shows(s_dialog_vipxp));
  Press("use");
  ASSERT_TRUE(Shows(s_dialog_consume_multiple));
  // Four presses would lead from 1 to 5. As 110 / 50 is 2.2, two items fall short and three are
  // enough, so the count must stop at 3.
  for (int i = 0; i < 4; ++i) Press("plus");
  const auto& dialog = The<ConsumeMultipleDialog>("consume");
  EXPECT_EQ(dialog.CurrentCount, 3);
  EXPECT_EQ(dialog.ProjectedVipLevel->get()->level, 5);
  EXPECT_EQ(*dialog.ProjectedVipRest, "This is the highest level.");
  DialogSystem::CloseAllPages();

  // At the highest level nothing is left to gain, so choosing the item must explain this and not
  // offer to use it.
  reach(5, 0);
  ItemUse::Choose(Resources::VipXp1);
  EXPECT_TRUE(Shows(s_dialog_general_info)) << "nothing would come of it";
}

TEST_F(VipTest, TheMembershipEndsByItself) {
  server.Push(
      Server::UpdateVipState{.vipState = Server::VipState{.endDate = In(60), .xpLevel = 2}});
  Frames(15, 0.1);
  EXPECT_TRUE(QuestSetRules::AllowedToCollect(QuestSets::Vip));
  int told = 0;
  // Added only after the membership has begun, so it counts just what the end sets off. The frames
  // that follow the end must not raise the count above 1.
  PlayerState::_onVipStateUpdated += {kNoOwner, [&](const Ref<VipState>&, bool) { ++told; }};
  // Together with the frames that have already run, this passes the end 60 seconds after the push.
  // No message from the server announces it.
  Skip(60);  // the device sleeps
  Frames(15, 0.1);
  EXPECT_FALSE(QuestSetRules::AllowedToCollect(QuestSets::Vip));
  EXPECT_EQ(told, 1);
}

TEST_F(VipTest, WhoIsVipForTheFirstTimeGetsToTheLevels) {
  Press("prolong");
  Press("use");
  Press("consume/use");
  ASSERT_TRUE(Shows(s_dialog_vip_firsttime));
  Press("first_time/levels");
  // The dialog that sold the membership must be gone along with the greeting, or it would cover
  // the levels.
  EXPECT_TRUE(Shows(None)) << "what sells the membership lies over them";
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), s_menu_vip);
}

TEST_F(VipTest, WhatTheServerRefusesIsNotUsedUp) {
  world.game.Refuse<Server::RequestVipTimeExtension>();
  // The refusal is held back too, so the time between the request and its answer can be observed.
  world.game.Hold<Server::RequestVipTimeExtension>();
  Press("prolong");
  const Resources day = Resources(CRCUtils::GenerateInt("VipDay"));
  const int before = Stock(day);
  Press("use");
  Press("consume/use");
  // The client takes the item off the stock before the server has answered. After the release the
  // refusal must give it back and leave the player without membership.
  ASSERT_TRUE(Until([&] { return Stock(day) == before - 1; }));
  world.game.Release();
  EXPECT_TRUE(Until([&] { return Stock(day) == before; }));
  EXPECT_FALSE(Me().IsVip);
}

TEST_F(VipTest, WhatIsNotSoldHasNoButtonForIt) {
  constexpr auto kDay = Resources(CRCUtils::GenerateInt("VipDay"));
  // With none in stock, buying is the only way to get a day, so the button depends on the
  // purchasable flag alone.
  server.Push(Server::UpdatePlayerResources{.resources = {{.type = kDay, .amount = 0}}});
  for (bool isSold : {true, false}) {
    // Changed before the dialog opens, and the dialog is closed after each round, so it has to
    // read the flag anew.
    for (const auto& [type, item] : GameDefinitions::Resources) item->purchasable = isSold;
    Press("prolong");
    ASSERT_TRUE(Shows(s_dialog_vip_buy_time));
    Frames(10, 0.05);
    EXPECT_EQ(bool(Usable("buy")), isSold);
    DialogSystem::CloseCurrentPage();
    ASSERT_TRUE(Shows(None));
  }
}

TEST_F(VipTest, RewardsOfSeveralLevelsAreAddedUp) {
  // Going from level 1 to 3 passes two levels: 2 with one day and 40 gold, then 3 with two days
  // and 60 gold.
  DialogSystem::ShowPage(
      {s_dialog_vip_rewards, VipRewardsParameters{.NewLevel = 3, .OldLevel = 1}});
  ASSERT_TRUE(Shows(s_dialog_vip_rewards));
  const VipRewardsDialog& risen = The<VipRewardsDialog>("risen");
  EXPECT_EQ(*risen.TimeAdded, TimeSpan::FromDays(3));
  std::vector<int> gold;
  for (const EffectDefinition& reward : *risen.Rewards) {
    if (reward.resourceType == Resources::Gold) gold.push_back(reward.delta);
  }
  // Exactly one entry of 100 may be left; two separate entries of 40 and 60 would fail.
  EXPECT_THAT(gold, testing::ElementsAre(40 + 60));
}

TEST_F(VipTest, AnAbsenceIsCountedInDaysOnceItIsLonger) {
  const DateTime now = DateTime::Of(2030, 6, 20, 10, 0, 0, DateTime::Kind::Utc);
  // Measured against 10:00 on the 20th. A login at 8:00 on the 19th is 26 hours ago and stays in
  // hours. One at 23:00 on the 17th is 59 hours ago but counts as three days, the distance between
  // the dates.
  const struct {
    DateTime login;
    TimeSpan absence;
  } cases[] = {{DateTime::Of(2030, 6, 19, 8), TimeSpan::FromHours(26)},
               {DateTime::Of(2030, 6, 17, 23), TimeSpan::FromDays(3)}};
  for (const auto& [login, absence] : cases) {
    // Moves the device's clock by as much as the server time is away from the wanted moment, so
    // the server time lands on it whatever the offset between the two clocks. Each round repeats
    // this because time has passed since.
    DateTime::SetUtcNow(DateTime::UtcNow() + (now - ServerTime::CurrentTime()));
    server.Push(Server::UpdateVipState{
        .vipState = Server::VipState{.lastLoginDate = TimeUtils::ToUnixTime(login),
                                     .loginChainProtection = 1}});
    ASSERT_TRUE(Shows(s_dialog_vip_protection));
    const TimeSpan shown = The<VipProtectionDialog>("protection").TimeSinceLastLogin;
    // The five minutes leave room for the time that runs while the dialog opens.
    EXPECT_LT(std::abs((shown - absence).TotalMinutes()), 5) << absence.TotalHours();
    DialogSystem::CloseCurrentPage();
    ASSERT_TRUE(Shows(None));
  }
}

TEST_F(GivenOnceTest, WhatMakesTheStatusLonger) {
  Get(Item("VipDay"), 9);
  // Opens the page itself, so it can be run again from wherever the run before has ended. The nine
  // items got above leave enough for the repeated uses.
  const auto use = [this] {
    OpenPage(GuiPageIdentifier::s_menu_vip);
    Press("prolong");
    PressIfLet("use");
    PressIfLet("consume/use");
  };
  GiveTwice<Server::RequestVipTimeExtension>(use);
  GiveAgain<Server::RequestVipTimeExtension>(use);
}

}  // namespace
