#pragma once

#include "engine/content/Asset.h"
#include "engine/objects/SceneObject.h"

/// A tree of objects that lies in no scene and runs no hooks, to be cloned. Fields written to it
/// show in later clones.
class Template : public Asset {
 public:
  explicit Template(std::unique_ptr<SceneObject> root) : root_(std::move(root)) {}

  SceneObject& Root() const { return *root_; }
  /// Scenes refer to the objects in it.
  bool InUse() const override { return true; }

 private:
  std::unique_ptr<SceneObject> root_;
};
