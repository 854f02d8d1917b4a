#pragma once

#include "engine/math/Vector2.h"
#include "ui/binding/BindingUtils.h"
#include "ui/pages/GuiPageContent.h"

enum class InterstitialTypes : std::int32_t;

/// News in short, some of them of a place on the map. Opened with
/// SmallInterstitialsDialogParameters.
class SmallInterstitialDialog : public GuiPageContent {
 public:
  // The scene says for which news there is which button besides.
  std::vector<InterstitialTypes> interstitialsToEnableActivateButton;
  std::vector<InterstitialTypes> interstitialsToEnableShowMeButton;

  Bindable<std::string> Message;
  LabelCells Labels;
  ImageCells Images;
  Bindable<bool> EnableActivateButton, EnableShowMeButton, EnableContinueButton;

  void GoToLocation();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  Vector2 location_;
};
