#include "model/gifts/OpenGifts.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/gifts/GiftState.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(OpenGifts)

void OpenGifts::OnClick() {
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_player_inventory, GiftInboxPageParameters{.OpenGiftbox = true}});
}
