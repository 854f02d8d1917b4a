// The player's arks: they are sent to his land and called home.
#include <algorithm>
#include <cmath>

#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/StoreItems.h"
#include "enums/Tasks.h"
#include "protocol/Definitions.h"
#include "world/Pace.h"
#include "world/game/Bases.h"
#include "world/game/GameSettings.h"
#include "world/game/Land.h"
#include "world/game/QuickReturn.h"
#include "world/game/SquadRoster.h"

namespace {

using Client = PacketServer::Client;
using Server::Base;
using Server::Coord;

// Durations are counted in milliseconds, like the start and end times of a task.
constexpr double kSecond = 1000, kHour = 3600 * kSecond;

// Moves arks through their states. A docked ark prepares, deploys and lands; a landed one can
// deploy elsewhere directly, and a returning one ends up docked. Begin starts each timed step by
// giving the ark a task and setting a timer, End decides what follows when the time is up, and
// Rest clears the task once the ark has stopped. The arks themselves belong to Bases, and their
// tiles to Land.
class Arks {
 public:
  explicit Arks(LocalWorld& world)
      : game_(world.game),
        land_(world.Shared<Land>()),
        bases_(world.Shared<Bases>()),
        squads_(world.Shared<SquadRoster>()),
        quickReturn_(world.Shared<QuickReturn>()),
        levels_(world.Read<Server::UpdateGameDefinitions>("definitions").arkLevels),
        settings_(world.Shared<GameSettings>()) {}

  /// To the city, or to land of the player on which nothing stands.
  void Deploy(Client&, const Server::RequestDeployArk& request) {
    Base& ark = At(request.arkId);
    if (ark.state != ArkStates::Docked && ark.state != ArkStates::Landed) Fail("is on its way");
    const Coord to = *request.location;
    // Sending an ark to the city means calling it home, which makes sense only for a landed one.
    if (to == *City().location) {
      if (ark.state == ArkStates::Docked) Fail("is there");
      return GoHome(ark);
    }
    // The tile must exist, belong to the owner of the ark and be empty. End checks the same again
    // on arrival, since this may change on the way.
    const Server::TileData* tile = land_.Find(to.x, to.y);
    if (!tile || land_.OwnerOf(*tile) != ark.playerId || !tile->bases.empty()) Fail("has no room");
    if (ark.state == ArkStates::Landed) {  // with all that it needs aboard
      return Begin(ark, ArkStates::Deploying, to, TravelTime(ark, to));
    }
    // The setting is in seconds, so 30 gives 30000 milliseconds. The target waits in the task
    // until End starts the journey proper.
    Begin(ark, ArkStates::Preparing, to,
          std::int64_t(kSecond * settings_[GlobalSettings::ArkPreparationTime]));
  }

  /// It stays, if it has not left yet.
  void CallBack(Client&, const Server::RequestCancelArkDeployment& request) {
    Base& ark = At(request.arkId);
    // It turns round where it is now, not where it set out, because Begin takes the start from
    // PlaceOf.
    if (ark.state == ArkStates::Deploying) return GoHome(ark);
    if (ark.state != ArkStates::Preparing) Fail("is not being deployed");
    // Clearing the task is enough to stop the deployment, as the timer that still runs finds no
    // task with its id.
    Rest(ark, ArkStates::Docked);
  }

  /// An ark that is called home is there at once.
  void Return(Client& client, const Server::RequestArkQuickReturn& request) {
    Base& ark = At(request.arkId);
    if (ark.state != ArkStates::Returning) Fail("is not on its way home");
    // Pay is given the task, so it has to run before Rest clears it.
    quickReturn_.Pay(client, StoreItems::QuickReturnArk, *ark.task);
    // Set here because End, which does this for an ordinary return, will not act for this journey
    // any more.
    ark.location = City().location;
    Rest(ark, ArkStates::Docked);
  }

