#pragma once

#include "model/cards/Monster.h"

/// For s_dialog_synthesis_research: the skills of a card, of which one is chosen.
struct ResearchPageParameters {
  Ref<Monster> Card;
  Ref<BattleSkill> Skill;
  bool operator==(const ResearchPageParameters&) const = default;
};
