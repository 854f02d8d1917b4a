/*
 * Carries values between the features' handlers, one list in memory and two files. Save lets the
 * handlers fill the list and writes it out; Load replaces the list from the first usable file and
 * passes it to the load handlers. Everything is kept in one global state, whose `busy` flag makes
 * Save, Load and Reset return at once while one of them is running.
 */
#include "saving/PropertyStore.h"

#include <cerrno>
#include <system_error>
#include <thread>

#include "core/ResourceUtils.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/ScopedFlag.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"
#include "saving/SaveFile.h"

namespace {

constexpr int kAttempts = 5;
constexpr std::chrono::milliseconds kPause(10);

using SaveHandler = PropertyStore::SaveHandler;
using LoadHandler = PropertyStore::LoadHandler;
using Owner = CountedPtr<Life>;

struct State {
  PropertyList properties;
  std::vector<SaveHandler> saving;
  std::vector<LoadHandler> loaded;
  std::vector<Owner> unloaded;  // those whose values could not be read
  bool busy = false;
  bool failing = false;  // the last save could not be written
};
Global<State> state;

std::filesystem::path Primary() { return Folders::persistentData / "save"; }
std::filesystem::path Backup() { return Folders::persistentData / "save-backup"; }

// Must be called straight after the failure, before another call changes `errno`.
std::string Reason() { return std::generic_category().message(errno); }

/// The handlers whose owners live, for a walk during which others may come.
template <class Handler>
std::vector<Handler> Living(std::vector<Handler>& handlers) {
  // The result is a copy, so a handler that registers another one can't upset the loop over it;
  // the newcomer is not visited in that round.
  std::erase_if(handlers, [](const Handler& handler) { return !handler; });
  return handlers;
}

// The list is not emptied first: what a skipped owner had stored stays in it and goes into the
// next file unchanged.
void Gather() {
  for (const SaveHandler& handler : Living(state.saving)) {
    // It would write defaults over the values that it has not got.
    if (std::ranges::count(state.unloaded, handler.OwnersLife()) > 0) continue;
    Guarded([] { return "Saving a feature's values"; }, [&] { handler(state.properties); });
  }
}

void Tell(const LoadHandler& handler, bool isNewFile) {
  // Cleared before the attempt, so an owner whose values can be read this time takes part in
  // saving again.
  std::erase(state.unloaded, handler.OwnersLife());
  try {
    handler(state.properties, isNewFile);
  } catch (...) {
    state.unloaded.push_back(handler.OwnersLife());
    Log::Exception("Loading a feature's values, which are left as they are",
                   std::current_exception());
  }
}

void TellAll(bool isNewFile) {
  for (const LoadHandler& handler : Living(state.loaded)) Tell(handler, isNewFile);
}

// Tries five times with four pauses between, so a lasting failure holds up the caller for at least
// 40 ms.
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

// The list is replaced only after the whole text has been parsed; a missing or unusable file
// leaves it alone and lets Load try the next.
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

Global<Event<>> PropertyStore::SavingFailed;

void PropertyStore::AddSaveHandler(SaveHandler handler) {
  state.saving.push_back(std::move(handler));
}

void PropertyStore::AddLoadHandler(LoadHandler handler) {
  // Registered before it is called, so a handler that throws here still hears of later loads.
  state.loaded.push_back(handler);
  Tell(handler, false);
}

const PropertyList& PropertyStore::Stored() { return state.properties; }

void PropertyStore::Save() {
  if (state.busy) return;
  {
    ScopedFlag busy(state.busy);
    Gather();
    std::string text = SaveFile::Write(state.properties.properties);
    // The write finishes before the exchange, which then returns how the previous save went. If
    // saves fail, fail, work and fail, listeners hear the first and the last.
    bool failedBefore = std::exchange(state.failing, !WritePrimary(text));
    // The backup is written only after the primary file has succeeded, and its own failure is
    // logged but does not count as a failed save.
    if (!state.failing && !Files::Write(Backup(), text)) {
      VNOutput::LogError("Unable to copy file " + Reason());
    }
    if (!state.failing || failedBefore) return;
  }
  // Raised after the block has released `busy`, so a listener may call Save again.
  SavingFailed();
}

void PropertyStore::Load() {
  if (state.busy) return;
  ScopedFlag busy(state.busy);
  bool found = Read(Primary()) || Read(Backup());
  // Without this, values from before would remain when neither file can be used.
  if (!found) state.properties = {};
  TellAll(!found);
}

void PropertyStore::Reset() {
  if (state.busy) return;
  ScopedFlag busy(state.busy);
  state.properties = {};
  TellAll(true);
}
