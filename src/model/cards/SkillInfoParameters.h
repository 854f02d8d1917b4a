/*
 * Hands the dialog the one skill it is opened for.
 */
#pragma once

#include "model/cards/BattleSkill.h"

/// For s_dialog_skill_info.
struct SkillInfoParameters {
  Ref<BattleSkill> Skill;
  bool operator==(const SkillInfoParameters&) const = default;
};
