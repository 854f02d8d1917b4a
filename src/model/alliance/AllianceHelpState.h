#pragma once

#include "engine/language/DateTime.h"
#include "model/ServerStateBase.h"

namespace Server {
struct AllianceHelpRequest;
struct UpdateAllianceHelp;
}  // namespace Server

/// The upgrades that members of the player's alliance want help with, his own among them.
class AllianceHelpState : public ServerStateBase<AllianceHelpState> {
 public:
  static Global<Event<>> OnAllianceHelpUpdated;

  Dictionary<std::string, Ref<const Server::AllianceHelpRequest>> HelpRequests;  // by their id

  /// None where nobody was asked for help with it.
  Ref<const Server::AllianceHelpRequest> FindHelpForEntity(std::string_view entityId) const;
  /// Whether the local player can still help with it.
  static bool CanPlayerContribute(const Server::AllianceHelpRequest& request);

  // What the player has done counts before the server confirms it.
  void RemoveHelpRequest(const std::string& id);
  /// Those of all others.
  void RemoveAllContributableHelpRequests();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  void OnUpdateAllianceHelp(const Server::UpdateAllianceHelp& update);
  void UpdateBadge(const Server::UpdateAllianceHelp& update);

  DateTime lastHelpNotificationUpdate_;
};
