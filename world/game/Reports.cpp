// The badge of the report inbox: how many reports are new, until the player has looked.
#include "world/game/Battles.h"

namespace {

const LocalWorld::Answers reports([](LocalWorld& world) {
  int& unseen = world.Shared<Battles>().newReports;
  world.initialState.push_back(
      [&unseen](auto& client) { client.Push(Server::UpdatePlayerReports{.newCount = unseen}); });
  world.game.On<Server::NotifyPlayerReportsChecked>([&unseen](auto&, const auto&) { unseen = 0; });
});

}  // namespace
