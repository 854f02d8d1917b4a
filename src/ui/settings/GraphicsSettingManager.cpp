/*
 * Keeps three of the player's choices in the property store. OnCreate registers Save and Load with
 * it for the store to call; the fields are plain values that others read and write directly.
 */
#include "ui/settings/GraphicsSettingManager.h"

#include "engine/objects/Members.h"
#include "saving/PropertyStore.h"

MEMBERS(GraphicsSettingManager)

namespace {

// They say "disable" and hold whether it is enabled: the players' files have them like that.
constexpr std::string_view kCardDraw = "disable_card_draw_anim", kSynthesis = "disable_synth_anim",
                           kGoldWarning = "disable_gold_purchase_warn";

}  // namespace

void GraphicsSettingManager::OnCreate() {
  MonoSingleton::OnCreate();
  // A second copy registers nothing, so only Instance writes these keys.
  if (Instance != this) return;
  PropertyStore::AddSaveHandler({this, &GraphicsSettingManager::Save});
  PropertyStore::AddLoadHandler({this, &GraphicsSettingManager::Load});
}

void GraphicsSettingManager::Save(PropertyList& list) const {
  list.AddProperty(kCardDraw, EnableCardDrawAnimation);
  list.AddProperty(kSynthesis, EnableSynthesisAnimation);
  list.AddProperty(kGoldWarning, EnableGoldPurchaseWarning);
}

void GraphicsSettingManager::Load(const PropertyList& list, bool) {
  // A key missing from the file counts as switched on.
  EnableCardDrawAnimation = list.AsBool(kCardDraw, true);
  EnableSynthesisAnimation = list.AsBool(kSynthesis, true);
  EnableGoldPurchaseWarning = list.AsBool(kGoldWarning, true);
}
