/*
 * Turns one research category and the player's entities into the values that a template binds to.
 * The category comes with the list item, or from the view's own field if that is set. Refresh
 * derives all values from it, and runs again when entities are updated or the dialogs have closed.
 * OpenResearchTree passes on the Category that Refresh has set last.
 */
#include "city/research/ResearchCategoryView.h"

#include "definitions/GameDefinitions.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ResearchCategories.h"
#include "enums/Resources.h"
#include "model/entities/EntityState.h"
#include "model/entities/ResearchTreeDialogParameters.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(ResearchCategoryView, category, Category, HeroResearch, ResearchAvailablePrerequisitesMet,
        MainPrerequisite, IsMaxedOut, AssignedPoints, OpenResearchTree)
LIST(ResearchCategoryListView, ResearchCategoryView)

void ResearchCategoryView::OnEnable() {
  if (category != ResearchCategories{}) SetItem(GameDefinitions::ResearchCategories[category]);
  ItemView::OnEnable();
  Listen(EntityState::EntitiesUpdated, &ResearchCategoryView::Refresh);
  Listen(DialogSystem::OnSystemClosed, &ResearchCategoryView::Refresh);  // much happens in dialogs
}

void ResearchCategoryView::Refresh() {
  ItemView::Refresh();
  const Ref<ResearchCategoryDefinition> shown = Item();
  if (!shown) return;
  Category = shown->type;
  HeroResearch = shown->heroResearch;
  const std::vector<Prerequisite>& needed = shown->ResearchAvailablePrerequisites;
  ResearchAvailablePrerequisitesMet = EntityState::PrerequisitesMet(needed, false, false);
  // Adding 1 to begin() of an empty list would be out of range, so the copy then has no elements.
  MainPrerequisite = std::vector(needed.begin(), needed.begin() + (needed.empty() ? 0 : 1));
  IsMaxedOut = EntityState::Instance->IsResearchMaxedOut(shown->type);
  AssignedPoints = shown->heroResearch ? GetAssignedPoints() : 0;
  PopulateImages(shown->Images);
  PopulateLabels(shown->Labels);
}

// Sums the hero points of the levels reached: at Level 3 the costs of levels 1, 2 and 3 count,
// those of level 4 do not. Item() must not be null here, which Refresh has checked.
int ResearchCategoryView::GetAssignedPoints() const {
  int points = 0;
  for (const Ref<Entity>& entity : EntityState::Instance->Entities) {
    if (entity->Definition()->researchCategory != Item()->type) continue;
    for (const Ref<EntityUpgradeDefinition>& level : entity->UpgradeDefinitions()) {
      const bool isReached = level->level >= 1 && level->level <= entity->Level;
      if (isReached) points += level->GetResourceCosts()[Resources::HeroPoints];
    }
  }
  return points;
}

void ResearchCategoryView::OpenResearchTree() {
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_research_tree, ResearchTreeDialogParameters{Category}});
}
