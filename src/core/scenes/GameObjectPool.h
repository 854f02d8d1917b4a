#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps copies of a template from one use to the next. Free ones wait below a parent; whoever
/// takes one places it and switches it on, and switches it off before it comes back.
class GameObjectPool {
 public:
  GameObjectPool(std::string name, Handle<Transform> parent, const SceneObject& prefab,
                 int prewarmSize);

  /// The one that came back last, or a new one.
  SceneObject& TakeFromPool();
  /// Does nothing for one that is free already, but says so in the log.
  void ReturnToPool(SceneObject& instance);
  /// Makes as many as are missing until there are so many.
  void Fill(int count);
  /// Destroys the free ones.
  void CleanPool();

  const std::string& Name() const { return name_; }
  int CountCreated() const { return created_; }
  int CountInUse() const { return created_ - int(free_.size()); }

 private:
  SceneObject& SpawnPrefab();

  std::string name_;
  Handle<Transform> parent_;
  Handle<const SceneObject> prefab_;
  std::vector<Handle<SceneObject>> free_;
  int created_ = 0;
};

/// The same for those who know the copies by one of their components.
template <class T>
class ComponentPool : public GameObjectPool {
 public:
  ComponentPool(std::string name, Handle<Transform> parent, const T& prefab, int prewarmSize)
      : GameObjectPool(std::move(name), parent, prefab.Object(), prewarmSize) {}

  T& TakeFromPool() { return *GameObjectPool::TakeFromPool().template Get<T>(); }
  void ReturnToPool(const T& instance) { GameObjectPool::ReturnToPool(instance.Object()); }
};
