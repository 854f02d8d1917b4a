#include "ui/pages/actions/OpenPage.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/EnumInfo.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/actions/GuiPageParameterComponent.h"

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
