#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class InputField;
class Player;

/// Lets the player give a captive another name, which everybody sees for a while.
class ShameHeroDialog : public GuiPageContent {
 public:
  Handle<InputField> inputField;

  Bindable<Ref<::Player>> Player;
  Bindable<bool> InputIsValid;

  void SubmitName();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
};
