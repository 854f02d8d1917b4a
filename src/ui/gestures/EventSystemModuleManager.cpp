/*
 * Switches the event system's object on and off for the gestures, and refits its drag threshold to
 * the screen's density in each update.
 */
#include "ui/gestures/EventSystemModuleManager.h"

#include "engine/input/EventSystem.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "engine/world/Screen.h"

MEMBERS(EventSystemModuleManager, eventSystem, defaultPixelDragThreshold, defaultPixelDragDPI)

void EventSystemModuleManager::OnCreate() {
  MonoSingleton::OnCreate();
  if (Instance != this) return;
  FitToScreen();
  EnableInputModule(true);
}

void EventSystemModuleManager::FitToScreen() {
  const float density = Screen::dotsPerInch > 0 ? Screen::dotsPerInch : defaultPixelDragDPI;
  // Keeps the physical distance: with the defaults, 250 dots per inch give 8 * 250 / 100 = 20
  // pixels.
  eventSystem->dragThreshold =
      RoundToInt<int>(defaultPixelDragThreshold * density / defaultPixelDragDPI);
}

void EventSystemModuleManager::EnableInputModule(bool enable) {
  if (Instance) Instance->eventSystem->Object().SetActive(enable);
}
