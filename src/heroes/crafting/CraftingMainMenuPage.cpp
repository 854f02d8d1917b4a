#include "heroes/crafting/CraftingMainMenuPage.h"

#include "enums/EquipmentSlots.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/InterstitialTypes.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/player/PlayerState.h"
#include "ui/pages/MenuSystem.h"
#include "views/interstitials/InterstitialManager.h"

MEMBERS(CraftingSlotView, HasCraftableRecipes, OpenCraftingPage)
MEMBERS(CraftingMainMenuPage, GoBack)

void CraftingSlotView::OnEnable() {
  EquipmentSlotView::OnEnable();
  Listen(PlayerState::_onUpdatePlayerResources, &CraftingSlotView::Refresh);
}

void CraftingSlotView::Refresh() {
  EquipmentSlotView::Refresh();
  HasCraftableRecipes = CraftingRecipes::PlayerOwnsRecipesForEquipmentSlot(equipmentSlot, true);
}

void CraftingSlotView::OpenCraftingPage() {
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_crafting, CraftingPageParameters{.Slot = equipmentSlot}});
}

void CraftingMainMenuPage::OnEnable() {
  Listen(InterstitialManager::_onInterstitialAdded, [](const Ref<Interstitial>& news, bool& now) {
    if (news->Type() == InterstitialTypes::CraftingComplete) now = true;
  });
}

void CraftingMainMenuPage::OnShow(const GuiPageParameters&) {
  InterstitialManager::Instance->ShowInterstitial(InterstitialTypes::CraftingComplete);
}

void CraftingMainMenuPage::GoBack() {
  MenuSystem::CullPage(GuiPageIdentifier::s_menu_crafting);
  MenuSystem::MoveToPreviousPage();
}
