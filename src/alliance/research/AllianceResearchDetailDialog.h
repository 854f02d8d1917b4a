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
  Bindable<bool> Busy;             // until the server has answered, and a moment longer

  void Donate(Resources resource);
  void InitiateResearch();
  void ShowMoreInfo();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void Refresh() override;

 private:
  void ShowGroups(const ::Entity& node);
  AckHandler BeBusy(const Callback<bool()>& isDone);
  Task EndBusy();

  bool isAsking_ = false;
};

/// What one donation is, for its button.
class ResearchDonationView : public ResourceView {
 public:
  void Donate();
};
