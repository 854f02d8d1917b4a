/*
 * Keeps the preferences in memory and in one JSON file. The first access reads the file through
 * All, and later ones work on the map in `state`. Set and Remove mark it as changed, and Save
 * writes the whole map only then. Folders::persistentData must be set before the first access.
 */
#include "engine/platform/Preferences.h"

#include "engine/language/JsonValue.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"

namespace {

using Texts = JsonValue::Texts;

struct State {
  std::optional<Texts> texts;  // once the file was read
  bool changed = false;
};
Global<State> state;

std::filesystem::path File() { return Folders::persistentData / "preferences.json"; }

Texts ReadFile() {
  std::optional<std::string> bytes = Files::Read(File());
  if (!bytes) return {};
  try {
    return JsonValue::Parse(*bytes).AllTexts();
  } catch (const JsonError& error) {
    // Moved away because the next Save writes to the same path.
    std::filesystem::path aside = File();
    aside += ".damaged";
    std::error_code ignored;
    std::filesystem::rename(File(), aside, ignored);
    Log::Error("The preferences are damaged and start anew; the old file is now " + aside.string() +
               " (" + error.what() + ")");
    return {};
  }
}

Texts& All() {
  if (!state.texts) state.texts = ReadFile();
  return *state.texts;
}

}  // namespace

std::optional<std::string> Preferences::Get(std::string_view name) {
  auto found = All().find(name);
  if (found == All().end()) return {};
  return found->second;
}

void Preferences::Set(std::string_view name, std::string value) {
  std::string& text = All()[std::string(name)];
  if (text == value) return;
  text = std::move(value);
  state.changed = true;
}

void Preferences::Remove(std::string_view name) {
  if (All().erase(std::string(name)) > 0) state.changed = true;
}

void Preferences::Save() {
  // The flag is set only after All has read the file, so `texts` holds a map below this line.
  if (!std::exchange(state.changed, false)) return;
  std::string text = JsonValue(*state.texts).Write(2);
  if (!Files::Write(File(), text)) Log::Error("Can't write the preferences to " + File().string());
}
