#include "world/BundleHost.h"

#include "engine/assets/Assets.h"
#include "engine/bundles/Bundle.h"
#include "engine/language/CRCUtils.h"
#include "engine/platform/Files.h"

BundleHost::BundleHost(const std::filesystem::path& content, Server::AssetList list)
    : list_(std::move(list)) {
  for (Server::BundleInfo& bundle : list_.bundles) Pack(content, bundle);
}

void BundleHost::Pack(const std::filesystem::path& content, Server::BundleInfo& bundle) {
  const std::string& name = bundle.bundleName.value();
  std::map<std::string, std::string> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(content / name)) {
    if (!entry.is_regular_file()) continue;
    const std::filesystem::path path = entry.path().lexically_relative(content);
    files[path] = Files::Read(entry.path()).value();
    list_.assets.push_back({CRCUtils::GenerateInt(name), Assets::NameOf(path)});
  }
  std::string bytes = Bundle::Pack(files);
  bundle.bundleHash = bytes.substr(bytes.find(' ') + 1, 32);  // as its first line says
  bundle.sizeInBytes = int(bytes.size());
  pages_[std::string(kFolder) + "/" + name + Bundle::kExtension] = std::move(bytes);
}

std::optional<HttpAnswer> BundleHost::Answer(const HttpRequest& request) const {
  auto page = pages_.find(request.target);
  if (page == pages_.end()) return {};
  return HttpAnswer{.body = page->second};
}
