/*
 * Takes pop-ups from the queue in InterstitialState, opens their dialogs and reports what became
 * of them. Page changes and updates lead through Begin to ShowNext, which hands the first fitting
 * one to Display. Events carry it on: OnShown once the dialog has loaded, FollowDialogs once it is
 * gone, which calls Close and perhaps ShowNext again. current_ is set from the moment of opening
 * but wasShown_ only after loading, and only a pop-up with both is recorded by Close.
 */
#include "views/interstitials/InterstitialManager.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/InterstitialDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/InterstitialTypes.h"
#include "model/heroes/HeroInfo.h"
#include "model/interstitials/InterstitialState.h"
#include "model/player/PlayerState.h"
#include "net/SessionEvents.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/TutorialFacts.h"
#include "views/interstitials/InterstitialButtons.h"
#include "views/interstitials/InterstitialParameters.h"

MEMBERS(InterstitialManager)

Global<Event<GuiPageIdentifier>> InterstitialManager::OnInterstitialChanged;
Global<Event<const Ref<Interstitial>&, bool&>> InterstitialManager::_onInterstitialAdded;

namespace {

using enum InterstitialTypes;
using Page = GuiPageIdentifier;

/// Those that are left in here are still to be shown.
std::vector<Ref<Interstitial>>& Queue() { return InterstitialState::Instance->SortedInterstitials; }

Ref<InterstitialDefinition> DefinitionOf(const Interstitial& interstitial) {
  return GameDefinitions::InterstitialTypes[interstitial.Type()];
}

// These pass the enforced tutorial and may cover a battle that is being watched.
bool ConcernsEverybody(const Interstitial& interstitial) {
  const InterstitialTypes type = interstitial.Type();
  return type == Maintenance || type == GameUpdate || type == IAPSuccess;
}

bool TellsOfEvent(const Interstitial& interstitial) {
  return interstitial.Type() == EventMilestone || interstitial.Type() == EventEnd;
}

bool IsWatchingBattle() { return MenuSystem::CurrentlyOpenPage() == Page::s_menu_battle_anamatic; }

// It is 0 until the player's hero is known, which holds back kinds whose minCastleLevel is 1 or
// more.
int CastleLevel() {
  const Ref<Player> me = PlayerState::me;
  return me && me->HeroInfo ? me->HeroInfo->CastleLevel : 0;
}

}  // namespace

void InterstitialManager::OnEnable() {
  Listen(InterstitialState::_onUpdateInterstitialState, &InterstitialManager::OnUpdated);
  Listen(MenuSystem::OnPageChanged, &InterstitialManager::OnPageChanged);
  Listen(GuiPageLoader::PageLoadFailed,
         [this](Page page, const std::string&) { OnLoadFailed(page); });
  Listen(DialogSystem::OnPagesUpdated, [this](Page, Page) { FollowDialogs(); });
  Listen(SessionEvents::_onGameEntered, [this] { gameEntered_ = true; });
  Listen(InterstitialInteraction::_onInterstitialInteraction, [this] { interacted_ = true; });
  Listen(InterstitialResurface::_onToggleResurface, [this](bool may) { mayComeBack_ = may; });
}

void InterstitialManager::ResetState() {
  // A retry left running would go on into the next session. What is not reset here, such as
  // interacted_ and parameters_, is set again by OnShown or Display before it is read.
  retry_.Stop();
  current_ = {};
  wasShown_ = false;
  reason_ = Reason::None;
  place_ = Page::None;
  gameEntered_ = false;
  closed_.clear();
  refused_.clear();
  shown_.Clear();
}

// When they show.

/// Coming back from a page of the city or the map is not entering it.
void InterstitialManager::OnPageChanged(Page page) {
  if (page != Page::s_menu_city_map && page != Page::s_menu_main_map) return;
  // Other pages leave place_ alone: city, some menu, city gives CityShown and then CameBack; the
  // map after that gives EnteredMap, and the city once more EnteredCity.
  if (page == place_) return Begin(Reason::CameBack);
  const bool isFirst = place_ == Page::None;
  place_ = page;
  Begin(page == Page::s_menu_main_map ? Reason::EnteredMap
        : isFirst                     ? Reason::CityShown
                                      : Reason::EnteredCity);
}

void InterstitialManager::OnUpdated() {
  ForgetUnshown();
  // An update may bring again what was closed in this session; its id gives it away.
  std::erase_if(Queue(),
                [this](const Ref<Interstitial>& one) { return closed_.contains(one->Id); });
  ThankOverDialogs();
  if (!current_ && ImportantInterstitialsInQueue()) Begin(Reason::News);
  // Goes through a copy, because Display can take entries out of the queue. A listener's flag
  // bypasses CanShow, and Display then closes the present pop-up in favour of the new one.
  for (const Ref<Interstitial>& one : std::vector(Queue())) {
    bool now = false;
    _onInterstitialAdded(one, now);
    if (now && Display(one)) return;
  }
}

