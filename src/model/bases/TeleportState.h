#pragma once

#include "core/MonoSingleton.h"
#include "engine/math/Vector2.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"

enum class Teleports : std::int32_t;
namespace Server {
struct ValidateTeleportResponse;
}

/// For s_dialog_teleport_invalid: the rules that forbid it, those that are broken first.
struct InvalidTeleportDialogParameters {
  Ref<const Server::ValidateTeleportResponse> response;
  bool operator==(const InvalidTeleportDialogParameters&) const = default;
};

/// Leads the player to the place on the map from which he chooses where to teleport to, once the
/// server allows it, and back home after a teleport.
class TeleportState : public MonoSingleton<TeleportState> {
 public:
  void InitiateTeleportModeRequest(Teleports type);
  /// The kind that is open to a player of this level.
  static Teleports PlayersTeleport();

  /// Whether the player may teleport to the place that he has chosen. Missing runes don't count:
  /// he is offered them.
  static Global<Event<const Server::ValidateTeleportResponse&>> _onValidateTeleportResponseReceived;
  /// A teleport of the player's city is under way.
  static Global<bool> PlayerIsTeleporting;

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void OnValidateResponse(const Server::ValidateTeleportResponse& response);
  void CompleteAllianceTeleportModeRequest();
  void CompleteAdvanceTeleportModeRequest();
  void MoveToMapAtTeleportLocation(Vector2 location, Teleports type);
  void OnUpdatePlayerState(const std::string& playerId);
  void OnPlayerTeleportEnd();

  std::string awaitedLeaderId_;  // whose city the map is to show once it is known
};
