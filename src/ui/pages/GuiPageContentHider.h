#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"

class UIElementIdentifier;

/// Lets the tutorial show only some of a page's elements. It stands on the page's root.
class GuiPageContentHider : public Component {
 public:
  std::vector<Handle<UIElementIdentifier>> uiElements;
  /// The opacity of hidden elements that have a canvas group; 0 deactivates them instead.
  float alphaFade = 0;

  void ShowAllElements();
  /// Hides the others.
  void ShowElements(const std::vector<std::string>& names);

 private:
  void SetElementVisibility(const UIElementIdentifier& element, bool visible) const;
};
