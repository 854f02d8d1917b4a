/*
 * Sums up what the levels between the old and the new one bring. OnShow takes both levels from
 * VipRewardsParameters, merges the rewards of each level gained and adds up their time. The
 * lasting effects of the player's current level go in front of them.
 */
#include "store/vip/VipRewardsDialog.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/ImageTypes.h"
#include "model/player/PlayerState.h"
#include "model/player/VipState.h"
#include "model/store/StoreDialogParameters.h"

MEMBERS(VipRewardsDialog, OldLevel, NewLevel, VipOldLevelIcon, VipNewLevelIcon, Rewards, TimeAdded)

namespace {

std::int32_t PictureOf(int level) {
  // A level without a definition gets picture 0.
  const Ref<VipLevelDefinition> definition = GameDefinitions::VipLevels[level];
  return definition ? definition->Images[ImageTypes::Main] : 0;
}

void AddTo(std::vector<EffectDefinition>& all, const EffectDefinition& reward) {
  const auto same = std::ranges::find_if(
      all, [&](const EffectDefinition& one) { return one.IsTheSameEffectType(reward); });
  if (same == all.end()) {
    all.push_back(reward);
  } else {
    // Rewards of 5 and 10 of the same type become one of 15. The list holds copies, so the
    // definitions keep their values.
    same->delta += reward.delta;
  }
}

}  // namespace

void VipRewardsDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* reached = parameters.As<VipRewardsParameters>();
  if (!reached || reached->NewLevel < 1) return;
  OldLevel = reached->OldLevel;
  NewLevel = reached->NewLevel;
  VipOldLevelIcon.SetCRC(PictureOf(OldLevel));
  VipNewLevelIcon.SetCRC(PictureOf(NewLevel));

  std::vector<EffectDefinition> once;
  int seconds = 0;
  for (const auto& [number, level] : GameDefinitions::VipLevels) {
    // From level 2 to 4, levels 3 and 4 count: the old one is left out, the new one included.
    if (number <= OldLevel || number > NewLevel) continue;
    seconds += level->timeAdded;
    for (const EffectDefinition& reward : level->Rewards) AddTo(once, reward);
  }
  const Ref<VipState> state = PlayerState::me ? PlayerState::me->VipState : nullptr;
  // Taken from the player's state, not from NewLevel; without a state, just the single rewards are
  // listed.
  const Ref<VipLevelDefinition> now = state ? state->CurrentLevelDefinition() : nullptr;
  std::vector<EffectDefinition> rewards = now ? now->Effects : std::vector<EffectDefinition>();
  // Appended without merging, so a lasting effect and a single reward of the same type stay apart.
  rewards.insert(rewards.end(), once.begin(), once.end());
  Rewards = std::move(rewards);
  TimeAdded = TimeSpan::FromSeconds(seconds);
}
