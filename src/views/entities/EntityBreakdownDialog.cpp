#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/values/Ref.h"
#include "model/cards/BattleSkill.h"
#include "model/entities/Entity.h"
#include "model/entities/EntityPageParameters.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Gives the dialogs that list all levels of something what they were opened for. Opened without
/// anything, they go on showing the former.
class EntityBreakdownDialog : public GuiPageContent {
 public:
  Bindable<Ref<::Entity>> Entity;
  Bindable<Ref<BattleSkill>> Skill;  // none for what is no skill of a monster

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};

}  // namespace

MEMBERS(EntityBreakdownDialog, Entity, Skill)

void EntityBreakdownDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<EntityBreakdownParameters>();
  if (!shown) return;
  Skill = shown->skill;
  Entity = shown->entity;
}
