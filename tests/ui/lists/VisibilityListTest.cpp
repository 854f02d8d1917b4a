/*
 * Follows rows through three kinds of list: one that hides spare views and keeps them for later,
 * one that shows its items page by page, and one that makes as many views as asked for. Each test
 * opens a page with one list, hands it items and reads the texts of the active rows. The views of
 * most tests compare as equal, so their items stay in the order given.
 */
#include "lists/ListTest.h"
#include "ui/lists/ListView.h"
#include "ui/lists/VisibilityPageView.h"

namespace {

class PagedAcrobatView : public AcrobatView {};
/// These have an order of their own.
class RankedAcrobatView : public AcrobatView {
 public:
  // Highest rank first, the reverse of the acrobats' own order. Both views must hold an item;
  // hidden ones hold none and so have to be left out of the sorting.
  int CompareTo(const RankedAcrobatView* other) const { return other->Item()->rank - Item()->rank; }
};
class HidingRankedListView : public VisibilityListView<RankedAcrobatView> {};
class HidingListView : public VisibilityListView<PagedAcrobatView> {};
class TurningListView : public VisibilityPageView<PagedAcrobatView> {};
class CountedAcrobatListView : public ListView<PagedAcrobatView> {};
MEMBERS(PagedAcrobatView)
MEMBERS(RankedAcrobatView)
MEMBERS(HidingRankedListView)
MEMBERS(HidingListView)
MEMBERS(TurningListView)
MEMBERS(CountedAcrobatListView)

class VisibilityListTest : public ListTest {
 protected:
  // Replaces the row template that the base class has just written, as the lists here need another
  // view on it.
  VisibilityListTest() { WriteRow("row", "PagedAcrobatView"); }
};

TEST_F(VisibilityListTest, HidesWhatIsNotNeededAndShowsItAgain) {
  auto& list = Open<HidingListView>("HidingListView");
  list.SetItems(Named("abcde"));
  const PagedAcrobatView& last = list.Views()[4];
  list.SetItems(Named("fgh"));
  EXPECT_EQ(Texts(list), "fgh");
  EXPECT_EQ(last.Item(), nullptr);
  list.SetItems(Named("ijklm"));
  EXPECT_EQ(Texts(list), "ijklm");
  // The very view that was hidden with the fourth and fifth rows is used again, not a new one.
  EXPECT_EQ(&list.Views()[4], &last);
  list.ForceRemoveAllExistingViews();
  EXPECT_EQ(Texts(list), "");
}

TEST_F(VisibilityListTest, SortsOnlyTheViewsThatItShows) {
  WriteRow("row", "RankedAcrobatView");
  auto& list = Open<HidingRankedListView>("HidingRankedListView");
  const Acrobats acrobats{New<Acrobat>("a", 1), New<Acrobat>("b", 2), New<Acrobat>("c", 3),
                          New<Acrobat>("d", 4)};
  list.SetItems(acrobats);
  EXPECT_EQ(Texts(list), "dcba");
  list.SetItems({acrobats[1], acrobats[2]});
  EXPECT_EQ(Texts(list), "cb");
  // Places follow what is shown: the order is c, b, so place 1 is b, although c came second in
  // what was set.
  EXPECT_EQ(std::any_cast<Ref<Acrobat>>(list.GetItem(1)), acrobats[1]);
  list.SetItems(acrobats);
  EXPECT_EQ(Texts(list), "dcba");
}

TEST_F(VisibilityListTest, TurnsPagesRoundAndRound) {
  auto& list = Open<TurningListView>("TurningListView", R"("maxItems": 3)");
  const Acrobats acrobats = Named("abcdefg");
  list.SetItems(acrobats);
  EXPECT_EQ(list.NumPages, 3);
  std::string pages = Texts(list);
  for (int i = 0; i < 3; ++i) {
    list.NextPage();
    pages += " " + Texts(list);
  }
  list.PrevPage();
  // Seven items by three make the pages abc, def and g. The third step goes round to the first
  // page, and the step back from there goes round to the last.
  EXPECT_EQ(pages + " " + Texts(list), "abc def g abc g");
  list.SetPageFromItem(acrobats[4]);
  EXPECT_EQ(Texts(list), "def");
  // Pages count from 1 here.
  EXPECT_EQ(list.PageIndex, 2);
  list.SetItems(acrobats);
  EXPECT_EQ(Texts(list), "def") << "the same ones again";
  // Equal names on new acrobats are other items, so the list returns to its first page.
  list.SetItems(Named("abcdefg"));
  EXPECT_EQ(Texts(list), "abc");
  list.SetItems({});
  EXPECT_EQ(Texts(list), "");
  EXPECT_EQ(list.NumPages, 1);
  list.maxItems = 0;  // one on each page
  list.SetItems(acrobats);
  list.SetPageFromItem(acrobats[4]);
  EXPECT_EQ(Texts(list), "a");
}

TEST_F(VisibilityListTest, AListViewHasAsManyAsAskedFor) {
  auto& list = Open<CountedAcrobatListView>("CountedAcrobatListView", R"("Container": "list")");
  auto all = list.Populate(3);
  EXPECT_EQ(list.Populate(2), (std::vector{all[0], all[1]}));
  // The third view is gone at once, without waiting for a frame, while the first two are the same
  // as before.
  EXPECT_FALSE(all[2]);
  EXPECT_EQ(list.GetItemCount(), 2);
  EXPECT_EQ(list.Populate(0).size(), 0);
}

}  // namespace
