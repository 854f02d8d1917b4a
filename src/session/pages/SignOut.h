#pragma once

#include "engine/values/Callback.h"

/// How a player leaves his account: the device forgets whose it was, and the session ends.
namespace SignOut {

/// Tells the server, and then lets him leave. Where it doesn't take that he stays, and hears so.
void Announce(Callback<void()> leave);

/// He chooses on the login page how to go on.
void ToLoginPage(bool wasGuest = false);
/// The device gets a guest's account, a new one if it has none.
void AsGuest();

}  // namespace SignOut
