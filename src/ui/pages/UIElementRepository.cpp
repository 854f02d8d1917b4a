#include "ui/pages/UIElementRepository.h"

#include <vector>

#include "engine/language/Dictionary.h"

Global<Event<const std::string&>> UIElementRepository::_repositoryUpdated;

namespace {
using Elements = std::vector<Handle<SceneObject>>;  // the latest last
Global<Dictionary<std::string, Elements>> named;
}  // namespace

Handle<SceneObject> UIElementRepository::GetNamedElement(std::string_view name) {
  Elements* elements = named.Find(name);
  if (!elements) return {};
  std::erase(*elements, nullptr);
  return elements->empty() ? Handle<SceneObject>() : elements->back();
}

void UIElementRepository::AddElement(const std::string& name, SceneObject& element) {
  _repositoryUpdated(name);
  RemoveElement(name, element);
  named[name].push_back(element);
}

void UIElementRepository::RemoveElement(std::string_view name, const SceneObject& element) {
  if (Elements* elements = named.Find(name)) std::erase(*elements, &element);
}
