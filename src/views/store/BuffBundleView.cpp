#include "views/store/BuffBundleView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Format.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "views/store/ItemUse.h"

MEMBERS(BuffBundleView, SingleDuration, Effects, IsActive, ActivationEndTime, IsBlocked,
        IsBlockedBySelfOnly, BlockingBuffsString)

void BuffBundleView::OnEnable() {
  Listen(PlayerState::_onUpdateMe, &BuffBundleView::Refresh);
  StoreBundleView::OnEnable();
  StartTask(FollowTime());
}

/// Nobody tells when a buff has run out.
Task BuffBundleView::FollowTime() {
  while (true) {
    co_await Seconds(1);
    if (IsBuff() && (IsActive || IsBlocked)) ShowRunningBuffs();
  }
}

void BuffBundleView::Refresh() {
  StoreBundleView::Refresh();
  if (!Item()) return;
  if (IsBuff()) ShowBuff();
}

bool BuffBundleView::IsBuff() const {
  const Ref<ResourceDefinition>& item = InventoryEquivalent;
  return item && item->behaviour == ResourceClasses::StatBuff;
}

void BuffBundleView::ShowBuff() {
  const std::vector<EffectDefinition>& effects = (*InventoryEquivalent)->Buffs;
  SingleDuration = Item()->Content.empty() ? TimeSpan() : DurationOf(Item()->Content.front());
  Effects.SetListValue(effects);
  ShowRunningBuffs();
  Bindable<std::string>& flavour = Labels[LabelTypes::FlavourText];
  if (flavour->find("{0}") == std::string::npos) return;
  flavour = Format(flavour.Value(), effects.empty() ? 0 : effects.front().delta);
}

void BuffBundleView::ShowRunningBuffs() {
  const Resources self = (*InventoryEquivalent)->type;
  ActivationEndTime = PlayerState::Instance->GetBuffEndTime(self, false);
  IsActive = *ActivationEndTime > ServerTime::CurrentTime();
  const std::vector<Resources> blocking = PlayerState::Instance->GetBlockingBuffs(self);
  IsBlocked = !blocking.empty();
  IsBlockedBySelfOnly = blocking == std::vector{self};
  BlockingBuffsString = IsBlockedBySelfOnly ? "" : ItemUse::NamesOfBlocking(self);
}
