/*
 * Asks the player to confirm a shield step and passes his answer about further warnings to a
 * callback. OnShow takes over the parameters, and OnPlayerUpdate then checks against the player's
 * shield whether the question still applies. OnUpdate watches the clock instead, as a planned
 * start can become too early or past while the page is open.
 */
#include "views/protection/ShieldWarningDialog.h"

#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/entities/EntrenchmentState.h"
#include "model/player/PlayerState.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(ShieldWarningDialog, DialogWarningType, Message, ShieldActivationTime, ShieldDuration,
        ShowActivationWarning, IsConfirmValid, DontShowMeAgain, ToggleDontShowMeAgain, Confirm)
ENUM_MEMBERS(ShieldWarningDialog::WarningType, Activate, Clear, Cancel)

namespace {

Strings TextOf(ShieldWarningDialog::WarningType warning) {
  switch (warning) {
    case ShieldWarningDialog::WarningType::Activate:
      return Strings::SHIELD_WARNING_ACTIVATE;
    case ShieldWarningDialog::WarningType::Clear:
      return Strings::SHIELD_WARNING_CLEAR;
    case ShieldWarningDialog::WarningType::Cancel:
      return Strings::SHIELD_WARNING_CANCEL;
  }
  // Reached only by a value outside the enum's three.
  return Strings::NONE;
}

}  // namespace

void ShieldWarningDialog::OnEnable() {
  ListenWhileOpen(PlayerState::_onUpdateMe, &ShieldWarningDialog::OnPlayerUpdate);
}

void ShieldWarningDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<ShieldWarningDialogParameters>();
  // Without parameters the page falls back to an Activate question with an empty callback.
  const ShieldWarningDialogParameters shown = given ? *given : ShieldWarningDialogParameters();
  DialogWarningType = shown.WarningType;
  Message = StringTable::GetString(TextOf(shown.WarningType));
  ShieldActivationTime = shown.StartDate.ToLocalTime();
  ShieldDuration = shown.Duration;
  // OnUpdate leaves this alone for Clear and Cancel, so a warning from an earlier showing must be
  // reset here.
  ShowActivationWarning = false;
  onConfirmed_ = shown.Callback;
  OnPlayerUpdate();
}

void ShieldWarningDialog::OnPlayerUpdate() {
  using enum EntrenchmentPhaseTypes;
  if (!PlayerState::me) return;
  constexpr auto kShield = Player::EntrenchmentDisplayTypes::Shield;
  const bool isScheduled = PlayerState::me->IsEntrenchmentScheduled(kShield);
  const EntrenchmentPhaseTypes phase = PlayerState::me->GetCurrentEntrenchmentPhaseType(kShield);
  switch (*DialogWarningType) {
    case WarningType::Activate:
      IsConfirmValid = !isScheduled;
      break;
    case WarningType::Clear:
      // A shield can be called off while it prepares, or before that if it has a start; once
      // active it takes Cancel.
      IsConfirmValid = phase == Preparation || (isScheduled && phase == None);
      break;
    case WarningType::Cancel:
      IsConfirmValid = phase == Active;
      break;
  }
}

void ShieldWarningDialog::OnUpdate() {
  if (*DialogWarningType != WarningType::Activate) return;
  // Shown for a start that is too early as well as for one in the past. CheckShieldStart gets UTC,
  // so the local time is turned back.
  ShowActivationWarning =
      EntrenchmentState::CheckShieldStart(ShieldActivationTime.Value().ToUniversalTime()) !=
      EntrenchmentState::ShieldStart::Valid;
}

void ShieldWarningDialog::Confirm() {
  const Callback<void(bool)> confirmed = std::exchange(onConfirmed_, {});
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_shield_warning);
  confirmed(DontShowMeAgain);
}
