/*
 * Sends entrenchment and shield orders through the state object to a simulated game server and
 * checks what the player's record says afterwards. The state is busy from the order until the
 * answer comes or the line breaks, so the tests wait for that flag or for the record before they
 * look. Entrenching at once and cancelling first ask the player, and go on when the dialog's OK
 * action is run. Where just a calculation is tested, settings and records are pushed to the client
 * without an order.
 */
#include "model/entities/EntrenchmentState.h"

#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/FTUETypes.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "protocol/Definitions.h"
#include "protocol/Entrenchment.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "world/game/Players.h"

namespace {

using testing::StartsWith;
using enum EntrenchmentPhaseTypes;
using enum EntrenchmentState::ShieldStart;
using Shown = Player::EntrenchmentDisplayTypes;

constexpr double kHour = 3600;

class EntrenchmentStateTest : public StateTest {
 protected:
  static EntrenchmentState& State() { return *EntrenchmentState::Instance; }
  /// The player says yes; gives what he was asked.
  static std::string Agree() {
    // The last page is taken for the question, so this has to follow directly on the order that
    // asks. The page is copied because its text is still read after the OK action has run.
    const GuiPageData page = DialogSystem::GetAllPageDatas().back();
    const auto* question = page.parameters.As<ConfirmationDialogParameters>();
    question->okAction();
    return question->infoText.ToString();
  }
  /// Whether the server's answer has come and the player's record says so.
  bool Comes(Shown kind, EntrenchmentPhaseTypes phase) {
    // The flag alone would not do, since it also falls when an order is refused or lost.
    return Until(
        [&] { return !State().IsBusy && Me().GetCurrentEntrenchmentPhaseType(kind) == phase; });
  }
};

TEST_F(EntrenchmentStateTest, ARunningRequestKeepsOthersBack) {
  world.game.Hold<Server::RequestScheduledDailyEntrenchment>();
  State().ScheduleDaily(ServerTime::CurrentTime());
  // This comes while the first order is still open and must be dropped, not queued: even after the
  // flag has fallen, the server has received no such request.
  State().RemoveDaily();
  Frames(3, 0.1);
  EXPECT_TRUE(State().IsBusy);
  world.game.Cut();  // nobody will answer
  EXPECT_TRUE(Until([] { return !State().IsBusy; }));
  EXPECT_FALSE(world.game.Take<Server::RequestRemoveDailyEntrenchmentTime>());
}

TEST_F(EntrenchmentStateTest, NobodyBelievesInAShieldThatIsRefused) {
  world.game.Refuse<Server::RequestScheduledHolidayShield>();
  State().ScheduleShield(Resources::EntrenchmentShield1, ServerTime::CurrentTime(), false);
  // The refusal has to reach the player as a dialog, and by then the state must be free for the
  // next order.
  EXPECT_TRUE(
      Until([] { return DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info); }));
  EXPECT_FALSE(State().IsBusy);
}

TEST_F(EntrenchmentStateTest, AnEntrenchmentMayReachIntoTheShield) {
  // One hour of preparation and eight of entrenchment: one begun now lasts until nine hours from
  // now.
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {
          {.type = GlobalSettings::EntrenchmentPreparationDurationSeconds, .value = "3600"},
          {.type = GlobalSettings::EntrenchmentDurationSeconds, .value = "28800"}}});
  struct Case {
    double start;  // in hours
    EntrenchmentPhaseTypes phase;
    bool wouldCancel;
  };
  // A shield that starts in 8.9 hours falls within those nine, one in 10 hours does not. An active
  // one counts for as long as it runs: begun 22 hours ago it has 2 of its 24 left, begun 24 hours
  // ago it is over. In cooldown the start no longer matters.
  for (const Case& c : {Case{2, None, true}, Case{8.9, None, true}, Case{10, None, false},
                        Case{0.5, Preparation, true}, Case{2, Cooldown, false},
                        Case{-22, Active, true}, Case{-24, Active, false}}) {
    PushMe([&](Server::Player& me) {
      // The duration is in milliseconds, while the start is given in seconds from now.
      me.entrenchments = {{.type = EntrenchmentTypes::Holiday,
                           .resourceDuration = std::int64_t(24 * kHour * 1000),
                           .phase = Server::EntrenchmentPhase{.type = c.phase},
                           .startTime = In(c.start * kHour)}};
    });
    EXPECT_EQ(EntrenchmentState::WouldCancelShield(), c.wouldCancel) << c.start;
  }
  // No shield is added this time, so there is nothing to cancel.
  PushMe([](auto&) {});
  EXPECT_FALSE(EntrenchmentState::WouldCancelShield());

  // A start must lie at least about an hour ahead. The values keep 36 seconds away from each
  // bound, so that the running clock cannot tip the verdict.
  for (auto [hours, verdict] : {std::pair(1.01, Valid), {0.99, TooEarly}, {-0.01, InThePast}}) {
    const DateTime start = ServerTime::CurrentTime() + TimeSpan::FromSeconds(hours * kHour);
    EXPECT_EQ(EntrenchmentState::CheckShieldStart(start), verdict) << hours;
  }
}

