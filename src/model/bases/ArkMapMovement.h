#pragma once

#include <string>

#include "engine/language/DateTime.h"
#include "engine/math/Vector2.h"

enum class ArkStates : std::int32_t;
namespace Server {
struct ArkDeploymentInfo;
struct ArkMapMovement;
}  // namespace Server

/// Where an ark is being deployed.
struct ArkDeploymentInfo {
  explicit ArkDeploymentInfo(const Server::ArkDeploymentInfo& record);

  std::string ArkId;
  Vector2 StartLocation, EndLocation;
  std::int64_t EndTime = 0;  // when it arrives
  ArkStates State{};
  bool IsPlayerArk = false;  // as far as was known when the server told of it

  DateTime EndDateTime() const;
};

/// An ark as the map draws it: on its way, or standing on a tile.
struct ArkMapMovement {
  explicit ArkMapMovement(const Server::ArkMapMovement& record);
  /// One that stands.
  ArkMapMovement(std::string ownerId, int level, bool preparing);

  Vector2 StartLocation, EndLocation;
  DateTime StartTime, EndTime;
  std::string OwnerId, ArkId;
  std::int32_t Level = 0;
  ArkStates State{};
  bool Stationary = false;
  DateTime RemovalTime;  // when the map forgets it
  bool Clamped = false;  // it is drawn beyond the two ends of its way, too

  /// (0, 0) for one that stands.
  Vector2 CurrentPosition() const;
};
