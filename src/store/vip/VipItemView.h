#pragma once

#include "views/spending/ConsumableItemView.h"

/// An item that prolongs the player's VIP membership, or raises its level.
class VipItemView : public ConsumableItemView {
 public:
  Bindable<bool> MaxLevelReached;  ///< so that it would do nothing

  void Refresh() override;

 protected:
  int ConsumableCount() const override;
  void ConfirmConsumeItem(Resources item, int howMany) override;
};

/// Those of its classes that the store sells.
class VipItemListView : public ConsumableItemListView {
 protected:
  void OnEnable() override;
};
