// Scouts look for ruins around the player's frontier bases.
#include <algorithm>

#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Privacy.h"
#include "enums/Resources.h"
#include "enums/StoreBundles.h"
#include "protocol/Definitions.h"
#include "protocol/Store.h"
#include "world/game/Bases.h"
#include "world/game/Land.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;

class Scouting {
 public:
  explicit Scouting(LocalWorld& world)
      : land_(world.Shared<Land>()),
        bases_(world.Shared<Bases>()),
        stock_(world.Shared<Stock>()),
        offers_(world.Read<Server::UpdateGameDefinitions>("definitions").storeBundles) {}

  /// One ruin for nothing, two for gold.
  void Scout(Client& client, const Server::RequestVirtualObjectiveRefresh& request) {
    const Server::Base& base = bases_.At(request.singleBaseId.value_or(""));
    if (base.baseType != Entities::FrontierBase) throw std::runtime_error("has no scouts");
    if (request.spendPremium) {
      const auto offer = std::ranges::find(offers_, StoreBundles::ScoutingToken,
                                           &Server::StoreBundleDefinition::storeBundleId);
      stock_.Pay({{.type = offer->resource.front(), .amount = offer->resourceCost.front()}});
      stock_.Push(client);
    }
    Server::VirtualObjectiveRefreshResponse found{.baseId = base.baseId};
    const int wanted = request.spendPremium ? 2 : 1;
    for (int ring = 2; ring <= 5 && int(found.locations.size()) < wanted; ++ring) {
      const Server::Coord place{.x = base.location->x + ring, .y = base.location->y - ring / 2};
      if (land_.IsFree(place.x, place.y)) found.locations.push_back(place);
    }
    for (const Server::Coord& place : found.locations) {
      Server::TileData& tile = land_.At(place);
      tile.fieldHP = 1000;
      tile.bases = {{.baseId = "s" + std::to_string(++ruins_),
                     .baseType = Entities::Ruin,
                     .privacyType = Privacy::Tharnum,
                     .baseLevel = 1,
                     .baseHitPoints = 300,
                     .maxBaseHitPoints = 300}};
    }
    land_.Tell(found.locations);
    client.Push(found);
  }

 private:
  Land& land_;
  Bases& bases_;
  Stock& stock_;
  const std::vector<Server::StoreBundleDefinition> offers_;
  int ruins_ = 0;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto scouting = std::make_shared<Scouting>(world);
  world.game.On<Server::RequestVirtualObjectiveRefresh>(
      std::bind_front(&Scouting::Scout, scouting));
});

}  // namespace
