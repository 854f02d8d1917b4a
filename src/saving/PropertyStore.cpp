#include "saving/PropertyStore.h"

#include <cerrno>
#include <system_error>
#include <thread>

#include "core/ResourceUtils.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/ScopedFlag.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "saving/SaveFile.h"

namespace {

constexpr int kAttempts = 5;
constexpr std::chrono::milliseconds kPause(10);

struct State {
  PropertyList properties;
  Event<PropertyList&> saving;
  Event<const PropertyList&, bool> loaded;
  bool busy = false;
};
Global<State> state;

std::filesystem::path Primary() { return Folders::persistentData / "save"; }
std::filesystem::path Backup() { return Folders::persistentData / "save-backup"; }

std::string Reason() { return std::generic_category().message(errno); }

bool WritePrimary(std::string_view text) {
  for (int attempt = 1; !Files::Write(Primary(), text); ++attempt) {
    if (attempt == 1) {
      VNOutput::LogError("Save failed, retrying: " + Reason() + "\n");
      ResourceUtils::FreeUpMemory();
    }
    if (attempt == kAttempts) {
      VNOutput::LogError("Save failed: " + Reason());
      return false;
    }
    std::this_thread::sleep_for(kPause);
  }
  return true;
}

bool Read(const std::filesystem::path& file) {
  std::optional<std::string> text = Files::Read(file);
  if (!text) return false;
  auto properties = SaveFile::Read(*text);
  if (properties) {
    state.properties.properties = std::move(*properties);
  } else {
    VNOutput::LogError("Unusable save file " + file.string());
  }
  return properties.has_value();
}

}  // namespace

void PropertyStore::AddSaveHandler(SaveHandler handler) { state.saving += std::move(handler); }

void PropertyStore::AddLoadHandler(LoadHandler handler) {
  state.loaded += handler;
  handler(state.properties, false);
}

void PropertyStore::Save() {
  if (state.busy) return;
  ScopedFlag busy(state.busy);
  state.saving(state.properties);
  std::string text = SaveFile::Write(state.properties.properties);
  if (WritePrimary(text) && !Files::Write(Backup(), text)) {
    VNOutput::LogError("Unable to copy file " + Reason());
  }
}

void PropertyStore::Load() {
  if (state.busy) return;
  ScopedFlag busy(state.busy);
  bool found = Read(Primary()) || Read(Backup());
  if (!found) state.properties = {};
  state.loaded(state.properties, !found);
}

void PropertyStore::Reset() {
  if (state.busy) return;
  ScopedFlag busy(state.busy);
  state.properties = {};
  state.loaded(state.properties, true);
}
