#include "ui/pages/MenuSystemListener.h"

#include "engine/objects/Members.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(MenuSystemListener, onOpened, onClosed)

void MenuSystemListener::OnEnable() {
  MenuSystem::OnSystemOpened += {this, &MenuSystemListener::Opened};
  MenuSystem::OnSystemClosed += {this, &MenuSystemListener::Closed};
}
void MenuSystemListener::OnDisable() {
  MenuSystem::OnSystemOpened -= {this, &MenuSystemListener::Opened};
  MenuSystem::OnSystemClosed -= {this, &MenuSystemListener::Closed};
}
