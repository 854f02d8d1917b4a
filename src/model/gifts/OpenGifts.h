#pragma once

#include "ui/pages/actions/ButtonHandler.h"

/// Leads to the player's gifts, which are a part of his inventory.
class OpenGifts : public ButtonHandler {
 public:
  void OnClick() override;
};
