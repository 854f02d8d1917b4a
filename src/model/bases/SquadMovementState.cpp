/*
 * Keeps the other players' movements and, under the same ids, those that are attacks on the
 * player. Updates, resets and the regular culling all change the two dictionaries first, note in a
 * Changes what they did, and end in Tell, which informs the listeners once. Whether a movement is
 * an attack can only be judged when the local player is known.
 */
#include "model/bases/SquadMovementState.h"

#include "core/CoroutineUtils.h"
#include "engine/objects/Members.h"
#include "model/notifications/NotificationState.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "net/ServerTime.h"
#include "protocol/Squads.h"

MEMBERS(SquadMovementState)

Global<Event<>> SquadMovementState::OnSquadMovementsUpdated;
Global<Event<const std::vector<std::string>&>> SquadMovementState::OnIncomingAttacksUpdated;

namespace {

constexpr float kCullSeconds = 0.5f;

/// Allies who come to the player come in peace.
bool IsAttackOnPlayer(const Server::SquadMovement& movement, const Player& me) {
  // The empty alliance is tested on its own: an attacker and a player who both have none would
  // otherwise compare as allies.
  return movement.defenderId == me.PlayerId &&
         (movement.allianceId.empty() || movement.allianceId != me.AllianceId);
}

}  // namespace

void SquadMovementState::OnEnable() {
  Listen(SessionEvents::_onGameEntered, &SquadMovementState::RequestSquads);
  Listen(GameServer4X::_onSquadMovements, &SquadMovementState::HandleSquadMovementUpdate);
  Listen(GameServer4X::_onDirtySquadMovements, &SquadMovementState::AskAnew);
  StartTask(Every(kCullSeconds, [this] { CullSquadMovements(); }));
}

void SquadMovementState::RequestSquads() {
  if (squadsRequested_) return;
  // Set before sending, so that further calls do nothing while the request is under way. An answer
  // with a status that isn't handled clears it again, and the next call sends anew.
  squadsRequested_ = true;
  GameServer4X::Send(
      Server::RequestSquadMovements(),
      IfCutOff({this, &SquadMovementState::RequestSquads},
               {this, [this](int, int status) { squadsRequested_ &= IsHandled(status); }}));
}

void SquadMovementState::RequestAttacksAgain() {
  if (IncomingAttacks.empty()) return;
  // What is already stored stays until the answer replaces it, unlike in AskAnew, which empties
  // everything first.
  squadsRequested_ = false;
  RequestSquads();
}

void SquadMovementState::AskAnew() {
  ResetState();
  RequestSquads();
}

void SquadMovementState::ResetState() {
  squadsRequested_ = false;
  // Movements are reported as changed even if there were none; attacks only if one was removed.
  Changes changes{.movements = true};
  for (auto [id, attack] : IncomingAttacks) RemoveAttack(id, changes);
  SquadMovements.Clear();
  Tell(changes);
}

void SquadMovementState::HandleSquadMovementUpdate(const Server::SquadMovements& update) {
  if (!PlayerState::me) {  // nobody knows yet whom they attack
    // The update is dropped, so the request must be free to go out again.
    squadsRequested_ = false;
    return;
  }
  Changes changes;
  for (const Server::SquadMovement& movement : update.movements) Apply(movement, changes);
  Tell(changes);
}

void SquadMovementState::Apply(const Server::SquadMovement& movement, Changes& changes) {
  const Player& me = *PlayerState::me;
  const std::string id = movement.id.value_or("");
  if (movement.playerId == me.PlayerId) return;
  // A movement without an owner means that it is over.
  if (movement.playerId.empty()) {
    changes.movements |= SquadMovements.Remove(id);
    return RemoveAttack(id, changes);
  }
  SquadMovements[id] = New<SquadMovement>(movement);
  changes.movements = true;
  // It may have been an attack before, for example until its owner joined the player's alliance.
  if (!IsAttackOnPlayer(movement, me)) return RemoveAttack(id, changes);

  IncomingAttacks[id] = New<IncomingAttack>(movement);
  changes.attacks = true;
}

void SquadMovementState::RemoveAttack(const std::string& id, Changes& changes) {
  // The id is read again after the removal, so callers must not pass a reference into
  // IncomingAttacks.
  if (!IncomingAttacks.Remove(id)) return;
  changes.attacks = true;
  changes.removedAttacks.push_back(id);
}

/// Of those that arrive at the same time, the one that was it before.
void SquadMovementState::ChooseNextAttack() {
  // Looked up by id, since Apply puts a new object in place of the old one, perhaps with another
  // arrival time.
  const Ref<IncomingAttack>* present =
      NextIncomingAttack ? IncomingAttacks.Find(NextIncomingAttack->ID) : nullptr;
  NextIncomingAttack = present ? *present : nullptr;
  for (const auto& [id, attack] : IncomingAttacks) {
    // Strictly earlier, so with equal times the present choice stays.
    if (!NextIncomingAttack || attack->EndTime < NextIncomingAttack->EndTime) {
      NextIncomingAttack = attack;
    }
  }
}

void SquadMovementState::Tell(const Changes& changes) {
  // Comes before the events, so that listeners already find the right NextIncomingAttack.
  if (changes.attacks) ChooseNextAttack();
  if (changes.movements) OnSquadMovementsUpdated();
  if (!changes.attacks) return;
  NotificationState::SetUnseenNotifications(NotificationBadges::IncomingAttacks,
                                            int(IncomingAttacks.size()));
  OnIncomingAttacksUpdated(changes.removedAttacks);
}

void SquadMovementState::CullSquadMovements() {
  const DateTime now = ServerTime::CurrentTime();
  Changes changes;
  for (const auto& entry : SquadMovements) {
    // A movement without a task ended in 1970, so it goes in the next run.
    if (entry.value->EndTime >= now) continue;
    // A copy, because the entry goes with the removal and RemoveAttack still needs the id.
    const std::string id = entry.key;
    SquadMovements.Remove(id);
    RemoveAttack(id, changes);
    changes.movements = true;
  }
  Tell(changes);
}
