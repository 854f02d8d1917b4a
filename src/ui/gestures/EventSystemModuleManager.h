#pragma once

#include "core/MonoSingleton.h"

class EventSystem;

/// Turns the interface's input off and on, and fits it to the screen. It must stand on another
/// object than the event system, which is deactivated meanwhile.
class EventSystemModuleManager : public MonoSingleton<EventSystemModuleManager> {
 public:
  Handle<EventSystem> eventSystem;
  float defaultPixelDragThreshold = 8;  ///< on a screen of `defaultPixelDragDPI`
  float defaultPixelDragDPI = 100;      ///< also assumed where the screen tells no density

  static void EnableInputModule(bool enable);

 protected:
  void OnCreate() override;
  void OnUpdate() override { FitToScreen(); }  // the window may have come to another one

 private:
  void FitToScreen();
};
