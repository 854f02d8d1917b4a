#pragma once

#include "views/bases/BaseView.h"

enum class ArkSizes : std::int32_t;

/// Shows one of the player's arks, and where it is by now. Other bases it leaves alone.
class ArkView : public BaseView {
 public:
  Bindable<float> Speed;
  Bindable<ArkSizes> Size;
  Bindable<bool> IsTravelling, CanCancel, CanReturnAtOnce;
  Bindable<Server::Task> Task;
  Bindable<ResourceAmount> CompiledQuickReturnCost;  ///< to have it home at once
  Bindable<DateTime> RedeployTime;                   ///< when it may leave again
  Bindable<bool> IsResting;                          ///< until then

  void Refresh() override;

  // What buttons do.
  void CancelDeployment();
  void QuickReturn();
  void ViewArkUnits();
  void GotoStart();
  void GotoDestination();

  /// Has an ark home at once, once the player has agreed to the price. Nothing happens while the
  /// server is asked about it.
  static void ReturnAtOnce(const Base& ark);

 protected:
  void OnUpdate() override;

 private:
  void ShowJourney();
};
