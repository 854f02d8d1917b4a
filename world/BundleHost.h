#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>

#include "protocol/Assets.h"
#include "world/WebSocketServer.h"

/// The host from which clients download bundles. It packs them out of the content when it starts.
class BundleHost {
 public:
  /// Each bundle of the list holds the content's folder of that name; the rest of what clients
  /// learn about it is found out here.
  BundleHost(const std::filesystem::path& content, Server::AssetList list);

  /// Nothing for a page that is not of this host.
  std::optional<HttpAnswer> Answer(const HttpRequest& request) const;

  /// Complete but for its version and the address of this host.
  const Server::AssetList& List() const { return list_; }
  static constexpr const char* kFolder = "/bundles";

 private:
  void Pack(const std::filesystem::path& content, Server::BundleInfo& bundle);

  Server::AssetList list_;
  std::map<std::string, std::string> pages_;
};
