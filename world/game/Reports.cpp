// The badge of the report inbox: a few reports are new at first, until the player has looked.
#include "protocol/Reports.h"
#include "world/LocalWorld.h"

namespace {

constexpr int kNewReports = 2;

const LocalWorld::Answers reports([](LocalWorld& world) {
  const auto unseen = std::make_shared<int>(kNewReports);
  world.initialState.push_back(
      [unseen](auto& client) { client.Push(Server::UpdatePlayerReports{.newCount = *unseen}); });
  world.game.On<Server::NotifyPlayerReportsChecked>([unseen](auto&, const auto&) { *unseen = 0; });
});

}  // namespace
