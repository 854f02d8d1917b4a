#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class Gift;

/// Presents the first gift of its GiftDialogParameters.
class SingleGiftDialog : public GuiPageContent {
 public:
  Bindable<Ref<::Gift>> Gift;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
