/*
 * Moves the tutorial in a circle: SetPhase enters a phase and launches its commands, their end
 * leads to PhaseComplete, that sends a request, and the changed player record comes back through
 * FollowServer to SetPhase. The handlers set up in OnCreate feed login, lost lines, triggers and
 * quests into the same circle. Phase, flow_ and commands_ describe the present phase, while
 * requested_ and awaitsAnswer_ describe a request under way and keep an older record from being
 * taken for its answer. Leave is the one way out and undoes what a tutorial has changed.
 */
#include "tutorial/FTUEManager.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/QuestDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "diagnostics/debug/DebugMenu.h"
#include "diagnostics/native/EventTrackerPlugin.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"
#include "engine/values/EnumInfo.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/FTUETypes.h"
#include "enums/GuiPageIdentifier.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "model/quests/Quest.h"
#include "model/tutorial/TutorialStart.h"
#include "net/GameLine.h"
#include "net/GameServer4X.h"
#include "net/SessionEvents.h"
#include "protocol/Session.h"
#include "protocol/TutorialProgress.h"
#include "session/AuthenticationManager.h"
#include "session/GameSequence.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/FTUETrigger.h"
#include "tutorial/TutorialDebugMenu.h"
#include "tutorial/guide/GuideObjects.h"
#include "ui/gestures/EventSystemModuleManager.h"
#include "ui/gestures/GestureMonitor.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/ShowSpecificOverlaysOnly.h"
#include "ui/pages/TutorialFacts.h"
#include "ui/pages/UIElementRepository.h"
#include "views/interstitials/InterstitialManager.h"

MEMBERS(FTUEManager, uiBlockerPrefab)

Global<Bindable<FTUEPhaseTypes>> FTUEManager::Phase;
Global<Bindable<int>> FTUEManager::ActivePhaseStep;
Global<bool> FTUEManager::TestMode;
Global<bool> FTUEManager::LacksPage;

namespace {

void RecogniseGestures(bool recognise) {
  if (GestureMonitor::Instance) GestureMonitor::Instance->recognising = recognise;
}

/// Those of the present page that were hidden: without its bars the player could not leave it.
void ShowAgain(const std::vector<GuiPageIdentifier>& overlays) {
  const Handle<GuiPage> menu = GuiPageLoader::GetLoadedPage(MenuSystem::CurrentlyOpenPage());
  const auto own = menu ? menu->Object().Get<ShowSpecificOverlaysOnly>() : nullptr;
  if (!own) return;
  for (const GuiPageIdentifier page : own->identifiers) {
    // Where the page lists overlays A and B, and B and C were suppressed, only B comes back, and
    // only if it is not wanted already.
    const bool isHidden = std::ranges::count(overlays, page) && !OverlaySystem::IsWanted(page);
    if (isHidden) OverlaySystem::ShowPage({page});
  }
}

}  // namespace

bool FTUEManager::IsFTUEActive() {
  return Phase != FTUEPhaseTypes::None && Phase != FTUEPhaseTypes();
}

bool FTUEManager::InEnforcedFTUE() {
  // Goes by Phase and not by flow_, which keeps the type of the last tutorial after that is over.
  // For the same reason, tests of flow_.Type elsewhere go together with IsFTUEActive.
  const Ref<FTUETutorialDefinition> tutorial = FTUETutorialDefinition::GetTutorial(Phase);
  return IsFTUEActive() && tutorial && tutorial->enforced;
}

void FTUEManager::OnCreate() {
  MonoSingleton::OnCreate();
  // A second object of this class must not subscribe, or each event would be handled twice.
  if (Instance != this) return;
  AnswerQuestions();
  SessionEvents::_onGameEntered += {this, &FTUEManager::OnGameEntered};
  SessionEvents::_onShutdown += {this, &FTUEManager::OnShutdown};
  // After the session, whose scene is there before this one: it opens the page to go on with.
  GameServer4X::_onSimpleStatus += {this, &FTUEManager::OnSimpleStatus};
  PlayerState::_onUpdateMe += {this, [this] {
                                 // Whoever waits for the end of a tutorial hears of it before the
                                 // same record leads into another phase.
                                 TellCompleted();
                                 FollowServer();
                               }};
  TutorialFacts::FTUETriggerEvent += {this, &FTUEManager::OnFTUETrigger};
  EntityState::EntitiesUnlocked +=
      {this, [](const EntityState::List& unlocked) {
         for (const Ref<Entity>& entity : unlocked) {
           FTUEEntityNameTrigger::Trigger("EntityUnlock", entity->Type);
         }
       }};
  UIElementRepository::_repositoryUpdated += {this, &FTUEManager::OnUIElementsUpdated};
  DialogSystem::OnPagesUpdated += {this, &FTUEManager::UpdateUIOverlay};
  MenuSystem::OnPageChanged += {this, &FTUEManager::UpdateUIOverlay};
  AddDebugMenu();
}

