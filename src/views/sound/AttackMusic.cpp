#include "model/bases/SquadMovementState.h"
#include "ui/sound/GameMusicController.h"

/// Has the music change while somebody is on his way to attack the player.
class AttackMusic : public Component {
 protected:
  void OnEnable() override {
    Listen(SquadMovementState::OnIncomingAttacksUpdated, [this](const auto&) { Refresh(); });
    Refresh();
  }

 private:
  void Refresh() {
    GameMusicController::UnderAttack =
        SquadMovementState::Instance && !SquadMovementState::Instance->IncomingAttacks.empty();
  }
};

MEMBERS(AttackMusic)
