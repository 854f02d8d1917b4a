/*
 * Finds the cards for a grid in two steps: it collects and sorts by card type, then removes what
 * the view or the caller's condition excludes, which leaves the order intact.
 */
#include "squads/inventory/InventoryQuery.h"

#include "enums/CardTypes.h"
#include "enums/CommanderStates.h"
#include "model/cards/Synthesis.h"

std::vector<Ref<Card>> InventoryQuery::Find() const {
  std::vector<Ref<Card>> cards;
  const CardInventoryState& owned = *CardInventoryState::Instance;
  if (Type == CardTypes::Commander) {
    const bool isForHire = CommanderFilter == CommanderFilterType::Unlocked;
    auto commanders = owned.GetCommanders(
        CommanderFilter, {kNoOwner, [=](const Card& card) {
                            const bool isHired = card.CommanderState == CommanderStates::Hired;
                            // Hired commanders are dropped only under the Unlocked filter. Under
                            // Hired, isForHire is false, so they stay.
                            return !card.IsInSquad() && !(isForHire && isHired);
                          }});
    Commander::Sort(commanders, CommanderOrder, CommandersDescend);
    cards.assign(commanders.begin(), commanders.end());
  } else {
    for (const auto& [id, monster] : owned.GetMonsters(CardInventoryState::Group::Real)) {
      if (Synthesis::IsFree(*monster)) cards.push_back(monster);
    }
    Monster::Sort(cards, MonsterOrder);
  }
  std::erase_if(cards, [this](const Ref<Card>& card) { return !Includes(*card); });
  return cards;
}

bool InventoryQuery::HasCommanders(CommanderFilterType filter) {
  return !InventoryQuery{.Type = CardTypes::Commander, .CommanderFilter = filter}.Find().empty();
}

bool InventoryQuery::Includes(const Card& card) const {
  if (View == InventoryViews::Favourites && !card.IsFavourite) return false;
  // Favourites can't be selected, which keeps them from being given up along with others.
  if (View == InventoryViews::Selection && card.IsFavourite) return false;
  // Without a condition, whatever has passed the view is included.
  return !Accepts || Accepts(card);
}