void FTUEManager::AddDebugMenu() {
  AddTutorialDebugMenu();
  DebugMenu::AddButton("FTUE", "Skip Phase", {this, [this] {
                                                if (!IsFTUEActive()) return;
                                                // The commands have to stop here, or they would go
                                                // on acting while the server is being asked.
                                                EndCommands();
                                                PhaseComplete();
                                              }});
  DebugMenu::AddButton("FTUE", "Exit FTUE", {this, &FTUEManager::Leave});
}

void FTUEManager::AnswerQuestions() {
  TutorialStart::CanLead = true;
  // While commands run, their passthrough decides. Between two phases there are none, and an
  // enforced tutorial keeps the interface blocked until the next one begins.
  TutorialFacts::BlocksInterface = {
      this, [this] { return commands_ ? !commands_->AllowUIPassthrough : InEnforcedFTUE(); }};
  TutorialFacts::AwaitsPlayer = {
      this, [this] {
        return uiBlocker_ &&
               uiBlocker_->Get<GuideObjects>()->advanceSpeech->Object().ActiveInHierarchy();
      }};
  TutorialFacts::InEnforcedFTUE = &FTUEManager::InEnforcedFTUE;
  TutorialFacts::Start = {this, &FTUEManager::TriggerFTUE};
  TutorialFacts::End = {this, [this](FTUETypes type) {
                          if (IsFTUEActive() && flow_.Type == type) Leave();
                        }};
  TutorialFacts::AwaitElement = {this, [this](const Ref<Quest>& quest) {
                                   if (!std::ranges::count(triggeredQuests_, quest)) {
                                     triggeredQuests_.push_back(quest);
                                   }
                                 }};
  TutorialFacts::Resume = {this, [this](FTUETypes, FTUEPhaseTypes phase) { return Resume(phase); }};
  TutorialFacts::Leave = {this, [this] {
                            TestMode = false;
                            SetUIOverlay(false);
                          }};
}

// The session.

void FTUEManager::OnGameEntered() {
  OnLineRestored();
  // FollowServer does nothing before this is set, so records that came during the login are first
  // looked at in the call below.
  isInGame_ = bool(PlayerState::me);
  FollowServer();
}

/// What the phase has asked the server for may be lost.
void FTUEManager::OnLineRestored() {
  if (!IsFTUEActive()) return;
  if (!InEnforcedFTUE()) return Leave();
  // Calls SetPhase directly, since FollowServer passes over a phase that equals the present one,
  // and here that same phase has to begin again.
  SetPhase(PlayerState::me ? PlayerState::me->FTUEPhase : *Phase);
}

void FTUEManager::OnShutdown() {
  // Has to be down before Leave, which otherwise would make dialogs ready and show overlays of a
  // session that is ending.
  isInGame_ = false;
  // The next login begins the phase anew, with pages as it expects them.
  if (IsFTUEActive()) {
    GuiPageLoader::UnloadAllPages(
        {GuiPageIdentifier::s_menu_loading_page, GuiPageIdentifier::s_menu_login_page,
         GuiPageIdentifier::s_menu_initial_player_info, GuiPageIdentifier::s_dialog_general_info});
  }
  Leave();
  triggeredQuests_.clear();
  completedTutorials_.clear();
}

void FTUEManager::OnSimpleStatus(const Server::SimpleStatus& status) {
  if (status.statusCode == Server::StatusCode::QuickReconnect) OnLineRestored();
}

