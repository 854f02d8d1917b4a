#include "model/player/MessengerPageParameters.h"

#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

void MessengerPageParameters::Show() const {
  if (PlayerName.empty()) return;
  DialogSystem::CloseAllPages();
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_chat_messenger, *this});
}
