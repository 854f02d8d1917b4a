// Protection, buffs and VIP membership: all that runs out.
#include "definitions/GameDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/player/VipState.h"
#include "protocol/Alliance.h"
#include "protocol/Definitions.h"
#include "protocol/Vip.h"
#include "ui/pages/DialogSystem.h"

namespace {

using testing::ElementsAre;
using Shown = Player::EntrenchmentDisplayTypes;

class PlayerProtectionTest : public StateTest {};

Server::Entrenchment Protection(EntrenchmentTypes type, EntrenchmentPhaseTypes phase,
                                std::int64_t start = 0) {
  return {.type = type,
          .phase = Server::EntrenchmentPhase{.type = phase, .endTime = 9000},
          .startTime = start};
}

TEST_F(PlayerProtectionTest, OnlyAlliesSeeHowAPlayerIsProtected) {
  using enum EntrenchmentTypes;
  using enum EntrenchmentPhaseTypes;
  // One protection is cooling down and was planned, the other is active and was not. The player
  // counts as entrenched through the second, while the first answers for its own type and for
  // whatever is planned.
  const std::vector both = {Protection(Daily, Cooldown, 5000), Protection(Emergency, Active)};
  PushMe([&](Server::Player& me) { me.entrenchments = both; });
  EXPECT_TRUE(Me().IsEntrenched());
  EXPECT_FALSE(Me().IsShielded());
  EXPECT_EQ(Me().GetCurrentEntrenchmentPhaseType(Shown::Daily), Cooldown);
  EXPECT_EQ(Me().GetCurrentEntrenchmentPhaseEndTime(Shown::Daily), TimeUtils::FromUnixTime(9000));
  EXPECT_EQ(Me().GetEntrenchment(Shown::AnyEntrenchment, true)->type, Daily);  // the planned one
  EXPECT_TRUE(Me().IsEntrenchmentScheduled(Shown::AnyEntrenchment));
  EXPECT_FALSE(Me().IsEntrenchmentScheduled(Shown::Instant));
  EXPECT_EQ(Me().GetEntrenchmentLocalTime(Shown::Shield, true), TimeUtils::Epoch);

  // Both players carry the same protections and differ in their alliance alone. Player 3 shares
  // the alliance a1 with the own player, so his active phase counts; for player 5 in a2 it stays
  // hidden.
  server.Push(Server::UpdatePlayerData{
      .players = {{.playerId = "3", .allianceId = "a1", .entrenchments = both},
                  {.playerId = "5", .allianceId = "a2", .entrenchments = both}}});
  EXPECT_TRUE(PlayerState::GetPlayer("3", false)->IsEntrenched());
  EXPECT_FALSE(PlayerState::GetPlayer("5", false)->IsEntrenched());
}

TEST_F(PlayerProtectionTest, TheEarlierCaptureOfABaseCounts) {
  PushMe([](Server::Player& me) {
    me.baseCaptureTimers = {{.baseId = "b", .endTime = 50}, {.baseId = "own", .endTime = 7}};
  });
  auto end = [&](const std::string& base, std::int64_t shared) {
    server.Push(Server::AllianceInfo{
        .alliance = Server::Alliance{.allianceId = "a1",
                                     .members = {{.playerId = "1"}},
                                     .baseCaptureTimers = {{.baseId = "b", .endTime = shared}}}});
    const Server::BaseCaptureTask* task = Me().GetBaseCaptureTask(base);
    return task ? task->endTime : 0;
  };
  // The own timer for b ends at 50. A shared one at 40 is earlier and wins, one at 60 loses to the
  // 50.
  EXPECT_EQ(end("b", 40), 40);
  EXPECT_EQ(end("b", 60), 50);
  EXPECT_EQ(end("own", 1), 7);
  EXPECT_EQ(end("other", 1), 0);
}

TEST_F(PlayerProtectionTest, ACooldownEndsOnTheMillisecond) {
  PushMe([](Server::Player& me) { me.lastAllianceJoinTime = In(0); });
  // One millisecond short of an hour the cooldown still holds. With the next step exactly 3600
  // seconds have passed and it is over, so the end itself no longer belongs to it.
  Skip(3599.999);
  EXPECT_TRUE(Me().IsOnAllianceJoinCooldown());
  Skip(0.001);
  EXPECT_FALSE(Me().IsOnAllianceJoinCooldown());
}

TEST_F(PlayerProtectionTest, ABuffOfSeveralRunsWhileAllOfThemDo) {
  constexpr auto both = Resources(1), one = Resources(2), other = Resources(3),
                 unlimited = Resources(4);
  server.Push(Server::UpdateGameDefinitions{
      .buffLimitations = {{.type = both, .isVirtual = true, .childBuffs = {one, other}},
                          {.type = one, .blockedBy = {other, one, unlimited}},
                          {.type = other}}});
  auto endOf = [&](Resources buff, std::vector<Server::ActiveBuff> running) {
    PushMe([&](Server::Player& me) { me.activeBuffs = running; });
    const DateTime end = PlayerState::Instance->GetBuffEndTime(buff, false);
    return end == DateTime() ? -1 : TimeUtils::ToUnixTime(end);
  };
  // Two runs of the same buff give the earlier end. For the virtual buff a missing child means no
  // end at all; with both running, it lasts until the first of them stops, at 600.
  EXPECT_EQ(endOf(one, {{.type = one, .endTime = 700}, {.type = one, .endTime = 500}}), 500);
  EXPECT_EQ(endOf(both, {{.type = one, .endTime = 700}}), -1);
  EXPECT_EQ(endOf(both, {{.type = one, .endTime = 700}, {.type = other, .endTime = 600}}), 600);
  // Without a limitation the buff has no end to report, even while it is running.
  EXPECT_EQ(endOf(unlimited, {{.type = unlimited, .endTime = 700}}), -1);
  // Called for its push alone. Of the three blockers, other ran out five seconds ago and unlimited
  // has no limitation, so just the buff itself is left to block.
  endOf(one, {{.type = one, .endTime = In(5)},
              {.type = other, .endTime = In(-5)},
              {.type = unlimited, .endTime = In(5)}});
  EXPECT_THAT(PlayerState::Instance->GetBlockingBuffs(one), ElementsAre(one));
}

TEST_F(PlayerProtectionTest, WhatAVipPushLeavesOutStays) {
  auto push = [&](Server::VipState state) {
    server.Push(Server::UpdateVipState{.vipState = state});
  };
  push({.endDate = In(-60), .startDate = 5000, .xp = 30, .xpLevel = 2, .loginChainLevel = 3});
  // The last second is not counted: with 0.99 seconds left the membership is over, with 1.01 it is
  // still on.
  for (double seconds : {0.99, 1.01}) {
    EXPECT_EQ(VipState({.endDate = In(seconds)}, nullptr).IsVip(), seconds > 1);
  }
  EXPECT_FALSE(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_vip_firsttime));
  // Level, login chain and start date are left out here and keep their values from the first push.
  // The xp is left out as well, but becomes 0 instead of staying at 30.
  push({.endDate = In(60)});
  const VipState& vip = *Me().VipState;
  EXPECT_TRUE(vip.IsVip());
  EXPECT_EQ(vip.Xp, 0);
  EXPECT_EQ(vip.XpLevel, 2);
  EXPECT_EQ(vip.LoginChainLevel, 3);
  EXPECT_EQ(vip.StartDate, TimeUtils::FromUnixTime(5000));
  EXPECT_TRUE(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_vip_firsttime));
}

