#pragma once

#include "ui/pages/GuiPageData.h"
#include "ui/pages/actions/ButtonHandler.h"

/// When a dialog shows: before all others, after them, or next after the present one.
enum class DialogTurn { Immediate, Enqueue, EnqueueAfterCurrent };

/// Opens a page, by the system that its name tells:
///
///   { "template": "button", "components": { "OpenPage": { "page": "s_dialog_vip_rules" } } }
///
/// Its parameters come from a GuiPageParameterComponent on the same object, if there is one.
class OpenPage : public ButtonHandler {
 public:
  GuiPageIdentifier page{};
  bool runOnEnable = false;
  bool hidesWithoutPage = false;  ///< the object isn't there while the content has no such page

  DialogTurn dialogTurn{};
  bool replaceCurrent = false, flattenStack = false;  ///< see MenuMove

  void OnClick() override;

 protected:
  void OnEnable() override;

 private:
  void OpenDialog(const GuiPageData& data) const;
};