void InterstitialManager::Begin(Reason reason) {
  ForgetUnshown();
  // A stronger reason is kept: News during CityShown leaves CityShown, while EnteredMap replaces
  // CameBack. This happens even while a pop-up shows, so that FollowDialogs knows afterwards
  // whether to go on.
  if (reason_ == Reason::None || reason_ == Reason::CameBack) reason_ = reason;
  if (current_) return;
  retry_.Stop();
  ShowNext();
}

void InterstitialManager::ShowNext() {
  // reason_ survives the wait, so the retry goes on with the same choice.
  if (!IsReady()) return TryAgainLater();
  bool mustWait = false;
  for (const Ref<Interstitial>& one : std::vector(Queue())) {
    if (!CanShow(*one)) continue;
    if (reason_ == Reason::CameBack && !TellsOfEvent(*one)) continue;
    if (IsWatchingBattle() && !ConcernsEverybody(*one)) {
      // Those behind it still get their turn: with a quest and then a maintenance notice in the
      // queue, the notice shows over the battle. If nothing can, the quest is tried again later.
      mustWait = true;
    } else if (Display(one)) {
      return;
    }
  }
  if (mustWait) return TryAgainLater();
  reason_ = Reason::None;
}

void InterstitialManager::TryAgainLater() {
  // Only one retry is kept at a time.
  retry_.Stop();
  retry_ = StartTask(ShowNextLater());
}

Task InterstitialManager::ShowNextLater() {
  const int seconds =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::InterstitialRetryDelayInSeconds);
  // A setting of 0 or less still waits one second, so retries cannot follow each other without a
  // pause.
  co_await Seconds(std::max(seconds, 1));
  // Let go first: ShowNext may reach TryAgainLater, whose Stop would otherwise hit this running
  // task.
  retry_ = {};
  ThankOverDialogs();
  if (!current_) ShowNext();
}

bool InterstitialManager::IsReady() {
  return gameEntered_ && !current_ && DialogSystem::ReadyToShow() && DialogSystem::Empty() &&
         !GuiPageLoader::IsLoading();
}

bool InterstitialManager::CanShow(const Interstitial& interstitial) const {
  const Ref<InterstitialDefinition> definition = DefinitionOf(interstitial);
  const int castle = CastleLevel();
  // With a limit of 2, counts of 0 and 1 pass and 2 does not. Both castle levels are included in
  // the range.
  return definition && !interstitial.Viewed &&
         shown_[interstitial.Type()] < definition->perSessionLimit && ShowsHere(*definition) &&
         castle >= definition->minCastleLevel && castle <= definition->maxCastleLevel &&
         (ConcernsEverybody(interstitial) || !TutorialFacts::InEnforcedFTUE());
}

bool InterstitialManager::ShowsHere(const InterstitialDefinition& definition) const {
  return definition.showAnywhere || (definition.showInCity && place_ == Page::s_menu_city_map) ||
         (definition.showInMap && place_ == Page::s_menu_main_map);
}

bool InterstitialManager::IsImportant(const Interstitial& interstitial) const {
  const InterstitialTypes type = interstitial.Type();
  // The present one counts without CanShow, since Display has already added it to shown_ and it
  // may have reached its limit. A refused one does not count, or it would hold up whoever waits
  // for the important ones.
  const bool mayShow = &interstitial == current_.get() ||
                       (CanShow(interstitial) && !refused_.contains(interstitial.Id));
  return mayShow && (ConcernsEverybody(interstitial) || type == CastleQuestComplete ||
                     type == SpecialQuestComplete);
}

bool InterstitialManager::ImportantInterstitialsInQueue() const {
  return std::ranges::any_of(Queue(),
                             [this](const Ref<Interstitial>& one) { return IsImportant(*one); });
}

/// Until he is thanked, who has paid may think that he must pay again.
void InterstitialManager::ThankOverDialogs() {
  // With no dialog open, the thanks come the usual way through ShowNext.
  if (!gameEntered_ || DialogSystem::Empty() || TutorialFacts::BlocksInterface()) return;
  for (const Ref<Interstitial>& one : std::vector(Queue())) {
    if (one->Type() != IAPSuccess || one == current_ || !CanShow(*one)) continue;
    const Ref<InterstitialDefinition> definition = DefinitionOf(*one);
    const GuiPageParameters thanks = ParametersOf(*one, *definition);
    DialogSystem::ShowPage({definition->dialog, thanks});
    // Recorded as soon as it is open, with 0 seconds, because current_ and FollowDialogs do not
    // follow it. If it did not open, it stays in the queue for the next attempt.
    if (DialogSystem::PageIsOpen(thanks)) Record(*one, 0, false, false);
  }
}

// One of them.

