#pragma once

#include "views/skills/SkillIconView.h"

/// A skill as the smallest picture that it has, with its level: for cards that could be given up.
class SkillThumbView : public SkillIconView {};

/// The skills of a card, by their slots.
class SkillThumbListView : public VisibilityListView<SkillThumbView> {
 public:
  SkillThumbListView() { defaultSorting = false; }
};
