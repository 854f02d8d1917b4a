#pragma once

#include "views/research/ResearchDetailDialog.h"
#include "views/resources/ResourceView.h"

/// A node of the alliance's research. Members give resources until it has the points for its next
/// level; then one who may do so starts it.
class AllianceResearchDetailDialog : public ResearchDetailDialog {
 public:
  Bindable<std::vector<ResourceAmount>> DonationCosts;  // one of them makes a donation
  Bindable<int> LoyaltyReward, AlliancePointsReward;    // for a research point
  Bindable<bool> ShowDonateGroup, ShowInitiateGroup, ShowUpgradingGroup;
  Bindable<bool> CanInitiate;
  Bindable<bool> LacksPermission;  // only that keeps the player from starting it
  Bindable<bool> QueueFull;        // the alliance researches something else
  Bindable<bool> Busy;             // a gift for it, or its start, is on its way

  void Donate(Resources resource);
  void InitiateResearch();
  void ShowMoreInfo();

 protected:
  void OnEnable() override;
  void Refresh() override;

 private:
  void ShowGroups(const ::Entity& node);
};

/// What one donation is, for its button.
class ResearchDonationView : public ResourceView {
 public:
  void Donate();
};
