// What the player does with his land on the map: he builds there, demolishes, and gives it up.
#include <algorithm>

#include "enums/Entities.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/Privacy.h"
#include "protocol/Teleports.h"
#include "world/game/Bases.h"
#include "world/game/GameSettings.h"
#include "world/game/Land.h"
#include "world/game/Players.h"

namespace {

using Client = PacketServer::Client;
using Server::Coord;
using Server::TileData;

// Timers on tiles are in milliseconds, while the definitions and settings count in seconds.
constexpr std::int64_t kSecond = 1000;

// Each request checks what could forbid it and fails before it changes anything. Building,
// demolishing and giving up then write an end time on the tile and leave the rest to AtEnd.
// Cancelling doesn't have to reach the waiting timer: it sets the end time to 0, by which the
// timer sees that it is no longer meant.
class MapBuilding {
 public:
  explicit MapBuilding(LocalWorld& world)
      : game_(world.game),
        land_(world.Shared<Land>()),
        bases_(world.Shared<Bases>()),
        me_(world.Shared<Players>().Me()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
        settings_(world.Shared<GameSettings>()) {}

  void Build(Client&, const Server::RequestBuildBase& request) {
    TileData& tile = OwnTile(request.position);
    const Server::EntityDefinition& kind = DefinitionOf(request.baseType);
    if (kind.placement != EntityPlacementTypes::MapBuildable) Fail("can't be built there");
    if (!tile.bases.empty() || tile.isBeingReleased) Fail("has no room");
    // Count takes in scaffolds, so with a maximum of 2, one finished and one under way leave no
    // room for a third.
    if (Count(kind.type) >= kind.maxInstances) Fail("has enough of them");
    // The base stands there at once as a scaffold, and notes in scaffoldingType what it will be.
    const Server::Base base{.baseId = "n" + std::to_string(++built_),
                            .location = tile.position,
                            .baseType = Entities::Scaffold,
                            .scaffoldingType = kind.type,
                            .upgradeLevel = 1,
                            .fieldHPBoost = kind.fieldHPBoost,
                            .privacyType = Privacy::Tharnum,
                            .playerId = me_.playerId};
    bases_.all.push_back(base);
    ShowOnTile(base);
    // Set before Tell, so that the tile goes out with its end time.
    tile.buildingTimeEnd = LocalWorld::Now() + BuildTime(kind.type);
    Tell(base);
    AtEnd(tile.buildingTimeEnd, &TileData::buildingTimeEnd, *tile.position,
          [this, id = base.baseId](TileData& place) {
            // Looked up by its id, since other bases may have come or gone by then.
            Server::Base& finished = bases_.At(id);
            finished.baseType = std::exchange(finished.scaffoldingType, Entities());
            ShowOnTile(finished);
            place.buildingTimeEnd = 0;
            Tell(finished);
          });
  }

  void CancelBuilding(Client&, const Server::RequestCancelBuildBase& request) {
    TileData& tile = OwnTile(request.position);
    // Demolishing uses the same end time, so that alone doesn't show that something is being
    // built.
    if (tile.buildingTimeEnd == 0 || tile.isDemolishingBuilding) Fail("is not being built");
    Remove(tile);
  }

  void Demolish(Client&, const Server::RequestDemolishBase& request) {
    const Server::Base& base = bases_.At(request.baseId.value_or(""));
    TileData& tile = OwnTile(base.location);
    const bool isBuilt =
        DefinitionOf(base.baseType).placement == EntityPlacementTypes::MapBuildable;
    // An end time means that the base is still being built or already being demolished.
    if (!isBuilt || tile.buildingTimeEnd != 0) Fail("has to stay");
    tile.isDemolishingBuilding = true;
    tile.buildingTimeEnd = LocalWorld::Now() + BuildTime(base.baseType);
    land_.Tell({*tile.position});
    AtEnd(tile.buildingTimeEnd, &TileData::buildingTimeEnd, *tile.position,
          [this](TileData& place) { Remove(place); });
  }

  void CancelDemolition(Client&, const Server::RequestCancelDemolishBase& request) {
    TileData& tile = OwnTile(request.position);
    if (!tile.isDemolishingBuilding) Fail("is not being demolished");
    tile.isDemolishingBuilding = false;
    tile.buildingTimeEnd = 0;
    land_.Tell({*tile.position});
  }

  void Release(Client&, const Server::InitiateReleaseLand& request) {
    TileData& tile = OwnTile(request.location);
    // Bases have to be demolished first. As Build refuses land that is being released, it stays
    // empty until the timer clears it.
    if (!tile.bases.empty() || tile.isBeingReleased) Fail("can't be given up");
    tile.isBeingReleased = true;
    tile.releaseTimerEnd = LocalWorld::Now() + ReleaseTime();
    land_.Tell({*tile.position});
    AtEnd(tile.releaseTimerEnd, &TileData::releaseTimerEnd, *tile.position,
          [this](TileData& place) {
            // Copied, because Clear destroys the tile that holds it.
            const Coord cell = *place.position;
            land_.Clear(cell);
            land_.Tell({cell});
          });
  }

  void CancelRelease(Client&, const Server::RequestCancelReleaseLand& request) {
    TileData& tile = OwnTile(request.location);
    if (!tile.isBeingReleased) Fail("is not being given up");
    tile.isBeingReleased = false;
    tile.releaseTimerEnd = 0;
    land_.Tell({*tile.position});
  }

 private:
  [[noreturn]] static void Fail(const char* reason) { throw std::runtime_error(reason); }

  TileData& OwnTile(const OptionalRecord<Coord>& place) {
    // Checked before At, which would store plain land as a tile.
    if (!land_.Find(place->x, place->y)) Fail("is not the player's");
    TileData& tile = land_.At(*place);
    if (land_.OwnerOf(tile) != me_.playerId) Fail("is not the player's");
    return tile;
  }
  const Server::EntityDefinition& DefinitionOf(Entities type) const {
    const auto kind =
        std::ranges::find(definitions_.entities, type, &Server::EntityDefinition::type);
    return kind == definitions_.entities.end() ? throw std::runtime_error("no such kind") : *kind;
  }
  std::int64_t BuildTime(Entities type) const {
    const auto& steps = DefinitionOf(type).upgrades;
    // The duration comes from the second step: 90 there gives 90,000. With fewer than two steps it
    // takes no time.
    return kSecond * (steps.size() > 1 ? steps[1].duration : 0);
  }
  std::int64_t ReleaseTime() const {
    // Multiplied before the cast, so half a second gives 500 and not 0.
    return std::int64_t(double(kSecond) * settings_[GlobalSettings::ReleaseLandTimeSeconds]);
  }
  std::int64_t Count(Entities type) const {
    return std::ranges::count_if(bases_.all, [=](const Server::Base& base) {
      return base.baseType == type || base.scaffoldingType == type;
    });
  }

  void ShowOnTile(const Server::Base& base) {
    // Replaces whatever stood there. The tile gets a copy, so a base that changes has to be shown
    // again, as Build does when it is finished.
    land_.At(*base.location).bases = {{.baseId = base.baseId,
                                       .baseType = base.baseType,
                                       .privacyType = base.privacyType,
                                       .baseLevel = base.upgradeLevel,
                                       .fieldHPBoost = base.fieldHPBoost,
                                       .playerId = base.playerId}};
  }
  void Tell(const Server::Base& base) {
    game_.Tell(Server::UpdateBaseStates{.bases = {base}});
    land_.Tell({*base.location});
  }
  void Remove(TileData& tile) {
    // Needs a base on the tile. The id is copied, as the tile's own is destroyed below but still
    // has to be told.
    const std::string id = tile.bases.front().baseId.value_or("");
    std::erase_if(bases_.all, [&](const Server::Base& base) { return base.baseId == id; });
    tile.bases.clear();
    // This also settles a timer that is still waiting: after CancelBuilding, the one from Build
    // finds 0 and does nothing.
    tile.buildingTimeEnd = 0;
    tile.isDemolishingBuilding = false;
    game_.Tell(Server::DeleteBases{.baseIds = {id}});
    land_.Tell({*tile.position});
  }

  /// Unless the player has other plans by then.
  void AtEnd(std::int64_t end, std::int64_t TileData::*timer, const Coord& place,
             std::function<void(TileData&)> act) {
    game_.After(std::chrono::milliseconds(end - LocalWorld::Now()), [=, this] {
      const TileData* tile = land_.Find(place.x, place.y);
      // The end time serves as the mark of the timer. If a building is cancelled and another one
      // begun, the old timer meets a new end time and leaves it alone. The tile is looked up
      // afresh, as the land may have been cleared meanwhile.
      if (tile && tile->*timer == end) act(land_.At(place));
    });
  }

  PacketServer& game_;
  Land& land_;
  Bases& bases_;
  const Server::Player& me_;
  const Server::UpdateGameDefinitions definitions_;
  const GameSettings& settings_;
  // Makes the ids of new bases: n1, n2 and so on.
  int built_ = 0;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  // One object for all handlers, so that built_ goes on counting. They keep it alive for the
  // timers, which hold just a plain pointer to it.
  const auto building = std::make_shared<MapBuilding>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, building); };
  world.game.On<Server::RequestBuildBase>(answer(&MapBuilding::Build));
  world.game.On<Server::RequestCancelBuildBase>(answer(&MapBuilding::CancelBuilding));
  world.game.On<Server::RequestDemolishBase>(answer(&MapBuilding::Demolish));
  world.game.On<Server::RequestCancelDemolishBase>(answer(&MapBuilding::CancelDemolition));
  world.game.On<Server::InitiateReleaseLand>(answer(&MapBuilding::Release));
  world.game.On<Server::RequestCancelReleaseLand>(answer(&MapBuilding::CancelRelease));
});

}  // namespace
