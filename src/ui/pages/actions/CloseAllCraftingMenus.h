#pragma once

#include "ui/pages/actions/ButtonHandler.h"

/// Leaves the forge: back over its main menu, too, if that is where the player came from.
class CloseAllCraftingMenus : public ButtonHandler {
 public:
  void OnClick() override;
};
