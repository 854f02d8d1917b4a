#pragma once

#include "core/DictionaryWithNew.h"
#include "definitions/EffectDefinitions.h"
#include "protocol/SkillDefinitions.h"

/// What the skills of monsters of one rarity do: by skill slot and level, a line for each effect.
struct SkillLevelEffectDefinition {
  using ByLevel = DictionaryWithDefault<int, std::vector<EffectDefinition>>;
  DictionaryWithNew<int, ByLevel> Slots;

  void Add(Server::SkillLevelEffectDefinition record);
  /// Null where the slot or the level has none.
  const std::vector<EffectDefinition>* GetEffects(int slot, int level) const;
};

struct SkillParamStatTypeDefinition : Definition<Server::SkillParamStat> {
  using Definition::Definition;
};

/// How a battle replay shows a skill. Its Attack picture plays on the caster, Defence on each
/// target.
struct BattleSkillAnimationSettingsDefinition : Definition<Server::BattleSkillAnimationSettings> {
  using Definition::Definition;
};
struct BattleTypeDefinition : Definition<Server::BattleTypeDefinition> {
  using Definition::Definition;
};
