#include "session/WorldServerManager.h"

#include <algorithm>

#include "net/GameServer4X.h"

Global<std::vector<WorldServer>> WorldServerManager::WorldServers;
Global<bool> WorldServerManager::ServersValidated;

const WorldServer* WorldServerManager::GetDefaultServer(const std::string& lastName) {
  const WorldServer *moved = nullptr, *only = nullptr;
  for (const WorldServer& world : WorldServers) {
    if (!world.IsServerCompatible) continue;
    if (world.Path == GameServer4X::LastUsedServerURL) return &world;
    if (world.Name == lastName) moved = &world;
    only = &world;
  }
  if (moved) return moved;
  return CountCompatibleServers() == 1 ? only : nullptr;
}

int WorldServerManager::CountCompatibleServers() {
  return int(std::ranges::count_if(WorldServers, &WorldServer::IsServerCompatible));
}
