/*
 * Shows the worlds at once if the servers are already validated, and otherwise after a fetch that
 * ends in the same filling step. While the fetch runs the list is empty and IsLooking is true.
 * Going back to the login page cancels the fetch and drops the tokens.
 */
#include "session/pages/LandingPage.h"

#include "engine/objects/Members.h"
#include "engine/objects/Transform.h"
#include "enums/GuiPageIdentifier.h"
#include "session/AuthenticationManager.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(WorldListView)
MEMBERS(LandingPage, worlds, IsLooking, RefreshWorldServerList, ReturnToLoginScreen)

void LandingPage::OnShow(const GuiPageParameters&) {
  WorldServerManager::ServersValidated ? PopulateWorldServerList() : RefreshWorldServerList();
}

void LandingPage::RefreshWorldServerList() {
  worlds->Populate(0);
  IsLooking = true;
  AuthenticationManager::Instance->SendServerListFetch(
      {this, &LandingPage::PopulateWorldServerList});
}

void LandingPage::PopulateWorldServerList() {
  IsLooking = false;
  const std::vector<WorldServer>& servers = WorldServerManager::WorldServers;
  if (servers.empty()) {
    return AuthenticationManager::ShowMessageAndRestartAuth(ConnectionErrors::GameServerDown);
  }
  std::vector<Handle<ConnectToServer>> rows = worlds->Populate(int(servers.size()));
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->SetServer(servers[i]);
  // This orders only the handles in the vector; the loop below gives the rows themselves that
  // order through their sibling index.
  std::ranges::stable_sort(rows, [](const auto& a, const auto& b) { return *a < *b; });
  for (std::size_t i = 0; i < rows.size(); ++i) {
    rows[i]->Object().GetTransform().SetSiblingIndex(int(i));
  }
}

/// The address stays for the next attempt.
void LandingPage::ReturnToLoginScreen() {
  AuthenticationManager& account = *AuthenticationManager::Instance;
  account.CancelRetry();  // with the list that is still to come
  // Asked while the tokens are still there, and set before the move, because the login page copies
  // this flag when it is shown.
  account.GuestAccountLoggedOut = account.IsGuest();
  account.ClearTokens();
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_login_page}, {.replaceCurrent = true});
}
