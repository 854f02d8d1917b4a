#pragma once

#include <map>

#include "engine/objects/SceneObject.h"

/// Gives things of a scene names by which code elsewhere finds them, as long as it is enabled.
class ObjectReferences : public Component {
 public:
  std::map<std::string, Handle<SceneObject>> references;

  /// Of several with one name that of whom was enabled first; missing where there is none.
  static Handle<SceneObject> FindReference(const std::string& name);
  template <class T>
  static Handle<T> FindReference(const std::string& name) {
    const Handle<SceneObject> object = FindReference(name);
    return object ? object->Get<T>() : Handle<T>();
  }

 protected:
  void OnEnable() override;
  void OnDisable() override;
};