/// Lets an enforced tutorial lead into the game.
bool FTUEManager::Resume(FTUEPhaseTypes phase) {
  // A phase that already runs is left alone, so that its commands don't begin again.
  if (Phase != phase) SetPhase(phase);
  if (!commands_ || !commands_->OpensMenuPage()) return false;
  DialogSystem::SetReady(true);
  return true;
}

// Phases.

void FTUEManager::FollowServer() {
  // The record also changes for other reasons; one with the present phase must not restart it.
  if (!isInGame_ || !PlayerState::me || PlayerState::me->FTUEPhase == Phase) return;
  if (IsToBeFollowed(PlayerState::me->FTUEPhase)) SetPhase(PlayerState::me->FTUEPhase);
}

bool FTUEManager::IsToBeFollowed(FTUEPhaseTypes phase) const {
  // The record may be older than what was asked for.
  if (phase == FTUEPhaseTypes::None) return !awaitsAnswer_ || requested_ == FTUEPhaseTypes();
  const Ref<FTUETutorialDefinition> tutorial = FTUETutorialDefinition::GetTutorial(phase);
  // A phase counts if it was asked for, if commands are running, or if its tutorial is enforced.
  // So a phase of another tutorial that is found in the record at login does not start by itself.
  return phase == requested_ || commands_ || (tutorial && tutorial->enforced);
}

void FTUEManager::SetPhase(FTUEPhaseTypes phase) {
  if (phase == FTUEPhaseTypes::None || phase == FTUEPhaseTypes()) return Finish();
  EndCommands();
  // Also releases a RequestTransition that still waits for its answer, as isTold compares this
  // with the phase it asked for.
  requested_ = {};
  // The flow and the step have to be right before Phase is set: who hears of the phase may launch
  // the commands, and those are looked up by flow_.Type.
  flow_.UpdateCurrentPhase(phase);
  ActivePhaseStep = 0;
  if (Phase == phase) Phase = FTUEPhaseTypes::None;  // scenes begin anew, too
  Phase = phase;
  if (!commands_) LaunchCommandProcessor();  // who heard of the phase may have begun it
}

void FTUEManager::Leave() {
  EndCommands();
  // Must be read before Phase changes. A second call finds None and stops below, so that the rest
  // is undone once for each tutorial.
  const bool wasActive = IsFTUEActive();
  Phase = FTUEPhaseTypes::None;
  if (!wasActive) return;
  requested_ = {};
  ActivePhaseStep = 0;
  LacksPage = false;
  if (uiBlocker_) uiBlocker_->Destroy();
  overlay_ = {};
  RecogniseGestures(true);
  const std::vector<GuiPageIdentifier> suppressed = std::exchange(suppressed_, {});
  // Comes before ShowAgain, as overlays can't open while they are suppressed.
  SuppressGuiPages(suppressed, false);
  if (isInGame_) {
    DialogSystem::SetReady(true);
    ShowAgain(suppressed);
  }
  OnLeave();
  // The handlers belong to the tutorial that is over; the next one adds its own.
  OnLeave.Clear();
}

/// The player is through.
void FTUEManager::Finish() {
  // Read before Leave, after which no tutorial is active any more.
  const bool isFirstOne = IsFTUEActive() && flow_.Type == FTUETypes::OnRails;
  Leave();
  if (isFirstOne) EventTrackerPlugin::TrackEvent(EventTrackerPlugin::Event::FtueComplete);
}

void FTUEManager::PhaseComplete(Callback<void()> answered, FTUEPhaseTypes transitionTo) {
  const bool isTold = transitionTo != FTUEPhaseTypes() && transitionTo != FTUEPhaseTypes::None;
  // With phases A and B, the end of A asks the server for B. At the end of B nothing follows: the
  // tutorial finishes here without a request, and `answered` is called before this returns.
  const FTUEPhaseTypes next = isTold ? transitionTo : flow_.GetNextPhase();
  if (next != FTUEPhaseTypes::None) return RequestTransition(next, answered);
  Finish();
  answered();
}

