#pragma once

#include "enums/ResearchCategories.h"
#include "ui/binding/BindingUtils.h"
#include "ui/pages/GuiPageContent.h"
#include "views/research/ResearchTreeTier.h"

class ScrollView;

/// Draws the research of one category, or of the alliance, as a tree that grows to the right.
class ResearchTreeDialog : public GuiPageContent {
 public:
  Handle<SceneObject> treeGrid;   ///< of the columns, in a scroll view
  Handle<ResearchTreeTier> tier;  ///< the template of one
  bool allianceResearch = false;
  // Another category is shown from its beginning on.
  bool resetHorizontalScrollOnNewCategory = false, resetVerticalScrollOnNewCategory = false;

  Bindable<bool> HeroResearch;
  Bindable<Ref<ResearchCategoryDefinition>> CategoryDefintion;
  LabelCells Labels;  // of the category

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  void CreateTree();
  void FitTiers(int count);
  void ResetScroll();

  ResearchCategories category_ = ResearchCategories::None;
  std::vector<Handle<ResearchTreeTier>> tiers_;
};
