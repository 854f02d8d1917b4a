#pragma once

#include <cstdint>
#include <vector>

#include "engine/objects/Property.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageContent.h"

enum class GuiPageIdentifier : std::int32_t;

/// Makes its list the overlays that are open, when its page is shown.
class ShowSpecificOverlaysOnly : public GuiPageContent {
 public:
  std::vector<GuiPageIdentifier> identifiers;
  /// Only while they are wanted.
  std::vector<GuiPageIdentifier> conditionalIdentifiers;
  Property<bool> showConditionalIdentifiers{this, true};

  void ToggleOverlays(bool on);

 protected:
  void OnShow(const GuiPageParameters&) override { ToggleOverlays(true); }
  void OnChanged(const void*) override {
    if (ParentPage().IsOpen()) ToggleOverlays(true);
  }
};
