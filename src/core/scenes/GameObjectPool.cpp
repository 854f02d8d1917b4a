/*
 * Lends out clones of a prefab and takes them back. free_ works as a stack of those at rest, while
 * created_ also counts those in use, so the difference of the two is what is out.
 */
#include "core/scenes/GameObjectPool.h"

#include "engine/platform/Log.h"

GameObjectPool::GameObjectPool(std::string name, Handle<Transform> parent,
                               const SceneObject& prefab, int prewarmSize)
    : name_(std::move(name)), parent_(parent), prefab_(&prefab) {
  Fill(prewarmSize);
}

// Counts those in use as well: with 5 created and 3 of them out, Fill(8) makes 3 more.
void GameObjectPool::Fill(int count) {
  while (created_ < count) free_.push_back(SpawnPrefab());
}

SceneObject& GameObjectPool::SpawnPrefab() {
  SceneObject& instance = SceneObject::Clone(*prefab_, parent_);
  ++created_;
  return instance;
}

SceneObject& GameObjectPool::TakeFromPool() {
  // Entries that are gone or have another parent are dropped from the list until a usable one
  // turns up.
  while (!free_.empty()) {
    Handle<SceneObject> instance = free_.back();
    free_.pop_back();
    if (instance && instance->GetTransform().Parent() == parent_) return *instance;
    // Somebody has placed it elsewhere since it came back, or destroyed it.
    if (instance) Log::Fault("Attempting to take object already in use!");
  }
  return SpawnPrefab();
}

void GameObjectPool::ReturnToPool(SceneObject& instance) {
  // Most come back from where they were shown, and free ones wait below the parent.
  if (instance.GetTransform().Parent() == parent_ && std::ranges::count(free_, &instance) > 0) {
    return Log::Fault(instance.name + " came back to its pool twice");
  }
  instance.GetTransform().SetParent(parent_, Transform::Keep::Local);
  free_.push_back(instance);
}

void GameObjectPool::CleanPool() {
  // Has to come before the list is emptied, as it needs its size: 5 created with 3 free leaves 2.
  created_ -= int(free_.size());
  for (const Handle<SceneObject>& instance : std::exchange(free_, {})) {
    if (instance) instance->Destroy();
  }
}
