#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Transform.h"

class ClassInfo;
class Scene;

/// A thing in a scene: a name, a place and the components that make it what it is.
///
/// Searches look at the object first, then depth first in the order of the children, at inactive
/// objects too unless told otherwise. What is destroyed is not found, nor what hangs below it. T
/// may be any base or interface of a component.
class SceneObject : public Trackable {
 public:
  enum class Inactive { Included, Skipped };

  /// Makes an empty object, of the active scene where there is no parent.
  static SceneObject& New(std::string name, Handle<Transform> parent = {});
  /// With a rectangle, as widgets need it.
  static SceneObject& NewRect(std::string name, Handle<Transform> parent = {});
  /// Copies an object with all below it, keeping its local placement under the new parent. The
  /// copy has the published fields; references among the copied objects lead to their copies. What
  /// `prepare` does to the copy comes before its first hooks.
  static SceneObject& Clone(const SceneObject& original, Handle<Transform> parent = {},
                            const std::function<void(SceneObject& copy)>& prepare = {});
  ~SceneObject();

  std::string name;
  std::string tag;
  int layer = 0;

  bool ActiveSelf() const { return activeSelf_; }
  bool ActiveInHierarchy() const { return active_; }
  /// How often it has become active, for those who begin anew each time. What a refresh switches
  /// off and on again within one frame has been active all the time.
  int Activations() const { return activations_; }
  /// Since when the player can know what it offers, by Clock::TouchTime: it became active then.
  double NewSince() const { return newSince_; }
  /// It offers something else from now on, with all below, even if it stays active.
  void CountAsNew();
  /// The player has brought it in himself, with all below.
  void CountAsSeen();
  /// Runs the OnEnable or OnDisable of everything below before it returns.
  void SetActive(bool active);

  Transform& GetTransform() const { return *transform_; }
  Handle<Scene> GetScene() const;
  /// The names from the root down, joined by "/".
  std::string Path() const;

  /// Handles to it and its components read as missing from here on. What hangs below lives, and
  /// counts as a child, until the end of the frame; then hooks run and memory is freed.
  void Destroy();
  bool Destroyed() const { return LifeIsOver(); }

  template <class T>
  T& Add() {
    return static_cast<T&>(Add(std::make_unique<T>()));
  }
  Component& Add(const ClassInfo& type);

  template <class T>
  Handle<T> Get() const {
    for (const auto& component : components_) {
      if (T* found = As<T>(*component)) return Handle<T>(found, *component);
    }
    return {};
  }
  template <class T>
  Handle<T> GetInChildren(Inactive inactive = Inactive::Included) const {
    Handle<T> found;
    Visit(inactive, [&](SceneObject& object) { return bool(found = object.Get<T>()); });
    return found;
  }
  /// The object itself, then its ancestors, nearest first.
  template <class T>
  Handle<T> GetInParents() const {
    for (const SceneObject* object = this; object; object = object->ParentObject()) {
      if (Handle<T> found = object->Get<T>()) return found;
    }
    return {};
  }
  template <class T>
  std::vector<Handle<T>> GetAll() const {
    std::vector<Handle<T>> all;
    Collect(all);
    return all;
  }
  template <class T>
  std::vector<Handle<T>> GetAllInChildren(Inactive inactive = Inactive::Included) const {
    std::vector<Handle<T>> all;
    Visit(inactive, [&](SceneObject& object) { return object.Collect(all), false; });
    return all;
  }
  /// This object or the first below it with that name.
  Handle<SceneObject> Find(std::string_view name) const;

  const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }
  SceneObject* ParentObject() const;

  /// Calls `stop` with this and every object below until it answers true.
  bool Visit(Inactive inactive, const std::function<bool(SceneObject&)>& stop) const;

 private:
  static constexpr double kLongAgo = -1;

  friend class Component;
  friend class ObjectList;
  friend class Scenes;
  friend class SceneFile;
  friend class SceneCloner;
  friend class Transform;

  SceneObject(std::string name, std::unique_ptr<Transform> transform);

  template <class T>
  static T* As(Component& component) {
    if (component.Destroyed()) return nullptr;
    if constexpr (std::is_base_of_v<Component, T>) {
      if (typeid(component) == typeid(T)) return static_cast<T*>(&component);
    }
    return dynamic_cast<T*>(&component);
  }
  template <class T>
  void Collect(std::vector<Handle<T>>& all) const {
    for (const auto& component : components_) {
      if (T* found = As<T>(*component)) all.push_back(Handle<T>(found, *component));
    }
  }

  static std::unique_ptr<SceneObject> Copy(const SceneObject& original);
  static SceneObject& Place(std::unique_ptr<SceneObject> object, Handle<Transform> parent);
  Component& Add(std::unique_ptr<Component> component);
  /// Works out again whether this and all below are active, and runs their hooks.
  void UpdateActivity();
  void MarkActivity(bool parentActive, std::vector<Component*>& changed);
  void SetNewSince(double time);
  static void RunHooks(std::vector<Component*> changed);
  void TellParent();
  /// With all below, also what is destroyed.
  void CollectTree(std::vector<SceneObject*>& all);
  /// Lets the last hooks of what is destroyed find it and all below.
  void Resume();
  /// Ends the objects with all below: disabled, told, their handles empty. Only the memory remains.
  /// Each step is taken by all before the next, so that they find one another whole.
  static void Remove(const std::vector<SceneObject*>& objects);

  std::vector<std::unique_ptr<Component>> components_;
  Transform* transform_;
  std::size_t place_ = 0;                // among its siblings, or before gaps there are closed
  Scene* scene_ = nullptr;               // of a root; empty for templates
  mutable SceneObject* twin_ = nullptr;  // its copy, while it is being cloned
  bool activeSelf_ = true;
  bool active_ = false;
  int activations_ = 0;
  double newSince_ = 0, inactiveSince_ = kLongAgo;
  bool doomed_ = false;   // Destroy was called
  bool removed_ = false;  // its last hooks run, or have run
};
