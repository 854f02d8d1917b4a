/*
 * Checks that a list of reward rows follows the rewards the server reports, in order and content.
 * The fixture builds the list by hand; each test then pushes definitions and updates, and reads
 * the rows the list has filled in by itself.
 */
#include "events/rewards/DailyRewardView.h"

#include "enums/DailyRewards.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "protocol/Definitions.h"
#include "protocol/Rewards.h"

namespace {

using enum DailyRewards;
using testing::ElementsAre;

class DailyRewardViewTest : public StateTest {
 protected:
  DailyRewardViewTest() {
    SessionEvents::_onShutdown();  // without what the world gave at the login
    SceneObject& row = SceneObject::New("row");
    SceneObject& object = SceneObject::New("list");
    // The object stays inactive until prefab and AutoPopulate are set, so the list finds both in
    // place when it is switched on.
    object.SetActive(false);
    list = &object.Add<DailyRewardListView>();
    list->ViewPrefab = &row.Add<DailyRewardView>();
    list->AutoPopulate = true;
    object.SetActive(true);
  }
  std::vector<int> Days() const {
    std::vector<int> days;
    for (const DailyRewardView& view : list->Views()) days.push_back(view.Day);
    return days;
  }
  Handle<DailyRewardListView> list;
};

TEST_F(DailyRewardViewTest, TheListFollowsWhatThePlayerHas) {
  // Both messages name the later day first, while the rows are expected as 1, 2: they are ordered
  // by day, not by arrival.
  server.Push(Server::UpdateGameDefinitions{
      .dailyRewards = {{.rewardType = Day1LoginReward, .rewards = {{Resources::Wood, 5}}, .day = 2},
                       {.rewardType = Day0LoginReward, .day = 1}}});
  server.Push(Server::UpdateDailyRewards{
      .rewards = {{Day1LoginReward, In(0.001)}, {Day0LoginReward, In(0), true}}});
  EXPECT_THAT(Days(), ElementsAre(1, 2));
  const DailyRewardView& first = *list->Views().begin();
  // The first row can be collected and needs no timer; the second is still to come, so it counts
  // down.
  EXPECT_TRUE(first.CanCollect);
  EXPECT_FALSE(first.ShowTimer);
  const DailyRewardView& second = *++list->Views().begin();
  EXPECT_TRUE(second.ShowTimer);
  EXPECT_THAT(*second.RewardResources, ElementsAre(ResourceAmount(Resources::Wood, 5)));

  server.Push(Server::UpdateDailyRewards{.removedRewards = {Day0LoginReward}});
  EXPECT_THAT(Days(), ElementsAre(2));
}

}  // namespace
