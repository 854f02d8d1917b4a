/*
 * Pushes daily rewards to the client and checks the rewards it holds, the row of login days, the
 * tutorials tied to them and the claims. A push changes known rewards in place, adds new ones and
 * removes those it names. It may also start a tutorial, but only one, and only once the login is
 * through; a claim that worked starts another, and removing a reward ends both of its tutorials.
 * The hooks write starts and ends into one list, so that their order is checked.
 */
#include "model/rewards/DailyRewardState.h"

#include "engine/values/EnumInfo.h"
#include "enums/DailyRewards.h"
#include "enums/FTUETypes.h"
#include "model/StateTest.h"
#include "protocol/Definitions.h"
#include "protocol/Rewards.h"
#include "ui/pages/TutorialFacts.h"

namespace {

using enum DailyRewards;
using testing::ElementsAre;
using testing::IsEmpty;
using Update = Server::UpdateDailyRewards;

// Has no definition, so a reward of this type is left out.
constexpr auto kUndefined = DailyRewards(77);

class DailyRewardStateTest : public StateTest {
 protected:
  // The shutdown comes first, or it would undo the entry into the game. The days are defined out
  // of order on purpose, because LoginBonus has to sort them.
  DailyRewardStateTest() {
    SessionEvents::_onShutdown();  // without what the world gave at the login
    EnterGame();
    // The login bonus has more days in this world.
    server.Push(Server::UpdateGameDefinitions{
        .dailyRewards = {{.rewardType = Day2LoginReward, .day = 3},
                         {.rewardType = Day0LoginReward,
                          .fTUETypesOnActivate = FTUETypes::Intro,
                          .fTUETypesOnClaim = FTUETypes::ArkTutorial,
                          .day = 1},
                         {.rewardType = CityReward, .fTUETypesOnActivate = FTUETypes::UnitTutorial},
                         {.rewardType = Day1LoginReward, .day = 2}}});
    // Notes each attempt, also one that is turned down; returning false tells the caller that this
    // tutorial didn't start.
    TutorialFacts::Start = {kNoOwner, [this](FTUETypes type) {
                              tutorials.push_back(EnumName(type));
                              return type != refused;
                            }};
    TutorialFacts::End = {kNoOwner,
                          [this](FTUETypes type) { tutorials.push_back("end " + EnumName(type)); }};
  }
  // The player has to be there before the game counts as entered, or waiting tutorials don't
  // begin.
  void EnterGame() {
    PushMe([](Server::Player&) {});
    SessionEvents::_onGameEntered();
  }
  static DailyRewardState& State() { return *DailyRewardState::Instance; }
  /// Of the login bonus: its days, with a mark for those that count as collected.
  static std::vector<std::string> Days() {
    std::vector<std::string> days;
    for (const Ref<DailyReward>& reward : State().LoginBonus()) {
      days.push_back(std::to_string(reward->Day()) + (reward->Collected ? "+" : ""));
    }
    return days;
  }
  std::vector<std::string> tutorials;
  FTUETypes refused{};
};

TEST_F(DailyRewardStateTest, RewardsComeChangeAndGo) {
  server.Push(Update{.rewards = {{Day1LoginReward, In(60), true}, {kUndefined}, {CityReward}}});
  const Ref<DailyReward> reward = State().Rewards[Day1LoginReward];
  EXPECT_TRUE(reward->CanCollect);
  // The server's message has no such mark, so the next push must leave it as it is while it
  // changes the end time and CanCollect.
  reward->Collected = true;
  server.Push(Update{.rewards = {{Day1LoginReward, In(3600), false}},
                     .removedRewards = {kUndefined, GlobalDailyReward}});
  // The same object goes on, so whoever holds a reference sees the new values.
  EXPECT_EQ(State().Rewards[Day1LoginReward], reward);
  EXPECT_FALSE(reward->CanCollect);
  EXPECT_TRUE(reward->Collected);
  EXPECT_EQ(reward->EndTime, In(3600));
  // The undefined reward is missing, and the city reward without an end time stands before the one
  // that ends in an hour.
  EXPECT_THAT(State().SortedRewards(), ElementsAre(State().Rewards[CityReward], reward));
  SessionEvents::_onShutdown();
  EXPECT_TRUE(State().Rewards.empty());
}

TEST_F(DailyRewardStateTest, TheLoginBonusShowsAllDays) {
  // All days are listed although the player holds no reward.
  EXPECT_THAT(Days(), ElementsAre("1", "2", "3", "4", "5", "6", "7"));
  server.Push(Update{.rewards = {{Day2LoginReward}, {CityReward}}});
  // The marks follow from the day that the player holds: with day 3 at hand, days 1 and 2 must
  // have been collected.
  EXPECT_THAT(Days(), ElementsAre("1+", "2+", "3", "4", "5", "6", "7"));
  server.Push(Update{.rewards = {{Day0LoginReward}}, .removedRewards = {Day2LoginReward}});
  // Back at day 1 the marks go away again, so a new round starts clean.
  EXPECT_THAT(Days(), ElementsAre("1", "2", "3", "4", "5", "6", "7"));
}

TEST_F(DailyRewardStateTest, OneTutorialStartsWithAPushAndEndsWithItsReward) {
  server.Push(Update{.rewards = {{Day1LoginReward}, {Day0LoginReward}, {CityReward}}});
  // The first reward has no tutorial and the second has Intro. The third one's isn't even tried,
  // since one has started.
  EXPECT_THAT(tutorials, ElementsAre("Intro"));
  tutorials.clear();
  // When Intro is turned down, the search goes on to the next reward with a tutorial.
  refused = FTUETypes::Intro;
  server.Push(Update{.rewards = {{Day0LoginReward}, {CityReward}}});
  EXPECT_THAT(tutorials, ElementsAre("Intro", "UnitTutorial"));
  tutorials.clear();
  // Day0LoginReward is named twice but ends its tutorials once, the one for its activation before
  // the one for its claim.
  server.Push(Update{.removedRewards = {Day0LoginReward, Day0LoginReward, Day1LoginReward}});
  EXPECT_THAT(tutorials, ElementsAre("end Intro", "end ArkTutorial"));
}

/// One that began before would end with the login, while the server takes the player for led.
TEST_F(DailyRewardStateTest, ATutorialWaitsUntilTheLoginIsThrough) {
  SessionEvents::_onShutdown();
  server.Push(Update{.rewards = {{Day0LoginReward}, {CityReward}}});
  SessionEvents::_onGameEntered();  // to make a player
  Frames(2);
  EXPECT_THAT(tutorials, IsEmpty());
  // The rewards came before this login and aren't sent again; the state has to remember that a
  // tutorial is due.
  EnterGame();
  Frames(2);
  EXPECT_THAT(tutorials, ElementsAre("Intro"));

  // After a break of the line the server tells what is new, also what has gone.
  tutorials.clear();
  GameServer4X::Connection()->LoginComplete = false;
  server.Push(Update{.rewards = {{Day0LoginReward}, {CityReward}}});
  // An end isn't held back by the open login, only a start is.
  server.Push(Update{.removedRewards = {Day0LoginReward}});
  EXPECT_THAT(tutorials, ElementsAre("end Intro", "end ArkTutorial"));
  GameServer4X::Connection()->LoginComplete = true;
  Frames(2);
  // Intro is no longer a candidate since its reward has gone, so the city's tutorial takes the
  // turn.
  EXPECT_EQ(tutorials.back(), "UnitTutorial");
}

TEST_F(DailyRewardStateTest, OnlyAClaimThatWorkedCounts) {
  server.Push(Update{.rewards = {{Day0LoginReward, 0, true}}});
  const Ref<DailyReward> reward = State().Rewards[Day0LoginReward];
  // The push has already started Intro, which would disturb the checks below.
  tutorials.clear();
  std::vector<int> heard;
  // Claims twice while the first request is still open. The second press must be ignored: the
  // three rounds with two presses each leave three statuses in the list.
  auto claim = [&](const std::function<void()>& answer) {
    const std::size_t before = heard.size();
    for (int press = 0; press < 2; ++press) {
      State().ClaimReward(Day0LoginReward,
                          {kNoOwner, [&](int status) { heard.push_back(status); }});
    }
    // Checked before any frame runs, so the busy mark has to be set by the call itself.
    EXPECT_TRUE(reward->NetworkBusy);
    EXPECT_EQ(State().Status(), StateStatus::Requesting);
    answer();
    EXPECT_TRUE(Until([&] { return heard.size() > before; }));
    EXPECT_EQ(State().Status(), StateStatus::Idle);
    // The mark may go off a little later than the answer is heard, hence another wait.
    EXPECT_TRUE(Until([&] { return !reward->NetworkBusy; }));
  };
  world.game.Refuse<Server::ClaimDailyReward>();
  claim([&] { EXPECT_EQ(server.Next<Server::ClaimDailyReward>().rewardType, Day0LoginReward); });
  EXPECT_FALSE(reward->Collected);
  EXPECT_THAT(tutorials, IsEmpty());
  // A handler that does nothing is still acknowledged with status 0, which counts as success: the
  // reward is collected and its claim tutorial starts.
  world.game.On<Server::ClaimDailyReward>([](auto&, const auto&) {});
  claim([] {});
  EXPECT_TRUE(reward->Collected);
  EXPECT_THAT(tutorials, ElementsAre("ArkTutorial"));

  // No request is made for a reward that isn't held, so the state doesn't wait for an answer.
  State().ClaimReward(CityReward);  // which the player doesn't have
  EXPECT_EQ(State().Status(), StateStatus::Idle);

  // Taken back by hand, or the last check couldn't tell a lost claim from the one that worked.
  reward->Collected = false;
  world.game.Hold<Server::ClaimDailyReward>();
  claim([&] {
    // Lets the request go out before the line is cut, which is then heard as -1.
    Frames(5);
    world.game.Cut();
  });
  EXPECT_FALSE(reward->Collected);
  EXPECT_THAT(heard, ElementsAre(1, 0, -1));
}

}  // namespace
