/*
 * Builds the research page as a row of columns, one for each tier up to the highest in use. OnShow
 * takes the category from the parameters, fills the bindings and calls CreateTree, which sorts the
 * definitions into tiers, lets FitTiers match the number of columns and hands each column its
 * nodes. An update of the entities runs CreateTree again and leaves category and scroll position
 * alone.
 */
#include <algorithm>

#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/widgets/ScrollView.h"
#include "enums/EntityCategories.h"
#include "enums/ResearchCategories.h"
#include "model/entities/EntityState.h"
#include "model/entities/ResearchTreeDialogParameters.h"
#include "ui/binding/BindingUtils.h"
#include "ui/pages/GuiPageContent.h"
#include "views/research/ResearchTreeTier.h"

namespace {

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

}  // namespace

MEMBERS(ResearchTreeDialog, treeGrid, tier, allianceResearch, resetHorizontalScrollOnNewCategory,
        resetVerticalScrollOnNewCategory, HeroResearch, CategoryDefintion, Labels)

// A node beyond them is a mistake in the server's data: the columns before it would take all
// memory.
static constexpr int kMostTiers = 100;

void ResearchTreeDialog::OnEnable() {
  ListenWhileOpen(EntityState::EntitiesUpdated, [this](const EntityState::List&) { CreateTree(); });
}

void ResearchTreeDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<ResearchTreeDialogParameters>();
  // category_ starts as None, so the first real category counts as new too. Without parameters of
  // this type the last category stays in place.
  if (shown && shown->Category != category_) {
    category_ = shown->Category;
    // Put off to the end of the frame, because CreateTree below still changes the columns that the
    // scroll position is relative to.
    CoroutineUtils::OnFrameEnd({this, &ResearchTreeDialog::ResetScroll});
  }
  const Ref<ResearchCategoryDefinition> definition = GameDefinitions::ResearchCategories[category_];
  HeroResearch = definition && definition->heroResearch;
  CategoryDefintion = definition;
  // Cells for which the new definition has no label would otherwise keep the text of the previous
  // category.
  BindingUtils::ClearValues(Labels);
  if (definition) BindingUtils::PopulateStrings(Labels, definition->Labels);
  CreateTree();
}

void ResearchTreeDialog::ResetScroll() {
  const Handle<ScrollView> scroll = treeGrid ? treeGrid->GetInParents<ScrollView>() : nullptr;
  if (!scroll) return;
  Vector2 place = scroll->NormalisedPosition();
  // The beginning is 0 across but 1 upwards; an axis whose flag is off keeps its place.
  if (resetHorizontalScrollOnNewCategory) place.x = 0;
  if (resetVerticalScrollOnNewCategory) place.y = 1;
  scroll->SetNormalisedPosition(place);
}

void ResearchTreeDialog::CreateTree() {
  std::vector<std::vector<Ref<Entity>>> nodes;
  for (const auto& [type, definition] : GameDefinitions::Entities) {
    const bool belongs = allianceResearch
                             ? definition->category == EntityCategories::AllianceResearch
                             : definition->category == EntityCategories::ResearchTree &&
                                   definition->researchCategory == category_;
    if (!belongs || definition->tier < 1 || definition->tier > kMostTiers) continue;
    // Tiers count from 1, indices from 0. With nodes on tiers 1 and 3 only, the vector grows to
    // three and the second column stays empty, so the third keeps its place.
    if (nodes.size() < std::size_t(definition->tier)) nodes.resize(std::size_t(definition->tier));
    const Ref<Entity> known = EntityState::Instance->EntitiesByType[type];
    nodes[std::size_t(definition->tier) - 1].push_back(known ? known : New<Entity>(type, 0));
  }
  // Must come before the loop, which indexes tiers_ by the size of nodes.
  FitTiers(int(nodes.size()));
  for (std::size_t i = 0; i < nodes.size(); ++i) tiers_[i]->SetNodes(nodes[i]);
}

// Reuses the columns there are: going from 5 to 3 destroys the last two, going from 3 to 5 clones
// the template twice under treeGrid.
void ResearchTreeDialog::FitTiers(int count) {
  while (int(tiers_.size()) > count) {
    tiers_.back()->Object().Destroy();
    tiers_.pop_back();
  }
  while (int(tiers_.size()) < count) {
    SceneObject& made = SceneObject::Clone(tier->Object(), treeGrid->GetTransform());
    tiers_.push_back(made.Get<ResearchTreeTier>());
  }
}
