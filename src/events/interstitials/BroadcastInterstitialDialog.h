#pragma once

#include "engine/values/Ref.h"
#include "ui/binding/BindingUtils.h"
#include "ui/pages/GuiPageContent.h"

struct Benefit;
struct BroadcastDefinition;

/// An announcement of the game's makers: what it promises, and the page that it leads to. Opened
/// with BroadcastInterstitialsDialogParameters.
class BroadcastInterstitialDialog : public GuiPageContent {
 public:
  LabelCells Labels;
  ImageCells Images;
  Bindable<std::vector<Ref<Benefit>>> Benefits;
  Bindable<bool> HasDescription, HasSubDescription;
  Bindable<bool> HasURL;     // there is more to read in the web
  Bindable<bool> HasImages;  // there are both the main one and the one behind it
  Bindable<bool> HasPage;
  Bindable<bool> DisableDontShowAgain;

  void OpenPage();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  Ref<BroadcastDefinition> shown_;
};
