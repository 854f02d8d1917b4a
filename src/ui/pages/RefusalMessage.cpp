/*
 * Turns the status of an answered order into a message for the player, with one kind for refusals
 * and one for losses. The handlers and ShowIfRefused sort the status, and ShowOnce opens the
 * dialog and remembers its parameters, by which it later tells whether that message is still open.
 */
#include "ui/pages/RefusalMessage.h"

#include "engine/values/Global.h"
#include "enums/GuiPageIdentifier.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"

namespace {

Global<GuiPageParameters> shownRefusal, shownLoss;

void ShowOnce(Global<GuiPageParameters>& shown, Strings heading, Strings info) {
  if (shown && DialogSystem::PageIsOpen(shown)) return;
  const GuiPageParameters message =
      GeneralInfoDialogParameters{.headingText = heading, .infoText = info};
  shown = message;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_general_info, message});
}

// A missing connection counts as over, so a loss then shows nothing.
bool IsSessionOver() {
  const Handle<ServerConnection> connection = GameServer4X::Connection();
  return !connection || connection->IsOver();
}

}  // namespace

void RefusalMessage::ShowIfRefused(int status) {
  if (IsRefused(status)) {
    ShowOnce(shownRefusal, Strings::ORDER_REFUSED_TITLE, Strings::ORDER_REFUSED);
  } else if (IsLost(status)) {
    ShowLost();
  }
}

AckHandler RefusalMessage::Unless(Callback<bool()> isDone) {
  return {kNoOwner, [isDone = std::move(isDone)](int, int status) {
            // isDone is asked when the answer arrives, not when the order is sent.
            ShowIfRefused(WithResult(status, isDone()));
          }};
}

AckHandler RefusalMessage::UnlessOver(Callback<bool()> isOver) {
  return {kNoOwner, [isOver = std::move(isOver)](int, int status) {
            // Once it is over, a loss goes unmentioned just as a refusal does.
            if (!isOver()) ShowIfRefused(status);
          }};
}

void RefusalMessage::ShowLost() {
  if (!IsSessionOver()) ShowOnce(shownLoss, Strings::ORDER_LOST_TITLE, Strings::ORDER_LOST);
}
