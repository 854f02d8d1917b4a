/*
 * Fills in labels, images and cost from the item's definition, and again when Count changes. A
 * cost of 50 with Count 3 shows 150.
 */
#include "views/store/StoreItemView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/StoreDefinitions.h"

MEMBERS(StoreItemView, Count, Cost)

void StoreItemView::OnEnable() {
  ItemView::OnEnable();
  Listen(Count, &StoreItemView::Refresh);
}

void StoreItemView::Refresh() {
  ItemView::Refresh();
  const Ref<StoreItem> item = GameDefinitions::StoreItems[Item()];
  if (!item) return;
  PopulateLabels(item->Labels);
  PopulateImages(item->Images);
  Cost = item->Cost * Count;
}
