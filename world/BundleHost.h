#pragma once

#include <filesystem>
#include <optional>

#include "protocol/Assets.h"
#include "world/WebSocketServer.h"

/// The host from which clients download bundles, as tools/bundles packs them.
class BundleHost {
 public:
  BundleHost();

  /// Nothing for a page that is not of this host.
  std::optional<HttpAnswer> Answer(const HttpRequest& request) const;

  /// Complete but for the address of this host.
  const Server::AssetList& List() const { return list_; }
  static constexpr const char* kFolder = "/bundles";

 private:
  Server::AssetList list_;
};
