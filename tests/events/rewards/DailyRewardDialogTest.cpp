// The pages that present what the player gets for being there.
#include "events/rewards/DailyRewardDialog.h"

#include "enums/DailyRewards.h"
#include "events/rewards/DailyRewardView.h"
#include "events/rewards/LoginBonusDialog.h"
#include "model/MapPageTest.h"
#include "model/rewards/DailyRewardState.h"
#include "protocol/Rewards.h"
#include "ui/scrolling/ScrollRectSnap.h"

namespace {

using enum DailyRewards;
using Update = Server::UpdateDailyRewards;

class DailyRewardDialogTest : public MapPageTest {
 protected:
  DailyRewardDialogTest() { SessionEvents::_onShutdown(); }  // without what the world gave
};

TEST_F(DailyRewardDialogTest, TheLoginBonusScrollsToThePlayersDay) {
  // A row is 100 high, as is the view it scrolls in, so one page of the snap is one day. The
  // prefab has to be written before the scene that names it as its template is loaded.
  WriteContent("templates/reward_row.json", R"({"name": "row", "rect": {"height": 100},
    "components": {"DailyRewardView": {}, "LayoutElement": {"preferredHeight": 100}}})");
  WriteContent("scenes/example_bonus.json", R"({"objects": [{"name": "canvas", "rect": {},
    "components": {"Canvas": {}, "GuiPage": {}}, "children": [
      {"name": "bonus", "rect": {"width": 200, "height": 100}, "components": {
         "LoginBonusDialog": {}, "ScrollView": {"content": "rows"}, "ScrollRectSnap": {},
         "DailyRewardListView": {"ViewPrefab": {"template": "reward_row"}, "scrollRectSnap": "bonus"},
         "SimpleBinder": {"Source": "LoginBonusDialog.Rewards",
                          "Target": "DailyRewardListView.SetItems"}},
       "children": [{"name": "rows", "rect": {"left": 0, "right": 0, "top": 0, "height": 0,
         "pivot": [0.5, 1]}, "components": {"VerticalLayout": {"fitHeight": true}}}]}]}]})");
  ASSERT_EQ(Load("example_bonus"), "");
  server.Push(Update{.rewards = {{Day2LoginReward}}});
  Frames(60);
  // The player has only one reward, yet the dialog lists all seven days.
  EXPECT_EQ(The<LoginBonusDialog>("bonus").Rewards->size(), 7u);
  const ScrollRectSnap& snap = The<ScrollRectSnap>("bonus");
  // Pages count from 0, as the names of the days do: Day2LoginReward is the third row and so page
  // 2.
  EXPECT_EQ(snap.CurrentPage, 2);
  // The new day comes and the old one goes in a single message, so the list never passes through a
  // state without a reward.
  server.Push(Update{.rewards = {{Day4LoginReward}}, .removedRewards = {Day2LoginReward}});
  Frames(60);
  EXPECT_EQ(snap.CurrentPage, 4);
  server.Push(Update{.removedRewards = {Day4LoginReward}});
  Frames(60);
  EXPECT_EQ(snap.CurrentPage, 4);  // nothing is collected, so it stays
}

