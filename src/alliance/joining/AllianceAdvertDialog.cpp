#include "alliance/joining/AllianceAdvertDialog.h"

#include "definitions/ResourceDefinitions.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/StoreBundles.h"
#include "model/store/StoreBundleState.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/TypePageParameters.h"

MEMBERS(AllianceAdvertDialog, JoinReward, ShowAlliances)

void AllianceAdvertDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* cameByItself = parameters.As<BooleanPageParameters>();
  createdByInterstitialManager_ = cameByItself && cameByItself->value;
  std::vector<ResourceAmount> reward;
  using enum StoreBundles;
  if (const auto bundle = StoreBundleState::Instance->StoreBundles[AllianceJoinVChest]) {
    for (const StoreBundleItem& content : bundle->Content) {
      const Ref<ResourceDefinition>& resource = content.ResourceDefinition;
      if (resource) reward.emplace_back(resource->type, content.Quantity);
    }
  }
  JoinReward = std::move(reward);
}

void AllianceAdvertDialog::ShowAlliances() {
  if (!createdByInterstitialManager_) return;
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_alliance_info, BooleanPageParameters{true}},
                         {.replaceCurrent = true});
}
