/*
 * Looks a name up in the environment at each call, then in a map that is read from two files at
 * the first need and kept.
 */
#include "engine/platform/Settings.h"

#include <cstdlib>
#include <optional>

#include "engine/language/JsonValue.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"

namespace {

using Texts = JsonValue::Texts;
Global<std::optional<Texts>> texts;  // once the files were read

/// Adds the settings that are not there yet.
void AddFile(Texts& all, const std::filesystem::path& file) {
  std::optional<std::string> bytes = Files::Read(file);
  if (!bytes) return;
  try {
    // `merge` leaves names alone that are already there, so the file added first wins: the
    // persistent one before the content's.
    all.merge(JsonValue::Parse(*bytes).AllTexts());
  } catch (const JsonError& error) {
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
  // A variable set to an empty text still hides the files.
  if (const char* text = std::getenv(("VESHMOOR_" + std::string(name)).c_str())) return text;
  if (!texts) texts = ReadFiles();
  auto found = texts->find(name);
  return found == texts->end() ? "" : found->second;
}
