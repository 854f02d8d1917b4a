// The player touches an element of the interface, or sees it happen.
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "enums/FTUECommandTypes.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/GuidedProcess.h"
#include "tutorial/guide/GuidedHideable.h"
#include "ui/lists/DynamicListViewBase.h"
#include "ui/pages/UIElementRepository.h"
#include "ui/scrolling/ScrollRectSelection.h"
#include "ui/sound/AudioButtonHandler.h"

namespace {

/// As a tap does, with its sound.
void Press(const Button& button) {
  Selectable::Used(button);
  button.onClick();
}

void PressForSound(const Button& button) {
  // As in Press, but onClick isn't called, so its listeners don't act. Only the button's own sound
  // handler runs; a button without one stays silent.
  Selectable::Used(button);
  if (const auto sound = button.Object().Get<AudioButtonHandler>()) sound->OnClick();
}

/// Where the player can use the pages, he may go to others and come back.
Task TouchButton(GuidedProcess& step, void (*press)(const Button&)) {
  const std::string missing = step.instruction.sceneElementName + " button missing.";
  step.ReportElement();
  co_await step.WaitForSceneElement();
  // Fails before the player is asked to touch something that is no button. The result isn't kept,
  // as the page may change during the wait; the button is looked up again for the press.
  step.Needed<Button>(missing);
  co_await GuidedHideable::WaitForLoadingComplete();
  // Exists only while the step waits, and only where the player may use the pages meanwhile.
  std::optional<GuidedHideable> pages;
  if (step.processor.AllowUIPassthrough) pages.emplace(step.processor);
  co_await step.WaitForTouch();
  // Ended before the press, so that it is gone when the button's listeners run.
  pages.reset();
  press(step.Needed<Button>(missing));
  co_await step.Pause();
}

Task PressUIButton(GuidedProcess& step) { return TouchButton(step, &Press); }

/// Only the tutorial goes on.
Task PressUIButtonFake(GuidedProcess& step) { return TouchButton(step, &PressForSound); }

Task PressUIButtonIfAvailable(GuidedProcess& step) {
  step.ReportElement();
  co_await step.LookForElement(step.instruction.sceneElementName, step.instruction.durationSeconds);
  // An element that is missing, inactive or no button ends the step quietly, where TouchButton
  // would throw.
  if (!step.ElementIsActive() || !step.element->Get<Button>()) co_return;
  co_await step.WaitForTouch();
  // The element may vanish while the player is waited for, so it is checked again; without it
  // nothing is pressed. The command's time went into the search, and no pause follows.
  const Handle<Button> button = step.element ? step.element->Get<Button>() : nullptr;
  if (button) Press(*button);
}

/// What listens to the toggle acts; the toggle itself stays as it is.
Task PressUIToggle(GuidedProcess& step) {
  const std::string missing = step.instruction.sceneElementName + " toggle missing";
  step.ReportElement();
  co_await step.WaitForSceneElement();
  // Only a check before the wait, as in TouchButton; the toggle is fetched anew afterwards.
  step.Needed<Toggle>(missing);
  co_await step.WaitForTouch();
  // The listeners get true whatever the toggle shows, so one that is already on reports it once
  // more.
  step.Needed<Toggle>(missing).onValueChanged(true);
  co_await step.Pause();
}

// Without the player.

Task SimulateButtonPress(GuidedProcess& step) {
  step.ReportElement();
  co_await step.WaitForSceneElement();
  // The same press as after a real touch, listeners included, but without any wait for the player.
  Press(step.Needed<Button>(step.instruction.sceneElementName + " button missing"));
  co_await step.Pause();
}

void Activate(const GuidedProcess& step) {
  // Needs step.element, so the caller must have found it first. A button has precedence; only an
  // element without one is tried as a toggle, and one that is neither fails.
  if (const Handle<Button> button = step.element->Get<Button>()) return Press(*button);
  step.Needed<Toggle>(step.instruction.sceneElementName + " uninteractable").onValueChanged(true);
}

Task ActivateUIButton(GuidedProcess& step) {
  step.ReportElement();
  co_await step.WaitForSceneElement();
  Activate(step);
  co_await step.Pause();
}

Task ActivateUIButtonIfAvailable(GuidedProcess& step) {
  step.ReportElement();
  co_await step.LookForElement(step.instruction.sceneElementName, step.instruction.durationSeconds);
  // Unlike ActivateUIButton, gives up quietly if the element hasn't appeared in the command's
  // time, and then skips the pause too.
  if (!step.ElementIsActive()) co_return;
  Activate(step);
  co_await step.Pause();
}

/// Once its list has all its rows.
Task ScrollToUIElement(GuidedProcess& step) {
  step.ReportElement();
  co_await step.WaitForActiveElement();
  const auto selection = step.element->GetInParents<ScrollRectSelection>();
  // A ScrollRectSelection above the element names the view to scroll; without one the ScrollView
  // above it is taken.
  const auto view = selection ? selection->scrollRect : step.element->GetInParents<ScrollView>();
  if (!view) throw std::runtime_error("ScrollRectSelection missing");
  const auto list = view->Object().Get<DynamicListViewBase>();
  const auto isOver = step.processor.Timer(GuidedProcess::kTimeoutDelay);
  // Rows may still change while the list refreshes. A view without a list doesn't wait, and after
  // kTimeoutDelay the step scrolls anyway.
  co_await Until([&] { return !list || !list->Refreshing || isOver(); });
  // Looked up again, since the refresh may have replaced the row found before. If it is gone,
  // nothing scrolls and the step merely pauses.
  const auto element = UIElementRepository::GetNamedElement(step.instruction.sceneElementName);
  if (selection && element) {
    selection->Select(*element);
  } else if (view && element) {
    view->GlideTo(element->GetTransform().AsRect());
  }
  co_await step.Pause();
}

// The two Activate commands speak of elements, not buttons, as their steps also accept a toggle.
const GuidedSteps kSteps{
    {FTUECommandTypes::PressUIButton, PressUIButton},
    {FTUECommandTypes::PressUIButtonFake, PressUIButtonFake},
    {FTUECommandTypes::PressUIButtonIfAvailable, PressUIButtonIfAvailable},
    {FTUECommandTypes::PressUIToggle, PressUIToggle},
    {FTUECommandTypes::SimulateButtonPress, SimulateButtonPress},
    {FTUECommandTypes::ActivateUIElement, ActivateUIButton},
    {FTUECommandTypes::ActivateUIElementIfAvailable, ActivateUIButtonIfAvailable},
    {FTUECommandTypes::ScrollToUIElement, ScrollToUIElement}};

}  // namespace
