#pragma once

#include "city/activities/BoostDialog.h"

/// Has a ballista meet all who come to attack.
class BallistaDialog : public BoostDialog {
 public:
  /// It stands, and neither shoots nor recovers.
  static bool IsReady(const Entity& ballista);

 protected:
  Times TimesOf(const Entity& ballista) const override;
  int SecondsActive() const override;
  bool CanActivate(const Entity& ballista) const override { return IsReady(ballista); }
  void Request(const Ref<Entity>& ballista, const Callback<void(int status)>& answered) override;
};
