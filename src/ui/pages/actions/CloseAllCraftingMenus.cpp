#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/actions/ButtonHandler.h"

namespace {

/// Leaves the forge: back over its main menu, too, if that is where the player came from.
class CloseAllCraftingMenus : public ButtonHandler {
 public:
  void OnClick() override;
};

}  // namespace

MEMBERS(CloseAllCraftingMenus)

void CloseAllCraftingMenus::OnClick() {
  using enum GuiPageIdentifier;
  for (GuiPageIdentifier page : {s_menu_crafting, s_menu_crafting_main_menu}) {
    if (MenuSystem::CurrentlyOpenPage() == page) MenuSystem::MoveToPreviousPage();
  }
}
