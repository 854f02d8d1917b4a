#pragma once

#include "core/DictionaryWithNew.h"
#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/math/Vector2.h"
#include "model/bases/Monument.h"
#include "ui/lists/ItemView.h"

/// Shows the monument of the player's alliance while it is enabled: how far it is, and what its
/// next step takes.
class MonumentView : public ItemView<Ref<const Monument>> {
 public:
  Bindable<bool> Exists;
  Bindable<MonumentStates> State;
  Bindable<int> Level;
  Bindable<bool> MaxedOut;
  Bindable<bool> TakesDonations;  // members give now
  Bindable<bool> IsComplete;      // the next level can begin,
  Bindable<bool> CanUpgrade;      // and the player may begin it
  Bindable<std::string> Next;     // says so, or who may
  Bindable<Vector2> Location;
  Bindable<int> GuardianSouls, RequiredGuardianSouls;
  Bindable<int> MonumentTokens, TargetMonumentTokens;
  Bindable<std::vector<ResourceAmount>> GuardianLoot;  // for beating one of its guardians

  Bindable<bool> IsTeleportCooldown;
  Bindable<DateTime> TeleportCooldownEndTime;

  // What members have given. Souls are counted by themselves.
  DictionaryWithNew<Resources, Bindable<std::int64_t>> ResourceTotals;
  Bindable<std::int64_t> TotalResourceDonated, TotalResourceNeeded, RequiredMonsterSouls;
  /// Above 1 where they gave more than it takes.
  Bindable<float> StageCompletionFraction;
  Bindable<std::string> Counted;  ///< of what that is a part; empty once the level is complete

  /// Asks for its next step, and hears when the server has agreed.
  static void RequestUpgrade(const Callback<void()>& done);

  void Refresh() override;
  void ViewOnMap();
  void InitiateUpgrade();

 protected:
  void OnEnable() override;

 private:
  void OnModelUpdate();
  void ShowTeleport(const Monument& monument);
  void ShowDonations(const Monument& monument);
  void ShowKind();
  float CompletedPart();
};
