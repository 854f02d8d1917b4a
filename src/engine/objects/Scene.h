#pragma once

#include <string>

#include "engine/objects/Transform.h"

/// A set of objects that are loaded and unloaded together.
class Scene : public Trackable {
 public:
  explicit Scene(std::string name) : name(std::move(name)) {}

  const std::string name;

  const Transform::Children& Roots() const { return roots_; }

 private:
  friend class Scenes;
  friend class SceneFile;
  friend class SceneObject;
  friend class Transform;

  Transform::Children roots_;
};
