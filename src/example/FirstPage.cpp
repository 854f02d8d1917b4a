#include "example/FirstPage.h"

#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "session/pages/AccountManagementPage.h"

MEMBERS(FirstPage, leave, PlayerName, WorldName, ShowExample, LeaveExample, ShowAccount)

void FirstPage::OnEnable() {
  Listen(GameServer4X::ServerName, [this] { WorldName = *GameServer4X::ServerName; });
  auto showPlayer = [this] { PlayerName = PlayerState::me ? PlayerState::me->Name() : ""; };
  Listen(PlayerState::_onUpdateMe, showPlayer);
  showPlayer();
}

void FirstPage::ShowExample(const std::string& scene) {
  LeaveExample();
  example_ = scene;
  Scenes::Load(scene);
  leave->SetActive(true);
}

void FirstPage::LeaveExample() {
  if (example_.empty()) return;
  Scenes::Unload(std::exchange(example_, {}));
  leave->SetActive(false);
}

void FirstPage::ShowAccount() { AccountManagementPage::Open(); }
