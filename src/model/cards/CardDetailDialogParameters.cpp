#include "model/cards/CardDetailDialogParameters.h"

#include "enums/CardTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"

void CardDetailDialogParameters::Show() const {
  const bool isCommander = Card->GetCardType() == CardTypes::Commander;
  DialogSystem::ShowPage({isCommander ? GuiPageIdentifier::s_dialog_commander_details
                                      : GuiPageIdentifier::s_dialog_monster_details,
                          *this});
}