Ref<Interstitial> InterstitialManager::GetQueuedInterstitial(InterstitialTypes type) const {
  const auto found = std::ranges::find_if(
      Queue(), [=](const Ref<Interstitial>& one) { return one->Type() == type && !IsStale(*one); });
  return found == Queue().end() ? nullptr : *found;
}

GuiPageIdentifier InterstitialManager::CurrentDialog() const {
  const Ref<InterstitialDefinition> definition = current_ ? DefinitionOf(*current_) : nullptr;
  return definition ? definition->dialog : Page::None;
}

bool InterstitialManager::ShowInterstitial(InterstitialTypes type) {
  // Place, castle level and session limit are not asked here. If one cannot be displayed, the next
  // of the type is tried.
  return std::ranges::any_of(std::vector(Queue()), [&](const Ref<Interstitial>& one) {
    return one->Type() == type && !IsStale(*one) && (one == current_ || Display(one));
  });
}

bool InterstitialManager::Display(const Ref<Interstitial>& interstitial) {
  const Ref<InterstitialDefinition> definition = DefinitionOf(*interstitial);
  if (!definition) return false;
  if (IsStale(*interstitial)) {
    // Leaves the queue for good, whereas one that lacks its event stays and can be tried again.
    Record(*interstitial, 0, false, false);
    return false;
  }
  if (LacksEvent(*interstitial)) return false;
  // The former one must be reported before current_ is overwritten.
  Close();
  current_ = interstitial;
  const Page page = definition->dialog;
  parameters_ = ParametersOf(*interstitial, *definition);
  DialogSystem::ShowPage({page, parameters_},
                         {.whenLoaded = {this, [this, interstitial] { OnShown(*interstitial); }}});
  // If something during ShowPage has already put another in its place, that one must not be
  // cleared. A refused pop-up stays in the queue, and its mark goes once it opens.
  if (current_ == interstitial && !DialogSystem::PageIsOpen(page)) {
    refused_.insert(interstitial->Id);
    current_ = {};
    return false;
  }
  refused_.erase(interstitial->Id);
  shown_.Set(interstitial->Type(), shown_[interstitial->Type()] + 1);
  return true;
}

void InterstitialManager::ForgetUnshown() {
  // Nothing is recorded, so it remains in the queue and may be displayed again.
  if (current_ && !wasShown_ && !DialogSystem::PageIsOpen(CurrentDialog())) current_ = {};
}

void InterstitialManager::OnLoadFailed(Page page) {
  if (!current_ || wasShown_ || CurrentDialog() != page) return;
  // Its id keeps later updates from bringing it back in this session, though no view is recorded.
  closed_.insert(current_->Id);
  std::erase(Queue(), current_);
  current_ = {};
  ShowNext();
}

/// For the first time.
void InterstitialManager::OnShown(const Interstitial& interstitial) {
  // Loading may end after another has become the present one.
  if (current_ != &interstitial) return;
  wasShown_ = true;
  shownAt_ = Clock::Time();
  // Starts afresh, so that clicks in an earlier pop-up do not count for this one.
  interacted_ = false;
  mayComeBack_ = true;
  OnInterstitialChanged(CurrentDialog());
}

void InterstitialManager::FollowDialogs() {
  if (!wasShown_) return;
  // Another dialog may only cover it, a question before a purchase for example.
  const bool isStillOpen = parameters_ ? DialogSystem::PageIsOpen(parameters_)
                                       : DialogSystem::PageIsOpen(CurrentDialog());
  if (isStillOpen) return;
  Close();
  // Relies on the order of Reason: CameBack and those after it go on to the next, while News ends
  // after one unless important ones still wait.
  if (reason_ > Reason::News || ImportantInterstitialsInQueue()) {
    ShowNext();
  } else {
    reason_ = Reason::None;
  }
}

void InterstitialManager::Close() {
  // Both are cleared before anything is reported, so a call that comes back here finds nothing to
  // close twice. The local Ref keeps the pop-up alive while Record takes it out of the queue.
  const bool wasShown = std::exchange(wasShown_, false);
  const Ref<Interstitial> closed = std::exchange(current_, {});
  if (!closed || !wasShown) return;
  // Shown at 100.0 and closed at 107.9, it is recorded with 7 seconds. If the player used its
  // button, it is neither dismissed nor allowed back, whatever the toggle says.
  Record(*closed, Clock::Time() - shownAt_, !interacted_, mayComeBack_ && !interacted_);
  OnInterstitialChanged(Page::None);
}

void InterstitialManager::Record(const Interstitial& interstitial, double seconds, bool dismissed,
                                 bool mayComeBack) {
  closed_.insert(interstitial.Id);
  std::erase_if(Queue(), [&](const Ref<Interstitial>& one) { return one.get() == &interstitial; });
  InterstitialState::Instance->RecordInterstitialView(interstitial.Id, int(seconds), dismissed,
                                                      mayComeBack);
}
