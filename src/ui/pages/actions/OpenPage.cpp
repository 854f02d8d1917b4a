#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/EnumInfo.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/GuiPageData.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/actions/ButtonHandler.h"
#include "ui/pages/actions/GuiPageParameterComponent.h"

namespace {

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

}  // namespace

MEMBERS(OpenPage, page, runOnEnable, hidesWithoutPage, dialogTurn, replaceCurrent, flattenStack)
ENUM_MEMBERS(DialogTurn, Immediate, Enqueue, EnqueueAfterCurrent)

void OpenPage::OnEnable() {
  if (runOnEnable) return OnClick();
  if (hidesWithoutPage && !GuiList::Exists(page)) Object().SetActive(false);
}

void OpenPage::OnClick() {
  if (page == GuiPageIdentifier::None) return;
  GuiPageData data{page};
  if (auto parameters = Object().Get<GuiPageParameterComponent>()) {
    data.parameters = parameters->PageParameters();
  }
  switch (GuiList::SceneNameToPageType(GuiList::IdentifierToSceneName(page))) {
    case PageType::Menu:
      return MenuSystem::MoveToPage(
          data, {.replaceCurrent = replaceCurrent, .flattenStack = flattenStack});
    case PageType::Dialog:
      return OpenDialog(data);
    case PageType::Overlay:
      return OverlaySystem::ShowPage(data);
  }
}

void OpenPage::OpenDialog(const GuiPageData& data) const {
  switch (dialogTurn) {
    case DialogTurn::Immediate:
      return DialogSystem::ShowPage(data);
    case DialogTurn::Enqueue:
      return DialogSystem::EnqueuePage(data);
    case DialogTurn::EnqueueAfterCurrent:
      return DialogSystem::EnqueuePageAfterCurrent(data);
  }
}
