/*
 * Sets which page shows the drawn cards, following the player's animation setting each time the
 * component is enabled.
 */
#include "views/store/StoreBundlePurchaseCallbackParameterComponent.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/StoreBundleItemTypes.h"
#include "ui/settings/GraphicsSettingManager.h"

MEMBERS(StoreBundlePurchaseCallbackParameterComponent, DialogToShow, OverlayToShow, bundleType)

void StoreBundlePurchaseCallbackParameterComponent::OnEnable() {
  // For other types the pages keep the values they were given.
  if (bundleType != StoreBundleItemTypes::DrawPack) return;
  const Handle<GraphicsSettingManager> settings = GraphicsSettingManager::Instance;
  // Animated if there are no settings yet; one page is set and the other cleared.
  const bool isAnimated = !settings || settings->EnableCardDrawAnimation;
  using enum GuiPageIdentifier;
  OverlayToShow = isAnimated ? s_overlay_card_draw_animation : None;
  DialogToShow = isAnimated ? None : s_dialog_card_draw_results_page;
}
