#include "ui/pages/DialogSystemListener.h"

#include "engine/objects/Members.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(DialogSystemListener, onOpened, onClosed)

void DialogSystemListener::OnEnable() {
  Listen(DialogSystem::OnSystemOpened, [this] { onOpened(); });
  Listen(DialogSystem::OnSystemClosed, [this] { onClosed(); });
}
