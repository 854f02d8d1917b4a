#include <cstdint>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/actions/ButtonHandler.h"

namespace {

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

}  // namespace

MEMBERS(ClosePage, page, runOnEnable)

void ClosePage::OnEnable() {
  if (runOnEnable) OnClick();
}

void ClosePage::OnClick() {
  const bool ownPage = page == GuiPageIdentifier::None;
  const GuiPageIdentifier closing = ownPage ? Object().GetInParents<GuiPage>()->Identifier() : page;
  if (closing == DialogSystem::CurrentlyOpenPage()) {
    DialogSystem::CloseCurrentPage(closing);
  } else if (closing == MenuSystem::CurrentlyOpenPage()) {
    MenuSystem::MoveToPreviousPage();
  } else {
    OverlaySystem::HidePage(closing);
  }
}
