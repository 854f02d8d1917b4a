/*
 * Adds two things to the shared avatar choice: a flag for running player requests and the current
 * portrait as the first highlight. The flag follows the status of PlayerState while the dialog is
 * enabled.
 */
#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "session/pages/HeroAvatarChoice.h"

namespace {

/// Lets the player give his hero another portrait. Its HeroAvatarViews choose and pay.
class AvatarSelectDialog : public HeroAvatarChoice {
 public:
  Bindable<bool> PlayerStateIsRequesting;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};

}  // namespace

MEMBERS(AvatarSelectDialog, PlayerStateIsRequesting)

void AvatarSelectDialog::OnEnable() {
  HeroAvatarChoice::OnEnable();
  const auto show = [this](StateStatus status) {
    PlayerStateIsRequesting = status == StateStatus::Requesting;
  };
  Listen(PlayerState::_onStatusChanged, show);
  // A request may already be running when the dialog opens, and the listener hears only of later
  // changes.
  if (PlayerState::Instance) show(PlayerState::Instance->Status());
}

void AvatarSelectDialog::OnShow(const GuiPageParameters& parameters) {
  HeroAvatarChoice::OnShow(parameters);
  const Ref<Player>& me = PlayerState::me;
  // Until the hero is known, the highlight stays as the base class left it.
  if (!me || !me->HeroInfo) return;
  HighlightedAvatar = GameDefinitions::HeroAvatars[me->HeroInfo->HeroAvatar];
}
