/*
 * Tells whether servers may be reachable: by any network, or without one if the configured list
 * names a local address.
 */
#include "core/NetworkUtils.h"

#include "engine/platform/Device.h"
#include "engine/platform/Settings.h"

bool NetworkUtils::NetworkAvailable() {
  if (Device::Network() != Reachability::None) return true;
  std::string servers = Settings::Text("authentication_ServerList");
  return servers.find("://127.0.0.1") != servers.npos ||
         servers.find("://localhost") != servers.npos;
}
