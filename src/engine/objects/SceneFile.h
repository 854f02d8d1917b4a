#pragma once

#include <memory>

#include "engine/objects/Transform.h"

struct ContentBytes;

/// Reads the text files that scenes and templates are written in. docs/architecture.md shows the
/// form. Any mistake throws a ContentError that names the file, the object's path and the field.
class SceneFile {
 public:
  /// The scene's root objects, complete but not yet alive.
  static Transform::Children LoadScene(const ContentBytes& file);
  static std::unique_ptr<SceneObject> LoadTemplate(const ContentBytes& file);

 private:
  class Builder;
};
