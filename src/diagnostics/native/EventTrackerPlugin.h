#pragma once

#include "core/MonoSingleton.h"

/// Tells the marketing services how far players come: two that know through which advertisement
/// they came, and the social network.
class EventTrackerPlugin : public MonoSingleton<EventTrackerPlugin> {
 public:
  enum class Event {
    InitialLogin,
    AccountRegistry,
    CastleUpgrade,
    ConquerorUpgrade,
    FtueComplete,
    Purchase,
  };
  enum class Param { None, Level };

  static void TrackEvent(Event eventType, Param paramType = Param::None,
                         const std::string& paramValue = {});
  /// The revenue is the price as the platform's store writes it.
  static void TrackPurchase(const std::string& productId, const std::string& currency,
                            const std::string& revenue, int quantity);

 protected:
  void OnStart() override;
};
