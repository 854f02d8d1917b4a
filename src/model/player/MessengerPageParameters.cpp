#include "model/player/MessengerPageParameters.h"

#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

void MessengerPageParameters::Show() const {
  if (PlayerName.empty()) return;
  DialogSystem::CloseAllPages();
  // Whoever is there already does not come back to it.
  const GuiPageIdentifier page = GuiPageIdentifier::s_menu_chat_messenger;
  MenuSystem::MoveToPage({page, *this},
                         {.replaceCurrent = MenuSystem::CurrentlyOpenPage() == page});
}
