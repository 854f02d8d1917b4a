#pragma once

#include <string>
#include <vector>

#include "engine/values/Global.h"

/// A world that players can join.
struct WorldServer {
  std::string Name, Path;
  bool IsServerCompatible = false;  // speaks the schema of this client
};

/// The worlds that the authentication server has listed last.
class WorldServerManager {
 public:
  static Global<std::vector<WorldServer>> WorldServers;
  /// There is a list, if only an empty one.
  static Global<bool> ServersValidated;

  /// The one that was used last, also where one of that name is at another address by now; or the
  /// only one that this client can join. Null where the player has to choose.
  static const WorldServer* GetDefaultServer(const std::string& lastName);
  static int CountCompatibleServers();
  /// The player may have a city in another one, too; also while nobody has asked for the list.
  static bool MayBeElsewhere() { return !ServersValidated || CountCompatibleServers() > 1; }
};
