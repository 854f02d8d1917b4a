/*
 * Writes one summary line to the log when the session reports that the game was entered. A
 * component listens for that event, then reads the player, entity, card, squad, base and store
 * states through their shared instances and formats their sizes into the line. It changes none of
 * them.
 */
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "engine/platform/Log.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/BaseState.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadState.h"
#include "model/store/StoreBundleState.h"
#include "net/SessionEvents.h"

namespace {

/// Writes into the log what the server has told of the player when he enters the game, for whoever
/// looks for what is missing.
class StateReport : public Component {
 protected:
  void OnEnable() override { Listen(SessionEvents::_onGameEntered, &StateReport::Write); }

 private:
  void Write() {
    using enum CardInventoryState::Group;
    const CardInventoryState& cards = *CardInventoryState::Instance;
    // The name, power and resources are read through this pointer, so without a local player no
    // line is written.
    if (!PlayerState::me) return;
    Log::Info(Format(
        "State: {0}, power {1}, {2} resources, {3} buildings and skills, {4} monsters, {5} "
        "commanders, {6} squads, {7} bases, {8} offers",
        PlayerState::me->Name(), PlayerState::me->Power, PlayerState::me->GetResources().size(),
        EntityState::Instance->Entities.size(), cards.GetMonsters(Real).size(),
        cards.GetCommanders(Real).size(), SquadState::Instance->Squads.size(),
        BaseState::Instance->AllBases().size(), StoreBundleState::Instance->StoreBundles.size()));
  }
};
MEMBERS(StateReport)

}  // namespace
