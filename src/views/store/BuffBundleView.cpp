#include "views/store/BuffBundleView.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "engine/language/Format.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreBundleState.h"
#include "net/ServerTime.h"
#include "texts/StringTable.h"

MEMBERS(BuffBundleView, SingleDuration, MultipleDuration, BuffDelta, IsActive, ActivationEndTime,
        IsBlocked, IsBlockedBySelfOnly, BlockingBuffsString, IsVirtual)

void BuffBundleView::OnEnable() {
  Listen(PlayerState::_onUpdateMe, &BuffBundleView::Refresh);
  StoreBundleView::OnEnable();
  StartTask(FollowTime());
}

/// Nobody tells when a buff has run out.
Task BuffBundleView::FollowTime() {
  while (true) {
    co_await Seconds(1);
    if (IsBuff && (IsActive || IsBlocked)) ShowRunningBuffs();
  }
}

void BuffBundleView::Refresh() {
  StoreBundleView::Refresh();
  if (!Item()) return;
  IsBuff = InventoryEquivalentResourceClass == ResourceClasses::StatBuff;
  if (IsBuff) ShowBuff();
}

void BuffBundleView::ShowBuff() {
  const ResourceDefinition& buff = **InventoryEquivalent;
  const Ref<StoreBundleDefinition> bulk = StoreBundleState::Instance->StoreBundles[BulkBundleId];
  auto durationOf = [](const StoreBundleDefinition& bundle) {
    return bundle.Content.empty() ? TimeSpan() : DurationOf(bundle.Content.front());
  };
  SingleDuration = durationOf(*Item());
  MultipleDuration = bulk ? durationOf(*bulk) : TimeSpan();
  BuffDelta = buff.Buffs.empty() ? 0 : buff.Buffs.front().delta;
  const Ref<BuffLimitationDefinition> limits = GameDefinitions::BuffLimitations[buff.type];
  IsVirtual = limits && limits->isVirtual;
  ShowRunningBuffs();
  Bindable<std::string>& flavour = Labels[LabelTypes::FlavourText];
  if (flavour->find("{0}") != std::string::npos) flavour = Format(flavour.Value(), *BuffDelta);
}

void BuffBundleView::ShowRunningBuffs() {
  const Resources self = (*InventoryEquivalent)->type;
  ActivationEndTime = PlayerState::Instance->GetBuffEndTime(self, false);
  IsActive = *ActivationEndTime > ServerTime::CurrentTime();
  const std::vector<Resources> blocking = PlayerState::Instance->GetBlockingBuffs(self);
  IsBlocked = !blocking.empty();
  IsBlockedBySelfOnly = blocking == std::vector{self};
  std::string names;
  for (Resources type : IsBlockedBySelfOnly ? std::vector<Resources>() : blocking) {
    const Ref<ResourceDefinition> buff = GameDefinitions::Resources[type];
    if (!buff) continue;
    if (!names.empty()) names += "\n\n";
    names += StringTable::GetString(buff->Labels[LabelTypes::Name]);
  }
  BlockingBuffsString = names;
}

std::vector<ResourceAmount> BuffBundleView::ItemsToUse(const StoreBundleOrder& order) const {
  if (!IsBuff) return {};
  if (order.Bundle == Item()) return {{(*InventoryEquivalent)->type, order.Quantity}};
  return order.Contents();
}
