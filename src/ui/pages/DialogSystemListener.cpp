#include "ui/pages/DialogSystemListener.h"

#include "engine/objects/Members.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(DialogSystemListener, onOpened, onClosed)

void DialogSystemListener::OnEnable() {
  DialogSystem::OnSystemOpened += {this, &DialogSystemListener::Opened};
  DialogSystem::OnSystemClosed += {this, &DialogSystemListener::Closed};
}
void DialogSystemListener::OnDisable() {
  DialogSystem::OnSystemOpened -= {this, &DialogSystemListener::Opened};
  DialogSystem::OnSystemClosed -= {this, &DialogSystemListener::Closed};
}
