/*
 * Drives the tutorial manager with a scripted server: tests define tutorials, push player records
 * that name a phase, and watch the phase, the cover, the spinner and the messages sent back. The
 * record decides which phase is current, while the client reports finished steps and asks for
 * transitions. The cases cover the ways in which a request and a record can disagree: held,
 * acknowledged without a record, refused, or cut off by a new session. They also check that locks
 * are lifted and that messages stay within the player's reach.
 */
#include "tutorial/FTUEManager.h"

#include "TutorialTest.h"
#include "engine/language/CRCUtils.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/InterstitialTypes.h"
#include "model/entities/EntityState.h"
#include "model/tutorial/TutorialStart.h"
#include "protocol/Interstitials.h"
#include "protocol/Session.h"
#include "support/HearsAnswers.h"
#include "tutorial/FTUETrigger.h"
#include "ui/gestures/GestureMonitor.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/TutorialFacts.h"
#include "views/interstitials/InterstitialManager.h"

namespace {

class FTUEManagerTest : public TutorialTest {
 protected:
  // A cover that exists but is inactive does not count, since the search skips inactive objects.
  bool IsCovered() { return bool(Search("tutorial_cover", SceneObject::Inactive::Skipped)); }
};

TEST_F(FTUEManagerTest, LeadsFromPhaseToPhase) {
  // The first phase ends by itself after two waits, the second stays until it is told to complete,
  // and the last has no commands.
  Define({.type = FTUETypes::Intro, .enforced = true},
         {{kFirst, {{.type = Types::WaitForSeconds}, {.type = Types::WaitForSeconds}}},
          {kSecond, {{.type = Types::WaitForPhaseComplete}}},
          {kLast, {}}});
  EXPECT_FALSE(FTUEManager::IsFTUEActive());
  PutInto(kFirst);
  EXPECT_TRUE(FTUEManager::Phase == kFirst && IsCovered() && TutorialFacts::BlocksInterface());
  EXPECT_FALSE(GestureMonitor::Instance->recognising);
  for (const int step : {0, 1}) {
    // Messages are read in the order of sending, so both steps must have been reported, 0 before
    // 1.
    const auto told = server.Next<Server::FTUEStepIncremented>();
    EXPECT_EQ(told.stepIndex, step);
    EXPECT_EQ(told.ftuePhaseType, kFirst);
    EXPECT_EQ(told.stepContent, "WaitForSeconds");
  }
  EXPECT_TRUE(Enters(kSecond));
  EXPECT_TRUE(IsCovered());
  PutInto(kLast);
  // The tutorial still counts as enforced here, although the cover is gone and gestures work
  // again. Being in a tutorial and being locked by one are separate states.
  EXPECT_TRUE(TutorialFacts::InEnforcedFTUE());
  EXPECT_FALSE(IsCovered()) << "nothing leads the player here";
  EXPECT_TRUE(GestureMonitor::Instance->recognising);

  std::vector<FTUETypes> completed;
  TutorialStart::OnTutorialComplete +=
      {kNoOwner, [&](FTUETypes type) { completed.push_back(type); }};
  // The same record comes twice, yet the completion may be announced once, so the list must hold a
  // single entry.
  for (int i = 0; i < 2; ++i) {
    PushMe([](Server::Player& me) {
      me.ftuePhaseType = FTUEPhaseTypes::None;
      me.ftueTypesCompleted = {FTUETypes::Intro};
    });
  }
  EXPECT_FALSE(FTUEManager::IsFTUEActive());
  EXPECT_EQ(completed, std::vector{FTUETypes::Intro});
}

TEST_F(FTUEManagerTest, TriggersStartATutorialOnceAtATime) {
  // A tutorial without phases has nowhere to begin, so its trigger must leave the manager
  // inactive.
  Define({.type = FTUETypes::HolidayShield, .trigger = "shield"}, {});
  Define({.type = FTUETypes::ArkTutorial, .trigger = "EntityUnlockDock"},
         {{kFirst, {}}, {kSecond, {{.type = Types::WaitForPhaseComplete}}}, {kLast, {}}});
  // This one shares its trigger with the tutorial above. It shows later that a second unlocking
  // neither restarts the running tutorial nor replaces it.
  Define({.type = FTUETypes::Intro, .trigger = "EntityUnlockDock"}, {{FTUEPhaseTypes{104}, {}}});
  PutInto(FTUEPhaseTypes::None);
  TutorialFacts::FTUETriggerEvent("shield");
  EXPECT_FALSE(FTUEManager::IsFTUEActive()) << "it has no phases";

  // With the request held back, the test can look at the time between the wish for a phase and the
  // record that confirms it. The spinner blocks touches during that time.
  world.game.Hold<Server::RequestFTUETransitionTo>();
  EntityState::EntitiesUnlocked({New<Entity>(Entities::Dock, 1)});
  EXPECT_TRUE(FTUEManager::Phase == kFirst && GlobalSpinner::BlocksTouches());
  PutInto(FTUEPhaseTypes::None);  // the record is older than the wish
  EXPECT_EQ(FTUEManager::Phase, kFirst);
  world.game.Release();
  EXPECT_TRUE(Enters(kSecond));
  EXPECT_TRUE(Until([] { return !GlobalSpinner::BlocksTouches(); }));
  EXPECT_TRUE(IsCovered());
  server.Next<Server::RequestFTUETransitionTo>();

  TutorialFacts::FTUETriggerEvent("EntityUnlockDock");
  Frames(5);
  // Take looks for a message without demanding one. The earlier request was consumed by Next
  // above, so finding one here would mean that the trigger had asked again.
  EXPECT_FALSE(world.game.Take<Server::RequestFTUETransitionTo>()) << "it runs already";
  EXPECT_EQ(FTUEManager::Phase, kSecond) << "nor does another take its place";
  // The second phase waits for just this call, which lets the tutorial move on to its last one.
  FTUEManager::Instance->PhaseComplete();
  EXPECT_TRUE(Enters(kLast));
}

TEST_F(FTUEManagerTest, APhaseBeginsWhenTheRecordTellsSoAndNotUponTheAcknowledgement) {
  Define({.type = FTUETypes::ArkTutorial, .trigger = "ark"},
         {{kFirst, {}}, {kSecond, {{.type = Types::WaitForPhaseComplete}}}, {kLast, {}}});
  PutInto(FTUEPhaseTypes::None);
  // This handler pushes no record, so the phase changes when the test says so and not as a result
  // of the request.
  world.game.On<Server::RequestFTUETransitionTo>([](auto&, const auto&) {});
  TutorialFacts::FTUETriggerEvent("ark");
  server.Next<Server::RequestFTUETransitionTo>();
  Frames(20, 0.05);
  // A record that still says None must not end the tutorial while its request is open. Without
  // that rule, an unrelated update of the player would cancel a tutorial that has just begun.
  PutInto(FTUEPhaseTypes::None);  // about something else
  EXPECT_TRUE(FTUEManager::Phase == kFirst && GlobalSpinner::BlocksTouches());
  PutInto(kSecond);
  EXPECT_EQ(FTUEManager::Phase, kSecond);
  // The phase changes at once with the record, but the spinner needs one more frame to go.
  Frames(1);
  EXPECT_FALSE(GlobalSpinner::BlocksTouches());

  TutorialFacts::End(FTUETypes::ArkTutorial);
  TutorialFacts::FTUETriggerEvent("ark");
  EXPECT_TRUE(Until(HearsAnswers()));
  Frames(1);
  // No record is pushed after the second trigger. The client already holds one that says kSecond,
  // and waiting for a change would leave the spinner up for good.
  EXPECT_EQ(FTUEManager::Phase, kSecond) << "the record has said so since the first time";
}

TEST_F(FTUEManagerTest, ABuildingTriggersItsTutorialAlsoWhereTheClientHasNoNameForIt) {
  Define({.type = FTUETypes::Intro, .trigger = "EntityUnlockStorehouse"}, {{kFirst, {}}});
  for (const char* building : {"Stable", "Storehouse"}) {
    PutInto(FTUEPhaseTypes::None);
    // In the second round this also proves that "Stable" started nothing, as its trigger would
    // have been EntityUnlockStable.
    EXPECT_FALSE(FTUEManager::IsFTUEActive());
    // The number of the entity is the checksum of its name, which is how a building without an
    // enumerator here can still be matched to the name in the trigger.
    EntityState::EntitiesUnlocked({New<Entity>(Entities(CRCUtils::GenerateInt(building)), 1)});
  }
  EXPECT_EQ(FTUEManager::Phase, kFirst);
}

TEST_F(FTUEManagerTest, ARefusedPhaseBeginsTheFormerOneAnew) {
  Define({.type = FTUETypes::Intro, .enforced = true},
         {{kFirst, {{.type = Types::WaitForSeconds}}}, {kSecond, {}}});
  // The refusal is set before the phase begins, so that the first wish for kSecond already meets
  // it.
  world.game.Refuse<Server::RequestFTUETransitionTo>();
  PutInto(kFirst);
  for (int i = 0; i < 3; ++i) {
    // The pointer is new in every round, so three separate messages must arrive. Their index is 0
    // each time, because the phase has one step and begins again after a refusal.
    std::shared_ptr<const Server::FTUEStepIncremented> step;
    ASSERT_TRUE(Until([&] {
      // Until may call this more than once, and a message that has been taken is gone from the
      // queue. The first one found is therefore kept.
      if (!step) step = world.game.Take<Server::FTUEStepIncremented>();
      return bool(step);
    }));
    EXPECT_EQ(step->stepIndex, 0);
  }
  EXPECT_EQ(FTUEManager::Phase, kFirst);
  EXPECT_TRUE(IsCovered());
}

/// Cut in the middle of a phase, an enforced tutorial begins it again, and any other is over. The
/// server may know the session still, or not any more.
TEST_F(FTUEManagerTest, GivesBackWhatItTookWhenTheLineBreaks) {
  const std::vector<Server::FTUECommandDefinition> locks{{.type = Types::DisableDialogSystem},
                                                         {.type = Types::WaitForPhaseComplete}};
  // All four combinations run in one fixture, so anything that a round leaves locked would show up
  // in the next.
  for (const auto& [isEnforced, isKnown] :
       {std::pair(true, true), {true, false}, {false, true}, {false, false}}) {
    Define({.type = FTUETypes::Intro, .enforced = isEnforced, .trigger = "intro"},
           {{kFirst, {}}, {kSecond, locks}, {kLast, {}}});
    // The record puts an enforced tutorial straight into kSecond. The other one gets there through
    // its trigger and the answer to its request.
    isEnforced ? PutInto(kSecond) : TutorialFacts::FTUETriggerEvent("intro");
    EXPECT_TRUE(Until([] { return !DialogSystem::ReadyToShow(); }));
    // A second lock, set beside the command that disables the dialogs. Both have to be undone
    // before the page at the end of the round can open.
    FTUEManager::Instance->SuppressGuiPages({GuiPageIdentifier::s_dialog_vip_rules}, true);
    while (world.game.Take<Server::FTUEStepIncremented>()) continue;

    if (isKnown) {
      // A quick reconnect keeps the session, while the other branch enters the game as if for the
      // first time.
      server.Push(Server::SimpleStatus{.statusCode = Server::StatusCode::QuickReconnect});
    } else {
      SessionEvents::_onGameEntered();
    }
    EXPECT_EQ(FTUEManager::IsFTUEActive(), isEnforced);
    EXPECT_EQ(IsCovered(), isEnforced);
    if (isEnforced) {
      // Older reports were drained before the break, so this index 0 comes from the phase that
      // began again.
      EXPECT_EQ(server.Next<Server::FTUEStepIncremented>().stepIndex, 0);
    }
    // An enforced tutorial is ended by the record. For the other, a record that still names
    // kSecond must not bring it back to life.
    PutInto(isEnforced ? FTUEPhaseTypes::None : kSecond);
    EXPECT_FALSE(FTUEManager::IsFTUEActive());
    EXPECT_TRUE(DialogSystem::ReadyToShow());
    DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_vip_rules});
    EXPECT_TRUE(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_vip_rules));
    DialogSystem::CloseAllPages();
  }
}

