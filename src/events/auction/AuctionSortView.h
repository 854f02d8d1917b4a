#pragma once

#include "enums/AuctionSortTypes.h"
#include "ui/lists/EnumTypesListView.h"

/// A way to sort what is for sale. Those that the server does not name come last.
class AuctionSortView : public ItemView<AuctionSortTypes> {
 public:
  void Refresh() override;
  int CompareTo(const AuctionSortView* other) const;
};

class AuctionSortListView : public EnumTypesListView<AuctionSortView> {};
