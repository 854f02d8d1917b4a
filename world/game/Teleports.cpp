// The player's city moves to another place, with all who are at home.
#include "enums/Teleports.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Privacy.h"
#include "enums/Resources.h"
#include "enums/TeleportRuleTypes.h"
#include "protocol/Definitions.h"
#include "protocol/Teleports.h"
#include "world/game/Bases.h"
#include "world/game/Land.h"
#include "world/game/Players.h"
#include "world/game/SquadRoster.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Server::Coord;

class CityTeleport {
 public:
  explicit CityTeleport(LocalWorld& world)
      : game_(world.game),
        land_(world.Shared<Land>()),
        bases_(world.Shared<Bases>()),
        squads_(world.Shared<SquadRoster>()),
        stock_(world.Shared<Stock>()),
        me_(world.Shared<Players>().Me()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")) {}

  void MayTeleport(Client& client, const Server::PreValidateTeleportRequest& request) const {
    std::vector<Server::ValidationReason> rules{Rested()};
    if (request.teleportType == Teleports::AllianceTeleport) rules.push_back(IsSmall());
    client.Push(
        Judge(std::move(rules), {.teleportType = request.teleportType, .isPreValidation = true}));
  }

  void Validate(Client& client, const Server::ValidateTeleportRequest& request) {
    const Coord& to = *request.toLocation;
    client.Push(
        Judge({Rested(),
               {.reason = Words("The land is free"), .isSatisfied = land_.IsFree(to.x, to.y)},
               {.reason = Words("You have a rune"),
                .isSatisfied = stock_.AmountOf(RuneOf(request.teleportType)) > 0,
                .ruleType = TeleportRuleTypes::TeleportItemRequired}},
              {.toLocation = to, .teleportType = request.teleportType}));
  }

  void Begin(Client& client, const Server::InitiateTeleport& request) {
    const Coord to = *request.toLocation;
    if (!Rested().isSatisfied || !land_.IsFree(to.x, to.y))
      throw std::runtime_error("can't go there");
    stock_.Pay({{.type = RuneOf(request.teleportType), .amount = 1}});
    stock_.Push(client);
    const Server::TeleportDefinition& kind = DefinitionOf(request.teleportType);
    const std::int64_t now = LocalWorld::Now(), end = now + kSecond * kind.preparationTime;
    me_.teleporting = Server::PlayerTeleport{.teleporting = true,
                                             .teleportType = request.teleportType,
                                             .preparationStartTime = now,
                                             .preparationEndTime = end,
                                             .cooldownEndTime = end + kSecond * kind.cooldownTime,
                                             .toLocation = to};
    Mark(end);
    game_.After(std::chrono::milliseconds(end - now), [this, end] {
      if (me_.teleporting->teleporting && me_.teleporting->preparationEndTime == end) Arrive();
    });
  }

  /// The rune is lost.
  void Cancel(Client&, const Server::RequestCancelTeleport& request) {
    if (!me_.teleporting || !me_.teleporting->teleporting) throw std::runtime_error("stays anyway");
    const Coord to = *me_.teleporting->toLocation;
    me_.teleporting = Server::PlayerTeleport{
        .cooldownEndTime =
            LocalWorld::Now() + kSecond * DefinitionOf(request.teleportType).cooldownTimeCancelled};
    land_.Clear(to);
    Server::TileData& from = land_.At(*me_.cityLocation);
    from.teleportingFrom = false;
    from.teleportTimeEnd = 0;
    land_.Tell({to, *me_.cityLocation});
    game_.Tell(Server::UpdatePlayerData{.players = {me_}});
  }

 private:
  static constexpr std::int64_t kSecond = 1000;

  static Server::OptionallyLocalisedString Words(const char* text) { return {.content = text}; }
  static Resources RuneOf(Teleports type) {
    return type == Teleports::MonumentTeleport   ? Resources::MonumentTeleportRune
           : type == Teleports::AdvancedTeleport ? Resources::AdvancedTeleportRune
                                                 : Resources::AllianceTeleportRune;
  }
  const Server::TeleportDefinition& DefinitionOf(Teleports type) const {
    for (const Server::TeleportDefinition& kind : definitions_.teleports) {
      if (kind.type == type) return kind;
    }
    throw std::runtime_error("no such teleport");
  }
  /// New players follow their friends; the others need another rune.
  Server::ValidationReason IsSmall() const {
    const auto setting =
        std::ranges::find(definitions_.globalSettings,
                          GlobalSettings::CastleLevelForAdvanceThreshold, &Server::Settings::type);
    const std::string level = setting->value.value_or("0");
    return {.reason = Words(("Your castle is below level " + level).c_str()),
            .isSatisfied = me_.heroInfo->castleLevel < std::stoi(level)};
  }
  Server::ValidationReason Rested() const {
    const bool isBusy = me_.teleporting && (me_.teleporting->teleporting ||
                                            me_.teleporting->cooldownEndTime > LocalWorld::Now());
    return {.reason = Words("Your city has rested since it moved last"), .isSatisfied = !isBusy};
  }
  static Server::ValidateTeleportResponse Judge(std::vector<Server::ValidationReason> rules,
                                                Server::ValidateTeleportResponse verdict) {
    verdict.isValid = std::ranges::all_of(rules, &Server::ValidationReason::isSatisfied);
    verdict.validationList = std::move(rules);
    return verdict;
  }

  void Mark(std::int64_t end) {
    const Coord to = *me_.teleporting->toLocation;
    Server::TileData &from = land_.At(*me_.cityLocation), &target = land_.At(to);
    from.teleportingFrom = target.teleportingTo = true;
    from.teleportTimeEnd = target.teleportTimeEnd = end;
    land_.Tell({*me_.cityLocation, to});
    game_.Tell(Server::UpdatePlayerData{.players = {me_}});
  }

  /// The land around the old place is lost, but for what stands there; that around the new one is
  /// won.
  void Arrive() {
    const Coord from = *me_.cityLocation, to = *me_.teleporting->toLocation;
    std::vector<Coord> changed{from};
    for (const auto& [cell, tile] : land_.Tiles()) {
      const bool isNear = std::abs(cell.first - from.x) + std::abs(cell.second - from.y) <= 2;
      const bool isLost = isNear && tile.bases.empty() && land_.OwnerOf(tile) == me_.playerId;
      if (isLost) changed.push_back(*tile.position);
    }
    auto city = land_.At(from).bases;
    for (const Coord& place : changed) land_.Clear(place);
    land_.Clear(to);
    for (int x = to.x - 1; x <= to.x + 1; ++x) {
      for (int y = to.y - 1; y <= to.y + 1; ++y) {
        if (!land_.IsFree(x, y)) continue;
        Server::TileData& won = land_.At({.x = x, .y = y});
        land_.Give(won, me_.playerId);
        changed.push_back(*won.position);
      }
    }
    land_.At(to).bases = std::move(city);
    MoveThoseAtHome(from, to);
    me_.cityLocation = to;
    me_.teleporting->teleporting = false;
    land_.Tell(changed);
    game_.Tell(Server::UpdateBaseStates{.bases = bases_.all});
    game_.Tell(Server::UpdateSquadStates{.squads = squads_.all});
    game_.Tell(Server::UpdatePlayerData{.players = {me_}});
  }
  void MoveThoseAtHome(const Coord& from, const Coord& to) {
    for (Server::Base& base : bases_.all) {
      if (*base.location != from) continue;
      base.location = to;
      squads_.Bring(base);
    }
  }

  PacketServer& game_;
  Land& land_;
  Bases& bases_;
  SquadRoster& squads_;
  Stock& stock_;
  Server::Player& me_;
  const Server::UpdateGameDefinitions definitions_;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto teleport = std::make_shared<CityTeleport>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, teleport); };
  world.game.On<Server::PreValidateTeleportRequest>(answer(&CityTeleport::MayTeleport));
  world.game.On<Server::ValidateTeleportRequest>(answer(&CityTeleport::Validate));
  world.game.On<Server::InitiateTeleport>(answer(&CityTeleport::Begin));
  world.game.On<Server::RequestCancelTeleport>(answer(&CityTeleport::Cancel));
});

}  // namespace