TEST_F(PlayerProtectionTest, VipLevelsAreReckonedAsTheServerDoes) {
  struct Login {
    int chain, xp, days;
  };
  for (const Login& c : {Login{1, 20, 1}, Login{3, 30, 3}, Login{9, 40, 5}}) {
    const VipState state(Server::VipState{.loginChainLevel = c.chain}, nullptr);
    int days = 0;
    EXPECT_EQ(state.CalculateDailyLoginXp(days), c.xp);
    EXPECT_EQ(days, c.days);
  }
  struct Case {
    int level, xp, added, newLevel, missing;
  };
  // Level 1 needs 100 xp, level 2 another 300 and level 3 another 900. So 40 + 60 just reaches
  // level 2 with 300 missing, and 450 from nothing passes both steps and has 50 of the 900, which
  // leaves 850. Level 5 is the last: further xp change nothing and 0 is missing. A level that is
  // not defined gives null.
  for (const Case& c : {Case{1, 40, 60, 2, 300}, Case{1, 40, 59, 1, 1}, Case{1, 40, 0, 1, 60},
                        Case{1, 0, 450, 3, 850}, Case{5, 0, 20, 5, 0}, Case{2, 0, 99999, 5, 0},
                        Case{9, 0, 5, 0, 0}}) {
    int missing = -1;
    const Ref<VipLevelDefinition> level =
        VipState::ProjectVipLevel(c.level, c.xp, c.added, missing);
    EXPECT_EQ(level ? level->level : 0, c.newLevel) << c.added;
    EXPECT_EQ(missing, c.missing) << c.added;
  }
}

// New definitions count at once, not only with the next level.
TEST_F(PlayerProtectionTest, TheBonusOfALevelFollowsTheDefinitions) {
  PushMe([](Server::Player& me) { me.isVip = true; });
  auto bonus = [&](int delta) {
    // Two effects on the same setting add up: 5 + 1 is 6, then 7 + 1 is 8.
    server.Push(Server::UpdateGameDefinitions{
        .vipLevels = {{.level = 1,
                       .effects = {{.delta = delta, .settingType = GlobalSettings::LevelCap},
                                   {.delta = 1, .settingType = GlobalSettings::LevelCap}}}}});
    return VipState::GetCurrentVIPBonus(GlobalSettings::LevelCap);
  };
  EXPECT_EQ(bonus(5), 6);
  EXPECT_EQ(bonus(7), 8);
  // This record leaves isVip unset, which ends the bonus although the level's effects are still
  // defined.
  PushMe([](Server::Player&) {});
  EXPECT_EQ(bonus(7), 0);
}

TEST_F(PlayerProtectionTest, ItemsMakeTheMembershipLonger) {
  AckHandler ignore;
  PlayerState::Instance->RequestVipTimeExtension(Resources::VipTimeTest, 2, ignore);
  EXPECT_TRUE(Until([] { return Me().IsVip; }));
  EXPECT_NEAR((Me().VipState->EndDate - ServerTime::CurrentTime()).TotalHours(), 48, 0.1);
  EXPECT_EQ(Me().GetResourceCurrentAmount(Resources::VipTimeTest), 1);
}

}  // namespace