void FTUEManager::RequestTransition(FTUEPhaseTypes phase, const Callback<void()>& answered) {
  requested_ = phase;
  awaitsAnswer_ = true;
  const auto known = [] { return PlayerState::me ? PlayerState::me->FTUEPhase : FTUEPhaseTypes(); };
  const auto goOn = [this, answered, phase] {
    // If C was asked for while the answer for B was still due, requested_ is C, and the answer for
    // B leaves the flag up for C. If the phase was entered meanwhile, requested_ is 0 and the flag
    // goes down.
    awaitsAnswer_ = requested_ != FTUEPhaseTypes() && requested_ != phase;  // to another request
    answered();
    FollowServer();
  };
  // The wait ends when the phase was entered or another one asked for, when the record has the
  // phase, or when the record has changed to anything else since the request. `before` is
  // therefore taken ahead of sending.
  const auto isTold = [this, phase, known, before = known()] {
    return requested_ != phase || known() == phase || known() != before;
  };
  // Where the player can touch nothing meanwhile he shall see why.
  const auto wait =
      overlay_.enabled && !overlay_.passthrough ? std::make_shared<AnswerSpinner>() : nullptr;
  // A handled status alone does not count as the answer, since the record may follow later. `wait`
  // is captured just to keep the spinner alive as long as this callback, and `from` is the phase
  // to begin again after a refusal.
  auto acknowledged = [this, answered, goOn, isTold, wait, from = *Phase](int, int status) {
    if (IsHandled(status)) return void(CoroutineUtils::OnceTold({this, goOn}, {this, isTold}));
    awaitsAnswer_ = false;
    answered();
    // A lost one is forgotten with its connection: the next one begins the phase anew, or ends it.
    if (IsRefused(status)) StartTask(TryPhaseAgain(from));
  };
  GameServer4X::Send(Server::RequestFTUETransitionTo{.ftuePhaseType = phase}, {this, acknowledged});
}

/// After a moment: a server that refuses what comes next may go on doing so.
Task FTUEManager::TryPhaseAgain(FTUEPhaseTypes phase) {
  co_await Seconds(1);
  // Within that second the player may have moved on or a new request may be out; beginning the old
  // phase again would throw that away.
  if (Phase == phase && !awaitsAnswer_) SetPhase(phase);
}

void FTUEManager::IncrementCurrentPhaseStep(const std::string& stepContent) {
  // The server gets the count from before the step: the first one is told as 0, and then
  // ActivePhaseStep is 1. Commands don't pass through here; they call TellStep with their place in
  // the list and leave ActivePhaseStep as it is.
  TellStep(ActivePhaseStep, stepContent);
  ActivePhaseStep = ActivePhaseStep + 1;
}

void FTUEManager::TellStep(int index, const std::string& stepContent) const {
  if (!IsFTUEActive()) return;
  GameServer4X::Send(Server::FTUEStepIncremented{
      .ftuePhaseType = Phase, .stepIndex = index, .stepContent = stepContent});
}

void FTUEManager::ResetCurrentPhaseStep() {
  ActivePhaseStep = 0;
  LaunchCommandProcessor();
}

// Their commands.

void FTUEManager::LaunchCommandProcessor() {
  EndCommands();
  const Ref<FTUETutorialDefinition> tutorial = GameDefinitions::FTUETutorialDefinitions[flow_.Type];
  if (!tutorial || !IsFTUEActive()) return;
  const std::vector<FTUECommandDefinition>& commands = tutorial->Commands[Phase];
  // Outside of TestMode, a phase that has only test commands counts as one without commands, so
  // that no cover goes up for it.
  const bool hasCommands = std::ranges::any_of(
      commands, [](const FTUECommandDefinition& command) { return TestMode || !command.testOnly; });
  // Without commands it is the scene that leads, or nobody.
  RecogniseGestures(!hasCommands);
  SetUIOverlay(hasCommands);
  if (!hasCommands) return;
  EventSystemModuleManager::EnableInputModule(true);
  commands_ = &SceneObject::New("commands", &GetTransform()).Add<FTUEGuidedPhase>();
  // The handlers have to be there before Begin, which starts with the first command at once.
  commands_->OnStepDone += {this, &FTUEManager::TellStep};
  commands_->OnPhaseDone += {this, [this] {
                               // Removes the commands but leaves the cover as it is, so that an
                               // enforced tutorial stays covered until the next phase, and
                               // PhaseComplete can tell whether a spinner is needed.
                               EndCommands();
                               PhaseComplete();
                             }};
  commands_->OnFailed += {this, &FTUEManager::OnFailed};
  commands_->Begin(commands);
}

