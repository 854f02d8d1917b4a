#pragma once

#include "definitions/ResourceAmount.h"
#include "enums/StoreItems.h"
#include "ui/lists/ItemView.h"

/// What a deed costs that the server sells beside the offers of the store, such as calling a squad
/// back at once.
class StoreItemView : public ItemView<StoreItems> {
 public:
  Bindable<int> Count{1};
  Bindable<ResourceAmount> Cost;  ///< of so many

  void Refresh() override;

 protected:
  void OnEnable() override;
};