// Three kinds of page are tried: a message, an interstitial and one that the game opens after a
// gain in level. The cover has to give way to each, or the player could not close it.
TEST_F(FTUEManagerTest, MessagesCanBeReadAndClosed) {
  Define({.type = FTUETypes::Intro, .enforced = true},
         {{kFirst, {{.type = Types::WaitForPhaseComplete}}}, {kLast, {}}});
  PutInto(kFirst);
  GeneralInfoDialog::ShowDialog({"News", "Something has happened."});
  EXPECT_TRUE(Until([this] { return !IsCovered(); }));
  Press("ok");
  EXPECT_TRUE(Until([this] { return IsCovered(); }));

  server.Push(Server::UpdateInterstitialState{
      .added = {{.id = "a", .type = InterstitialTypes::NewbieMilestone}}});
  EXPECT_TRUE(InterstitialManager::Instance->ShowInterstitial(InterstitialTypes::NewbieMilestone));
  EXPECT_TRUE(Until([this] { return !IsCovered(); }));
  DialogSystem::CloseCurrentPage();
  EXPECT_TRUE(Until([this] { return IsCovered(); }));

  // What the game opens by itself.
  Server::UpdatePlayerData grown = RecordIn(kFirst);
  // Nothing here asks for a page. The raised level in the record is enough to open the one about
  // it.
  grown.players[0].heroInfo->heroLevel += 1;
  server.Push(grown);
  EXPECT_TRUE(Until([this] { return !IsCovered(); }));
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), GuiPageIdentifier::s_dialog_hero_level_up);
}

}  // namespace
