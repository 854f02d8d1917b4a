#include "ui/pages/MenuSystemListener.h"

#include "engine/objects/Members.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(MenuSystemListener, onOpened, onClosed)

void MenuSystemListener::OnEnable() {
  Listen(MenuSystem::OnSystemOpened, [this] { onOpened(); });
  Listen(MenuSystem::OnSystemClosed, [this] { onClosed(); });
}
