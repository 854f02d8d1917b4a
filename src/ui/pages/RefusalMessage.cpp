#include "ui/pages/RefusalMessage.h"

#include "net/AckStatus.h"
#include "ui/pages/GeneralInfoDialog.h"

void RefusalMessage::ShowIfRefused(int status) {
  if (!IsRefused(status)) return;
  GeneralInfoDialog::ShowAtOnce(
      {Strings::GENERIC_SERVER_ERROR_TITLE, Strings::GENERIC_SERVER_ERROR_MESSAGE});
}
