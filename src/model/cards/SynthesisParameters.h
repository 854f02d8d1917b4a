#pragma once

#include "model/cards/Monster.h"
#include "model/cards/SynthesisState.h"

/// For the army page, s_menu_card_inventory_page: opens its panel for a synthesis, as far as the
/// player has chosen it. With a sacrifice it is one that failed and can still be retried: the page
/// hands all of it to SynthesisState::Resume.
struct SynthesisParameters {
  SynthesisType Type{};
  Ref<Monster> Card, Sacrifice;
  Ref<BattleSkill> Skill;  // to raise or to replace
  /// From any page or dialog. On the way back there is one army page.
  void Show() const;
  bool operator==(const SynthesisParameters&) const = default;
};
