/*
 * Keeps the names of the player and the world current on the page, and leads to the account page.
 */
#include "example/FirstPage.h"

#include "engine/objects/Members.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "session/pages/AccountManagementPage.h"

MEMBERS(FirstPage, PlayerName, WorldName, ShowAccount)

void FirstPage::OnEnable() {
  Listen(GameServer4X::ServerName, [this] { WorldName = *GameServer4X::ServerName; });
  auto showPlayer = [this] { PlayerName = PlayerState::me ? PlayerState::me->Name() : ""; };
  Listen(PlayerState::_onUpdateMe, showPlayer);
  // The player may be known already, with no update to come.
  showPlayer();
}

void FirstPage::ShowAccount() { AccountManagementPage::Open(); }
