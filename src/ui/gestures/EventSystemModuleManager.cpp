#include "ui/gestures/EventSystemModuleManager.h"

#include "engine/input/EventSystem.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "engine/world/Screen.h"

MEMBERS(EventSystemModuleManager, eventSystem, defaultPixelDragThreshold, defaultPixelDragDPI)

void EventSystemModuleManager::OnCreate() {
  MonoSingleton::OnCreate();
  if (Instance != this) return;
  eventSystem->dragThreshold =
      RoundToInt<int>(defaultPixelDragThreshold * Screen::dotsPerInch / defaultPixelDragDPI);
  EnableInputModule(true);
}

void EventSystemModuleManager::EnableInputModule(bool enable) {
  if (Instance) Instance->eventSystem->Object().SetActive(enable);
}
