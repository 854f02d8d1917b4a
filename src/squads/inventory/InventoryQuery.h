#pragma once

#include <vector>

#include "model/cards/CardInventoryState.h"
#include "model/cards/MonsterSortParams.h"

enum class CardTypes : std::int32_t;

/// What a grid of the player's cards is there for.
enum class InventoryViews { Cards, Favourites, Selection };

/// Which of the player's cards a grid shows, and in which order. Those in squads stand there
/// instead, but for the list of all commanders.
struct InventoryQuery {
  CardTypes Type{};
  InventoryViews View{};  ///< the selection is for giving cards up
  MonsterSortParams MonsterOrder;
  CommanderFilterType CommanderFilter = CommanderFilterType::Hired;
  CommanderSortType CommanderOrder = CommanderSortType::Rarity;
  bool CommandersDescend = false;
  Callback<bool(const Card&)> Accepts;  ///< where it is set, only such cards

  std::vector<Ref<Card>> Find() const;
  /// That list of commanders shows any.
  static bool HasCommanders(CommanderFilterType filter);

 private:
  bool Includes(const Card& card) const;
};
