/*
 * Lists the resources in the store bundle for joining an alliance, and can lead on to the page of
 * alliances. OnShow notes how the dialog was opened and fills JoinReward; ShowAlliances later acts
 * on that note.
 */
#include "definitions/ResourceAmount.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/objects/Bindable.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/StoreBundles.h"
#include "model/store/StoreBundleState.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/TypePageParameters.h"

namespace {

/// Tells a player who was never in an alliance what he gets for joining one.
class AllianceAdvertDialog : public GuiPageContent {
 public:
  Bindable<std::vector<ResourceAmount>> JoinReward;

  void ShowAlliances();

 protected:
  /// BooleanPageParameters tell whether it came by itself, and not with the list of alliances.
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  bool createdByInterstitialManager_ = false;
};

}  // namespace

MEMBERS(AllianceAdvertDialog, JoinReward, ShowAlliances)

void AllianceAdvertDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* cameByItself = parameters.As<BooleanPageParameters>();
  // Missing parameters, or parameters of another type, count as false.
  createdByInterstitialManager_ = cameByItself && cameByItself->value;
  std::vector<ResourceAmount> reward;
  using enum StoreBundles;
  // Without the bundle the reward stays empty, and contents that are not a resource are passed
  // over.
  if (const auto bundle = StoreBundleState::Instance->StoreBundles[AllianceJoinVChest]) {
    for (const StoreBundleItem& content : bundle->Content) {
      const Ref<ResourceDefinition>& resource = content.ResourceDefinition;
      if (resource) reward.emplace_back(resource->type, content.Quantity);
    }
  }
  JoinReward = std::move(reward);
}

void AllianceAdvertDialog::ShowAlliances() {
  // Moves on only if the dialog came by itself.
  if (!createdByInterstitialManager_) return;
  // The true tells AllianceMenuInfo that the advert led there, which keeps it from showing the
  // advert again.
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_alliance_info, BooleanPageParameters{true}},
                         {.replaceCurrent = true});
}
