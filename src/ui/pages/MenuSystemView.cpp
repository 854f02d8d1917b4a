/*
 * Copies the identifier from each page change of MenuSystem into a bindable value.
 */
#include <cstdint>

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "ui/pages/MenuSystem.h"

namespace {

/// Shows binders which menu page is open.
class MenuSystemView : public Component {
 public:
  Bindable<GuiPageIdentifier> ActivePage;

 protected:
  void OnEnable() override;

 private:
  void Refresh(GuiPageIdentifier page) { ActivePage = page; }
};

}  // namespace

MEMBERS(MenuSystemView, ActivePage)

void MenuSystemView::OnEnable() {
  Listen(MenuSystem::OnPageChanged, &MenuSystemView::Refresh);
  // The event tells only of later changes, so the page that is open already is read here.
  Refresh(MenuSystem::CurrentlyOpenPage());
}
