#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "squads/inventory/InventoryQuery.h"
#include "ui/pages/GlobalSpinner.h"

class CardView;
class InventoryListView;
class PropertyList;

/// The player's monsters or commanders in a grid: to look at, to drag into squads, to mark and to
/// give up. It is the script of the template card_inventory.
class InventoryPage : public Component {
 public:
  // What the scene sets.
  CardTypes cardType{};  ///< monsters, where it says nothing
  Handle<InventoryListView> cards;
  /// A card that is dragged hangs there. Without it, none can be dragged.
  Handle<SceneObject> CardDragArea, CardDragAreaRoot;
  float InventoryTimeToBeginDrag = 0.25f;  ///< seconds; whoever moves earlier scrolls

  // What it shows.
  Bindable<int> CardsOwned;  ///< of this type, with those in squads
  Bindable<int> CardCount;
  Bindable<InventoryViews> View;
  Bindable<bool> IsCommanders, CanSelectCards;
  Bindable<int> selectedCardCount;
  Bindable<bool> cardsBusy;                     ///< the player gives some up
  Bindable<std::string> FilterName, OrderName;  ///< which commanders it shows, and how sorted
  Bindable<std::string> Nothing, NothingHint;   ///< in place of cards, where there are none
  Bindable<bool> OffersCards;
  /// It wants the room of what stands beside it: the player has asked for that, or selects cards.
  Bindable<bool> IsWide;
  Bindable<bool> CanWiden, CanNarrow;

  void ShowCards() { Show(InventoryViews::Cards); }
  void ShowFavourites() { Show(InventoryViews::Favourites); }
  /// Some cards can be chosen, to do something with all of them.
  void ShowSelection() { Show(InventoryViews::Selection); }

  void ShowWide(bool wide);

  /// The player can step to the others in the grid.
  void ShowDetails(const Ref<Card>& card);

  /// Cards have left squads or joined them.
  void Refresh();

  /// Offers some cards to somebody who takes one: `Taken` tells which one the player taps.
  /// What he has taken stands out among them.
  void OfferCards(const Callback<bool(const Card&)>& accepts, const Ref<Card>& taken);
  void StopOffering();
  Event<const Ref<Card>&> Taken;

  // For buttons.
  void Widen() { ShowWide(true); }
  void Narrow() { ShowWide(false); }
  void FilterCommandersAll() { FilterCommanders(CommanderFilterType::All); }
  void FilterCommandersUnlocked() { FilterCommanders(CommanderFilterType::Unlocked); }
  void FilterCommandersHired() { FilterCommanders(CommanderFilterType::Hired); }
  /// Once more turns the order round.
  void SortCommandersByRarity() { SortCommanders(CommanderSortType::Rarity); }
  void SortCommandersByLevel() { SortCommanders(CommanderSortType::Level); }
  void SortCommandersByCost() { SortCommanders(CommanderSortType::Cost); }
  void OpenSortingDialog();
  void SetFavourites();
  /// Asks before.
  void DiscardSelection();

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void Show(InventoryViews view);
  void FilterCommanders(CommanderFilterType filter);
  void SortCommanders(CommanderSortType order);
  void SortMonsters(const MonsterSortParams& order);
  void ScrollToTop();
  void Save(PropertyList& list) const;
  void Load(const PropertyList& list, bool isNewFile);

  void Prepare(CardView& view);
  void OnTapped(CardView& view);
  void OnDetailsClosed(const Ref<Card>& card, bool inSquadView);
  void RefreshWidth();
  std::vector<Ref<Card>> ShownCards() const { return query_.Find(); }
  void Select(const std::vector<Ref<Card>>& cards);
  void Discard(const std::vector<Ref<Card>>& cards);
  void OnDiscarded(const std::vector<Ref<Card>>& cards, bool success);

  InventoryQuery query_;
  std::vector<Ref<Card>> selected_;
  Ref<Card> taken_;
  Ref<Card> tapped_;  // whose details the player has opened
  bool isWide_ = false;
  std::optional<AnswerSpinner> discarding_;
};
