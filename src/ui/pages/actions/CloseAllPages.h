#pragma once

#include "ui/pages/GuiList.h"
#include "ui/pages/actions/ButtonHandler.h"

/// Closes all pages of one type. The system's own messages stay.
class CloseAllPages : public ButtonHandler {
 public:
  PageType type = PageType::Dialog;

  void OnClick() override;
};
