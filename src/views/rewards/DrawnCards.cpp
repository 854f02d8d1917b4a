/*
 * Hands over a purchase's cards once the inventory finds as many as there are ids, looking them up
 * again at that moment.
 */
#include "views/rewards/DrawnCards.h"

#include "core/CoroutineUtils.h"
#include "model/cards/CardInventoryState.h"

void DrawnCards::OnceThere(const std::vector<std::string>& ids, Callback<void(const Cards&)> show) {
  const auto cards = [ids] { return CardInventoryState::Instance->GetCards(ids); };
  CoroutineUtils::OnceTold({kNoOwner, [show = std::move(show), cards] { show(cards()); }},
                           {kNoOwner, [ids, cards] { return cards().size() == ids.size(); }});
}
