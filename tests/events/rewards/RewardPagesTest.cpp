// What players are given, taken by touches.
#include "engine/widgets/Text.h"
#include "enums/DailyRewards.h"
#include "enums/Resources.h"
#include "events/gifts/GiftInboxPage.h"
#include "events/rewards/DailyRewardView.h"
#include "model/gifts/GiftState.h"
#include "model/notifications/NotificationState.h"
#include "model/rewards/DailyRewardState.h"
#include "model/store/SpendGate.h"
#include "protocol/Resources.h"
#include "session/SessionTest.h"
#include "ui/settings/GraphicsSettingManager.h"
#include "views/NotificationIcon.h"

namespace {

class RewardPagesTest : public SessionTest {
 protected:
  void Enter() {
    Start();
    ASSERT_TRUE(EntersGame());
  }
  static bool IsOpen(Page dialog) { return DialogSystem::CurrentlyOpenPage() == dialog; }
};

TEST_F(RewardPagesTest, GiftsAreClaimedPageByPage) {
  Enter();
  ASSERT_TRUE(Until([] { return bool(UsableWidget("gifts")); }));
  // Four gifts are there at first, as the counts below show: 4, then 3 after the claim, then 2
  // after the discard. The icon leaves out the old one.
  EXPECT_EQ(The<NotificationIcon>("gifts").UnseenNotificationCount, 3) << "one is too old";
  TapOnceThere("gifts");
  ASSERT_TRUE(Reaches(Page::s_menu_player_inventory));
  Frames(20, 0.05);
  // The claim buttons share one name, so the first visible one is renamed to give the tap a single
  // target.
  Search("claim", SceneObject::Inactive::Skipped)->name = "first";  // that is not too old
  TapOnceThere("first");
  EXPECT_TRUE(Until([] { return GiftState::Instance->Gifts.size() == 3; }));
  TapOnceThere("discard_old");
  EXPECT_TRUE(Until([] { return GiftState::Instance->Gifts.size() == 2; }));
  EXPECT_FALSE(Search("discard_old", SceneObject::Inactive::Skipped));

  auto& page = The<GiftInboxPage>("inventory");
  page.giftsPerPage = 1;
  // Turning the pages brings the new size into effect: two gifts at one each make two pages, and
  // the second is shown.
  page.PreviousPage();
  page.NextPage();
  EXPECT_EQ(page.PageCount, 2);
  EXPECT_EQ(*The<Text>("footer/position").text, "2 / 2");
  EXPECT_EQ(page.CurrentPageGifts.Value().front(), GiftState::Instance->SortedGifts.back());
  // Pages count from 1, and next on the last one wraps round to the first.
  page.NextPage();
  EXPECT_EQ(page.CurrentPage, 1);
  // Wraps back from page 1 to page 2. Claiming a gift there leaves a single page, so the current
  // page has to drop to 1.
  page.PreviousPage();
  GiftState::Instance->ClaimGift(GiftState::Instance->SortedGifts.front());
  EXPECT_TRUE(Until([] { return GiftState::Instance->Gifts.size() == 1; }));
  EXPECT_EQ(page.CurrentPage, 1);
}

TEST_F(RewardPagesTest, TheBonusOfTheDayIsTakenOnce) {
  Enter();
  ASSERT_TRUE(Until([] { return bool(UsableWidget("reward_link")); }));
  const auto rewards = Scenes::FindAll<DailyRewardView>(SceneObject::Inactive::Skipped);
  EXPECT_EQ(rewards.size(), 3u) << "all that the player has";
  // A day above 0 tells the login bonus from the other rewards; naming its row makes it a target
  // for the tap.
  for (const auto& reward : rewards) {
    if (reward->Day > 0) reward->Object().name = "bonus";
  }
  TapOnceThere("bonus");
  ASSERT_TRUE(Until([] { return IsOpen(Page::s_dialog_login_bonus); }));
  // The one card that can be collected is today's. It gets a name of its own because the cards of
  // all days are built alike.
  const auto today = The<DailyRewardListView>("days").FindView(
      [](const DailyRewardView& view) { return *view.CanCollect; });
  today->Object().name = "today";
  const auto isOver = [] { return bool(Search("tomorrow", SceneObject::Inactive::Skipped)); };
  EXPECT_FALSE(isOver()) << "today's still waits";
  const Handle<SceneObject> gives = today->Object().Find("gives");
  EXPECT_EQ(*gives->Find("value")->Get<Text>()->text, "3") << "hourglasses";
  TapOnceThere("today/card");
  // Once today's bonus is taken the server gives the next day's, and the dialog closes by itself.
  // It is then opened again to see that tomorrow is announced.
  EXPECT_TRUE(Until(
      [] { return bool(DailyRewardState::Instance->Rewards[DailyRewards::Day2LoginReward]); }));
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  DialogSystem::ShowPage({Page::s_dialog_login_bonus});
  EXPECT_TRUE(Until(isOver));
}

TEST_F(RewardPagesTest, GoldIsSpentAfterAQuestionUntilThePlayerWantsNoMore) {
  Enter();
  int paid = 0, cancelled = 0;
  auto spend = [&](std::vector<ResourceAmount> costs) {
    SpendGate::CanAffordOrPromptForGold(costs, "A horn", {kNoOwner, [&] { ++paid; }},
                                        {kNoOwner, [&] { ++cancelled; }});
  };
  // Gold of 0 needs no question, so the callback runs at once. With 5 gold the count stays at 1
  // until the player agrees.
  spend({{Resources::Wood, 10}, ResourceAmount::Gold(0)});
  EXPECT_EQ(paid, 1);
  spend({{Resources::Wood, 10}, ResourceAmount::Gold(5)});
  EXPECT_EQ(paid, 1);
  // Tapped before ok, this switches the warning off for good, which is why the next 5 gold are
  // paid without a dialog.
  TapOnceThere("question/again");
  TapOnceThere("question/ok");
  EXPECT_TRUE(Until([&] { return paid == 2 && DialogSystem::Empty(); }));
  EXPECT_FALSE(GraphicsSettingManager::Instance->EnableGoldPurchaseWarning);
  spend({ResourceAmount::Gold(5)});
  EXPECT_EQ(paid, 3);

  // More than the player has: this dialog comes even though the warning is off, and cancelling
  // calls the second callback, not the first.
  spend({ResourceAmount::Gold(1'000'000)});
  EXPECT_TRUE(Until([] { return IsOpen(Page::s_dialog_cannot_afford); }));
  TapOnceThere("lacking/cancel");
  EXPECT_TRUE(Until([&] { return cancelled == 1; }));
  EXPECT_EQ(paid, 3);

  spend({ResourceAmount::Gold(1'000'000)});
  EXPECT_TRUE(Until([] { return IsOpen(Page::s_dialog_cannot_afford); }));
  // The balance now equals the price exactly, which is enough for the dialog to close without a
  // touch.
  world.game.Tell(
      Server::UpdatePlayerResources{.resources = {{.type = Resources::Gold, .amount = 1'000'000}}});
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); })) << "he has it";
}

}  // namespace
