#include "ui/pages/MenuSystemView.h"

#include "engine/objects/Members.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(MenuSystemView, ActivePage)

void MenuSystemView::OnEnable() {
  MenuSystem::OnPageChanged += {this, &MenuSystemView::Refresh};
  Refresh(MenuSystem::CurrentlyOpenPage());
}
void MenuSystemView::OnDisable() { MenuSystem::OnPageChanged -= {this, &MenuSystemView::Refresh}; }
