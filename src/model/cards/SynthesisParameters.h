#pragma once

#include "model/cards/Monster.h"
#include "model/cards/SynthesisState.h"

/// For the army page, s_menu_card_inventory_page: a synthesis that failed and can still be retried.
/// The page chooses the card and its skill and hands all of it to SynthesisState::Resume.
struct SynthesisParameters {
  SynthesisType Type{};
  Ref<Monster> Card, Sacrifice;
  Ref<BattleSkill> Skill;  // to raise or to replace
  bool operator==(const SynthesisParameters&) const = default;
};
