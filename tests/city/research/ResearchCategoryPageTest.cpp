/*
 * Pushes research categories with sort orders that run against their stored order, opens their
 * page and checks that the views of the list stand in ascending sort order.
 */
#include "city/research/ResearchCategoryPage.h"

#include "city/ground/CityTest.h"
#include "city/research/ResearchCategoryView.h"
#include "definitions/GameDefinitions.h"
#include "protocol/Definitions.h"

namespace {

TEST_F(CityTest, FieldsOfResearchStandInTheServersOrder) {
  Server::UpdateGameDefinitions definitions;
  // Counts down from 99, so a list that merely kept the stored order would fail.
  int order = 100;
  for (const auto& [type, field] : GameDefinitions::ResearchCategories) {
    definitions.researchCategories.push_back({.type = type, .sortOrder = --order});
  }
  server.Push(definitions);
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_research_categories});
  using List = DynamicListView<ResearchCategoryView>;
  const auto lists = [] { return Scenes::FindAll<List>(SceneObject::Inactive::Skipped); };
  // A single item would be sorted whatever the page does.
  ASSERT_TRUE(Until([&] { return !lists().empty() && lists().front()->Items().size() > 1; }));
  std::vector<int> orders;
  for (const auto& view : lists().front()->SortedViews()) orders.push_back(view.Item()->sortOrder);
  EXPECT_TRUE(std::ranges::is_sorted(orders)) << testing::PrintToString(orders);
}

}  // namespace
