#pragma once

#include "engine/values/Callback.h"
#include "model/cards/Card.h"

/// For the pages that show one card at full size: s_dialog_monster_details,
/// s_dialog_commander_details and s_dialog_monster_production.
///
///   CardDetailDialogParameters{.Card = card, .Cards = {this, &Inventory::SortedCards}}.Show();
struct CardDetailDialogParameters {
  Ref<::Card> Card;  // goes with the player, who steps from one to the next
  /// The cards between which he can step, in their order. They are asked for again whenever his
  /// cards change. Without them there is only the one.
  Callback<std::vector<Ref<::Card>>()> Cards;
  bool InSquadView = false;  // opened from a squad
  bool IsEditable = true;

  /// Leads to the other cards of its type in the squads of its base, as they stand there.
  static CardDetailDialogParameters InSquad(const Ref<::Card>& card);

  bool operator==(const CardDetailDialogParameters&) const = default;

  /// Opens the details of the card, in front of other dialogs.
  void Show() const;
};
