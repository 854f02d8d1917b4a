/*
 * Rates a level of material against the plan it may go into and tells whether it can be fused. The
 * list passes its plan level to each view through ProcessView, and SetRecipe makes the view work
 * out its flags anew. Without a plan level a material is neither over nor under.
 */
#include "heroes/crafting/CraftingMaterialView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(CraftingMaterialView, IsOverLevel, IsUnderLevel, CanFuse, StartFusion)
MEMBERS(CraftingMaterialListView)

void CraftingMaterialView::SetRecipe(const Ref<CraftingRecipeLevelDefinition>& recipeLevel) {
  recipeLevel_ = recipeLevel;
  Refresh();
}

void CraftingMaterialView::Refresh() {
  ResourceInventoryView::Refresh();
  // Level 0 stands for no item, and fails both the rating and CanFuseMore.
  const int level = Item() ? Item()->Level : 0;
  const bool isRated = recipeLevel_ && level > 0;
  // With materialMin 2 and materialMax 4, level 5 is over, level 1 is under, and 2 to 4 are
  // neither.
  IsOverLevel = isRated && level > recipeLevel_->materialMax;
  IsUnderLevel = isRated && level < recipeLevel_->materialMin;
  CanFuse = Item() && CanFuseMore(Item()->Type, level);
}

bool CraftingMaterialView::CanFuseMore(Resources material, int level) {
  using enum GlobalSettings;
  return PlayerState::me && level > 0 &&
         ResourceDefinition::ClassOf(material) == ResourceClasses::CraftingMaterial &&
         level < GameDefinitions::GlobalSettingAsInt(CraftingMaterialMaxLevel) &&
         PlayerState::me->GetResourceCurrentAmount(material, level) >=
             GameDefinitions::GlobalSettingAsInt(CraftingMaterialFusionNumberRequired);
}

void CraftingMaterialView::StartFusion() {
  if (!CanFuse) return;
  // The 1 is only a filler for the amount: the dialog counts the stock itself.
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_crafting_material_info,
       CraftingMaterialInfoDialogParameters{.Material = {Item()->Type, 1, Item()->Level}}});
}

void CraftingMaterialListView::Offer(Resources material,
                                     const Ref<CraftingRecipeLevelDefinition>& recipeLevel) {
  // Both are set before the reload, during which the filter reads the material and the views
  // receive the plan level.
  material_ = material;
  recipeLevel_ = recipeLevel;
  ReloadSameItems();
}

bool CraftingMaterialListView::SharedShouldInclude(const ResourceInventoryInfo& stock) {
  // The default material stands for no restriction beyond that of the base list.
  return LevelledResourceInventoryListView::SharedShouldInclude(stock) &&
         (material_ == Resources() || stock.Type == material_);
}

void CraftingMaterialListView::ProcessView(ResourceInventoryView& view, int) {
  // Relies on the list being set up with views of this type, as the cast does not check it.
  static_cast<CraftingMaterialView&>(view).SetRecipe(recipeLevel_);
}
