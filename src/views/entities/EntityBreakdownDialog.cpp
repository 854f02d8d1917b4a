#include "views/entities/EntityBreakdownDialog.h"

#include "engine/objects/Members.h"
#include "model/cards/BattleSkill.h"
#include "model/entities/Entity.h"
#include "model/entities/EntityPageParameters.h"

MEMBERS(EntityBreakdownDialog, Entity, Skill)

void EntityBreakdownDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<EntityBreakdownParameters>();
  if (!shown) return;
  Skill = shown->skill;
  Entity = shown->entity;
}
