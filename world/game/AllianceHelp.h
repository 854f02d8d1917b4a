#pragma once

#include "protocol/AllianceHelp.h"
#include "world/LocalWorld.h"

class Players;
class Progress;

/// Who in the player's alliance wants help with an upgrade, until that is done. Somebody helps the
/// player at once.
class AllianceHelp {
 public:
  explicit AllianceHelp(LocalWorld& world);

  /// Those of the alliance that the player is in now.
  Server::UpdateAllianceHelp Open() const;
  /// Who helps the player; empty where he is alone in his alliance.
  std::string Helper() const;
  /// The player wants help with the first upgrade of something of his.
  void Ask(const Server::Entity& entity);
  /// That is over.
  void End(const std::string& entityId);
  /// The player helps one, or with an empty id everybody.
  void Contribute(const std::string& id);

 private:
  bool IsOfOwnAlliance(const Server::AllianceHelpRequest& request) const;

  PacketServer& game_;
  Players& players_;
  Progress& progress_;
  std::vector<Server::AllianceHelpRequest> all_;
};