void FTUEManager::EndCommands() {
  if (commands_) commands_->End();
}

void FTUEManager::OnFailed(const std::string& error, const std::string& step) {
  EndCommands();
  SetUIOverlay(false);
  // What is missing may be on its way; the next connection begins the phase anew.
  if (!GameServer4X::Connection()->LoginComplete) return;
  VNOutput::LogError(
      Format("{0} in {1}, phase: {2} step {3}", error, step, EnumName(*Phase), *ActivePhaseStep));
  DialogSystem::CloseAllPages();
  DialogSystem::SetReady(true);
  GeneralInfoDialog::ShowAtOnce({.headingText = Strings::GENERIC_SERVER_ERROR_TITLE,
                                 .infoText = {Strings::FTUE_UI_ERROR, {error}},
                                 .onDialogClosed = {this, &FTUEManager::SignInAnew}});
}

void FTUEManager::SignInAnew() {
  Leave();
  AuthenticationManager::Instance->ClearTokens();
  GameSequence::Instance->ManualDisconnect();
}

// What starts a tutorial.

bool FTUEManager::TriggerFTUE(FTUETypes type) {
  // An enforced tutorial gives way to none, and a running one is not started again by its own
  // trigger.
  if (InEnforcedFTUE() || (IsFTUEActive() && flow_.Type == type)) return false;
  // Asked before Leave, so that a tutorial that may not start doesn't end the one that runs.
  if (!TutorialStart::ValidateFTUEType(type)) return false;
  if (IsFTUEActive()) Leave();
  const FTUEPhaseTypes first = flow_.Begin(type);
  if (first == FTUEPhaseTypes::None) return false;
  SetPhase(first);
  // With phases A, B, C, A is entered without asking, and B is requested right away. SetPhase has
  // to come before the request, because it clears requested_. With A alone, nothing is requested.
  const FTUEPhaseTypes next = flow_.GetNextPhase();
  if (next == FTUEPhaseTypes::None) return true;
  const auto spinner = std::make_shared<AnswerSpinner>();
  // The callback does nothing but hold the spinner, which goes when the callback does.
  RequestTransition(next, {kNoOwner, [spinner] {}});
  return true;
}

void FTUEManager::OnFTUETrigger(const std::string& trigger) {
  if (!PlayerState::me || InEnforcedFTUE()) return;
  const Ref<FTUETutorialDefinition> running = GameDefinitions::FTUETutorialDefinitions[flow_.Type];
  // Several tutorials can share a trigger. While one of them runs, the trigger must not replace it
  // with another.
  if (IsFTUEActive() && running && running->trigger == trigger) return;
  for (const auto& [type, tutorial] : GameDefinitions::FTUETutorialDefinitions) {
    // The first tutorial that does start ends the search; those that are refused are passed over.
    if (tutorial->trigger == trigger && TriggerFTUE(type)) return;
  }
}

void FTUEManager::OnUIElementsUpdated(const std::string& element) {
  std::erase_if(triggeredQuests_, [](const Ref<Quest>& quest) { return quest->Completed; });
  // Runs over a copy, since starting a tutorial can lead to calls that change triggeredQuests_. A
  // quest stays in the list until it is completed, so its element can start the tutorial again
  // later.
  for (const Ref<Quest>& quest : std::vector(triggeredQuests_)) {
    const QuestDefinition& definition = *quest->Definition();
    if (definition.sceneElementName == element && TriggerFTUE(definition.fTUETypes)) return;
  }
}

/// Tells of each tutorial once that it is over.
void FTUEManager::TellCompleted() {
  for (const auto& [type, tutorial] : GameDefinitions::FTUETutorialDefinitions) {
    if (!PlayerState::me->HasCompletedTutorial(type)) continue;
    if (std::ranges::count(completedTutorials_, type)) continue;
    // Noted before the call, so that an update of the record during it doesn't tell of the same
    // tutorial again.
    completedTutorials_.push_back(type);
    TutorialStart::OnTutorialComplete(type);
  }
}

