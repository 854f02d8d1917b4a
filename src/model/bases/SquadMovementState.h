#pragma once

#include "engine/language/Dictionary.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"
#include "model/bases/SquadMovement.h"

namespace Server {
struct SquadMovements;
}

/// The squads of other players that the player sees on the map, and those of them that are on their
/// way to attack him. His own squads are in SquadState.
class SquadMovementState : public ServerStateBase<SquadMovementState> {
 public:
  /// By their ids; only this state changes them.
  Dictionary<std::string, Ref<SquadMovement>> SquadMovements;
  Dictionary<std::string, Ref<IncomingAttack>> IncomingAttacks;
  /// The first to arrive; none while nobody attacks.
  Ref<IncomingAttack> NextIncomingAttack;

  static Global<Event<>> OnSquadMovementsUpdated;
  /// With the ids of the attacks that are over. SquadState has a squad for each of the others.
  static Global<Event<const std::vector<std::string>&>> OnIncomingAttacksUpdated;

  /// Asks for all movements, unless that was done already.
  void RequestSquads();
  /// Somebody has lost what the attacks tell: it comes again.
  void RequestAttacksAgain();

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  /// What a change has done, so that the listeners hear of it once.
  struct Changes {
    bool movements = false, attacks = false;
    std::vector<std::string> removedAttacks;
  };

  void HandleSquadMovementUpdate(const Server::SquadMovements& update);
  void Apply(const Server::SquadMovement& movement, Changes& changes);
  void RemoveAttack(const std::string& id, Changes& changes);
  void AskAnew();
  void ChooseNextAttack();
  void Tell(const Changes& changes);
  void CullSquadMovements();

  bool squadsRequested_ = false;
};
