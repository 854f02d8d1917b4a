#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class BattleSkill;
class Entity;

/// Gives the dialogs that list all levels of something what they were opened for. Opened without
/// anything, they go on showing the former.
class EntityBreakdownDialog : public GuiPageContent {
 public:
  Bindable<Ref<::Entity>> Entity;
  Bindable<Ref<BattleSkill>> Skill;  // none for what is no skill of a monster

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
