#pragma once

#include "core/MonoSingleton.h"
#include "engine/objects/SceneEvent.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/Ref.h"

/// Something that hangs below a part of the city, and gets there when its turn comes. Removed
/// before that, it never appears.
///
///   level_.Queue(plate, top, {this, &CityTile::OnLevelPlaced});
class DelayedObject {
 public:
  using Placed = Callback<void(SceneObject&)>;

  /// Does nothing while it has an object, placed or not.
  void Queue(const Handle<SceneObject>& asset, const Handle<Transform>& parent,
             const Placed& placed, bool highPriority = true);
  void Remove();

  /// Placed or queued.
  explicit operator bool() const;
  /// Missing until it is placed.
  Handle<SceneObject> Object() const;

 private:
  friend class CityDelayedPopulationManager;
  struct Entry {
    Handle<SceneObject> asset;
    Handle<Transform> parent;
    Placed placed;
    float priority = 0;
    Handle<SceneObject> object;
    bool isQueued = true;
  };
  Ref<Entry> entry_;
};

/// Places what floats over the city and what only decorates it: one thing in each frame, what is
/// seen in the middle of the screen first. So the player sees the ground and the buildings at once.
class CityDelayedPopulationManager : public MonoSingleton<CityDelayedPopulationManager> {
 public:
  float InitialDelaySeconds = 4;  ///< before the first thing
  SceneEvent<> OnProcessedQueueComplete;

  /// Tutorials keep the city bare for a while: also one that is opened meanwhile, until the session
  /// ends.
  static void CanProcessQueue(bool active);

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  friend class DelayedObject;
  using Entry = Ref<DelayedObject::Entry>;

  void Add(Entry entry);
  void Start();
  Task ProcessQueue();
  /// Empty while the city is not seen.
  Entry TakeNext();
  static void Place(DelayedObject::Entry& entry);

  std::vector<Entry> queue_;
  TaskHandle processing_;
  bool hasWaited_ = false;
};
