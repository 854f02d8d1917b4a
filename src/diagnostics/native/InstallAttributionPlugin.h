#pragma once

#include "engine/objects/Component.h"

/// The second of the services that learn through which advertisement a player came. Connected only
/// where the setting "installAttribution_Active" is on; otherwise it is told nothing.
class InstallAttributionPlugin : public Component {
 public:
  static void LogPurchase(const std::string& productId, const std::string& currency, double revenue,
                          int quantity);
  static void LogEvent(const std::string& eventName, const std::string& eventValue = {});

 protected:
  void OnStart() override;
  void OnPause(bool paused) override;
};
