#pragma once

#include "city/activities/BuildingPage.h"
#include "city/activities/Crystals.h"

/// What a residence has gathered, for the player to collect.
class CollectCrystalsDialog : public BuildingPage {
 public:
  Bindable<int> CrystalsToCollect;
  Bindable<bool> CanCollect;  // there are enough, and the server has nothing to answer
  Bindable<bool> IsCollecting;

  void CollectCrystals();

 protected:
  void Refresh() override;
  void OnEnable() override;
  double SecondsBetweenRefreshes() const override { return Crystals::SecondsPerStep(); }

 private:
  void OnCollected(const Entity& residence, int status);
};
