// What steps do to the game's own pages, and what they wait for.
#include "TutorialTest.h"
#include "engine/language/CRCUtils.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "enums/Entities.h"
#include "enums/FTUEDialogData.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/ReportTypes.h"
#include "enums/Strings.h"
#include "protocol/Cards.h"
#include "protocol/Reports.h"
#include "store/CardDrawRevealOverlay.h"
#include "texts/StringTable.h"
#include "tutorial/guide/GuideObjects.h"
#include "ui/gestures/GestureMonitor.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/TutorialFacts.h"
#include "ui/pages/UIElementIdentifier.h"
#include "views/toasts/ToastOverlayManager.h"

namespace {

using enum GuiPageIdentifier;
using Command = Server::FTUECommandDefinition;

class GuidedPagesTest : public TutorialTest {
 protected:
  // The second phase is empty, so a test can tell that the commands have run through by seeing
  // kLast begin.
  void Play(const std::vector<Command>& commands) {
    Define({.type = FTUETypes::Intro, .enforced = true}, {{kFirst, commands}, {kLast, {}}});
    PutInto(kFirst);
  }
  bool IsCovered() { return bool(Search("tutorial_cover", SceneObject::Inactive::Skipped)); }
  bool IsLit() {
    // The cover is asked for first, because the lookup behind it needs an active cover to find.
    return IsCovered() && The<GuideObjects>("tutorial_cover").touchable->lit->Object().ActiveSelf();
  }
};

TEST_F(GuidedPagesTest, PagesOpenAndAreExplained) {
  // The first explanation has a number that names no known dialog, and the steps must still get to
  // the next. The last command then lights the button that closes the dialog.
  Play({{.type = Types::OpenScene, .sceneName = "s_menu_vip"},
        {.type = Types::OpenFTUEDialog, .fTUEDialogData = FTUEDialogData(7)},
        {.type = Types::OpenFTUEDialog, .fTUEDialogData = FTUEDialogData::DialogIntroMapObjectives},
        {.type = Types::PressUIButton, .sceneElementName = "ftue/go_on"}});
  ASSERT_TRUE(Until([&] { return IsLit(); }));
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), s_menu_vip);
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), s_dialog_ftue);
  // The pages of the explanation that is open are children of this object, so their number shows
  // that its content was built.
  EXPECT_EQ(Named("explanation/pages").GetTransform().ChildCount(), 3);
  Tap("explanation/go_on");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
}

// Unloading must not leave a trace that makes the second opening believe the page is still there.
TEST_F(GuidedPagesTest, WhatWasUnloadedOpensAgain) {
  Play({{.type = Types::OpenScene, .sceneName = "s_menu_vip"},
        {.type = Types::UnloadScene, .sceneName = "s_menu_vip"},
        {.type = Types::OpenScene, .sceneName = "s_menu_vip"}});
  EXPECT_TRUE(Enters(kLast));
  EXPECT_TRUE(GuiPageLoader::GetLoadedPage(s_menu_vip)->IsOpen());
}

/// Whatever it is about: it lies over what the tutorial shows, unless that shows its answer.
TEST_F(GuidedPagesTest, QuestionsCanBeAnswered) {
  // With a negative duration and no name, this wait has no end in time but takes whatever happens
  // as its signal. It keeps the phase in place for all six questions.
  Play({{.type = Types::WaitForFTUEAction, .durationSeconds = -1},
        {.type = Types::PressUIButton, .sceneElementName = "answer"}});
  for (const GuiPageIdentifier question :
       {s_dialog_purchase_confirm, s_dialog_store_warn_capacity, s_dialog_shield_warning,
        s_dialog_ascension_warning, s_dialog_synthesis_retry, s_dialog_confirmation}) {
    DialogSystem::ShowPage({question});
    ASSERT_TRUE(Until([&] { return DialogSystem::CurrentlyOpenPage() == question; }));
    // The page may count as open before the cover has reacted, hence two more frames.
    Frames(2);
    EXPECT_FALSE(IsCovered()) << EnumName(question);
  }
  const Handle<GuiPage> question = GuiPageLoader::GetLoadedPage(s_dialog_confirmation);
  // The button of the open question gets the identifier that the second command looks for. From
  // then on the tutorial points at the answer and may cover the question again.
  question->Object().Find("ok")->Add<UIElementIdentifier>().SetID("answer");
  // Any name would do, as the first command gives none. It ends the wait and lets the step for the
  // button begin.
  TutorialFacts::Happened("anything");
  EXPECT_TRUE(Until([&] { return IsLit(); }));
}

