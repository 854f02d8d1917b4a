#pragma once

#include "model/cards/BattleSkill.h"
#include "net/NetworkItemView.h"
#include "ui/lists/VisibilityListView.h"

/// A skill as the smallest picture that it has, with its level: for lists of cards to give up.
class SkillThumbView : public NetworkItemView<ItemView<Ref<BattleSkill>>> {
 public:
  Bindable<bool> IsValid, IsFake;  ///< as BattleSkill tells them
  Bindable<int> Level;

  void Refresh() override;
};

/// The skills of a card, by their slots.
class SkillThumbListView : public VisibilityListView<SkillThumbView> {
 public:
  SkillThumbListView() { defaultSorting = false; }
};
