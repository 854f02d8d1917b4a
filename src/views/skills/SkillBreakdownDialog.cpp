/*
 * Takes a skill from the page's parameters, looks up the monster that owns it and lists what each
 * of its levels brings. The owner is needed because the levels depend on the card as well as on
 * the skill.
 */
#include "definitions/EntityDefinitions.h"
#include "engine/objects/Members.h"
#include "model/cards/Monster.h"
#include "model/entities/EntityPageParameters.h"
#include "ui/pages/GuiPageContent.h"
#include "views/entities/EntityDefinitionUpgradeView.h"
#include "views/skills/SkillView.h"

namespace {

/// Lists what the levels of a monster's skill give, beside the EntityBreakdownDialog.
class SkillBreakdownDialog : public GuiPageContent {
 public:
  Handle<EntityDefinitionUpgradeListView> levels;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};

}  // namespace

MEMBERS(SkillBreakdownDialog, levels)

void SkillBreakdownDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<EntityBreakdownParameters>();
  // Without a skill, or without a known owner below, the list stays as it was.
  if (!given || !given->skill) return;
  const Ref<Monster> card = SkillView::OwnerOf(*given->skill);
  if (!card) return;
  levels->SetEntity(given->entity);
  levels->SetItems(SkillView::LevelsOf(*card, *given->skill));
}
