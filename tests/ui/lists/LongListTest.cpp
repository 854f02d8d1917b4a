/*
 * Checks a list that gives views to just the rows near its window, by scrolling it, changing its
 * items and comparing what is in sight with what plain arithmetic predicts. Open writes a row
 * template and a page to the content folder, loads them and finds the list; after that a test
 * hands over numbered acrobats, scrolls, lets frames pass and reads the result through Seen. The
 * window is 300 units high and a plain row 100, so an offset translates directly into row numbers.
 * Row heights come from static settings of the view, which outlive a test, so whoever changes them
 * sets them back at its end.
 */
#include <set>

#include "engine/language/Random.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/LayoutElement.h"
#include "lists/ListTest.h"
#include "ui/lists/DynamicListViewPaginator.h"
#include "ui/scrolling/ScrollRectSelection.h"

namespace {

/// A row of 100 units; those of some acrobats are higher.
class HighAcrobatView : public AcrobatView {
 public:
  // Rows whose rank is a multiple of this are 150 high, which includes rank 0; with 3 these are 0,
  // 3, 6 and so on. Zero turns it off, and is tested first because it would otherwise be a
  // divisor.
  static inline int highEvery = 0;
  static inline float usual = 100;

  void Refresh() override {
    AcrobatView::Refresh();
    const bool isHigh = highEvery > 0 && Item() && Item()->rank % highEvery == 0;
    // The height depends on the item, so it is known only once a view has been refreshed with it.
    // The template's 100 is no more than a first guess.
    Object().Get<LayoutElement>()->preferredHeight = isHigh ? 150.0f : usual;
  }
};
class LongListView : public DynamicListView<HighAcrobatView> {};
MEMBERS(HighAcrobatView)
MEMBERS(LongListView)

/// Thousands of rows, seen through a window of 300 units.
class LongListTest : public ListTest {
 protected:
  // Hides the Open of ListTest. The layout text goes in as components of the "rows" object, so it
  // may name more than one component. A page that fails to load ends this method before the list
  // is found.
  void Open(const std::string& layout) {
    WriteContent("templates/row.json", R"({"name": "row", "rect": {"width": 100, "height": 100},
        "components": {"HighAcrobatView": {}, "LayoutElement": {"preferredHeight": 100}}})");
    WriteContent("scenes/page.json", R"({"objects": [{"name": "list", "rect": {"width": 300,
        "height": 300}, "components": {"ScrollView": {"content": "rows"},
        "LongListView": {"ViewPrefab": {"template": "row"}, "onlyVisible": true}},
      "children": [{"name": "rows", "rect": {"left": 0, "right": 0, "top": 0, "height": 0,
        "pivot": [0.5, 1]}, "components": {)" +
                                         layout + "}}]}]}");
    ASSERT_EQ(Load("page"), "");
    list = Scenes::FindFirst<LongListView>();
  }

  // From first up to but not including end. The rank equals the number in the name, so the list's
  // order by rank is the order of the numbers.
  static Acrobats Numbered(int first, int end) {
    Acrobats acrobats;
    for (int i = first; i < end; ++i) acrobats.push_back(New<Acrobat>(std::to_string(i), i));
    return acrobats;
  }
  // Written as Seen writes it, with a space after each number, so that the two can be compared as
  // they are.
  static std::string Numbers(int first, int end) {
    std::string numbers;
    for (int i = first; i < end; ++i) numbers += std::to_string(i) + " ";
    return numbers;
  }

  /// The names of the rows whose middle is in sight, in their order.
  std::string Seen() const {
    // Names come from the items and not from texts, since this row template has no Text. The
    // window reaches 150 to either side of the list's position, and a middle exactly on its edge
    // does not count.
    std::string seen;
    for (const HighAcrobatView& row : list->Views()) {
      const Vector3 middle = row.GetTransform().LocalToWorld().Point(
          Vector3(RectTransform::Of(row).LocalRect().Centre()));
      if (std::abs(middle.y - list->GetTransform().Position().y) < 150) {
        seen += row.Item()->name + " ";
      }
    }
    return seen;
  }
  /// Of the middle of a row, on the screen.
  float HeightOf(const Ref<Acrobat>& acrobat) const {
    const auto row =
        list->FindView([&](const AcrobatView& view) { return view.Item() == acrobat; });
    // An acrobat without a view gets a height far from any on the screen, so a comparison with its
    // former place fails instead of passing by chance.
    return row ? row->GetTransform()
                     .LocalToWorld()
                     .Point(Vector3(RectTransform::Of(*row).LocalRect().Centre()))
                     .y
               : 1e9f;
  }
  // Moves the rows themselves, as a drag would: a positive distance lifts them and brings later
  // rows into sight. The frame afterwards gives the list its turn to follow.
  void ScrollBy(float distance) {
    Transform& rows = *list->Container;
    rows.SetLocalPosition(rows.LocalPosition() + Vector3{0, distance, 0});
    Frames(1);
  }

