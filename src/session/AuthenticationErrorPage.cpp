/*
 * Shows the login message in a dialog when the page opens with LoginPageParameters whose message
 * has content, and otherwise nothing; its other method begins the sign-in anew.
 */
#include "session/AuthenticationErrorPage.h"

#include "engine/objects/Members.h"
#include "session/AuthenticationManager.h"
#include "ui/pages/GeneralInfoDialog.h"

MEMBERS(AuthenticationErrorPage, RestartAuthentication)

void AuthenticationErrorPage::RestartAuthentication() {
  AuthenticationManager::BeginAuthentication();
}

void AuthenticationErrorPage::OnShow(const GuiPageParameters& parameters) {
  const auto* told = parameters.As<LoginPageParameters>();
  if (!told || !told->LoginMessage.HasContent()) return;
  GeneralInfoDialog::ShowDialog({told->LoginTitle, told->LoginMessage});
}
