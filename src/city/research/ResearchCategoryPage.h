#pragma once

#include "city/research/ResearchCategoryView.h"
#include "ui/pages/GuiPageContent.h"

/// The fields of research: those of the city, or those of the player's hero.
class ResearchCategoryPage : public GuiPageContent {
 public:
  bool hero = false;
  Bindable<std::vector<Ref<ResearchCategoryDefinition>>> ResearchCategoryDefinitions;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
};
