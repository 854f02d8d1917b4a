#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class BattleSkill;

/// Shows one skill, which the player can bookmark and share.
class SkillInfoPage : public GuiPageContent {
 public:
  Bindable<Ref<BattleSkill>> Skill;

  void BookmarkSkill();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
