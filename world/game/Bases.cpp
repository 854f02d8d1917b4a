// The player's bases.
#include "world/game/Bases.h"

#include <algorithm>

#include "enums/ArkStates.h"
#include "enums/Entities.h"

// The reference points into the vector and holds only until bases are added or removed.
Server::Base& Bases::At(const std::string& id) {
  const auto found = std::ranges::find(all, id, &Server::Base::baseId);
  return found == all.end() ? throw std::runtime_error("no such base") : *found;
}

std::vector<Server::ArkMapMovement> Bases::Journeys() const {
  std::vector<Server::ArkMapMovement> journeys;
  for (const Server::Base& base : all) {
    // A task is asked for as well as the state, since JourneyOf would show an ark without one as
    // standing still.
    const bool isMoving =
        base.baseType == Entities::Ark && base.task &&
        (base.state == ArkStates::Deploying || base.state == ArkStates::Returning);
    if (isMoving) journeys.push_back(JourneyOf(base));
  }
  return journeys;
}

// Starts with a journey from the ark's place to the same place and fills in the real ends and
// times only if there is a task. The ark must have a location, and its task an end.
Server::ArkMapMovement Bases::JourneyOf(const Server::Base& ark) {
  const Server::FloatCoord rests{float(ark.location->x), float(ark.location->y)};
  Server::ArkMapMovement journey{.startLocation = rests,
                                 .endLocation = rests,
                                 .playerId = ark.playerId,
                                 .arkId = ark.baseId,
                                 .level = ark.upgradeLevel,
                                 .state = ark.state};
  if (!ark.task) return journey;
  const Server::Coord to = *ark.task->endLocation;
  journey.startLocation = ark.task->startLocation;
  journey.endLocation = Server::FloatCoord{float(to.x), float(to.y)};
  journey.startTime = ark.task->startTime;
  journey.endTime = ark.task->endTime;
  return journey;
}

namespace {

using Client = PacketServer::Client;

void RenameArk(Client& client, Bases& bases, const Server::RequestRenameBase& request) {
  Server::Base& ark = bases.At(request.baseId.value_or(""));
  // A missing name is refused like an empty one, before anything is changed.
  if (ark.baseType != Entities::Ark || request.name.value_or("").empty()) {
    throw std::runtime_error("keeps its name");
  }
  ark.name = *request.name;
  // Sends just the renamed ark; the full list, marked to replace what the client has, goes out
  // with the initial state.
  client.Push(Server::UpdateBaseStates{.bases = {ark}});
}

const LocalWorld::Answers answers([](LocalWorld& world) {
  Bases& bases = world.Shared<Bases>();
  // Captures the shared bases by reference, so a client gets them as they are when this runs.
  world.initialState.push_back([&bases](Client& client) {
    client.Push(Server::UpdateBaseStates{.bases = bases.all, .refreshAll = true});
    // The city's hit points are fixed here and not taken from its base.
    client.Push(Server::CityUpdate{.hitPoints = 2000, .fieldHPBoost = 2000});
  });
  world.game.On<Server::RequestRenameBase>(
      [&bases](Client& client, const auto& request) { RenameArk(client, bases, request); });
});

}  // namespace
