#include "ui/widgets/RadioHandler.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"

MEMBERS(RadioHandler, defaultSelection, SetOn, SetOff)

void RadioHandler::OnEnable() {
  BaseHookRuns<RadioHandler, "OnEnable">();
  Quietly([this] { ToggleHandler::OnEnable(); });
  if (currentIndex_ >= 0) return;
  SetOn(defaultSelection);
  if (currentIndex_ >= std::ssize(toggleList) || currentIndex_ < 0) return;
  // Whoever listens to the toggle shows what belongs to it, also where the scene has it on already.
  const Handle<Toggle>& first = toggleList[std::size_t(currentIndex_)].toggleObject;
  Quietly([&] {
    if (first) first->onValueChanged(true);
  });
}

void RadioHandler::ResetToggles() {
  if (currentIndex_ >= 0) return SetOn(currentIndex_);
  ToggleHandler::ResetToggles();
}

void RadioHandler::SetOn(int index) {
  currentIndex_ = index;
  if (index < 0 || index >= std::ssize(toggleList)) return;
  Quietly([&] {
    for (int i = 0; i < std::ssize(toggleList); ++i) {
      const Handle<Toggle> toggle = toggleList[std::size_t(i)].toggleObject;
      if (toggle) toggle->on = i == index;
    }
  });
}

void RadioHandler::SetOff(int index) {
  if (index == currentIndex_) currentIndex_ = -1;
  if (index < 0 || index >= std::ssize(toggleList)) return;
  const Handle<Toggle> toggle = toggleList[std::size_t(index)].toggleObject;
  Quietly([&] {
    if (toggle) toggle->on = false;
  });
}

void RadioHandler::OnToggle(const UiToggle& toggle, bool on) {
  BaseHookRuns<RadioHandler, "OnToggle">();
  ToggleHandler::OnToggle(toggle, on);
  if (isRefreshing_) return;
  const Handle<Toggle> clicked = toggle.toggleObject;
  for (int i = 0; i < std::ssize(toggleList); ++i) {
    if (toggleList[std::size_t(i)].toggleObject == clicked) return SetOn(i);
  }
}

void RadioHandler::Quietly(const std::function<void()>& change) {
  struct Quiet {  // also after an error of a listener
    bool& flag;
    const bool before = std::exchange(flag, true);
    ~Quiet() { flag = before; }
  } quiet{isRefreshing_};
  change();
}
