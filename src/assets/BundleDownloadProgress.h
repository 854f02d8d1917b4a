#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

/// Counts the bundles of a tier for the player who waits for them, and has the game use that tier
/// once all are there.
class BundleDownloadProgress : public Component {
 public:
  int bundleTier = 2;
  Bindable<bool> MainBundlesLoaded{false}, AllBundlesLoaded{false};
  Bindable<int> TotalPriorityBundles{0}, LoadedPriorityBundles{0};

 protected:
  void OnEnable() override { StartTask(Watch()); }
  void OnDisable() override { StopAllTasks(); }

 private:
  Task Watch();
  void UpdateStatus();
};
