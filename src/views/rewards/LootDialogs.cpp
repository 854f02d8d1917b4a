#include "views/rewards/LootDialogs.h"

#include "assets/BundleRegistry.h"
#include "definitions/GameDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/ResourceClasses.h"
#include "model/player/ResourceInventoryInfo.h"
#include "model/rewards/LootDialogParameters.h"
#include "ui/pages/DialogSystem.h"
#include "views/resources/ResourceInventoryView.h"

MEMBERS(LootChestRewardDialog, particleRoot, Chest, ChestType, ChestClass, LootGained, LootCulled,
        NumberOfCulledItems)
MEMBERS(LootInfoDialog, Resource, Shown, IsShowMeAvailable, ShowMe)

namespace {

constexpr std::size_t kMostShown = 50;

}  // namespace

void LootChestRewardDialog::OnShow(const GuiPageParameters& parameters) {
  auto* shown = parameters.As<LootChestRewardDialogParameters>();
  if (!shown) return;
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[shown->LootChestType];
  Chest = ResourceAmount(shown->LootChestType, 1);
  ChestType = shown->LootChestType;
  ChestClass = definition ? definition->behaviour : ResourceClasses();

  std::vector<ResourceAmount>& loot = shown->LootGained;
  std::vector<ResourceAmount> culled;
  if (loot.size() > kMostShown) {
    culled.assign(loot.begin() + kMostShown, loot.end());
    loot.resize(kMostShown);
  }
  NumberOfCulledItems = int(culled.size());
  LootCulled.SetListValue(std::move(culled));
  LootGained.SetListValue(loot);

  OnHide({});
  const std::int32_t effect = definition ? definition->Images[ImageTypes::Pfx] : 0;
  const Handle<SceneObject> made =
      effect ? BundleRegistry::LoadAsset<SceneObject>(effect) : nullptr;
  if (made && particleRoot) effect_ = SceneObject::Clone(*made, particleRoot);
}

void LootChestRewardDialog::OnHide(const GuiPageParameters& /*parameters*/) {
  if (effect_) effect_->Destroy();
  effect_ = {};
}

void LootInfoDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<LootInfoDialogParameters>();
  if (!shown) return VNOutput::LogError("Loot info dialog opened without parameters");
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[shown->ResourceType];
  Resource = definition;
  Shown = ResourceAmount(shown->ResourceType, 1);
  IsShowMeAvailable = definition && definition->IsDrawTicket();
}

void LootInfoDialog::ShowMe() {
  const Resources type = Shown.Value().Type;
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_loot_info);
  ResourceInventoryView::TryUseNonConsumableItem(New<ResourceInventoryInfo>(type, 0));
}
