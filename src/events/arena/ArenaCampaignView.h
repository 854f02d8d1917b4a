#pragma once

#include "model/arena/ArenaCampaign.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

/// A campaign of the arena: how far the player is with it, and what must come first.
class ArenaCampaignView : public NetworkItemView<ItemView<Ref<ArenaCampaign>>> {
 public:
  Bindable<bool> CanEnter, HasAttempted, HasWon;
  Bindable<std::vector<Prerequisite>> Prerequisites;

  void Refresh() override;
  void ShowCampaignContests();
};
