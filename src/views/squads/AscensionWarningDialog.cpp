/*
 * Shows the conditions for attacking an ascension tower beside whether they are met, and lets the
 * player go ahead all the same. OnShow copies the parameters to the bound fields; OnConfirm closes
 * the page and runs the action.
 */
#include "views/squads/AscensionWarningDialog.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(AscensionWarningDialog, RaceRestriction, HasRaceRestriction, MeetsRaceRestriction,
        AttackMinAllianceLevel, MeetsAllianceLevel, AdjacentToLinkableLand, IsDormant, OnConfirm)

void AscensionWarningDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* asks = parameters.As<AscensionWarningDialogParameters>();
  if (!asks) return;
  const Ref<MonsterTypeDefinition> race = GameDefinitions::MonsterTypes[asks->raceRestriction];
  RaceRestriction = race ? definitions::GetString(race->Labels, LabelTypes::Name) : "";
  // A race without a definition counts as no restriction, and its name is left empty.
  HasRaceRestriction = bool(race);
  MeetsRaceRestriction = asks->meetsRaceRestriction;
  AttackMinAllianceLevel = asks->attackMinAllianceLevel;
  MeetsAllianceLevel = asks->meetsAllianceLevel;
  AdjacentToLinkableLand = asks->adjacentToLinkableLand;
  IsDormant = asks->isDormant;
  confirmAction_ = asks->confirmAction;
}

void AscensionWarningDialog::OnConfirm() {
  // Copied so that the call after the close does not depend on the member.
  const Callback<void()> action = confirmAction_;
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_ascension_warning);
  action();
}