// The cover.

/// What interrupted one command may be what the next one is about. Between two phases only the
/// server can lead on: until the line is back, the player is free.
void FTUEManager::OnUpdate() {
  if (!commands_ && overlay_.enabled && !GameLine::IsLoggedIn()) {
    SetUIOverlay(false);
    RecogniseGestures(true);
  }
  if (!commands_) return;
  // Done in each frame while commands run, because an interruption can begin or end without an
  // event that this class hears.
  UpdateUIOverlay();
  // Steps measure with this time: a wait of 3 seconds that is interrupted for 5 ends after 8.
  if (!IsInterrupted()) commands_->time += Clock::DeltaTime();
}

SceneObject& FTUEManager::GetUIBlocker() {
  // Leave destroys the cover, so the next tutorial gets a new clone with nothing of the last one
  // on it.
  if (!uiBlocker_) uiBlocker_ = SceneObject::Clone(*uiBlockerPrefab, &GetTransform());
  return *uiBlocker_;
}

void FTUEManager::SetUIOverlay(bool enabled, bool enablePassthrough) {
  overlay_ = {.enabled = enabled, .passthrough = enablePassthrough};
  UpdateUIOverlay();
}

bool FTUEManager::IsInterruptedBy(GuiPageIdentifier page) const {
  const Handle<GuiPage> loaded = GuiPageLoader::GetLoadedPage(page);
  // A page that the present command points into doesn't interrupt, or the cover would vanish just
  // when it has to show something there.
  return loaded && loaded->interruptsTutorial && !(commands_ && commands_->PointsInto(*loaded));
}

/// The player has to answer or close something first that the tutorial knows nothing of.
bool FTUEManager::IsInterrupted() const {
  const GuiPageIdentifier dialog = DialogSystem::CurrentlyOpenPage();
  // Without the test for None, no open dialog and no current news could pass for a match, and the
  // tutorial would count as interrupted.
  const bool isNews = dialog != GuiPageIdentifier::None && InterstitialManager::Instance &&
                      InterstitialManager::Instance->CurrentDialog() == dialog;
  return isNews || IsInterruptedBy(dialog) || IsInterruptedBy(MenuSystem::CurrentlyOpenPage());
}

void FTUEManager::UpdateUIOverlay() {
  const bool isShown = overlay_.enabled && IsFTUEActive() && !IsInterrupted();
  // Keeps a cover from being made only to be hidden.
  if (!isShown && !uiBlocker_) return;
  GetUIBlocker().SetActive(isShown);
  GetUIBlocker().Get<GuideObjects>()->LetTouchesThrough(overlay_.passthrough);
}

// Pages.

void FTUEManager::LoadSceneCallback(const GuiPageData& page, Callback<void()> whenOpen) {
  DialogSystem::SetReady(true);
  // Dialogs and menus hand over the opened page, which `whenOpen` has no use for.
  const auto opened = [whenOpen](GuiPage&) { whenOpen(); };
  switch (GuiList::SceneNameToPageType(GuiList::IdentifierToSceneName(page.identifier))) {
    case PageType::Overlay:
      return OverlaySystem::ShowPage(page, whenOpen);
    case PageType::Dialog:
      if (DialogSystem::CurrentlyOpenPage() == page.identifier) return whenOpen();
      return DialogSystem::ShowPage(page, {.whenLoaded = {kNoOwner, opened}});
    case PageType::Menu:
      return MenuSystem::MoveToPage(
          page, {.replaceCurrent = InEnforcedFTUE(), .whenShown = {kNoOwner, opened}});
  }
}

void FTUEManager::SuppressGuiPages(const std::vector<GuiPageIdentifier>& pages, bool suppress) {
  if (suppress) {
    // Both systems get the whole list, whatever kind the pages are. suppressed_ gathers the pages
    // of all calls, so that Leave can release those that no command has released.
    DialogSystem::SuppressPages(pages);
    OverlaySystem::SuppressPages(pages);
    suppressed_.insert(suppressed_.end(), pages.begin(), pages.end());
  } else {
    DialogSystem::UnsuppressPages(pages);
    OverlaySystem::UnsuppressPages(pages);
  }
}