  Handle<LongListView> list;
};

TEST_F(LongListTest, OnlyRowsInSightHaveViews) {
  Open(R"("VerticalLayout": {"fitHeight": true})");
  list->SetItems(Numbered(0, 10000));
  EXPECT_EQ(Seen(), "0 1 2 ");
  EXPECT_EQ(list->ListSize, 10000);
  EXPECT_EQ(list->scrollRect->content->Size().y, 1000000);
  std::set<const HighAcrobatView*> views;
  float at = 0;
  for (float step : {60.0f, 90.0f, 700.0f, 40000.0f, -60.0f, -700.0f, 90.0f}) {
    for (int i = 0; i < 10; ++i) {
      ScrollBy(step);
      at += step;
      // Row i has its middle at 100 * i + 50 - at, which must lie between 0 and 300. With at = 60
      // the first is 110 / 100 = 1 and the end 409 / 100 = 4, so rows 1, 2 and 3 are seen, with
      // middles at 90, 190 and 290.
      const int first = int(at + 50) / 100;
      ASSERT_EQ(Seen(), Numbers(first, int(at + 349) / 100)) << at;
      for (HighAcrobatView& view : list->Views()) views.insert(&view);
    }
  }
  // Collected over all seventy scrolls, so a small number means that the same few views are handed
  // from item to item, and not merely that few exist at a time.
  EXPECT_LT(views.size(), 8);
}

/// Whoever draws a row into sight can tap it at once.
TEST_F(LongListTest, WhatIsScrolledIntoSightIsNotNew) {
  Open(R"("VerticalLayout": {"fitHeight": true})");
  list->SetItems(Numbered(0, 100));
  Frames(1);
  for (const float distance : {50.0f, 100.0f, 1000.0f, -300.0f}) {
    ScrollBy(distance);
    for (const HighAcrobatView& row : list->Views()) {
      EXPECT_LT(row.Object().NewSince(), Clock::TouchTime()) << row.Item()->name;
    }
  }
}

TEST_F(LongListTest, ItemsChangeWhileItIsScrolled) {
  Open(R"("VerticalLayout": {"fitHeight": true})");
  list->SetItems(Numbered(0, 10000));
  ScrollBy(500000);
  EXPECT_EQ(Seen(), "5000 5001 5002 ");
  // The offset stays at 500000, which is still row 5000 of the list, but that row now holds number
  // 5010.
  list->SetItems(Numbered(10, 10000));  // ten have gone from the front
  EXPECT_EQ(Seen(), "5010 5011 5012 ");
  Acrobats acrobats = list->Items();
  // The list shares these acrobats, so their ranks change under it, and Refresh has to sort again.
  // The order is now 9999 down to 10, and row 5000 holds 9999 - 5000 = 4999.
  for (const Ref<Acrobat>& acrobat : acrobats) acrobat->rank = -acrobat->rank;
  list->Refresh();
  EXPECT_EQ(Seen(), "4999 4998 4997 ");
  // The old offset lies far past the end of so short a list. The last rows must be in sight at
  // once, before a frame has passed, and still be there after it: 17 18 19, then 0 1, then none.
  for (int count : {20, 2, 0}) {
    list->SetItems(Numbered(0, count));
    EXPECT_EQ(Seen(), Numbers(std::max(count - 3, 0), count));
    Frames(1);
    EXPECT_EQ(Seen(), Numbers(std::max(count - 3, 0), count));
  }
  list->SetItems(Numbered(0, 100));
  EXPECT_EQ(Seen(), "0 1 2 ");
}

TEST_F(LongListTest, StaysRightWhateverHappens) {
  Open(R"("VerticalLayout": {"fitHeight": true})");
  Acrobats acrobats;
  const float top = list->Container->LocalPosition().y;
  for (int i = 0; i < 300; ++i) {
    // A place may equal the count, which inserts at the end or erases an empty range. Rounds take
    // turns: one inserts, one erases, and one hands over the same items again.
    const int count = int(acrobats.size()), at = Random::Range(0, count + 1);
    const int some = Random::Range(0, 30);
    if (i % 3 == 0) {
      for (const Ref<Acrobat>& acrobat : Numbered(0, some * 2)) {
        acrobat->rank = Random::Range(0, 1000);
        acrobats.insert(acrobats.begin() + at, acrobat);
      }
    } else if (i % 3 == 1) {
      acrobats.erase(acrobats.begin() + at, acrobats.begin() + std::min(at + some, count));
    }
    list->SetItems(acrobats);
    ScrollBy(float(Random::Range(-1500, 2500)));
    Frames(30);  // it comes back from past its ends
    const float from = list->Container->LocalPosition().y - top;
    std::string expected;
    // Worked out anew from the offset alone. The names are read from the list's own items, because
    // those are sorted by rank while the vector here is in the order of insertion.
    for (std::size_t row = 0; row < acrobats.size(); ++row) {
      const float middle = float(row) * 100 + 50 - from;
      if (middle > 0 && middle < 300) expected += list->Items()[row]->name + " ";
    }
    ASSERT_EQ(Seen(), expected) << i;
  }
}

TEST_F(LongListTest, SoMayOneThatRunsSideways) {
  WriteContent("templates/row.json", R"({"name": "row", "rect": {"width": 100, "height": 100},
      "components": {"HighAcrobatView": {}, "LayoutElement": {"preferredWidth": 100}}})");
  WriteContent("scenes/page.json", R"({"objects": [{"name": "list", "rect": {"width": 300,
      "height": 300}, "components": {
        "ScrollView": {"content": "rows", "horizontal": true, "vertical": false},
        "LongListView": {"ViewPrefab": {"template": "row"}, "onlyVisible": true}},
    "children": [{"name": "rows", "rect": {"left": 0, "width": 0, "top": 0, "height": 100,
      "pivot": [0, 1]}, "components": {"HorizontalLayout": {"fitWidth": true}}}]}]})");
  ASSERT_EQ(Load("page"), "");
  list = Scenes::FindFirst<LongListView>();
  list->SetItems(Numbered(0, 10000));
  list->scrollRect->SetHorizontalPosition(1);
  Frames(1);
  const auto views = list->Views();
  const HighAcrobatView& last = views[views.size() - 1];
  EXPECT_EQ(last.Item()->name, "9999");
  // At the far end the last row covers the final 100 of the window's 300 units, so its middle is
  // 150 - 50 = 100 to the right of the window's centre.
  EXPECT_EQ(last.GetTransform().Position().x, list->GetTransform().Position().x + 100);
  EXPECT_LT(views.size(), 8);
}

