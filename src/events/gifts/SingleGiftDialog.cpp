/*
 * Presents one gift, the first in the parameters; if none is given, Gift stays as it was.
 */
#include "events/gifts/SingleGiftDialog.h"

#include "engine/objects/Members.h"
#include "model/cards/Monster.h"
#include "model/gifts/GiftState.h"

MEMBERS(SingleGiftDialog, Gift)

void SingleGiftDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<GiftDialogParameters>();
  if (given && !given->Gifts.empty()) Gift = given->Gifts.front();
}
