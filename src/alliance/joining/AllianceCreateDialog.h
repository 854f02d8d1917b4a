/*
 * Declares the page on which a player names and founds an alliance. The input handlers watch the
 * name field, the bindables carry the state to the screen, and the private steps after
 * CreateAlliance take the name as an argument up to the server's status.
 */
#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

// A forward declaration is enough for naming the type in the handle.
class InputField;

/// The player founds an alliance.
class AllianceCreateDialog : public GuiPageContent {
 public:
  Handle<InputField> AllianceName;

  Bindable<std::string> NameProblem;  ///< empty where there is nothing to say
  Bindable<bool> CanCreate, Busy;
  Bindable<ResourceAmount> Cost;
  Bindable<int> RequiredCastleLevel;
  Bindable<bool> HasRequiredCastleLevel;

  /// Asks first.
  void CreateAlliance();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
  void OnReturn(const GuiPageParameters& parameters) override;

 private:
  void OnInputValueChanged(const std::string& text);
  void OnInputValueEndEdit(const std::string& text);
  void Buy(const std::string& name);
  void ConfirmCreateAlliance(const std::string& name);
  void OnAnswered(int status);
};
