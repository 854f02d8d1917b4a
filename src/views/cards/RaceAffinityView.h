#pragma once

#include "protocol/MonsterDefinitions.h"
#include "ui/lists/DynamicListView.h"

/// How a commander gets on with one race.
class RaceAffinityView : public ItemView<Server::RaceAffinity> {
 public:
  Bindable<bool> IsGood, IsBad;

  void Refresh() override;
};

/// Leaves out races that are not in the game.
class RaceAffinityListView : public DynamicListView<RaceAffinityView> {
 protected:
  bool IncludeItem(const Server::RaceAffinity& affinity) override;
};
