#pragma once

#include "city/work/BoostDialog.h"

/// Has the player oversee a building, which yields more then.
class OversightDialog : public BoostDialog {
 protected:
  Times TimesOf(const Entity& building) const override;
  int SecondsActive() const override;
  bool CanActivate(const Entity& building) const override;
  void Request(const Ref<Entity>& building, const Callback<void()>& answered) override;
};
