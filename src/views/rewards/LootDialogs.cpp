/*
 * Fills two dialogs: one lists what a chest has given, the other tells what an item may hold and
 * where it is used. The first gets its loot with the page's parameters, while the second gets only
 * a resource type and works out the rest from the definitions. For a draw ticket the second also
 * offers a way on, which closes it and leaves the rest to ResourceInventoryView.
 */
#include "views/rewards/LootDialogs.h"

#include <algorithm>

#include "assets/BundleRegistry.h"
#include "definitions/GameDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/ResourceClasses.h"
#include "enums/Strings.h"
#include "model/player/ResourceInventoryInfo.h"
#include "model/rewards/LootDialogParameters.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "views/resources/ResourceInventoryView.h"

MEMBERS(LootChestRewardDialog, particleRoot, Chest, LootGained, NumberOfCulledItems)
MEMBERS(LootInfoDialog, Shown, Contents, AboutContents, WhereUsed, IsUsedElsewhere,
        IsShowMeAvailable, ShowMe)

namespace {

constexpr std::size_t kMostShown = 50;

Strings PlaceOfUse(ResourceClasses items) {
  switch (items) {
    case ResourceClasses::Shield:
      return Strings::LOOT_USED_IN_PROTECTION;
    case ResourceClasses::SpeedUp:
      return Strings::LOOT_USED_TO_SPEED_UP;
    case ResourceClasses::ProductionSpeedUp:
    case ResourceClasses::ProductionSpeedUpPercent:
      return Strings::LOOT_USED_IN_PRODUCTION;
    default:
      return Strings::NONE;
  }
}

}  // namespace

void LootChestRewardDialog::OnShow(const GuiPageParameters& parameters) {
  auto* shown = parameters.As<LootChestRewardDialogParameters>();
  if (!shown) return;
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[shown->LootChestType];
  Chest = ResourceAmount(shown->LootChestType, 1);

  std::vector<ResourceAmount>& loot = shown->LootGained;
  // Taking the larger number first keeps the unsigned subtraction from wrapping: 62 entries give
  // 62 - 50 = 12, and 30 give 50 - 50 = 0. It must be counted before the list is cut.
  NumberOfCulledItems = int(std::max(loot.size(), kMostShown) - kMostShown);
  loot.resize(std::min(loot.size(), kMostShown));
  LootGained.SetListValue(loot);

  // The dialog can be shown for one chest after another, so the last one's effect goes first, even
  // if the new chest has none.
  if (effect_) effect_->Destroy();
  const std::int32_t effect = definition ? definition->Images[ImageTypes::Pfx] : 0;
  const Handle<SceneObject> made =
      effect ? BundleRegistry::LoadAsset<SceneObject>(effect) : nullptr;
  if (made && particleRoot) effect_ = SceneObject::Clone(*made, particleRoot);
}

void LootInfoDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<LootInfoDialogParameters>();
  if (!shown) return VNOutput::LogError("Loot info dialog opened without parameters");
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[shown->ResourceType];
  Shown = ResourceAmount(shown->ResourceType, 1);
  Contents = ResourceEffectDefinition::PossibleLoot(shown->ResourceType);
  // If everything that might come out equals what opening one gives, nothing is left to chance and
  // the text may say what is inside.
  const bool isCertain =
      Contents.Value() == ResourceEffectDefinition::Unbox(shown->ResourceType, 1);
  AboutContents =
      StringTable::GetString(isCertain ? Strings::LOOT_INSIDE : Strings::STORE_PACK_MAY_HOLD);
  WhereUsed = StringTable::GetString(PlaceOfUse(ResourceDefinition::ClassOf(shown->ResourceType)));
  // Decided by the text and not by the class: an empty one counts as no place to name.
  IsUsedElsewhere = !WhereUsed->empty();
  IsShowMeAvailable = definition && definition->IsDrawTicket();
}

void LootInfoDialog::ShowMe() {
  // Read before the page closes, so that the next step does not depend on the dialog.
  const Resources type = Shown.Value().Type;
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_loot_info);
  // This entry is made up to carry the type and is not the one in the player's inventory.
  ResourceInventoryView::TryUseNonConsumableItem(New<ResourceInventoryInfo>(type, 0));
}
