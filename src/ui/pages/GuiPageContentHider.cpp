/*
 * Shows or hides a page's elements by their id. Both public calls walk the whole list and leave it
 * to SetElementVisibility whether an element fades or is deactivated.
 */
#include "ui/pages/GuiPageContentHider.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/CanvasGroup.h"
#include "ui/pages/UIElementIdentifier.h"

MEMBERS(GuiPageContentHider, uiElements, alphaFade, ShowAllElements)

void GuiPageContentHider::ShowAllElements() {
  for (const auto& element : uiElements) {
    if (element) SetElementVisibility(*element, true);
  }
}

void GuiPageContentHider::ShowElements(const std::vector<std::string>& names) {
  for (const auto& element : uiElements) {
    if (!element) continue;
    // Listed elements are shown again as well, so no ShowAllElements is needed between two calls.
    // An empty list hides all.
    const bool listed = std::find(names.begin(), names.end(), element->id) != names.end();
    SetElementVisibility(*element, listed);
  }
}

void GuiPageContentHider::SetElementVisibility(const UIElementIdentifier& element,
                                               bool visible) const {
  Handle<CanvasGroup> group = element.Object().Get<CanvasGroup>();
  // With alphaFade 0.3, a hidden element that has a group stays active at opacity 0.3.
  if (alphaFade != 0 && group) {
    group->opacity = visible ? 1 : alphaFade;
  } else {
    element.Object().SetActive(visible);
  }
}
