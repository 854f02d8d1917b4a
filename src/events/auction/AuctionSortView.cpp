/*
 * Labels each way of sorting from its definition and orders the entries by the definition's
 * sortOrder.
 */
#include "events/auction/AuctionSortView.h"

#include <limits>

#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"

MEMBERS(AuctionSortView)
MEMBERS(AuctionSortListView)

namespace {

int OrderOf(AuctionSortTypes type) {
  const Ref<AuctionSortTypeDefinition> definition =
      GameDefinitions::AuctionSortTypeDefinitions[type];
  return definition ? definition->sortOrder : std::numeric_limits<int>::max();
}

}  // namespace

void AuctionSortView::Refresh() {
  ItemView::Refresh();
  if (const auto definition = GameDefinitions::AuctionSortTypeDefinitions[Item()]) {
    PopulateLabels(definition->Labels);
  }
}

int AuctionSortView::CompareTo(const AuctionSortView* other) const {
  const int own = OrderOf(Item()), others = OrderOf(other->Item());
  // Gives -1, 0 or 1. A plain subtraction could overflow, as a type without a definition counts as
  // the largest int.
  return (own > others) - (own < others);
}
