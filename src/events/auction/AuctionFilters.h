#pragma once

#include <optional>

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "enums/AuctionSortTypes.h"
#include "model/cards/Monster.h"

class ItemViewBase;
enum class BattleSkills : std::int32_t;
enum class Rarities : std::int32_t;
namespace Server {
struct RequestAuctionSearch;
}

/// What the player looks for in the auction house, and in which order: among what others sell, and
/// among the cards that he could sell.
class AuctionFilters : public Component {
 public:
  /// Of the dialogs in which he picks a value.
  Handle<ItemViewBase> sortItemViewPrefab, raceItemViewPrefab, rarityItemViewPrefab;

  Bindable<AuctionSortTypes> SortType{AuctionSortTypes::TimeAscending};
  // None stands for all.
  Bindable<std::optional<MonsterTypes>> Race;
  Bindable<std::optional<Rarities>> Rarity;
  Bindable<std::string> SearchLabel;  // part of the name of a monster or skill
  Bindable<bool> IsSearching;

  /// By the player.
  Event<> Changed;

  void ResetFilters();
  void Search(const std::string& text);

  Server::RequestAuctionSearch Request() const;
  std::vector<Ref<Monster>> CardsToSell() const;

  // For buttons.
  void AdjustSorting();
  void AdjustRaceFilter();
  void AdjustRarityFilter();
  void OnSearchButtonPressed();

 private:
  void SetSearch(const std::string& text);
  bool Includes(const Monster& card) const;

  // What has the searched text in its name.
  std::vector<Monsters> monsterFilters_;
  std::vector<BattleSkills> skillFilters_;
};
