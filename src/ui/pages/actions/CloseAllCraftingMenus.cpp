#include "ui/pages/actions/CloseAllCraftingMenus.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(CloseAllCraftingMenus)

void CloseAllCraftingMenus::OnClick() {
  using enum GuiPageIdentifier;
  for (GuiPageIdentifier page : {s_menu_crafting, s_menu_crafting_main_menu}) {
    if (MenuSystem::CurrentlyOpenPage() == page) MenuSystem::MoveToPreviousPage();
  }
}
