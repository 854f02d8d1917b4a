#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/gifts/GiftState.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/actions/ButtonHandler.h"

namespace {

/// Leads to the player's gifts, which are a part of his inventory.
class OpenGifts : public ButtonHandler {
 public:
  void OnClick() override;
};

}  // namespace

MEMBERS(OpenGifts)

void OpenGifts::OnClick() {
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_player_inventory, GiftInboxPageParameters{.OpenGiftbox = true}});
}
