#pragma once

#include "core/MonoSingleton.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

/// Leads from the first picture to the sign-in: opens the scenes that run behind all pages, and
/// waits until pages and texts can be shown.
class EntryPoint : public MonoSingleton<EntryPoint> {
 public:
  /// Beside its own scene and the services.
  std::vector<std::string> scenes;

  /// The first page is open.
  static Global<Event<>> OnLoadingComplete;

 protected:
  bool ErrorOnDuplicate() const override { return false; }
  void OnStart() override;

 private:
  Task LoadGameScenes();
};

/// What the player sees before the first page.
class BootUI : public Component {
 protected:
  void OnCreate() override;
};
