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

/// An ark on its way. One that stands is drawn as its tile.
struct ArkMapMovement {
  explicit ArkMapMovement(const Server::ArkMapMovement& record);

  Vector2 StartLocation, EndLocation;
  DateTime StartTime, EndTime;
  std::string OwnerId, ArkId;
  std::int32_t Level = 0;
  ArkStates State{};
  DateTime RemovalTime;  // when the map forgets it
  bool Clamped = false;  // it is drawn beyond the two ends of its way, too

  Vector2 CurrentPosition() const;
};
