#include "session/pages/SignOut.h"

#include "session/AuthenticationManager.h"
#include "session/GameSequence.h"

namespace {

void Leave(bool asGuest, bool wasGuest) {
  AuthenticationManager& account = *AuthenticationManager::Instance;
  account.ShouldPrompt = !asGuest;
  account.GuestAccountLoggedOut = wasGuest;
  account.ClearTokens({.resetCredentials = true});
  GameSequence::Instance->ManualDisconnect(asGuest);
}

}  // namespace

void SignOut::ToLoginPage(bool wasGuest) { Leave(/*asGuest=*/false, wasGuest); }
void SignOut::AsGuest() { Leave(/*asGuest=*/true, /*wasGuest=*/false); }
