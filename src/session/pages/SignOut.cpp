/*
 * Signs out in two steps. Announce asks the server and runs the given callback once the request is
 * handled; ToLoginPage and AsGuest do the leaving on the device, through Leave, and send no
 * request themselves.
 */
#include "session/pages/SignOut.h"

#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"
#include "session/GameSequence.h"
#include "ui/pages/GeneralInfoDialog.h"

namespace {

void Leave(bool asGuest, bool wasGuest) {
  AuthenticationManager& account = *AuthenticationManager::Instance;
  account.ShouldPrompt = !asGuest;
  account.GuestAccountLoggedOut = wasGuest;
  account.ClearTokens({.resetCredentials = true});
  GameSequence::Instance->ManualDisconnect(asGuest);
}

}  // namespace

void SignOut::Announce(Callback<void()> leave) {
  GameServer4X::Send(Server::LogoutRequest(),
                     {kNoOwner, [=](int messageId, int status) {
                        if (IsHandled(status)) return leave();
                        // A request that was cut off is sent again with the same callback. After
                        // any other failure leave isn't called, so the credentials stay.
                        if (IsCutOff(messageId, status)) return Announce(leave);
                        GeneralInfoDialog::ShowAtOnce(
                            {Strings::ACCOUNT_TITLE_LOGOUT, Strings::ACCOUNT_CONNECTION_FAILURE});
                      }});
}

void SignOut::ToLoginPage(bool wasGuest) { Leave(/*asGuest=*/false, wasGuest); }
void SignOut::AsGuest() { Leave(/*asGuest=*/true, /*wasGuest=*/false); }
