/*
 * Keeps an object's entry in UIElementRepository in step with its id, from enabling through
 * renaming to destruction.
 */
#include "ui/pages/UIElementIdentifier.h"

#include "engine/objects/Members.h"
#include "ui/pages/UIElementRepository.h"

MEMBERS(UIElementIdentifier, id, SetID)

void UIElementIdentifier::SetID(const std::string& identifier) {
  if (identifier.empty()) return;
  // Must come before id changes, or the object would stay listed under its old name.
  UIElementRepository::RemoveElement(id, Object());
  id = identifier;
  UIElementRepository::AddElement(id, Object());
}

void UIElementIdentifier::OnEnable() {
  if (!id.empty()) UIElementRepository::AddElement(id, Object());
}

void UIElementIdentifier::OnDestroy() { UIElementRepository::RemoveElement(id, Object()); }
