#include "ui/pages/MenuSystemView.h"

#include "engine/objects/Members.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(MenuSystemView, ActivePage)

void MenuSystemView::OnEnable() {
  Listen(MenuSystem::OnPageChanged, &MenuSystemView::Refresh);
  Refresh(MenuSystem::CurrentlyOpenPage());
}
