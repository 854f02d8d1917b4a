#include "engine/platform/Settings.h"

#include <cstdlib>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>

#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"

namespace {

using Texts = std::map<std::string, std::string, std::less<>>;
Global<std::optional<Texts>> texts;  // once the files were read

/// Adds the settings that are not there yet.
void AddFile(Texts& all, const std::filesystem::path& file) {
  std::optional<std::string> bytes = Files::Read(file);
  if (!bytes) return;
  try {
    all.merge(nlohmann::json::parse(*bytes, nullptr, true, /*ignore_comments=*/true).get<Texts>());
  } catch (const nlohmann::json::exception& error) {
    Log::Error(file.string() + " is left out: " + error.what());
  }
}

Texts ReadFiles() {
  Texts all;
  AddFile(all, Folders::persistentData / "settings.json");
  AddFile(all, Folders::content / "settings.json");
  return all;
}

}  // namespace

std::string Settings::Text(std::string_view name) {
  if (const char* text = std::getenv(("VESHMOOR_" + std::string(name)).c_str())) return text;
  if (!texts) texts = ReadFiles();
  auto found = texts->find(name);
  return found == texts->end() ? "" : found->second;
}
