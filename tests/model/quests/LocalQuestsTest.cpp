// Quests, events, rewards and gifts, as the local world runs them.
#include "engine/language/CRCUtils.h"
#include "enums/DailyRewards.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/entities/EntityState.h"
#include "model/events/EventState.h"
#include "model/gifts/GiftState.h"
#include "model/interstitials/InterstitialState.h"
#include "model/quests/QuestState.h"
#include "model/rewards/DailyRewardState.h"

namespace {

using enum Resources;

// The tests lean on records of the local world, such as entity "c10" and the gifts "g3" and "g4",
// so a change to those records changes what is expected here.
class LocalQuestsTest : public StateTest {
 protected:
  static int Owned(Resources type) { return Me().GetResourceCurrentAmount(type); }
  // The id is computed from the name, so a misspelt name simply gives another id.
  static Ref<Quest> Find(const char* name) {
    return QuestState::Instance->FindQuestById(Quests(CRCUtils::GenerateInt(name)));
  }
  bool Claim(const Ref<Quest>& quest) {
    // 2 means that no answer has come yet. It has to be a status that a claim doesn't report, or
    // the wait below would run on after the answer.
    int answer = 2;
    QuestState::Instance->ClaimReward(*quest,
                                      {kNoOwner, [&](int, int status) { answer = status; }});
    EXPECT_TRUE(Until([&] { return answer != 2; }));
    return answer == 0;
  }
};

TEST_F(LocalQuestsTest, WhatThePlayerBuildsCompletesQuestsAndScoresInEvents) {
  const Ref<Quest> quest = Find("DeeperThanTheFrost"), daily = Find("DailyBuild");
  EXPECT_EQ(quest->Progress, 2);
  EXPECT_EQ(quest->Target, 3);
  EXPECT_EQ(daily->Progress, 0);
  // At 2 of 3 the claim must be answered with a status other than 0.
  EXPECT_FALSE(Claim(quest));
  const Ref<EventItem> feast = EventState::Instance->GetMostImportantEvent();
  EXPECT_EQ(feast->EventId, "lanterns");
  const std::size_t gifts = GiftState::Instance->Gifts.size();

  // One upgrade serves both quests: it takes the first from 2 to its target of 3 and completes the
  // daily one too.
  EntityState::Instance->RequestEntityUpgrade(EntityState::Instance->EntitiesById["c10"], true);
  EXPECT_TRUE(Until([&] { return quest->Completed && daily->Completed; }));
  // Read after both quests are complete, so that whatever the upgrade did to the stone stays out
  // of the comparison.
  const int stone = Owned(Stone);
  EXPECT_TRUE(Claim(quest));
  EXPECT_TRUE(quest->Claimed);
  EXPECT_NEAR(Owned(Stone), stone + quest->CalculateRewards().front().Amount, 5);  // more is broken
  EXPECT_FALSE(Claim(quest));

  // The first medal comes with a gift and is announced.
  EXPECT_TRUE(Until([&] { return feast->EventParticipationData.score == 10; }));
  EXPECT_TRUE(Until([&] { return GiftState::Instance->Gifts.size() == gifts + 1; }));
  EXPECT_EQ(GiftState::Instance->SortedGifts.back()->EventMilestone, 1);
  EXPECT_TRUE(Until([] { return InterstitialState::Instance->Interstitials.size() > 0; }));
}

TEST_F(LocalQuestsTest, GiftsAndRewardsAreGivenOnce) {
  GiftState& inbox = *GiftState::Instance;
  const std::size_t gifts = inbox.Gifts.size();
  const int silver = Owned(Silver);
  inbox.ClaimGift(inbox.Gifts["g3"]);
  EXPECT_TRUE(Until([&] { return inbox.Gifts.size() == gifts - 1; }));
  // Checked without a wait: the silver has to be there by the time the gift leaves the inbox.
  EXPECT_EQ(Owned(Silver), silver + 250);
  // Claiming this gift fails: the busy mark goes off again but the gift stays until DiscardExpired
  // removes it. The reference is kept to watch that mark.
  const Ref<Gift> old = inbox.Gifts["g4"];
  inbox.ClaimGift(old);
  EXPECT_TRUE(Until([&] { return !old->NetworkBusy; }));
  EXPECT_TRUE(inbox.Gifts["g4"]);
  inbox.DiscardExpired();
  EXPECT_TRUE(Until([&] { return !inbox.Gifts["g4"]; }));

  DailyRewardState& rewards = *DailyRewardState::Instance;
  EXPECT_EQ(rewards.LoginBonus().size(), 7u);
  rewards.ClaimReward(DailyRewards::Day1LoginReward);
  // The claim moves the bonus on: day 1 goes, and day 2 comes but can't be collected yet.
  EXPECT_TRUE(Until([&] { return bool(rewards.Rewards[DailyRewards::Day2LoginReward]); }));
  EXPECT_FALSE(rewards.Rewards[DailyRewards::Day1LoginReward]);
  EXPECT_FALSE(rewards.Rewards[DailyRewards::Day2LoginReward]->CanCollect);
}

}  // namespace
