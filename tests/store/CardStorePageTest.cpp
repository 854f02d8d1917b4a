// The store that buttons lead to which sell one kind of thing.
#include "store/CardStorePage.h"

#include "session/SessionTest.h"
#include "views/store/StoreBundleView.h"

namespace {

class CardStorePageTest : public SessionTest {
 protected:
  /// The products and prices of what is shown, in order.
  std::vector<int> Costs() {
    std::vector<int> costs;
    for (const auto& bundle : The<StoreBundleListView>("bundles").Items()) {
      costs.push_back(int(bundle->SortingCost()));
    }
    return costs;
  }
};

TEST_F(CardStorePageTest, TheWayBackLeadsToTheTabThatWasLeft) {
  Start();
  ASSERT_TRUE(EntersGame());
  TapOnceThere("gold/buy_gold");
  ASSERT_TRUE(Reaches(Page::s_dialog_general_store));
  EXPECT_THAT(Costs(), testing::ElementsAre(100, 550, 1200)) << "the cheapest first";
  TapOnceThere("cards_tab");
  EXPECT_THAT(Costs(), testing::ElementsAre(50, 100, 300));

  MenuSystem::MoveToPage({Page::s_menu_card_inventory_page});
  ASSERT_TRUE(Reaches(Page::s_menu_card_inventory_page));
  MenuSystem::MoveToPreviousPage();
  ASSERT_TRUE(Reaches(Page::s_dialog_general_store));
  EXPECT_THAT(Costs(), testing::ElementsAre(50, 100, 300));
  TapOnceThere("close");
  EXPECT_TRUE(Reaches(Page::s_menu_city_map));
}

}  // namespace
