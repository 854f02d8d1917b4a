/*
 * Copies files that the application ships into the player's local folder, wrapped in a fixed
 * binary frame, and remembers by name hash which version was copied. Copy consults that record
 * first and adds to it only after a successful write, so a failed copy is tried again at the next
 * call. Register can also fill the record beforehand, which makes Copy skip those files.
 */
#include "assets/StreamedFiles.h"

#include <unordered_map>

#include "assets/CurrentAssetList.h"
#include "diagnostics/VNOutput.h"
#include "engine/bundles/BundleCache.h"
#include "engine/language/CRCUtils.h"
#include "engine/platform/Files.h"
#include "protocol/Assets.h"

namespace {

Global<std::unordered_map<std::int32_t, std::string>> versions;  // of the files that were copied

/// How the copies are stored: as one object, an array of bytes.
std::string Stored(const std::string& bytes) {
  using namespace std::literals;
  auto length = std::uint32_t(bytes.size());
  // The s suffix matters: a plain literal would end at its first zero byte, which here is the very
  // first one.
  std::string stored = "\0\1\0\0\0\xff\xff\xff\xff\1\0\0\0\0\0\0\0\x0f\1\0\0\0"s;
  // Lowest byte first: a length of 300 is stored as 2c 01 00 00.
  for (int shift = 0; shift < 32; shift += 8) stored += char(length >> shift);
  return stored + '\2' + bytes + '\x0b';
}

/// Lists come from outside: no name leads out of the folder.
bool StaysInside(const std::filesystem::path& name) {
  std::filesystem::path normal = name.lexically_normal();
  // "../a" and "/a" are refused, while "x/../a" passes as "a". An empty name has no filename, so
  // begin() is never read from an empty path.
  return normal.has_filename() && normal.is_relative() && *normal.begin() != "..";
}

}  // namespace

void StreamedFiles::Register(const Server::FileInfo& file) {
  versions[CRCUtils::GenerateInt(file.fileName.value_or(""))] = file.fileHash.value_or("");
}

bool StreamedFiles::Copy(const Server::FileInfo& file) {
  std::string name = file.fileName.value_or("");
  auto copied = versions.find(CRCUtils::GenerateInt(name));
  if (copied != versions.end() && copied->second == file.fileHash.value_or("")) return true;
  if (!StaysInside(name)) {
    VNOutput::LogError("The asset list names a file outside its folder: " + name);
    // Counts as done though nothing was written or registered, so the error is logged again at
    // each call.
    return true;
  }
  std::string source =
      CurrentAssetList::FormatDownloadPath(name, BundleCache::ShippedFolder().string());
  std::string bytes = Files::Read(source).value_or("");
  // An empty source is treated like a missing one.
  if (bytes.empty() || !Files::Write(CurrentAssetList::LocalFolder() / name, Stored(bytes))) {
    VNOutput::LogWarning("Can't copy " + source);
    return false;
  }
  Register(file);
  return true;
}
