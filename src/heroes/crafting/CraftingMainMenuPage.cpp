#include "enums/EquipmentSlots.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/InterstitialTypes.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/heroes/EquipmentState.h"
#include "model/player/PlayerState.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/MenuSystem.h"
#include "views/heroes/EquipmentView.h"
#include "views/interstitials/InterstitialManager.h"
#include "views/interstitials/InterstitialParameters.h"

namespace {

/// A place on the player's hero, with what the forge can make for it.
class CraftingSlotView : public EquipmentSlotView {
 public:
  Bindable<bool> HasRecipes;           ///< plans
  Bindable<bool> HasCraftableRecipes;  ///< and the materials for one

  void Refresh() override;
  /// For a button.
  void OpenCraftingPage();

 protected:
  void OnEnable() override;
};

/// The forge: what the hero wears, and what is being made for him. What is ready is shown at once.
class CraftingMainMenuPage : public GuiPageContent {
 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override { ShowFinished(); }

 private:
  void ShowFinished();
};

}  // namespace

MEMBERS(CraftingSlotView, HasRecipes, HasCraftableRecipes, OpenCraftingPage)
MEMBERS(CraftingMainMenuPage)

void CraftingSlotView::OnEnable() {
  EquipmentSlotView::OnEnable();
  Listen(PlayerState::_onUpdatePlayerResources, &CraftingSlotView::Refresh);
}

void CraftingSlotView::Refresh() {
  EquipmentSlotView::Refresh();
  HasRecipes = CraftingRecipes::PlayerOwnsRecipesForEquipmentSlot(equipmentSlot, false);
  HasCraftableRecipes = CraftingRecipes::PlayerOwnsRecipesForEquipmentSlot(equipmentSlot, true);
}

void CraftingSlotView::OpenCraftingPage() {
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_crafting, CraftingPageParameters{.Slot = equipmentSlot}});
}

void CraftingMainMenuPage::OnEnable() {
  ListenWhileOpen(InterstitialManager::_onInterstitialAdded,
                  [](const Ref<Interstitial>& news, bool& now) {
                    now |= news->Type() == InterstitialTypes::CraftingComplete && !IsStale(*news);
                  });
  // The piece may come after its news.
  ListenWhileOpen(EquipmentState::_onUpdateEquipmentState, &CraftingMainMenuPage::ShowFinished);
}

void CraftingMainMenuPage::ShowFinished() {
  InterstitialManager::Instance->ShowInterstitial(InterstitialTypes::CraftingComplete);
}
