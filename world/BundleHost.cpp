/*
 * Serves packed bundles over HTTP: the constructor reads the list of them once, and Answer
 * compares the requested page with the names on that list.
 */
#include "world/BundleHost.h"

#include "engine/content/Bundle.h"
#include "engine/platform/Files.h"
#include "protocol/Body.h"

namespace {

const std::filesystem::path kPacked = BUNDLES;

std::string ReadPacked(const std::string& name) {
  std::optional<std::string> bytes = Files::Read(kPacked / name);
  // A listed file that can't be read ends in an exception, not in an empty answer.
  if (!bytes) throw std::runtime_error("Can't read " + (kPacked / name).string());
  return *std::move(bytes);
}

}  // namespace

BundleHost::BundleHost() : list_(ReadBody<Server::AssetList>(ReadPacked("allassets.bytes"))) {}

std::optional<HttpAnswer> BundleHost::Answer(const HttpRequest& request) const {
  for (const Server::BundleInfo& bundle : list_.bundles) {
    const std::string file = bundle.bundleName.value() + Bundle::kExtension;
    if (request.target == std::string(kFolder) + "/" + file)
      return HttpAnswer{200, ReadPacked(file)};
  }
  return {};
}
