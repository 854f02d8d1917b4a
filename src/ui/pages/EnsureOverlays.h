#pragma once

#include <cstdint>
#include <vector>

#include "ui/pages/GuiPageContent.h"

enum class GuiPageIdentifier : std::int32_t;

/// Opens overlays with its page, and closes again those that were not open before.
class EnsureOverlays : public GuiPageContent {
 public:
  std::vector<GuiPageIdentifier> identifiers;

 protected:
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override;

 private:
  std::vector<GuiPageIdentifier> overlaysToHide_;
};
