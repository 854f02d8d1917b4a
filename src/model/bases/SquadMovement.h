#pragma once

#include <string>

#include "engine/language/DateTime.h"
#include "engine/math/Vector2.h"
#include "net/NetworkItem.h"

enum class Commanders : std::int32_t;
enum class Entities : std::int32_t;
enum class Tasks : std::int32_t;
enum class Terrains : std::int32_t;
namespace Server {
struct Coord;
struct FloatCoord;
struct SquadMovement;
}  // namespace Server

/// Another player's squad on its way over the map.
class SquadMovement : public NetworkItem {
 public:
  explicit SquadMovement(const Server::SquadMovement& movement);

  DateTime StartTime, EndTime;
  Vector2 StartLocation, EndLocation;
  std::string PlayerId, AllianceId;  // the owner
  std::string DefenderId;            // who owns the destination
  std::string ID;
  Tasks TaskType{};

  Vector2 LiveLocation() const {
    return GetLiveLocation(StartLocation, EndLocation, StartTime, EndTime);
  }

  /// Where something that moves evenly is by now. It stays at either end.
  static Vector2 GetLiveLocation(Vector2 start, Vector2 end, DateTime startTime, DateTime endTime);
  static Vector2 GetLiveLocation(const Server::FloatCoord& start, const Server::Coord& end,
                                 std::int64_t startTime, std::int64_t endTime);
  /// By how much the price of having something home at once is multiplied: 0 where it is free.
  static int QuickReturnMultiplier(TimeSpan left);
};

/// A squad that is on its way to attack the player.
class IncomingAttack : public NetworkItem {
 public:
  explicit IncomingAttack(const Server::SquadMovement& attack);

  DateTime StartTime, EndTime;  // EndTime is when it arrives
  Vector2 StartLocation, EndLocation;
  std::string AttackerId;
  std::string ID;
  bool Revealed = false;       // the player may see the squad itself
  Commanders FakeCommander{};  // 0 while it is hidden

  /// What stands at one end of the march; the kinds are None where that is not known.
  struct Place {
    Terrains terrain;
    Entities entityType;
    std::int32_t entityLevel = 0;
  };
  Place defender, attacker;

  bool IsSameThing(const IncomingAttack& other) const { return ID == other.ID; }
};
