#include "squads/synthesis/dialogs/SynthesisSelectDialog.h"

#include "engine/assets/Sprite.h"
#include "engine/objects/Members.h"
#include "enums/ColourTypes.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/ResearchPageParameters.h"
#include "views/skills/SkillView.h"

MEMBERS(SynthesisSelectDialog, skills, SynthesisCard)

void SynthesisSelectDialog::OnEnable() {
  Listen(CardInventoryState::_onUpdateInventoryState, &SynthesisSelectDialog::Update);
}

void SynthesisSelectDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<ResearchPageParameters>();
  if (!given || !given->Card) return;
  SynthesisCard = Ref<Card>(given->Card);
  skills->SetItems(given->Card->Skills);
  if (given->Skill) skills->Select(given->Skill);
}

/// The card has got its skills anew.
void SynthesisSelectDialog::Update() {
  if (*SynthesisCard) skills->SetItems(SynthesisCard.Value()->Skills);
}
