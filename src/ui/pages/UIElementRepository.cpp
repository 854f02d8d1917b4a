/*
 * Keeps a list of objects for each name, in the order in which they were added, and picks the best
 * one when asked. AddElement and RemoveElement maintain the lists, and GetNamedElement drops dead
 * entries before it searches them with CanBeTouched.
 */
#include "ui/pages/UIElementRepository.h"

#include <algorithm>
#include <vector>

#include "core/scenes/TransformUtils.h"
#include "engine/language/Dictionary.h"
#include "engine/objects/RectTransform.h"
#include "engine/widgets/ScreenRay.h"
#include "engine/widgets/Selectable.h"
#include "engine/world/Screen.h"

Global<Event<const std::string&>> UIElementRepository::_repositoryUpdated;

namespace {
using Elements = std::vector<Handle<SceneObject>>;  // the latest last
Global<Dictionary<std::string, Elements>> named;
}  // namespace

Handle<SceneObject> UIElementRepository::GetNamedElement(std::string_view name) {
  Elements* elements = named.Find(name);
  if (!elements) return {};
  // Entries that have become null must go first, since the search below dereferences each one it
  // meets.
  std::erase(*elements, nullptr);
  if (elements->empty()) return {};
  // The search runs from the back: of A, B and C, where only A and B can be touched, it finds B.
  // Where none can, C is returned.
  const auto latest = std::find_if(elements->rbegin(), elements->rend(),
                                   [](const auto& element) { return CanBeTouched(*element); });
  return latest == elements->rend() ? elements->back() : *latest;
}

bool UIElementRepository::CanBeTouched(const SceneObject& element) {
  const Handle<Selectable> control = element.Get<Selectable>();
  if (!element.ActiveInHierarchy() || (control && !control->CanBeUsed())) return false;
  const Vector2 middle = TransformUtils::CalculateScreenRect(element.GetTransform()).Centre();
  if (!Rect::Between({}, Screen::size).Contains(middle)) return false;
  // Each mask on the way up, the element's own included, has to contain the middle: what is
  // scrolled out of its list may still lie within the screen.
  for (const Transform* at = &element.GetTransform(); at; at = at->Parent().get()) {
    const RectTransform* rect = at->AsRect();
    if (rect && rect->roles.mask && !ScreenRay(middle, *rect).Hits(*rect)) return false;
  }
  return true;
}

void UIElementRepository::AddElement(const std::string& name, SceneObject& element) {
  // Raised before the list changes, so a listener that looks the name up at once still gets the
  // old result.
  _repositoryUpdated(name);
  // Keeps an object from being listed twice, and moves one that is enabled again to the end.
  RemoveElement(name, element);
  named[name].push_back(element);
}

void UIElementRepository::RemoveElement(std::string_view name, const SceneObject& element) {
  if (Elements* elements = named.Find(name)) std::erase(*elements, &element);
}
