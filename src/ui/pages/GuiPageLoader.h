#pragma once

#include <memory>
#include <vector>

#include "core/MonoSingleton.h"
#include "engine/objects/Bindable.h"
#include "engine/values/Global.h"
#include "ui/pages/GuiPage.h"

class Camera;

/// How much of what is not needed stays in memory.
enum class MemoryManagement {
  None,        ///< everything
  Normal,      ///< pages, but no unused assets
  Moderate,    ///< pages that are open or were used recently
  Aggressive,  ///< the same, with fewer recent ones: after a warning of the device, for example
};

/// Loads the scenes of pages when they are first needed, one after the other behind a spinner that
/// blocks the player, and unloads them again. The page systems ask it; features ask those. What is
/// asked before the loader's own scene is there waits for it.
class GuiPageLoader : public MonoSingleton<GuiPageLoader> {
 public:
  using WhenLoaded = Callback<void(GuiPage&)>;
  /// Whoever prepares what lies behind a dialog holds it until that is done.
  using BackgroundWork = std::shared_ptr<void>;

  /// Shows all pages; without it they lie over all that cameras see.
  Handle<Camera> uiCamera;

  /// Calls back at once where the page is loaded, and never where it can't be.
  static void LoadPage(GuiPageIdentifier identifier, WhenLoaded whenLoaded = {});
  /// Prepares the background first: it is blurred, for example.
  static void LoadPageOverBackground(GuiPageIdentifier identifier, WhenLoaded whenLoaded);
  static bool IsLoading();

  /// Missing while the page isn't loaded.
  static Handle<GuiPage> GetLoadedPage(GuiPageIdentifier identifier);
  static bool IsLoaded(GuiPageIdentifier identifier) { return bool(GetLoadedPage(identifier)); }

  /// Closes it first. A menu page stays in the history, from where it is loaded anew.
  static void UnloadPage(GuiPageIdentifier identifier);
  static void UnloadAllPages(const std::vector<GuiPageIdentifier>& except = {});
  /// Closes everything else, but for the system's own messages.
  static void ReturnToLoadingPage();
  /// Unloads what is neither open nor queued, nor a menu page that was used recently. Waits until
  /// nothing is being loaded and the game server has answered everything, since a closed page may
  /// be the one that was waiting for it.
  static void RemoveExcessUIPages();
  static Global<MemoryManagement> memoryManagement;

  static Global<Event<>> PageLoadStarted, PageLoadComplete;
  /// With the reason, which is in the log, too.
  static Global<Event<GuiPageIdentifier, const std::string&>> PageLoadFailed;
  /// A dialog that wants it opens, or there is none any more.
  static Global<Event<bool, BackgroundWork>> PageLoadPreprocess;
  static void StartBackgroundProcesses(bool active);
  /// An open page wants no toasts.
  static Global<Bindable<bool>> BlocksToasts;

  /// For the pages themselves.
  static void RegisterPage(GuiPage& page);
  static void UnloadScene(GuiPage& page);
  static void UpdateToasts();

 protected:
  void OnCreate() override;

 private:
  void OnMemoryLow(bool again);
  void WorkOnQueue();
  Task LoadQueued(std::shared_ptr<void> loading);
  Task RemoveExcessOnceAnswered();
  Task LoadScene(GuiPageIdentifier identifier, std::string& error);
  Task LoadOnceBackgroundIsReady(GuiPageIdentifier identifier, WhenLoaded whenLoaded);

  std::weak_ptr<void> loading_;  // lives while the queue is worked on
  TaskHandle removing_;
};