TEST_F(LongListTest, AGridThatRunsSidewaysHasThemAll) {
  Open(R"("GridLayout": {"cellSize": [100, 100], "constraint": "FixedRows"})");
  list->scrollRect->vertical = false;
  list->SetItems(Numbered(0, 50));
  Frames(1);
  // All 50 have views here although onlyVisible is set.
  EXPECT_EQ(list->Views().size(), 50u);
}

TEST_F(LongListTest, ComesBackToWhereItWas) {
  Open(R"("VerticalLayout": {"fitHeight": true})");
  list->Object().SetActive(false);
  list->SetItems(Numbered(0, 1000));
  list->Object().SetActive(true);
  // Of 100000 units 99700 can be scrolled, so half is an offset of 49850. Rows 499 and 500 have
  // their middles at 100 and 200, while those of 498 and 501 fall exactly on the edges.
  list->scrollRect->SetVerticalPosition(0.5f);
  Frames(1);
  EXPECT_EQ(Seen(), "499 500 ");
  list->SaveScrollPosition();
  // The place is saved as a share and not as a distance: half of 199700 is 99850, where rows 999
  // and 1000 are.
  list->SetItems(Numbered(0, 2000));
  Frames(1);
  EXPECT_EQ(Seen(), "999 1000 ");
  // The saved place has been used up. The offset of 99850 is kept, lies past the new end at 99700,
  // and the list settles on its last rows instead of returning to the middle.
  list->SetItems(Numbered(0, 1000));
  Frames(30);
  EXPECT_EQ(Seen(), "997 998 999 ");
}

