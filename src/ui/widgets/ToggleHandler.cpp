/*
 * Sets a list of toggles together and plays an animator state for each one that changes. Hear
 * attaches a listener per toggle, and the listener leads to OnToggle, which picks the state to
 * play. OnEnable attaches the listeners before it resets the toggles, so a change that the reset
 * announces is heard as well.
 */
#include "ui/widgets/ToggleHandler.h"

#include <algorithm>

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"

using UiToggle = ToggleHandler::UiToggle;

MEMBERS(ToggleHandler, toggleList, resetToggleStateOnEnable, RefreshFromChildren, SetAll, ToggleAll)
MEMBERS(UiToggle, toggleObject, toggleStateOnEnable, animator, toggleOnAnimName, toggleOffAnimName)

namespace {

UiToggle* Find(std::vector<UiToggle>& toggles, const Handle<Toggle>& toggle) {
  auto found = std::ranges::find(toggles, toggle, &UiToggle::toggleObject);
  return found == toggles.end() ? nullptr : &*found;
}

}  // namespace

void ToggleHandler::OnEnable() {
  BaseHookRuns<ToggleHandler, "OnEnable">();
  for (const UiToggle& one : toggleList) Hear(one);
  if (resetToggleStateOnEnable) ResetToggles();
}

void ToggleHandler::ResetToggles() {
  for (const UiToggle& one : toggleList) {
    if (one.toggleObject) one.toggleObject->on = one.toggleStateOnEnable;
  }
}

void ToggleHandler::Hear(const UiToggle& toggle) {
  if (!toggle.toggleObject) return;
  // The listener keeps the toggle's handle and looks its entry up at each change. A pointer to the
  // entry would dangle once RefreshFromChildren rebuilds the list; a toggle that is no longer
  // listed is ignored.
  Listen(toggle.toggleObject->onValueChanged, [this, which = toggle.toggleObject](bool on) {
    if (const UiToggle* one = Find(toggleList, which)) OnToggle(*one, on);
  });
}

void ToggleHandler::OnToggle(const UiToggle& toggle, bool on) {
  BaseHookRuns<ToggleHandler, "OnToggle">();
  const std::string& state = on ? toggle.toggleOnAnimName : toggle.toggleOffAnimName;
  if (toggle.animator && !state.empty()) toggle.animator->Play(state);
}

void ToggleHandler::RefreshFromChildren() {
  // The old entries are kept aside so that toggles found again keep their animator, state names
  // and starting state.
  std::vector<UiToggle> before = std::exchange(toggleList, {});
  for (const Handle<Toggle>& toggle : Object().GetAllInChildren<Toggle>()) {
    const UiToggle* known = Find(before, toggle);
    toggleList.push_back(known ? *known : UiToggle{toggle});
    // Known toggles are not heard a second time, or one change would play twice. While the handler
    // is inactive, this is left to OnEnable.
    if (!known && ActiveAndEnabled()) Hear(toggleList.back());
  }
}

void ToggleHandler::SetAll(bool on) {
  for (const UiToggle& one : toggleList) {
    if (one.toggleObject) one.toggleObject->on = on;
  }
}

void ToggleHandler::ToggleAll() {
  for (const UiToggle& one : toggleList) {
    // Each toggle is flipped by itself, so a mixed list stays mixed: on, off, on becomes off, on,
    // off.
    if (one.toggleObject) one.toggleObject->on = !*one.toggleObject->on;
  }
}
