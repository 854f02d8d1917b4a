/*
 * Counts who needs the player to wait, and turns these counts into a visible spinner and a touch
 * block every frame. The begin and end calls and AnswerSpinner only change the shared users;
 * OnUpdate derives from them whether to block, which way to fade and when to tell the listeners.
 * The counts live outside the component, so they can change while there is no instance.
 */
#include "ui/pages/GlobalSpinner.h"

#include <algorithm>

#include "core/LoadingScreen.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "enums/GuiPageIdentifier.h"
#include "net/GameLine.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(GlobalSpinner, spinnerGroup, spinnerBlocker, spinnerCanvas, message, spinnerInvisibleTime,
        spinnerFadeUpTime, spinnerFadeDownTime)

Global<Event<bool>> GlobalSpinner::_onGlobalSpinnerStateChange;

namespace {
struct Users {
  int all = 0;
  int blocking = 0;
  int awaitingAnswers = 0;
  float blockedSeconds = 0;  // left of a timed block
  bool atOnce = false;       // until the spinner has faded out
};
Global<Users> users;

/// Then the player must be able to act on it, though he may wait for an answer that was lost.
bool LoadingHasFailed() {
  // The page is tested first, so LoadingScreen::Current is used only while the loading page is
  // open.
  return MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_loading_page &&
         LoadingScreen::Current->HasError();
}
}  // namespace

void GlobalSpinner::BeginSpinner() { ++users.all; }
void GlobalSpinner::EndSpinner() { --users.all; }

void GlobalSpinner::BeginSpinnerBlocking(Appears appears) {
  if (appears == Appears::AtOnce) users.atOnce = true;
  ++users.all;
  ++users.blocking;
}
void GlobalSpinner::EndSpinnerBlocking() {
  --users.all;
  --users.blocking;
}

void GlobalSpinner::ShowBlockingSpinnerForSeconds(float seconds) {
  // With 3 seconds left, a call for 1 keeps the 3, and a call for 5 makes it 5.
  users.blockedSeconds = std::max(users.blockedSeconds, seconds);
}

bool GlobalSpinner::HasBlockingSpinner() { return users.blocking > 0; }
bool GlobalSpinner::BlocksTouches() {
  const bool isWanted = users.blockedSeconds > 0 || HasBlockingSpinner() ||
                        (users.awaitingAnswers > 0 && GameLine::IsLoggedIn());
  return isWanted && !LoadingHasFailed();
}

void GlobalSpinner::SetMessage(const std::string& text) {
  if (Instance && Instance->message) Instance->message->text = text;
}

bool GlobalSpinner::IsActive() {
  return Instance && Instance->spinnerGroup && Instance->spinnerGroup->ActiveSelf();
}

void GlobalSpinner::OnStart() {
  spinnerCanvas->swallowsTouches = true;  // before it can be seen, too
  spinnerGroup->SetActive(false);
}

void GlobalSpinner::OnUpdate() {
  users.blockedSeconds = std::max(0.f, users.blockedSeconds - Clock::DeltaTime());
  const bool blocks = BlocksTouches();
  const bool wanted = blocks || (users.all > 0 && !LoadingHasFailed());
  // While the spinner fades out, the blocker keeps the value it had last.
  if (wanted) spinnerBlocker->catchesTouches = blocks;
  Fade(wanted);

  // Active as soon as it is wanted, even at opacity 0: the blocker below the group has to work
  // during the invisible time. Afterwards it stays until the fade has reached 0.
  const bool active = wanted || spinnerCanvas->opacity > 0;
  if (active == spinnerGroup->ActiveSelf()) return;
  if (!active) users.atOnce = false;
  spinnerGroup->SetActive(active);
  _onGlobalSpinnerStateChange(active);
}

void GlobalSpinner::Fade(bool wanted) {
  activeTime_ = wanted ? activeTime_ + Clock::DeltaTime() : 0;
  float& opacity = spinnerCanvas->opacity;
  // With a spinnerInvisibleTime of 2, nothing shows until activeTime_ reaches 2. When the spinner
  // is wanted again during its fade, opacity is still above 0 and it rises without a new wait.
  const bool waits = !users.atOnce && activeTime_ < spinnerInvisibleTime && opacity == 0;
  if (wanted && waits) return;
  // With 0.25 seconds to fade up, a frame of 0.05 seconds adds 0.05 / 0.25 = 0.2 to the opacity.
  const float step = wanted ? 1 / spinnerFadeUpTime : -1 / spinnerFadeDownTime;
  opacity = std::clamp(opacity + step * Clock::DeltaTime(), 0.f, 1.f);
}

AnswerSpinner::AnswerSpinner(GlobalSpinner::Appears appears) {
  if (appears == GlobalSpinner::Appears::AtOnce) users.atOnce = true;
  // Counted apart from blocking, so that BlocksTouches can ignore it while the line is not logged
  // in.
  ++users.awaitingAnswers;
}
AnswerSpinner::~AnswerSpinner() { --users.awaitingAnswers; }
