/*
 * Lets the player fuse pieces of one material level into the next and shows the result before the
 * server knows of it. DoFusion counts each fusion in numberOfFusions_, Refresh offsets the real
 * stock by that count, and OnHide sends the whole count in one request. fusing_ holds the running
 * animation and allows one fusion at a time.
 */
#include "heroes/crafting/CraftingMaterialInfoDialog.h"

#include <algorithm>
#include <utility>

#include "definitions/GameDefinitions.h"
#include "engine/animation/Animator.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "enums/Strings.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/player/PlayerState.h"
#include "model/player/ResourceInventoryInfo.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/Crafting.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(CraftingMaterialInfoDialog, animator, Material, NextMaterial, NumberOwned, NextNumberOwned,
        NumberRequiredToFuse, IsHighestLevel, CanFuse, HasMaterial, DoFusion, ShowFuseHelp)

namespace {

// Type and level make up the key, so an unanswered fusion blocks this level of this material and
// no other.
PlayerOrder FusionOf(const ResourceInventoryInfo& material) {
  return PlayerOrder::Of<Server::CraftingFuseMaterialsRequest>(
      Format("{0} {1}", material.Type, material.Level));
}

int MaxLevel() {
  return GameDefinitions::GlobalSettingAsInt(GlobalSettings::CraftingMaterialMaxLevel);
}

}  // namespace

void CraftingMaterialInfoDialog::OnEnable() {
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &CraftingMaterialInfoDialog::Refresh);
  ListenWhileOpen(PlayerOrder::Changed, &CraftingMaterialInfoDialog::Refresh);
}

void CraftingMaterialInfoDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<CraftingMaterialInfoDialogParameters>();
  if (!shown) return Refresh();
  const auto& [type, amount, level, importance] = shown->Material;
  Material = New<ResourceInventoryInfo>(type, level);
  IsHighestLevel = level >= MaxLevel();
  // At the highest level this is the same level again and not null, since Refresh and
  // SendFuseRequest dereference it.
  NextMaterial = New<ResourceInventoryInfo>(type, std::min(level + 1, MaxLevel()));
  if (shown->ItemInfo) shown->ItemInfo->MarkAsSeen(0);
  Refresh();
}

void CraftingMaterialInfoDialog::Refresh() {
  if (!Material.Value()) return;
  const auto owned = [](const ResourceInventoryInfo& material) {
    return PlayerState::me->GetResourceCurrentAmount(material.Type, material.Level);
  };
  const int needed =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::CraftingMaterialFusionNumberRequired);
  NumberRequiredToFuse = needed;
  // The fusion being animated is left out until it ends. Say 4 are needed, 12 are owned and the
  // second fusion is running: fused is 1, so 8 remain and the next level gains 1. After the
  // animation 4 remain and it gains 2.
  const int fused = numberOfFusions_ - int(bool(fusing_));  // that one still shows
  NumberOwned = owned(**Material) - fused * needed;
  NextNumberOwned = owned(**NextMaterial) + fused;
  // NumberOwned already lacks the pieces of finished fusions but still contains those of the
  // running one, so fusing_ has to be tested as well, or they could be used twice.
  CanFuse = !IsHighestLevel && !FusionOf(**Material).IsOpen() && !fusing_ && NumberOwned >= needed;
  using enum CraftingMaterialSlot;
  for (CraftingMaterialSlot slot : {One, Two, Three, Four}) {
    HasMaterial[slot] = int(slot) < NumberOwned;
  }
}

void CraftingMaterialInfoDialog::DoFusion() {
  if (!CanFuse) return;
  ++numberOfFusions_;
  fusing_ = StartTask(Animate());
  // Runs once fusing_ is set; otherwise the pieces would vanish before the animation and CanFuse
  // would stay true during it.
  Refresh();
}

Task CraftingMaterialInfoDialog::Animate() {
  animator->Play("fuse");
  co_await Seconds(1);
  // Cleared before the refresh, which then counts this fusion as done and may allow the next one.
  fusing_ = {};
  Refresh();
}

void CraftingMaterialInfoDialog::ShowFuseHelp() {
  GeneralInfoDialog::ShowAtOnce(
      {Strings::MATERIAL_FUSE_HELP_HEADER,
       {Strings::MATERIAL_FUSE_HELP_BODY, {ToText(*NumberRequiredToFuse), ToText(MaxLevel())}}});
}

void CraftingMaterialInfoDialog::OnHide(const GuiPageParameters& parameters) {
  // Stopping the animation loses nothing: DoFusion has already counted its fusion, so it is still
  // sent.
  fusing_.Stop();
  fusing_ = {};
  if (numberOfFusions_ > 0) SendFuseRequest();
  if (const auto* shown = parameters.As<CraftingMaterialInfoDialogParameters>()) shown->OnClose();
}

void CraftingMaterialInfoDialog::SendFuseRequest() {
  const auto result = [next = *NextMaterial] {
    return PlayerState::me->GetResourceCurrentAmount(next->Type, next->Level);
  };
  // Remembers the amount of the next level at sending, so that the answer can tell whether it has
  // grown. A refusal gets the text about fusing; any other status goes to the general message.
  const auto answered = [result, before = result()](int, int status) {
    if (!IsRefused(status)) {
      return RefusalMessage::ShowIfRefused(WithResult(status, result() > before));
    }
    GeneralInfoDialog::ShowAtOnce(
        {Strings::MATERIAL_FUSE_HELP_HEADER, Strings::MATERIAL_FUSE_REFUSED});
  };
  // The level sent is the one to be made, while the order's key names the one used up: 3 fusions
  // of level 2 send level 3 and amount 3. The exchange resets the count, so it is not sent again.
  // The handler uses nothing of the dialog, which is being hidden by now.
  GameServer4X::Send(
      Server::CraftingFuseMaterialsRequest{.type = Material.Value()->Type,
                                           .level = Material.Value()->Level + 1,
                                           .amount = std::exchange(numberOfFusions_, 0)},
      FusionOf(**Material).UntilAnswered({kNoOwner, answered}));
}
