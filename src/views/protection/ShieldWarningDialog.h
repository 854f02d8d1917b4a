#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// Asks before a shield is planned, called off or ended.
class ShieldWarningDialog : public GuiPageContent {
 public:
  enum class WarningType { Activate, Clear, Cancel };

  Bindable<WarningType> DialogWarningType;
  Bindable<std::string> Message;
  Bindable<DateTime> ShieldActivationTime;  // where the player is
  Bindable<TimeSpan> ShieldDuration;
  /// It is too late to prepare the shield until then.
  Bindable<bool> ShowActivationWarning;
  /// The shield is still in the state that the question is about.
  Bindable<bool> IsConfirmValid;
  Bindable<bool> DontShowMeAgain;

  void ToggleDontShowMeAgain() { DontShowMeAgain = !DontShowMeAgain; }
  void Confirm();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override { OnPlayerUpdate(); }
  void OnUpdate() override;

 private:
  void OnPlayerUpdate();

  Callback<void(bool)> onConfirmed_;
};

/// For s_dialog_shield_warning.
struct ShieldWarningDialogParameters {
  ShieldWarningDialog::WarningType WarningType{};
  ::Callback<void(bool dontShowAgain)> Callback;
  DateTime StartDate{};  // these two to activate one
  TimeSpan Duration{};
  bool operator==(const ShieldWarningDialogParameters&) const { return false; }
};
