#pragma once

#include "ui/pages/GuiPageContent.h"

/// Tells the player, on the page that he is led to, why he could not be signed in.
class AuthenticationErrorPage : public GuiPageContent {
 public:
  void RestartAuthentication();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
