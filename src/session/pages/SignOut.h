#pragma once

/// How a player leaves his account: the device forgets whose it was, and the session ends.
namespace SignOut {

/// He chooses on the login page how to go on.
void ToLoginPage(bool wasGuest = false);
/// The device gets a guest's account, a new one if it has none.
void AsGuest();

}  // namespace SignOut
