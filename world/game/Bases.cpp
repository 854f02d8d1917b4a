// The player's bases.
#include "protocol/Bases.h"
#include "enums/ArkStates.h"
#include "world/LocalWorld.h"

namespace {

using Client = PacketServer::Client;

/// An ark that is called home is there at once.
void ReturnArk(Client& client, Server::UpdateBaseStates& bases, const std::string& arkId) {
  for (Server::Base& base : bases.bases) {
    if (base.baseId != arkId) continue;
    base.state = ArkStates::Docked;
    base.task.reset();
    base.location = bases.bases.front().location;
    client.Push(Server::UpdateBaseStates{.bases = {base}});
  }
}

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto bases = std::make_shared<Server::UpdateBaseStates>(
      world.Read<Server::UpdateBaseStates>("bases"));  // the city first
  world.initialState.push_back([bases](Client& client) {
    client.Push(*bases);
    client.Push(Server::CityUpdate{.hitPoints = 2000, .fieldHPBoost = 2000});
  });
  world.game.On<Server::RequestArkQuickReturn>(
      [bases](Client& client, const Server::RequestArkQuickReturn& request) {
        ReturnArk(client, *bases, request.arkId.value_or(""));
      });
});

}  // namespace