 private:
  [[noreturn]] static void Fail(const char* reason) { throw std::runtime_error(reason); }

  Base& At(const std::optional<std::string>& id) {
    Base& ark = bases_.At(id.value_or(""));
    // Bases holds other kinds too, so the id of the city, for one, is refused here.
    return ark.baseType == Entities::Ark ? ark : throw std::runtime_error("is no ark");
  }
  // Relies on the city being the first in the list of bases.
  const Base& City() const { return bases_.all.front(); }

  static Server::FloatCoord PlaceOf(const Base& ark) {
    const auto rests = Server::FloatCoord{float(ark.location->x), float(ark.location->y)};
    // A preparing ark has a task but has not moved, so it counts as resting at its location.
    if (!ark.task || ark.state == ArkStates::Preparing) return rests;
    const Server::Task& task = *ark.task;
    // At least 1, so that a task without duration does not divide by zero.
    const auto whole = float(std::max<std::int64_t>(1, task.endTime - task.startTime));
    // The share of the way that is done, capped at 1 in case the timer is late. From x 10 to x 20
    // in 1000 milliseconds, after 250 the share is 0.25 and x is 12.5.
    const float part = std::min(1.0F, float(LocalWorld::Now() - task.startTime) / whole);
    const Server::FloatCoord from = *task.startLocation;
    return {from.x + (float(task.endLocation->x) - from.x) * part,
            from.y + (float(task.endLocation->y) - from.y) * part};
  }
  double TilesAnHour(const Base& ark) const {
    const auto level =
        std::ranges::find(levels_, ark.upgradeLevel, &Server::ArkLevelDefinition::level);
    // The bonus is a percentage, so 100 doubles the speed. A level that is not in the definitions
    // multiplies by 1 below.
    const double faster = 1 + settings_[GlobalSettings::ArkSpeedBonus] / 100;
    return settings_[GlobalSettings::ArkTravelSpeed] * faster *
           (level == levels_.end() ? 1 : level->speedMultiplier);
  }
  std::int64_t TravelTime(const Base& ark, const Coord& to) const {
    const Server::FloatCoord from = PlaceOf(ark);
    // Straight-line distance in tiles. An ark 3 tiles across and 4 down from its target has 5 to
    // go, and at 10 tiles an hour that takes half an hour, or 1800000 milliseconds. ShortestMarch
    // is the lower limit, even for no distance at all.
    const double way = std::hypot(from.x - float(to.x), from.y - float(to.y));
    return std::max(Pace::ShortestMarch(), std::int64_t(way / TilesAnHour(ark) * kHour));
  }

