#include "store/vip/VipStateView.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "definitions/RewardDefinitions.h"
#include "engine/objects/Members.h"
#include "model/player/PlayerState.h"
#include "model/player/VipState.h"

MEMBERS(VipStateView, Xp, XpLevel, XpToNextLevel, XpLevelProportion, MaxLevelReached,
        CurrentLevelDefinition, IsVip, StartDate, EndDate, DailyXp, DailyXpChain, Refresh)

void VipStateView::OnEnable() {
  Listen(PlayerState::_onVipStateUpdated, &VipStateView::Refresh);
  Listen(PlayerState::_onUpdateMe, &VipStateView::Refresh);
  Refresh();
  StartTask(Every(1, [this] { CheckTime(); }));
}

/// Nobody tells when the membership ends.
void VipStateView::CheckTime() {
  const Ref<Player>& me = PlayerState::me;
  IsVip = me && me->VipState && me->VipState->IsVip();
}

void VipStateView::Refresh() {
  const Ref<VipState> state = PlayerState::me ? PlayerState::me->VipState : nullptr;
  if (!state) return;
  const Ref<VipLevelDefinition> level = state->CurrentLevelDefinition();
  const int needed = level ? level->xp : 0;
  Xp = state->Xp;
  XpLevel = state->XpLevel;
  MaxLevelReached = state->MaxLevelReached();
  const bool isComplete = MaxLevelReached || needed < 1;
  XpToNextLevel = isComplete ? 0 : std::max(0, needed - state->Xp);
  XpLevelProportion = isComplete ? 1 : float(state->Xp) / float(needed);
  CurrentLevelDefinition = level;
  IsVip = state->IsVip();
  StartDate = state->StartDate;
  EndDate = state->EndDate;
  int days = 0;
  DailyXp = state->CalculateDailyLoginXp(days);
  DailyXpChain = days;
}