TEST_F(DailyRewardDialogTest, ARewardsDialogClosesOnceThePlayerHasItAndNoOtherDoes) {
  // The scene bears the name of the page's identifier, under which ShowPage finds it.
  WriteContent("scenes/s_dialog_daily_reward.json", R"({"objects": [{"name": "reward", "rect": {},
    "components": {"Canvas": {}, "CanvasGroup": {}, "GuiPage": {"sortOrder": "Dialog"},
                   "DailyRewardDialog": {}}}]})");
  WritePage("s_dialog_vip_rewards", "Dialog");
  constexpr auto kOwn = GuiPageIdentifier::s_dialog_daily_reward,
                 kOther = GuiPageIdentifier::s_dialog_vip_rewards;
  // Answers a claim without taking the reward away, so that the same reward can be claimed again
  // in each of the cases below.
  world.game.On<Server::ClaimDailyReward>([](auto&, const auto&) {});
  server.Push(Update{.rewards = {{CityReward, 0, true}}});
  const Ref<DailyReward> reward = DailyRewardState::Instance->Rewards[CityReward];
  DailyRewardView& view = SceneObject::New("row").Add<DailyRewardView>();
  view.SetItem(reward);
  // Starts a claim without waiting for its answer, so each case can change the open dialogs in
  // between. The former claim has to be finished first, and Collected is reset because isAnswered
  // would otherwise be true at once.
  auto claim = [&] {
    EXPECT_TRUE(Until([&] { return !reward->NetworkBusy; }));
    reward->Collected = false;
    view.ClaimReward();
  };
  // Runs a frame before each look, so that the client can work on the answer while WaitUntil
  // polls.
  auto isAnswered = [&] {
    Frames(1);
    return reward->Collected;
  };

  view.ShowRewardDialog();
  ASSERT_TRUE(Shown<DailyRewardDialogParameters>(kOwn));
  const DailyRewardDialog& dialog = The<DailyRewardDialog>("reward");
  EXPECT_EQ(*dialog.Reward, reward);
  claim();
  EXPECT_TRUE(TestServer::WaitUntil(isAnswered));
  EXPECT_TRUE(DialogSystem::Empty());

  view.ShowRewardDialog();
  Shown<DailyRewardDialogParameters>(kOwn);
  claim();
  // The other dialog now covers the reward's own while the answer is under way, so the own one has
  // to be removed from beneath it.
  DialogSystem::ShowPage({kOther});
  EXPECT_TRUE(TestServer::WaitUntil(isAnswered));
  EXPECT_FALSE(DialogSystem::PageIsOpen(kOwn)) << "it would come back with what he has already";
  DialogSystem::CloseCurrentPage();

  view.ShowRewardDialog();
  Shown<DailyRewardDialogParameters>(kOwn);
  claim();
  // Here the player has closed the dialog himself before the answer comes. Closing whatever is on
  // top would then hit the wrong dialog.
  DialogSystem::CloseCurrentPage();
  DialogSystem::ShowPage({kOther});
  EXPECT_TRUE(TestServer::WaitUntil(isAnswered));
  EXPECT_TRUE(DialogSystem::PageIsOpen(kOther));
  DialogSystem::CloseCurrentPage();

  server.Push(Update{.rewards = {{GlobalDailyReward, 0, true}}});
  view.ShowRewardDialog();
  Shown<DailyRewardDialogParameters>(kOwn);
  claim();
  DialogSystem::CloseCurrentPage();
  // The same page is open again, but for GlobalDailyReward, while the answer concerns CityReward.
  // Comparing only the page's identifier would close it wrongly.
  DialogSystem::ShowPage({kOwn, DailyRewardDialogParameters{GlobalDailyReward}});
  EXPECT_TRUE(TestServer::WaitUntil(isAnswered));
  EXPECT_TRUE(DialogSystem::PageIsOpen(kOwn)) << "another reward's";
  DialogSystem::CloseCurrentPage();

  DialogSystem::ShowPage({kOwn, DailyRewardDialogParameters{CityReward}});
  Shown<DailyRewardDialogParameters>(kOwn);
  // The dialog must not hold on to a reward that the player has lost while it is open; its Reward
  // becomes empty.
  server.Push(Update{.removedRewards = {CityReward}});
  EXPECT_FALSE(*The<DailyRewardDialog>("reward").Reward);

  // Another reward in the dialog that is open.
  server.Push(Update{.rewards = {{GlobalDailyReward}}});
  DialogSystem::ShowPage({kOwn, DailyRewardDialogParameters{GlobalDailyReward}});
  Frames(5);
  EXPECT_EQ(*The<DailyRewardDialog>("reward").Reward,
            DailyRewardState::Instance->Rewards[GlobalDailyReward]);
}

}  // namespace
