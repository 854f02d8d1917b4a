#pragma once

#include <vector>

#include "definitions/ResourceAmount.h"

/// What the player is about to buy. Where the answer is lost with the line, his stock tells after
/// the next login whether he has paid, and has it.
class BoughtItems {
 public:
  BoughtItems(const std::vector<ResourceAmount>& items, const ResourceAmount& price);

  /// Shows him what is his, or else that the order was lost.
  void TellOfLost() const;

 private:
  struct Item {
    ResourceAmount amount;
    int stockBefore;
  };
  std::vector<Item> items_;
  Item price_;
};
