/*
 * Notes what the player's stocks can cover of a cost, so that it can be given back later.
 */
#include "model/player/Payment.h"

#include <algorithm>

#include "model/player/PlayerState.h"
#include "model/player/ResourceInventoryInfo.h"

Payment::Payment(const DictionaryWithDefault<Resources, std::int32_t>& costs) {
  if (!PlayerState::me) return;
  for (const auto& [type, cost] : costs) {
    const Ref<ResourceInventoryInfo> stock = PlayerState::me->GetResources()[type];
    if (!stock) continue;
    // Of a cost of 500 with 300 in stock, only 300 are noted.
    parts_.push_back({stock, std::min(double(cost), stock->CurrentAmount), stock->TimesCounted});
  }
}

void Payment::TakeBack() const {
  for (const Part& part : parts_) {
    // A stock that was counted anew since then is left as it is.
    if (part.stock->TimesCounted == part.timesCounted) part.stock->CurrentAmount += part.amount;
  }
}
