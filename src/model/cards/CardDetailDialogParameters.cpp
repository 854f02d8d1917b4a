/*
 * Opens the details page that fits a card's type and, for a card in a squad, finds the others of
 * its type at the same base. InSquad gives the page a callback instead of a list: each call goes
 * through the player's own cards again, so a changed squad shows at the next call.
 */
#include "model/cards/CardDetailDialogParameters.h"

#include "enums/CardTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/MonsterSortParams.h"
#include "ui/pages/DialogSystem.h"

namespace {

std::vector<Ref<Card>> CardsInSquads(const std::string& baseId, CardTypes type) {
  constexpr auto kReal = CardInventoryState::Group::Real;
  std::vector<Ref<Card>> cards;
  auto add = [&](const auto& all) {
    for (const auto& [id, card] : all) {
      if (card->IsInSquad() && card->BaseId() == baseId) cards.push_back(card);
    }
  };
  if (type == CardTypes::Commander) {
    add(CardInventoryState::Instance->GetCommanders(kReal));
    Commander::Sort(cards, CommanderSortType::SquadGrid, true);
  } else {
    add(CardInventoryState::Instance->GetMonsters(kReal));
    Monster::Sort(cards, {.Sort1stType = MonsterSortTypes::SquadGrid,
                          .Sort2ndType = MonsterSortTypes::None,
                          .Sort3rdType = MonsterSortTypes::None});
  }
  return cards;
}

}  // namespace

CardDetailDialogParameters CardDetailDialogParameters::InSquad(const Ref<::Card>& card) {
  // Base and type are taken now, not when the callback runs. If the card changes squads while the
  // page is open, the player still steps through the base that he came from.
  return {.Card = card,
          .Cards = {kNoOwner, [base = card->BaseId(),
                               type = card->GetCardType()] { return CardsInSquads(base, type); }},
          .InSquadView = true};
}

void CardDetailDialogParameters::Show() const {
  const bool isCommander = Card->GetCardType() == CardTypes::Commander;
  DialogSystem::ShowPage({isCommander ? GuiPageIdentifier::s_dialog_commander_details
                                      : GuiPageIdentifier::s_dialog_monster_details,
                          *this});
}
