// Scouts look for ruins around the player's frontier bases, where more turn up by themselves, and
// monster nests, too.
#include <algorithm>

#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Privacy.h"
#include "enums/Resources.h"
#include "enums/StoreBundles.h"
#include "protocol/Definitions.h"
#include "protocol/Store.h"
#include "world/game/Bases.h"
#include "world/game/GameSettings.h"
#include "world/game/Land.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;

// Puts ruins and raid bosses on free tiles near frontier bases, ruins also on request and both by
// timer. FindRoom picks the places, Put fills them and tells of the change.
class Scouting {
 public:
  explicit Scouting(LocalWorld& world)
      : game_(world.game),
        land_(world.Shared<Land>()),
        bases_(world.Shared<Bases>()),
        stock_(world.Shared<Stock>()),
        settings_(world.Shared<GameSettings>()),
        offers_(world.Read<Server::UpdateGameDefinitions>("definitions").storeBundles) {
    GrowInTime(Entities::Ruin, GlobalSettings::RuinSpawnFrequency);
    GrowInTime(Entities::RaidBoss, GlobalSettings::RaidBossSpawnFrequency);
  }

  /// One ruin for nothing, two for gold, which is taken only where there is something to find.
  void Scout(Client& client, const Server::RequestVirtualObjectiveRefresh& request) {
    const Server::Base& base = bases_.At(request.singleBaseId.value_or(""));
    if (base.baseType != Entities::FrontierBase) throw std::runtime_error("has no scouts");
    const Server::VirtualObjectiveRefreshResponse found{
        .locations = FindRoom(*base.location, request.spendPremium ? 2 : 1), .baseId = base.baseId};
    if (request.spendPremium) {
      if (found.locations.empty()) throw std::runtime_error("has no room for more around it");
      // The scouting offer has to be among the definitions, with its resource and cost in first
      // place. It is paid before Put, so a failing payment leaves the land as it was.
      const auto offer = std::ranges::find(offers_, StoreBundles::ScoutingToken,
                                           &Server::StoreBundleDefinition::storeBundleId);
      stock_.Pay({{.type = offer->resource.front(), .amount = offer->resourceCost.front()}});
      stock_.Push(client);
    }
    // Without gold an empty list gets this far, too: nothing is placed, and the client is told so.
    Put(Entities::Ruin, found.locations);
    client.Push(found);
  }

 private:
  void GrowInTime(Entities kind, GlobalSettings seconds) {
    game_.After(std::chrono::seconds(std::int64_t(settings_[seconds])), [=, this] {
      // The next round is set first, so one that fails doesn't end the growth.
      GrowInTime(kind, seconds);
      for (const Server::Base& base : bases_.all) {
        if (base.baseType == Entities::FrontierBase) Put(kind, FindRoom(*base.location, 1));
      }
    });
  }
  void Put(Entities kind, const std::vector<Server::Coord>& places) {
    const std::int32_t hitPoints = kind == Entities::Ruin ? 300 : 1200;
    for (const Server::Coord& place : places) {
      // This replaces the bases that the tile held, so the places must be free ones, as FindRoom
      // gives them. Ruins and raid bosses share the counter, which keeps their ids apart.
      land_.At(place).bases = {{.baseId = "s" + std::to_string(++found_),
                                .baseType = kind,
                                .privacyType = Privacy::Tharnum,
                                .baseLevel = 1,
                                .baseHitPoints = hitPoints,
                                .maxBaseHitPoints = hitPoints}};
    }
    land_.Tell(places);
  }
  /// Here and there in the land around it.
  std::vector<Server::Coord> FindRoom(const Server::Coord& middle, std::size_t wanted) const {
    constexpr int kRadius = 5, kSide = 2 * kRadius + 1, kCells = kSide * kSide;
    std::vector<Server::Coord> found;
    for (int i = 0; i < kCells && found.size() < wanted; ++i) {
      // 37 shares no factor with 121, so each of the 121 cells comes up once, scattered rather
      // than row by row. The first is cell 0, at -5, -5 from the middle, then cell 37 at -1, -2
      // and cell 74 at 3, 1.
      const int cell = i * 37 % kCells;  // which comes to each of them
      const Server::Coord place{.x = middle.x - kRadius + cell % kSide,
                                .y = middle.y - kRadius + cell / kSide};
      if (land_.IsFree(place.x, place.y)) found.push_back(place);
    }
    // Fewer than wanted, or none, when the land around is full.
    return found;
  }

  PacketServer& game_;
  Land& land_;
  Bases& bases_;
  Stock& stock_;
  const GameSettings& settings_;
  const std::vector<Server::StoreBundleDefinition> offers_;
  int found_ = 0;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto scouting = std::make_shared<Scouting>(world);
  world.game.On<Server::RequestVirtualObjectiveRefresh>(
      std::bind_front(&Scouting::Scout, scouting));
});

}  // namespace
