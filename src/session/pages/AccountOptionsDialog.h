#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// Leaves the account: for a new game, for the login page or as a guest.
class AccountOptionsDialog : public GuiPageContent {
 public:
  Bindable<bool> Processing;  // the server has been asked to remove the account

  /// Asks the player first: his city is lost.
  void NewGame();
  void Logout();
  void ForceGuestLogin();

 protected:
  void OnShow(const GuiPageParameters&) override { Processing = false; }

 private:
  void RemoveAccount();
};