TEST_F(EntrenchmentStateTest, TheNextOneEndsAfterTheRecovery) {
  auto hours = [] {
    return (EntrenchmentState::NextEndAtOnce() - ServerTime::CurrentTime()).TotalHours();
  };
  EXPECT_NEAR(hours(), 2, 0.01);
  PushMe([&](Server::Player& me) {
    // The later of the two ends counts, they are not added up: a recovery of 3 hours gives 3, not
    // 3 + 2.
    me.entrenchments = {
        {.type = EntrenchmentTypes::Emergency,
         .phase = Server::EntrenchmentPhase{.type = Recovery, .endTime = In(3 * kHour)}}};
  });
  EXPECT_NEAR(hours(), 3, 0.01);
  // The record still holds the recovery, but its end is now an hour past and must not count.
  Skip(4 * kHour);
  EXPECT_NEAR(hours(), 2, 0.01);
}

TEST_F(EntrenchmentStateTest, TheLocalWorldKeepsTheCitySafe) {
  State().EntrenchAtOnce(false);
  EXPECT_THAT(Agree(), StartsWith("Do you want to entrench now?"));
  EXPECT_TRUE(Comes(Shown::Instant, Active));
  EXPECT_TRUE(Me().IsEntrenched());
  EXPECT_EQ(Me().GetResourceCurrentAmount(Resources::InstantFortify), 0);
  // Ending it brings the phase back to None, from which the second entrenchment below can start.
  State().Cancel(false);
  EXPECT_THAT(Agree(), StartsWith("Do you want to end your entrenchment?"));
  EXPECT_TRUE(Comes(Shown::Instant, None));

  State().ScheduleShield(Resources::EntrenchmentShield1,
                         ServerTime::CurrentTime() + TimeSpan::FromSeconds(kHour), true);
  EXPECT_TRUE(Until([] { return !State().IsBusy; }));
  EXPECT_TRUE(Me().IsEntrenchmentScheduled(Shown::Shield));
  EXPECT_TRUE(Me().HasCompletedTutorial(FTUETypes::HolidayShield));

  // Read just before the order, so that the difference is the price and nothing else.
  const int gold = Me().GetResourceCurrentAmount(Resources::Gold);
  State().EntrenchAtOnce(true);
  // The question differs from the first one because the shield, an hour away, would begin during
  // the entrenchment.
  EXPECT_THAT(Agree(), StartsWith("Entrenching now cancels the holiday shield"));
  EXPECT_TRUE(Comes(Shown::Instant, Active));
  EXPECT_FALSE(Me().IsEntrenchmentScheduled(Shown::Shield));
  EXPECT_EQ(Me().GetResourceCurrentAmount(Resources::Gold),
            gold - EntrenchmentState::PriceAtOnce().Amount);

  State().ScheduleDaily(ServerTime::CurrentTime() + TimeSpan::FromSeconds(590));
  EXPECT_TRUE(Until([] { return Me().IsEntrenchmentRenewing(Shown::Daily); }));
}

TEST_F(EntrenchmentStateTest, AnOrderThatIsLostWithTheLineIsMissedOnlyWhereThePlanIsAsBefore) {
  // The lost order comes second, as its dialog stays open and would spoil the check of the other
  // pass. By then a daily plan from the first pass exists, so having some plan is no proof that
  // the order arrived.
  for (const bool isDone : {true, false}) {
    // The handler gets its own copy of isDone, as it may outlive the pass that set it.
    world.game.On<Server::RequestScheduledDailyEntrenchment>([=, this](auto&, const auto& request) {
      if (isDone) {
        world.Shared<Players>().Me().entrenchments = {
            {.type = EntrenchmentTypes::Daily, .startTime = request.startTime, .renew = true}};
      }
      // No answer is sent in either case; the client can learn the outcome just from the record it
      // gets afterwards.
      world.game.Cut();
    });
    State().ScheduleDaily(ServerTime::CurrentTime());
    EXPECT_TRUE(Until([] { return !State().IsBusy; }));
    EXPECT_EQ(DialogSystem::Empty(), isDone);
  }
}

}  // namespace
