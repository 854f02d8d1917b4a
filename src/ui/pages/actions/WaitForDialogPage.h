#pragma once

#include <cstdint>

#include "ui/pages/actions/ButtonHandler.h"

enum class GuiPageIdentifier : std::int32_t;

/// Disables its button from the press until a dialog shows: the server may have to answer first.
class WaitForDialogPage : public ButtonHandler {
 public:
  GuiPageIdentifier page{};  ///< None: any change of the dialogs will do

  void OnClick() override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPagesUpdated();
  void StopWaiting();
};
