/*
 * Each time the page is shown, it picks the research categories whose hero flag equals its own,
 * sorts them and publishes them to the template in a single assignment.
 */
#include "city/research/ResearchCategoryPage.h"

#include "definitions/GameDefinitions.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "enums/ResearchCategories.h"

MEMBERS(ResearchCategoryPage, hero, ResearchCategoryDefinitions)

void ResearchCategoryPage::OnShow(const GuiPageParameters& /*parameters*/) {
  std::vector<Ref<ResearchCategoryDefinition>> shown;
  for (const auto& [type, category] : GameDefinitions::ResearchCategories) {
    if (type != ResearchCategories::None && category->heroResearch == hero) {
      shown.push_back(category);
    }
  }
  // Categories with the same sortOrder keep the order of the definitions.
  StableSort(shown, [](const auto& a, const auto& b) { return a->sortOrder < b->sortOrder; });
  ResearchCategoryDefinitions = shown;
}
