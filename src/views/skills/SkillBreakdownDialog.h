#pragma once

#include "ui/pages/GuiPageContent.h"

class EntityDefinitionUpgradeListView;

/// Lists what the levels of a monster's skill give, beside the EntityBreakdownDialog.
class SkillBreakdownDialog : public GuiPageContent {
 public:
  Handle<EntityDefinitionUpgradeListView> levels;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
