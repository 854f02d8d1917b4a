#pragma once

#include <cstdint>

#include "ui/pages/actions/ButtonHandler.h"

enum class GuiPageIdentifier : std::int32_t;

/// Closes the page that it stands in, or the one that it names, if that is open. From a menu page
/// it goes back.
///
///   { "template": "button", "components": { "ClosePage": {} } }
class ClosePage : public ButtonHandler {
 public:
  GuiPageIdentifier page{};
  bool runOnEnable = false;

  void OnClick() override;

 protected:
  void OnEnable() override;
};