TEST_F(LongListTest, AnyItemComesIntoView) {
  HighAcrobatView::highEvery = 3;
  Open(R"("VerticalLayout": {"fitHeight": true})");
  list->SetItems(Numbered(0, 1000));
  const auto seen = [&] {
    // Scrolling to an item takes time; these frames let it arrive before anything is read.
    Frames(45);
    return Seen();
  };
  EXPECT_TRUE(list->ScrollTo([](const Ref<Acrobat>& acrobat) { return acrobat->name == "700"; }));
  EXPECT_EQ(seen(), "699 700 701 ");
  EXPECT_FALSE(list->ScrollTo([](const Ref<Acrobat>& acrobat) { return acrobat->name == "Ann"; }));
  auto& selection = list->Object().Add<ScrollRectSelection>();
  selection.Activate(100);
  EXPECT_EQ(seen(), "99 100 101 ");
  // The first view is a row just above the window, 98, which has a view without being seen.
  // Selecting it brings it to the middle, between 97 and 99.
  selection.Select(list->Views()[0].Object());
  EXPECT_EQ(seen(), "97 98 99 ");
  selection.Activate(1);
  EXPECT_EQ(seen(), "0 1 2 ");
  HighAcrobatView::highEvery = 0;
}

TEST_F(LongListTest, OpensAtItsEndAndStaysWhereThePlayerIs) {
  HighAcrobatView::highEvery = 3;
  Open(R"("VerticalLayout": {"fitHeight": true})");
  list->staysAtEnd = true;
  list->SetItems(Numbered(0, 10000));
  // Row 9999 is 150 high and 9998 is 100, which leaves 50 units for 9997; its middle lies on the
  // edge and does not count.
  EXPECT_EQ(Seen(), "9998 9999 ");
  const auto refreshes = [&] {
    int all = 0;
    for (const HighAcrobatView& row : list->Views()) all += row.refreshes;
    return all;
  };
  EXPECT_LT(refreshes(), 12) << "no others were shown before";
  list->SetItems(Numbered(0, 10002));
  Frames(1);
  EXPECT_EQ(Seen(), "9999 10000 10001 ");

  // He scrolls up, through rows that nobody has seen yet, while older and newer ones come.
  Acrobats acrobats = list->Items();
  ScrollBy(-1000);
  Ref<Acrobat> watched = list->Views()[2].Item();
  for (int i = 0; i < 200; ++i) {
    const float before = HeightOf(watched);
    const int shown = refreshes();
    // One more at the end in each round, now and then one at the front or one less near it. None
    // of this is in sight, so the watched row must neither move nor be refreshed.
    acrobats.push_back(New<Acrobat>("new", 20000 + i));
    if (i % 10 == 0) acrobats.insert(acrobats.begin(), New<Acrobat>("old", -i));
    if (i % 20 == 0) acrobats.erase(acrobats.begin() + 5);
    list->SetItems(acrobats);
    ASSERT_NEAR(HeightOf(watched), before, 0.5f) << i;
    ASSERT_EQ(refreshes(), shown) << "nothing new is in sight";
    ScrollBy(-30);
    ASSERT_NEAR(HeightOf(watched), before - 30, 0.5f) << i;
    // Another row is chosen after each scroll, since the watched one drifts down and would in time
    // lose its view.
    watched = list->Views()[2].Item();
  }
  list->scrollRect->SetVerticalPosition(0);
  Frames(3);
  acrobats.push_back(New<Acrobat>("last", 30000));
  // Back at the end, the list follows new items again, as it did before the player scrolled away.
  list->SetItems(acrobats);
  EXPECT_TRUE(Seen().ends_with("last "));
  HighAcrobatView::highEvery = 0;
}

// Nobody scrolls: the page is laid out, and the rows learn what they show.
TEST_F(LongListTest, StaysAtItsEndWhileRowsFindTheirSizes) {
  Open(R"("VerticalLayout": {"fitHeight": true})");
  list->staysAtEnd = true;
  // The items arrive while the window has no height, so the end has to be found again once it has
  // its 300 units, and once more when the rows grow from 70 to 130.
  RectTransform::Of(*list).sizeDelta = Vector2{300, 0};
  HighAcrobatView::usual = 70;
  list->SetItems(Numbered(0, 10));
  RectTransform::Of(*list).sizeDelta = Vector2{300, 300};
  Frames(2);
  HighAcrobatView::usual = 130;
  list->RefreshAllViews();
  Frames(2);
  EXPECT_TRUE(list->scrollRect->IsAtEnd());
  EXPECT_EQ(Seen(), "8 9 ");
  HighAcrobatView::usual = 100;
}

