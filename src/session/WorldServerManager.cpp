/*
 * Chooses the world to join without asking the player, among those that this client can join. The
 * pointer returned leads into WorldServers and is good only until that list changes.
 */
#include "session/WorldServerManager.h"

#include <algorithm>

#include "net/GameServer4X.h"

Global<std::vector<WorldServer>> WorldServerManager::WorldServers;
Global<bool> WorldServerManager::ServersValidated;

const WorldServer* WorldServerManager::GetDefaultServer(const std::string& lastName) {
  const WorldServer *moved = nullptr, *only = nullptr;
  bool needsUpdate = false;
  for (const WorldServer& world : WorldServers) {
    const bool isLast = world.Path == GameServer4X::LastUsedServerURL;
    if (!world.IsServerCompatible) {
      needsUpdate |= isLast;
      continue;
    }
    if (isLast) return &world;
    if (world.Name == lastName) moved = &world;
    only = &world;
  }
  if (moved) return moved;
  // If the last world is listed but incompatible, the only other one isn't forced on the player:
  // he has to choose.
  return CountCompatibleServers() == 1 && !needsUpdate ? only : nullptr;
}

int WorldServerManager::CountCompatibleServers() {
  return int(std::ranges::count_if(WorldServers, &WorldServer::IsServerCompatible));
}
