#pragma once

#include "ui/pages/GuiPageData.h"
#include "ui/pages/actions/ButtonHandler.h"

/// When a dialog shows: before all others, after them, or next after the present one.
enum class DialogTurn { Immediate, Enqueue, EnqueueAfterCurrent };

/// Opens a page, by the system that its name tells:
///
///   { "template": "button", "components": { "OpenPage": { "page": "s_dialog_vip_rules" } } }
///
/// Its parameters come from a GuiPageParameterComponent on the same object, if there is one. The
/// button to a page that the content doesn't have isn't shown.
class OpenPage : public ButtonHandler {
 public:
  GuiPageIdentifier page{};
  bool runOnEnable = false;

  DialogTurn dialogTurn{};
  bool replaceCurrent = false, flattenStack = false;  ///< see MenuMove

  void OnClick() override;

 protected:
  void OnEnable() override;

 private:
  void OpenDialog(const GuiPageData& data) const;
};
