#pragma once

#include "core/MonoSingleton.h"

/// Locks the whole interface: its object covers all of it, and is active while that is so.
class GUILockout : public MonoSingleton<GUILockout> {
 public:
  static void Enable() { SetActive(true); }
  static void Disable() { SetActive(false); }

 protected:
  void OnCreate() override;

 private:
  static void SetActive(bool locked);
};
