#pragma once

#include <memory>
#include <string>

struct ContentBytes;
class Component;
class ContentValue;
class Scene;
class SceneObject;

/// Reads the text files that scenes and templates are written in. docs/architecture.md shows the
/// form. Any mistake throws a ContentError that names the file, the object's path and the field.
class SceneFile {
 public:
  /// Its objects are complete but not yet alive.
  static std::unique_ptr<Scene> LoadScene(std::string name, const ContentBytes& file);
  static std::unique_ptr<SceneObject> LoadTemplate(const ContentBytes& file);

  /// Lets widgets show what a component's "show" says. Whoever has binders sets it.
  using Show = void (*)(Component& component, const ContentValue& show);
  static constinit Show show;

 private:
  class Builder;
};
