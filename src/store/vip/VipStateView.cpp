#include <algorithm>

#include "definitions/RewardDefinitions.h"
#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "engine/values/Ref.h"
#include "model/player/PlayerState.h"
#include "model/player/VipState.h"

namespace {

/// The player's VIP membership: his level, how far the next one is, and how long he stays VIP.
class VipStateView : public Component {
 public:
  Bindable<int> Xp, XpLevel, XpToNextLevel;
  Bindable<float> XpLevelProportion;  ///< of the way to the next level, from 0 to 1
  Bindable<bool> MaxLevelReached;
  Bindable<Ref<VipLevelDefinition>> CurrentLevelDefinition;
  Bindable<bool> IsVip;
  Bindable<DateTime> StartDate, EndDate;
  Bindable<int> DailyXp,
      DailyXpChain;  ///< what the next day's login gives, and how many there were in a row

  void Refresh();

 protected:
  void OnEnable() override;
};

}  // namespace

MEMBERS(VipStateView, Xp, XpLevel, XpToNextLevel, XpLevelProportion, MaxLevelReached,
        CurrentLevelDefinition, IsVip, StartDate, EndDate, DailyXp, DailyXpChain, Refresh)

void VipStateView::OnEnable() {
  Listen(PlayerState::_onVipStateUpdated, &VipStateView::Refresh);
  Listen(PlayerState::_onUpdateMe, &VipStateView::Refresh);
  Refresh();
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
  DailyXp = state->CalculateDailyLoginXp();
  DailyXpChain = state->LoginChainLevel;
}
