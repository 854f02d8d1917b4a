#pragma once

#include "ui/pages/actions/ButtonHandler.h"

/// Lets the player say what he wants of his alliance. Without one, he hears that he needs it.
class OpenTradeRequestDialog : public ButtonHandler {
 public:
  void OnClick() override;
};