  void GoHome(Base& ark) {
    const Coord home = *City().location;
    Begin(ark, ArkStates::Returning, home, TravelTime(ark, home));
  }
  void Begin(Base& ark, ArkStates state, const Coord& to, std::int64_t duration) {
    const std::int64_t now = LocalWorld::Now();
    // Must be read before the state and the task are overwritten, as PlaceOf works from both. This
    // is what lets a journey start in the middle of another.
    const Server::FloatCoord from = PlaceOf(ark);
    const std::string id = "a" + std::to_string(++journeys_);
    // While it prepares, the ark still stands where it was.
    if (state != ArkStates::Preparing) LeaveTile(ark);
    ark.state = state;
    ark.task = Server::Task{.type = Tasks::Return,
                            .startLocation = from,
                            .endLocation = to,
                            .startTime = now,
                            .endTime = now + duration,
                            .taskId = id};
    Tell(ark);
    // Timers are not cancelled. Each keeps the id of its own journey and looks the ark up again,
    // so one left over from a journey that was broken off or paid for finds another id or no task
    // and does nothing.
    game_.After(std::chrono::milliseconds(duration), [this, arkId = ark.baseId, id] {
      Base& same = bases_.At(arkId);
      if (same.task && same.task->taskId == id) End(same);
    });
  }
  void End(Base& ark) {
    const Coord to = *ark.task->endLocation;
    if (ark.state == ArkStates::Preparing) {
      // The state is still Preparing here, so both the travel time and the start are taken from
      // where the ark stands.
      return Begin(ark, ArkStates::Deploying, to, TravelTime(ark, to));
    }
    if (ark.state == ArkStates::Returning) {  // the city may have moved
      ark.location = City().location;
      return Rest(ark, ArkStates::Docked);
    }
    ark.location = to;
    const Server::TileData* tile = land_.Find(to.x, to.y);
    // The land may have been lost or built on meanwhile. The ark then turns round from here, and
    // LeaveTile does not touch what stands on the tile, as it is not this ark.
    if (!tile || land_.OwnerOf(*tile) != ark.playerId || !tile->bases.empty()) return GoHome(ark);
    // LeaveTile later knows the ark by this baseId.
    land_.At(to).bases = {{.baseId = ark.baseId,
                           .baseType = Entities::Ark,
                           .privacyType = ark.privacyType,
                           .baseLevel = ark.upgradeLevel,
                           .baseHitPoints = ark.hitPoints,
                           .maxBaseHitPoints = ark.maxHitPoints,
                           .playerId = ark.playerId}};
    land_.Tell({to});
    Rest(ark, ArkStates::Landed);
  }
  // Callers set the location first if the ark has moved, because the squads and the client are
  // given the ark as it stands now.
  void Rest(Base& ark, ArkStates state) {
    ark.state = state;
    ark.task.reset();
    squads_.Bring(ark);
    Tell(ark);
    game_.Tell(Server::UpdateSquadStates{.squads = squads_.all});
  }
  void LeaveTile(const Base& ark) {
    const Server::TileData* tile = land_.Find(ark.location->x, ark.location->y);
    // Also keeps the tile intact when the ark is already in the air and its location still names
    // the place it left.
    const bool isThere = tile && !tile->bases.empty() && tile->bases.front().baseId == ark.baseId;
    if (!isThere) return;
    land_.At(*ark.location).bases.clear();
    land_.Tell({*ark.location});
  }

  void Tell(const Base& ark) {
    Server::ArkDeploymentInfo journey{.arkId = ark.baseId};
    // Without a task the journey carries only the id of the ark.
    if (ark.task) {
      journey.startLocation = ark.task->startLocation;
      journey.endLocation = ark.task->endLocation;
      journey.state = ark.state;
      journey.endTime = ark.task->endTime;
    }
    game_.Tell(Server::UpdateBaseStates{.bases = {ark}});
    game_.Tell(Server::UpdateArkDeployment{.deployments = {journey}});
    // An ark in these two states is not moving, so no journey is sent for the region. A docked one
    // does go on, as that ends its journey home.
    if (ark.state == ArkStates::Preparing || ark.state == ArkStates::Landed) return;
    game_.Tell(Server::RegionResponse{
        .arks = {Bases::JourneyOf(ark)}, .lastUpdate = LocalWorld::Now(), .isBroadcast = true});
  }

  PacketServer& game_;
  Land& land_;
  Bases& bases_;
  SquadRoster& squads_;
  QuickReturn& quickReturn_;
  const std::vector<Server::ArkLevelDefinition> levels_;
  const GameSettings& settings_;
  // Counted up for each call of Begin, which gives the ids a1, a2 and so on, so no two journeys
  // share one.
  int journeys_ = 0;
};

// The handlers share ownership of the one Arks object. The timers set in Begin hold only a plain
// pointer to it and count on the handlers to keep it alive.
const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto arks = std::make_shared<Arks>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, arks); };
  world.game.On<Server::RequestDeployArk>(answer(&Arks::Deploy));
  world.game.On<Server::RequestCancelArkDeployment>(answer(&Arks::CallBack));
  world.game.On<Server::RequestArkQuickReturn>(answer(&Arks::Return));
});

}  // namespace
