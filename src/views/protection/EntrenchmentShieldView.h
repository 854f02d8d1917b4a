#pragma once

#include "views/spending/ConsumableItemView.h"

/// A shield that the player has or can buy. He says when it starts.
class EntrenchmentShieldView : public ConsumableItemView {
 protected:
  void ConfirmConsumeItem(Resources item, int howMany) override;
};

/// All shields that there are, also those that no bundle sells.
class EntrenchmentShieldListView : public ConsumableItemListView {
 protected:
  void OnEnable() override;
  bool IncludeItem(const Ref<ResourceDefinition>& item) override { return ShowsClassOf(*item); }
};