/// Neither the one that ends in an error nor the one that lets him go everywhere.
TEST_F(GuidedPagesTest, NoWaitEndsWhileThePlayerIsAsked) {
  // The button exists but is inactive, in contrast to "missing", which no object is called. The
  // two lead to different ends of the wait, and neither may come while a question is open.
  SceneObject& hidden = SceneObject::NewRect("hidden");
  hidden.Add<Button>();
  hidden.Add<UIElementIdentifier>().SetID("hidden");
  hidden.SetActive(false);
  for (const char* element : {"missing", "hidden"}) {
    Play({{.type = Types::PressUIButton, .sceneElementName = element}});
    ConfirmationDialog::ShowConfirm({});
    EXPECT_TRUE(Until([&] { return !IsCovered(); }));
    // Much time passes here while the question is open. If it counted towards the limit of the
    // wait, the step would have given up by the time the question is cancelled.
    Frames(20, 1);
    Press("cancel");
    EXPECT_TRUE(Until([&] { return IsCovered(); }));
    // The cover alone is not enough. A blocker that no longer catches touches would mean that the
    // wait had ended and set the player free.
    EXPECT_TRUE(The<GuideObjects>("tutorial_cover").blocker->catchesTouches) << element;
    // Leaving the phase lets the next round begin kFirst afresh.
    PutInto(kLast);
  }
}

/// What follows may be about things on that page, until another one is opened.
TEST_F(GuidedPagesTest, APageThatIsMissingIsPassedOver) {
  // The commands are kept in a list because the second half of the test reuses the first two with
  // another page between them.
  const std::vector<Command> about{
      {.type = Types::OpenScene, .sceneName = "s_dialog_card_render"},
      {.type = Types::PressUIButton, .sceneElementName = "render/ok"},
      {.type = Types::WaitForFTUEAction, .sceneElementName = "CardRendered", .durationSeconds = -1},
      {.type = Types::WaitForPhaseComplete}};
  Play(about);
  // Even the waits without an end are passed over, since nothing could fulfil them without the
  // page.
  EXPECT_TRUE(Enters(kLast));
  EXPECT_TRUE(DialogSystem::Empty());
  for (const char* passed :
       {"s_dialog_card_render missing in OpenScene", "render/ok missing in PressUIButton"}) {
    EXPECT_THAT(logged, testing::Contains(testing::HasSubstr(passed)));
  }

  // A page that does open comes between the missing one and its button. The missing button is then
  // no longer excused, and the failure is shown to the player.
  Play({about[0], {.type = Types::OpenScene, .sceneName = "s_menu_vip"}, about[1]});
  EXPECT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_general_info; }))
      << "the player reads what went wrong";
}

/// The tutorial waits for the player to come back. He can use everything meanwhile.
TEST_F(GuidedPagesTest, TheGuideStaysWhereHeIs) {
  MenuSystem::MoveToPage({s_menu_vip});
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_vip; }));
  // Both kinds of access are tried, because the cover must come and go with a page whether or not
  // the interface is blocked.
  for (const Types access : {Types::EnableFullUI, Types::EnableUIBlocking}) {
    Play({{.type = access}, {.type = Types::ShowAdvancePUD, .sceneElementName = "Look around"}});
    // Loading has to be over as well, or the page opened below could be mixed up with pages that
    // are still on their way.
    ASSERT_TRUE(Until([&] { return Usable("go_on") && !GuiPageLoader::IsLoading(); }));
    Frames(2);
    DialogSystem::ShowPage({s_dialog_vip_rules});
    ASSERT_TRUE(Until([&] { return !IsCovered() && !GlobalSpinner::BlocksTouches(); }));
    EXPECT_TRUE(GestureMonitor::Instance->recognising);
    // The key closes the page as a player would, without the test calling the dialogs directly.
    Hit(Key::Back);
    EXPECT_TRUE(Until([&] { return IsCovered(); }));
    EXPECT_FALSE(GestureMonitor::Instance->recognising);
    // The kind of access has to survive the interruption: blocked after EnableUIBlocking, free
    // after EnableFullUI.
    EXPECT_EQ(TutorialFacts::BlocksInterface(), access == Types::EnableUIBlocking);
    Press("go_on");
    EXPECT_TRUE(Enters(kLast));
  }
}

// Hiding an overlay also keeps it from being opened while the phase lasts. The lock must go with
// the phase, or the player would lose the menu bar.
TEST_F(GuidedPagesTest, AHiddenOverlayMayOpenAgainAfterThePhase) {
  OverlaySystem::ShowPage({s_overlay_main_menu_bar});
  ASSERT_TRUE(Until([] { return OverlaySystem::IsOpen(s_overlay_main_menu_bar); }));
  Play({{.type = Types::HideOverlay, .sceneName = "s_overlay_main_menu_bar"},
        {.type = Types::WaitForPhaseComplete}});
  // Tries to open the bar and tells whether it did, so the same attempt can be made during the
  // phase and after it.
  const auto opens = [] {
    OverlaySystem::ShowPage({s_overlay_main_menu_bar});
    return OverlaySystem::IsOpen(s_overlay_main_menu_bar);
  };
  EXPECT_FALSE(opens());
  PutInto(kLast);
  EXPECT_TRUE(opens());
}

