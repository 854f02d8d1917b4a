#pragma once

#include "city/activities/BoostDialog.h"

/// Has the player oversee a building, which yields more then.
class OversightDialog : public BoostDialog {
 public:
  /// It has the level for that, and the last time is long ago.
  static bool IsReady(const Entity& building);

 protected:
  Times TimesOf(const Entity& building) const override;
  int SecondsActive() const override;
  bool CanActivate(const Entity& building) const override { return IsReady(building); }
  void Request(const Ref<Entity>& building, const Callback<void(int status)>& answered) override;
};
