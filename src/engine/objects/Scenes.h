#pragma once

#include <string>
#include <string_view>

#include "engine/objects/Scene.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/Ref.h"

/// A scene that is being loaded or unloaded. It is done on a later frame, never inside the call.
struct SceneChange {
  bool done = false;
  std::string error;  // why the scene could not be loaded
};

/// The loaded scenes, and what is looked for in all of them.
class Scenes {
 public:
  /// Beside those already there.
  static Ref<const SceneChange> Load(std::string name);
  /// In place of all others; kept objects stay.
  static Ref<const SceneChange> LoadOnly(std::string name);
  static Ref<const SceneChange> Unload(std::string name);

  /// Missing while the scene is not loaded.
  static Handle<Scene> Find(std::string_view name);
  /// Where new objects without a parent go.
  static Handle<Scene> Active();
  static void SetActive(Handle<Scene> scene);
  static std::vector<Handle<Scene>> All();
  /// The object stays when other scenes replace its own.
  static void Keep(SceneObject& root);

  static Handle<SceneObject> FindByTag(std::string_view tag);
  /// Active objects' components only, unless told otherwise.
  template <class T>
  static std::vector<Handle<T>> FindAll(
      SceneObject::Inactive inactive = SceneObject::Inactive::Skipped) {
    std::vector<Handle<T>> all;
    VisitAll(inactive, [&](SceneObject& object) {
      for (const Handle<T>& found : object.GetAll<T>()) all.push_back(found);
      return false;
    });
    return all;
  }
  template <class T>
  static Handle<T> FindFirst() {
    Handle<T> found;
    VisitAll(SceneObject::Inactive::Skipped,
             [&](SceneObject& object) { return bool(found = object.Get<T>()); });
    return found;
  }
  static void VisitAll(SceneObject::Inactive inactive,
                       const std::function<bool(SceneObject&)>& stop);

  /// The window loses or regains the player: every component hears of it in OnPause.
  static void SetPaused(bool paused);

  /// For the frame loop and for what destroys things.
  static void RunChanges();
  static void RemoveLater(SceneObject& object);
  static void RemoveLater(Component& component);
  static void RemoveDestroyed();
  /// Unloads everything at once, with all hooks.
  static void Close();

 private:
  static void LoadNow(const std::string& name, bool only);
  static void UnloadNow(Scene& scene);
  static void UnloadOthers();
};
