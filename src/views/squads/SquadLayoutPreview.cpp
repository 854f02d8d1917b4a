/*
 * Turns a card's squad into one picture per place. Refresh asks PictureOf for the commander's
 * place and the six monster places.
 */
#include "views/squads/SquadLayoutPreview.h"

#include "enums/SquadGridTypes.h"
#include "model/squads/Squad.h"

MEMBERS(SquadLayoutPreview, PopulatedSlotWithThisMonster, PopulatedSlotWithOtherMonster, Commander,
        FrontTop, FrontMiddle, FrontBottom, BackTop, BackMiddle, BackBottom)

void SquadLayoutPreview::Refresh() {
  ItemView::Refresh();
  Commander = PictureOf(SquadGridTypes::Commander);
  FrontTop = PictureOf(SquadGridTypes::FrontTop);
  FrontMiddle = PictureOf(SquadGridTypes::FrontMiddle);
  FrontBottom = PictureOf(SquadGridTypes::FrontBottom);
  BackTop = PictureOf(SquadGridTypes::BackTop);
  BackMiddle = PictureOf(SquadGridTypes::BackMiddle);
  BackBottom = PictureOf(SquadGridTypes::BackBottom);
}

Handle<Sprite> SquadLayoutPreview::PictureOf(SquadGridTypes place) const {
  const Ref<Squad> squad = Item() ? Item()->Squad() : nullptr;
  // No card, a card outside a squad and an unfilled place all give an empty handle.
  if (!squad || squad->SquadCards[place].empty()) return {};
  // Compared by inventory id, which tells this card from the others in the squad.
  return squad->SquadCards[place] == Item()->InventoryId ? PopulatedSlotWithThisMonster
                                                         : PopulatedSlotWithOtherMonster;
}
