#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// Lies over the pages of alliances. When the player joins one or leaves his own, it leads him to
/// the page that he needs now.
class AllianceOverlay : public GuiPageContent {
 public:
  Bindable<bool> IsInAnAlliance;

 protected:
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override;
  void OnReset(const GuiPageParameters&) override { UpdateAllianceInfo(); }

 private:
  void LeadOn();
  void UpdateAllianceInfo();
};
