#include "ui/pages/RefusalMessage.h"

#include "engine/values/Global.h"
#include "enums/GuiPageIdentifier.h"
#include "net/AckStatus.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"

static Global<GuiPageParameters> shown;

void RefusalMessage::ShowIfRefused(int status) {
  if (!IsRefused(status) || (shown && DialogSystem::PageIsOpen(shown))) return;
  const GuiPageParameters message = GeneralInfoDialogParameters{
      .headingText = Strings::ORDER_REFUSED_TITLE, .infoText = Strings::ORDER_REFUSED};
  shown = message;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_general_info, message});
}
