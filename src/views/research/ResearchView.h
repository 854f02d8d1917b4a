#pragma once

#include "views/entities/EntityView.h"

/// A node of the city's, a hero's or an alliance's research: also whether it can be reached in its
/// tree yet.
class ResearchView : public EntityView {
 public:
  /// Opens the details; `entity` may be missing for what was never begun.
  static void ShowDetail(const Ref<Entity>& entity, Entities type, bool afterCurrentDialog = false);

  Bindable<bool> Locked;  // nodes before it, or the monument, come first
  Bindable<Ref<::ResearchCategoryDefinition>> ResearchCategoryDefinition;
  Bindable<Ref<EntityUpgradeDefinition>> FinalResearchLevelUpgrade;
  Bindable<bool> ShowDonations;
  Bindable<bool> CanUpgrade;  // no other research runs, and the alliance has given enough
  Bindable<bool> LevelMaxed;

  void RefreshImmediate() override;

  // For buttons.
  void ShowOwnDetail();
  void ShowSpeedups();
  void ShowMoreInfo();

 protected:
  ResourceAmount GetHighestResourceCost(const Ref<EntityUpgradeDefinition>& level) const override;
  bool ShowSpeedupMenuIfBlocked(bool instant, const Callback<void()>& upgrade) override;
};
