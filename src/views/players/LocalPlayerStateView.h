#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class AllianceData;
class Player;
namespace Server {
struct PurchasedGoldUpdate;
}

/// What runs and holds for the player himself: waits, protections, his gold.
class LocalPlayerStateView : public Component {
 public:
  Bindable<Ref<::Player>> Player;
  Bindable<std::string> PlayerId;
  Bindable<Ref<AllianceData>> Alliance;
  Bindable<bool> HasMonument;    ///< his alliance has
  Bindable<bool> IsSubjugated;   ///< somebody holds his city, with a camp in it
  Bindable<int> ReignRemaining;  ///< so much more he can have
  Bindable<DateTime> SubjugationSelfProtectionEndTime, SubjugationAlliesProtectionEndTime;
  Bindable<DateTime> SacrificeCaptureStartTime;
  Bindable<bool> TeleportCooldownTimeValid, IsOnAllianceJoinCooldown;  ///< he has to wait
  Bindable<DateTime> TeleportCooldown, AllianceCooldownEndTime;
  // Once the server has told, until the view is disabled.
  Bindable<int> PurchasedGold, FreeGold;
  Bindable<bool> RequestingGoldSplit;

  void Refresh();
  void ShowPowerBreakdown();
  void RequestPurchasedGoldSplit();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void PurchaseGoldSplitResult(const Server::PurchasedGoldUpdate& split);
};
