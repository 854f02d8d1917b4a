#include "battle/field/BattleGridSlot.h"

#include "engine/assets/FontAsset.h"
#include "engine/particles/ParticleSystem.h"
#include "enums/Rarities.h"
#include "enums/SkillEffectTypes.h"
#include "enums/SquadGridTypes.h"
#include "model/cards/BattleSkill.h"

ENUM_MEMBERS(BattleGridSlotHighlightState, Empty, Inactive, Active, Dead)
MEMBERS(BattleGridSlotBindings, Highlight, SquadGridType, IsTeamCasting)
MEMBERS(BattleGridSlotOccupantBindings, BuffRoot, SkillRoot, BasicAttackRoot, HUDRoot, EffectsRoot,
        Name, Rarity, Team, SquadGridType, Stats, IsCasting, IsTeamCasting, IsTargeted, Skill,
        SkillOutcomeText, SkillOutcomeColor, SkillOutcomeFont, IsSkillOutcomeStatBuff,
        SkillOutcomeEffects, SkillOutcomeEffectsActive)
MEMBERS(BattleSkillEffectLayout, icons)
MEMBERS(SiegedBuilding, effect, undamagedInstance, destroyedInstance)

bool BattleSkillEffectLayout::HasIcon(SkillEffectTypes effect) const {
  const auto icon = icons.find(EnumName(effect));
  return icon != icons.end() && icon->second;
}