TEST_F(GuidedPagesTest, CardsAreShownAsIfTheyWereDrawn) {
  // Opens the page for drawn cards, runs the given command on it and returns how many cards it
  // shows. The page is hidden and the phase left at the end, so that a second call can follow.
  const auto drawn = [&](const Command& command) {
    const Command open{.type = Types::OpenScene, .sceneName = "s_overlay_card_draw_animation"};
    Play({open, command, {.type = Types::WaitForPhaseComplete}});
    const auto hasCards = [] {
      // The page loads in its own time, so its absence means "not yet" and is no failure.
      const auto page = GuiPageLoader::GetLoadedPage(s_overlay_card_draw_animation);
      return page && page->Object().Get<CardDrawRevealOverlay>()->CardsLoaded;
    };
    EXPECT_TRUE(Until(hasCards));
    const auto page = GuiPageLoader::GetLoadedPage(s_overlay_card_draw_animation);
    const int count = page->Object().Get<CardDrawRevealOverlay>()->NumberOfCardsPurchased;
    OverlaySystem::HidePage(s_overlay_card_draw_animation);
    PutInto(kLast);
    return count;
  };
  // The first command takes its cards from the inventory and the second from a bundle in the
  // store, named by two parts with a comma between them. How many there are depends on the
  // content, so the test asks for more than none.
  EXPECT_GT(drawn({.type = Types::ShowInventoryAsCardDraw, .sceneElementName = "card_draw"}), 0);
  EXPECT_GT(drawn({.type = Types::ShowStoreBundleAsCardDraw,
                   .sceneElementName = "card_draw,PremiumCards"}),
            0);
}

TEST_F(GuidedPagesTest, CardsThatNeverComeLockNobodyOut) {
  // The contents of the bundle are refused, so no cards can appear. The step has to end all the
  // same, as the phase has no other way out.
  world.game.Refuse<Server::RequestCardBundlePreview>();
  Play({{.type = Types::OpenScene, .sceneName = "s_overlay_card_draw_animation"},
        {.type = Types::ShowStoreBundleAsCardDraw, .sceneElementName = "card_draw,PremiumCards"}});
  EXPECT_TRUE(Enters(kLast));
}

/// The player has to close it before the guide can go on.
TEST_F(GuidedPagesTest, NothingCoversAMessageThatWasThereFirst) {
  GeneralInfoDialog::ShowDialog({"News", "Something has happened."});
  // The message has to be usable before the tutorial starts, since the test is about which of the
  // two came first.
  ASSERT_TRUE(Until([&] { return bool(Usable("ok")); }));
  Play({{.type = Types::ShowStaticPUD, .sceneElementName = "Hello"},
        {.type = Types::WaitForPhaseComplete}});
  Frames(5);
  EXPECT_FALSE(IsCovered());
  Press("ok");
  EXPECT_TRUE(Until([&] { return IsCovered(); }));
}

TEST_F(GuidedPagesTest, NewsAreMadeUp) {
  // Either of the two toasts may carry the text. Its canvas must be enabled too, because a title
  // may remain in a toast that is no longer visible.
  const auto shows = [](Strings text) {
    const ToastOverlayManager& toasts = *ToastOverlayManager::Instance;
    return std::ranges::any_of(std::array{toasts.BigToast, toasts.LittleToast}, [&](auto& toast) {
      return toast->canvas->Enabled() && *toast->Title == StringTable::GetString(text);
    });
  };
  // The second text is that of a button. It just has to be a known text that differs from the
  // first.
  constexpr Strings kReward = Strings::TOAST_QUEST_REWARD_RECIEVED,
                    kVictory = Strings::BUTTON_GO_ON;
  // Number 7 is no known quest: the step logs that and passes on. The second quest is named by the
  // checksum of its name and does produce a toast.
  Play({{.type = Types::ShowQuestReward, .questType = Quests(7)},
        {.type = Types::ShowQuestReward,
         .questType = Quests(CRCUtils::GenerateInt("RoofOverTheMoor"))},
        {.type = Types::WaitForFTUEAction, .durationSeconds = -1},
        {.type = Types::ShowFakeToast, .label = {{.type = LabelTypes::Name, .id = kVictory}}},
        {.type = Types::WaitForPhaseComplete}});
  EXPECT_TRUE(Until([&] { return shows(kReward); }));
  EXPECT_THAT(logged, testing::Contains(testing::HasSubstr("No quest 7")));
  TutorialFacts::Happened("anything");
  EXPECT_TRUE(Until([&] { return shows(kVictory); }));
  EXPECT_FALSE(shows(kReward));
  // The made-up toast stays for as long as its phase does. 200 frames of 0.1 make 20, long enough
  // for one that goes by itself to be gone.
  Frames(200, 0.1);
  EXPECT_TRUE(shows(kVictory));
  // Ending the tutorial must take the toast away, or it would block those that are waiting behind
  // it.
  PutInto(FTUEPhaseTypes::None);
  EXPECT_TRUE(Until([&] { return !shows(kVictory); })) << "others wait for their turn";
}

