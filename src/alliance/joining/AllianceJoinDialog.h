#pragma once

#include "engine/objects/Bindable.h"
#include "model/alliance/AllianceData.h"
#include "ui/pages/GuiPageContent.h"

class InputField;

/// The player asks an alliance to let him in, with a word to those who decide.
class AllianceJoinDialog : public GuiPageContent {
 public:
  Handle<InputField> messageInput;

  Bindable<Ref<AllianceData>> Alliance;
  Bindable<bool> Busy;

  void RequestJoinAlliance();

 protected:
  /// With AlliancePageParameters.
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
};
