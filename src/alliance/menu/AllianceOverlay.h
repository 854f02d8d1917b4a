#pragma once

#include "ui/pages/GuiPageContent.h"

/// Lies over the pages of alliances. When the player joins one or leaves his own, it leads him to
/// the page that he needs now.
class AllianceOverlay : public GuiPageContent {
 protected:
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override;

 private:
  void LeadOn();
};
