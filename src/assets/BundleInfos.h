#pragma once

#include "assets/CurrentAssetList.h"
#include "engine/content/Hash128.h"
#include "engine/language/CRCUtils.h"
#include "protocol/Assets.h"

// What the server's description of a bundle says, in the terms of those who load it.

inline std::string NameOf(const Server::BundleInfo& info) { return info.bundleName.value_or(""); }
inline std::int32_t IdOf(const Server::BundleInfo& info) {
  return CRCUtils::GenerateInt(NameOf(info));
}
inline Hash128 VersionOf(const Server::BundleInfo& info) {
  return Hash128::Parse(info.bundleHash.value_or(""));
}
inline std::string AddressOf(const Server::BundleInfo& info) {
  return CurrentAssetList::FormatDownloadPath(NameOf(info));
}
