#pragma once

#include <filesystem>
#include <memory>

#include "engine/objects/Transform.h"

/// Reads the text files that scenes and templates are written in. docs/architecture.md shows the
/// form. Any mistake throws a ContentError that names the file, the object's path and the field.
class SceneFile {
 public:
  /// The scene's root objects, complete but not yet alive.
  static Transform::Children LoadScene(const std::filesystem::path& file);
  static std::unique_ptr<SceneObject> LoadTemplate(const std::filesystem::path& file);

 private:
  class Builder;
};