TEST_F(LongListTest, KeepsThePlaceOfWhoHasScrolled) {
  Open(R"("VerticalLayout": {"fitHeight": true})");
  list->keepsPlace = true;
  const Acrobats all = Numbered(-10, 100);
  // The acrobats from this number on; the first of all is -10, hence the 10 added to the index.
  const auto from = [&](int first) { return Acrobats(all.begin() + first + 10, all.end()); };
  list->SetItems(from(10));
  list->SetItems(from(0));  // others have come before them
  Frames(1);
  EXPECT_EQ(Seen(), "0 1 2 ") << "nobody has chosen a place yet";
  ScrollBy(2000);
  EXPECT_EQ(Seen(), "20 21 22 ");
  // Ten come in front. At an unchanged offset of 2000 the list would show 10 11 12, so the offset
  // has to grow by their height.
  list->SetItems(all);
  Frames(1);
  EXPECT_EQ(Seen(), "20 21 22 ");
}

TEST_F(LongListTest, RowsMayDifferInHeight) {
  HighAcrobatView::highEvery = 3;
  Open(R"("VerticalLayout": {"fitHeight": true, "spacing": 10})");
  list->SetItems(Numbered(0, 1000));
  auto walk = [&](float step) {
    std::vector<std::string> all;
    for (int i = 0; i < 200; ++i) {
      ScrollBy(step);
      all.push_back(Seen());
    }
    return all;
  };
  std::vector<std::string> down = walk(50), up = walk(-50);
  EXPECT_EQ(Seen(), "0 1 ");
  // Walking down records the offsets 50 to 10000, walking up 9950 to 0. Without the last of each,
  // both cover 50 to 9950 and must agree once one is reversed.
  down.pop_back();
  up.pop_back();
  std::reverse(up.begin(), up.end());
  EXPECT_EQ(down, up);
  HighAcrobatView::highEvery = 0;
}

TEST_F(LongListTest, SoMayAGrid) {
  Open(R"("GridLayout": {"fitHeight": true})");
  list->SetItems(Numbered(0, 10000));
  EXPECT_EQ(Seen(), Numbers(0, 9));
  ScrollBy(10000);
  EXPECT_EQ(Seen(), Numbers(300, 309));
  list->scrollRect->SetVerticalPosition(0);
  Frames(1);
  // Three in a row make 3334 rows, of which the last holds 9999 alone, so the last three rows
  // begin with 9993.
  EXPECT_EQ(Seen(), Numbers(9993, 10000));
  // Another width: two in a row.
  RectTransform::Of(*list).SetSize({200, 300});
  Frames(3);
  list->scrollRect->SetVerticalPosition(0);
  Frames(1);
  EXPECT_EQ(Seen(), Numbers(9994, 10000));
  // Two in a row make 5000 rows of 100 units.
  EXPECT_EQ(list->scrollRect->content->Size().y, 500000);
}

TEST_F(LongListTest, RowsMayBeDestroyedWhileItIsScrolled) {
  Open(R"("VerticalLayout": {"fitHeight": true})");
  list->SetItems(Numbered(0, 10000));
  for (int row : {0, 2}) {
    list->Views()[std::size_t(row)].Object().Destroy();
    ScrollBy(200);
    ScrollBy(300);
  }
  EXPECT_EQ(Seen(), "10 11 12 ");
  EXPECT_EQ(logged.size(), 0);
}

TEST_F(LongListTest, KnowsItsItemsByTheirPlace) {
  Open(
      R"("VerticalLayout": {"fitHeight": true}, "DynamicListViewPaginator": {"itemsPerPage": 100})");
  list->paginator = Scenes::FindFirst<DynamicListViewPaginator>();
  list->paginator->OnRefresh += {list.get(), &LongListView::Refresh};
  list->SetItems(Numbered(0, 1000));
  list->paginator->SetPage(1);
  // Pages count from 0 and a place counts within its page: place 5 of page 1 is 100 + 5. Place 100
  // is past the page, though the list has more items.
  EXPECT_EQ(std::any_cast<Ref<Acrobat>>(list->GetItem(5))->name, "105");
  EXPECT_FALSE(list->GetItem(100).has_value());
}

}  // namespace
