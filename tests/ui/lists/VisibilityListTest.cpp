#include "lists/ListTest.h"
#include "ui/lists/ListView.h"
#include "ui/lists/VisibilityPageView.h"

namespace {

class PageHeroView : public HeroView {};
class PlainListView : public VisibilityListView<PageHeroView> {};
class PageListView : public VisibilityPageView<PageHeroView> {};
class CountedListView : public ListView<PageHeroView> {};
MEMBERS(PageHeroView)
MEMBERS(PlainListView)
MEMBERS(PageListView)
MEMBERS(CountedListView)

class VisibilityListTest : public ListTest {
 protected:
  VisibilityListTest() { WriteRow("row", "PageHeroView"); }
};

TEST_F(VisibilityListTest, HidesWhatIsNotNeededAndShowsItAgain) {
  auto& list = Open<PlainListView>("PlainListView");
  list.SetItems(Named("abcde"));
  const PageHeroView& last = list.Views()[4];
  list.SetItems(Named("fgh"));
  EXPECT_EQ(Texts(list), "fgh");
  EXPECT_EQ(last.Item(), nullptr);
  list.SetItems(Named("ijklm"));
  EXPECT_EQ(Texts(list), "ijklm");
  EXPECT_EQ(&list.Views()[4], &last);
  list.ForceRemoveAllExistingViews();
  EXPECT_EQ(Texts(list), "");
}

TEST_F(VisibilityListTest, TurnsPagesRoundAndRound) {
  auto& list = Open<PageListView>("PageListView", R"("maxItems": 3)");
  const Heroes heroes = Named("abcdefg");
  list.SetItems(heroes);
  EXPECT_EQ(list.NumPages, 3);
  std::string pages = Texts(list);
  for (int i = 0; i < 3; ++i) {
    list.NextPage();
    pages += " " + Texts(list);
  }
  list.PrevPage();
  EXPECT_EQ(pages + " " + Texts(list), "abc def g abc g");
  list.SetPageFromItem(heroes[4]);
  EXPECT_EQ(Texts(list), "def");
  EXPECT_EQ(list.PageIndex, 2);
  list.SetItems({});
  EXPECT_EQ(Texts(list), "");
  EXPECT_EQ(list.NumPages, 1);
}

TEST_F(VisibilityListTest, AListViewHasAsManyAsAskedFor) {
  auto& list = Open<CountedListView>("CountedListView", R"("Container": "list")");
  auto all = list.Populate(3);
  EXPECT_EQ(list.Populate(2), (std::vector{all[0], all[1]}));
  EXPECT_FALSE(all[2]);
  EXPECT_EQ(list.GetItemCount(), 2);
  EXPECT_EQ(list.Populate(0).size(), 0);
}

}  // namespace
