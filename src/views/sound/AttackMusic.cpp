#include "model/bases/SquadMovementState.h"
#include "ui/sound/AudioManager.h"
#include "ui/sound/GameMusicController.h"

/// An alarm, and other music, while somebody is on his way to attack the player.
class AttackMusic : public Component {
 protected:
  void OnEnable() override {
    Listen(SquadMovementState::OnIncomingAttacksUpdated, [this](const auto&) { Refresh(); });
    Refresh();
  }

 private:
  void Refresh() {
    const bool isAttacked =
        SquadMovementState::Instance && !SquadMovementState::Instance->IncomingAttacks.empty();
    if (isAttacked && !*GameMusicController::UnderAttack) AudioManager::PlayFX("alarm");
    GameMusicController::UnderAttack = isAttacked;
  }
};

MEMBERS(AttackMusic)
