/*
 * Shows a buff on offer: how long it lasts, what it raises, and whether a running one stands in
 * its way. The base class refreshes first, and the figures for buffs are added where the item
 * behaves as a StatBuff. Updates of the player cause a full refresh, while a task looks at the
 * running buffs alone, second by second.
 */
#include "views/store/BuffBundleView.h"

#include <algorithm>

#include "definitions/ResourceDefinitions.h"
#include "engine/language/Format.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"
#include "views/store/ItemUse.h"

MEMBERS(BuffBundleView, SingleDuration, HasBulk, BulkOrder, BulkDuration, Effects, IsActive,
        ActivationEndTime, IsBlocked, IsBlockedBySelfOnly, BlockingBuffsString)

void BuffBundleView::OnEnable() {
  Listen(PlayerState::_onUpdateMe, &BuffBundleView::Refresh);
  StoreBundleView::OnEnable();
  StartTask(FollowTime());
}

/// Nobody tells when a buff has run out.
Task BuffBundleView::FollowTime() {
  while (true) {
    co_await Seconds(1);
    // The first tick past the end time clears IsActive. With nothing blocking either, later ticks
    // do no work until a refresh sets one of the two again.
    if (IsBuff() && (IsActive || IsBlocked)) ShowRunningBuffs();
  }
}

void BuffBundleView::Refresh() {
  StoreBundleView::Refresh();
  if (!Item()) return;
  if (IsBuff()) ShowBuff();
}

void BuffBundleView::RefreshStock() {
  StoreBundleView::RefreshStock();
  // Orders without content are passed over, because the first entry of the content gives the
  // duration below.
  const auto bulk = std::ranges::find_if(*Orders, [this](const StoreBundleOrder& order) {
    return order.Bundle != Item() && !order.Bundle->Content.empty();
  });
  HasBulk = bulk != Orders->end();
  if (!HasBulk) return;
  BulkOrder = *bulk;
  BulkDuration =
      Format(StringTable::GetString(Strings::STORE_LASTS_TOGETHER),
             TimeFormatting::LocaliseDuration(DurationOf(bulk->Bundle->Content.front())));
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
  // Once the figure is filled in, no placeholder is left, and a further call leaves the text
  // alone.
  if (flavour->find("{0}") == std::string::npos) return;
  flavour = Format(flavour.Value(), effects.empty() ? 0 : effects.front().delta);
}

void BuffBundleView::ShowRunningBuffs() {
  const Resources self = (*InventoryEquivalent)->type;
  ActivationEndTime = PlayerState::Instance->GetBuffEndTime(self, false);
  IsActive = *ActivationEndTime > ServerTime::CurrentTime();
  const std::vector<Resources> blocking = PlayerState::Instance->GetBlockingBuffs(self);
  IsBlocked = !blocking.empty();
  // Holds for a list of just this buff. With a second one in it, the names are shown.
  IsBlockedBySelfOnly = blocking == std::vector{self};
  BlockingBuffsString = IsBlockedBySelfOnly ? "" : ItemUse::NamesOfBlocking(self);
}