TEST_F(GuidedPagesTest, WaitsForWhatOthersTell) {
  Play({{.type = Types::WaitForFTUEAction,
         .sceneElementName = "SquadsLoaded",
         .durationSeconds = -1},
        {.type = Types::WaitForPhaseComplete}});
  TutorialFacts::Happened("SomethingElse");
  Frames(3);
  TutorialFacts::Happened("SquadsLoaded");
  // The name of the element follows that of the command after a colon. Commands without an element
  // report their own name alone.
  EXPECT_EQ(server.Next<Server::FTUEStepIncremented>().stepContent,
            "WaitForFTUEAction: SquadsLoaded");
}

// The army page tells while it opens.
TEST_F(GuidedPagesTest, WaitsNotForWhatHasJustBeenTold) {
  // The event comes during step 0, one step before anything waits for it. Step 1 has no limit in
  // time, so forgetting the event would hold the phase there for good.
  Play({{.type = Types::WaitForSeconds, .durationSeconds = 1},
        {.type = Types::WaitForFTUEAction,
         .sceneElementName = "SquadsLoaded",
         .durationSeconds = -1},
        {.type = Types::WaitForPhaseComplete}});
  TutorialFacts::Happened("SquadsLoaded");
  // Four frames of 0.5 make 2, which is past the one second of the first step.
  Frames(4, 0.5);
  for (int step = 0; step < 2; ++step) {
    EXPECT_EQ(server.Next<Server::FTUEStepIncremented>().stepIndex, step);
  }
}

TEST_F(GuidedPagesTest, GoesOnWhereNothingIsToWaitFor) {
  // Each command here finds nothing to do or to wait for, and must end without help. The event of
  // the third is not raised in this test, so its limit of one second is what ends it.
  Play(
      {{.type = Types::WaitForNoImportantInterstitials},
       {.type = Types::DownloadRemainingBundles, .positionIndex = 1},
       {.type = Types::WaitForFTUEAction, .sceneElementName = "SquadsLoaded", .durationSeconds = 1},
       {.type = Types::DisableCityPopulation},
       {.type = Types::EnableCityPopulation},
       {.type = Types::HideGlobalSpinner},
       {.type = Types::UnloadScene, .sceneName = "s_menu_vip"}});
  EXPECT_TRUE(Enters(kLast));
  EXPECT_FALSE(GlobalSpinner::HasBlockingSpinner());
}

TEST_F(GuidedPagesTest, WaitsForTheReportOfABattle) {
  // A number without an enumerator, as the client may not have a name for each place on the map.
  constexpr Entities kCamp{77};
  // Makes a report of a battle with just the two values that the step compares, the place and its
  // level.
  const auto report = [](Entities place, int level) {
    return Server::Report{.type = ReportTypes::BattleLog,
                          .battleLogReport = Server::BattleLogReport{
                              .mapLocationEntityType = place, .mapLocationEntityLevel = level}};
  };
  // For this command the target index is the wanted level: a report counts if it is about kCamp at
  // level 2.
  Play({{.type = Types::WaitForReport, .entityType = kCamp, .mapTargetIndex = 2}});
  // The inbox has something new: which it is must be asked for, but an empty answer ends that.
  server.Push(Server::UpdatePlayerReports{.newCount = 4, .requested = true});
  server.Push(Server::UpdatePlayerReports{.newCount = 5});
  // The count alone does not say which reports are new, so the client asks for as many as were
  // announced.
  EXPECT_EQ(server.Next<Server::RequestPlayerReports>().count, 5);
  // Neither report fits: the first has the right place at level 1, the second has level 2 at
  // another place. A step that compared one of the two values would end here.
  server.Push(
      Server::UpdatePlayerReports{.reports = {report(kCamp, 1), report(Entities::None, 2)}});
  Frames(3);
  EXPECT_EQ(FTUEManager::Phase, kFirst);
  server.Push(Server::UpdatePlayerReports{.reports = {report(kCamp, 2)}});
  EXPECT_TRUE(Enters(kLast));
}

}  // namespace
