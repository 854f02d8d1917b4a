#pragma once

#include "ui/lists/DynamicListView.h"
#include "views/cards/CardView.h"

/// The grid of an InventoryPage.
class InventoryListView : public DynamicListView<CardView> {
 public:
  /// The view is new, for whoever listens to it.
  Event<CardView&> Added;
  /// The view has its card, perhaps the same as before.
  Event<CardView&> Shows;

 protected:
  void ViewAdded(CardView& view) override { Added(view); }
  void ProcessView(CardView& view, int) override { Shows(view); }
};
