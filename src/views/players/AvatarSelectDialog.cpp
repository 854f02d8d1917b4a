#include "views/players/AvatarSelectDialog.h"

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "engine/objects/Members.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"

MEMBERS(AvatarSelectDialog, PlayerStateIsRequesting)

void AvatarSelectDialog::OnEnable() {
  HeroAvatarChoice::OnEnable();
  const auto show = [this](StateStatus status) {
    PlayerStateIsRequesting = status == StateStatus::Requesting;
  };
  Listen(PlayerState::_onStatusChanged, show);
  if (PlayerState::Instance) show(PlayerState::Instance->Status());
}

void AvatarSelectDialog::OnShow(const GuiPageParameters& parameters) {
  HeroAvatarChoice::OnShow(parameters);
  const Ref<Player>& me = PlayerState::me;
  if (!me || !me->HeroInfo) return;
  HighlightedAvatar = GameDefinitions::HeroAvatars[me->HeroInfo->HeroAvatar];
}
