/*
 * Checks how a list turns items into rows: it filters, sorts and limits them, reuses the views it
 * has, and adds or removes the rest, at once or staggered over frames. Open loads a page with the
 * list, SetItems gives it acrobats with one-letter names, and Texts joins the rows shown, so that
 * rows can be compared as short strings. Several tests change the list from inside a row's or a
 * listener's callback, where the last SetItems has to win. Tests that open several pages unload
 * each and let a frame pass before the next.
 */
#include "ui/lists/DynamicListView.h"

#include "engine/language/Random.h"
#include "engine/platform/Clock.h"
#include "lists/ListTest.h"
#include "ui/binding/SimpleBinder.h"
#include "ui/lists/DynamicListViewPaginator.h"

namespace {

struct Juggler : Acrobat {
  using Acrobat::Acrobat;
};
class JugglerView : public AcrobatView {
 public:
  // The type has to match exactly: a Clown derives from Juggler and still gets the plain row in
  // the test of templates.
  const std::type_info& ItemType() const override { return typeid(Juggler); }
};

/// Compares two of its kind, and not itself with another.
struct Horse {
  static int Compare(const Horse& a, const Horse& b) { return a.speed - b.speed; }
  int speed = 0;
};
class HorseView : public ItemView<Ref<Horse>> {};
class HorseListView : public DynamicListView<HorseView> {};

/// The server makes it anew whenever it rings.
struct Bell {
  // Tells bells apart: a new object with the same id is the same item to its row, even if its
  // rings differ.
  std::string id;
  int rings = 0;
};
class BellView : public ItemView<Ref<Bell>> {};
class BellListView : public DynamicListView<BellView> {};

/// Shows an acrobat outside the list.
class DetailView : public ItemView<Ref<Acrobat>> {};

class AcrobatListView : public DynamicListView<AcrobatView> {
 public:
  std::string processed;

 protected:
  // An item left out takes no index either, so axbc is processed as 0a1b2c.
  bool IncludeItem(const Ref<Acrobat>& acrobat) override { return acrobat->name != "x"; }
  void ProcessView(AcrobatView& view, int index) override {
    processed += std::to_string(index) + view.Item()->name;
  }
};

/// Fills a list as soon as it exists itself.
class Ringmaster : public Component {
 public:
  Handle<AcrobatListView> list;

 protected:
  // May run before any hook of the list, so SetItems cannot count on the list having been set up.
  void OnCreate() override { list->SetItems({New<Acrobat>("a"), New<Acrobat>("b")}); }
};

/// A model that binders read.
class Circus : public Component {
 public:
  Bindable<std::vector<Ref<Acrobat>>> Acrobats;
};
// Makes classes and fields reachable by name from scene files: Ringmaster's list is set there, and
// a binder reads Circus.Acrobats.
MEMBERS(AcrobatView)
MEMBERS(JugglerView)
MEMBERS(HorseView)
MEMBERS(HorseListView)
MEMBERS(BellView)
MEMBERS(BellListView)
MEMBERS(DetailView)
MEMBERS(AcrobatListView)
MEMBERS(Ringmaster, list)
MEMBERS(Circus, Acrobats)

class DynamicListViewTest : public ListTest {
 protected:
  // The settings are fields of the list component; the others are whole components beside it and
  // end with a comma because more entries follow.
  AcrobatListView& Open(const std::string& settings = "", const std::string& others = "") {
    return ListTest::Open<AcrobatListView>("AcrobatListView", settings, others);
  }
};

TEST_F(DynamicListViewTest, ViewsStayAndGetOtherItems) {
  AcrobatListView& list = Open();
  list.SetItems(Named("axbc"));
  EXPECT_EQ(Texts(list), "abc");
  EXPECT_EQ(list.processed, "0a1b2c");
  const AcrobatView *first = &list.Views()[0], *last = &list.Views()[2];
  EXPECT_EQ(first->refreshes, 1);
  list.SetItems(Named("de"));
  EXPECT_EQ(Texts(list), "de");
  EXPECT_EQ(&list.Views()[0], first);
  EXPECT_TRUE(last->Destroyed());
  EXPECT_EQ(list.Container->ChildCount(), 2);
  list.SetItems(list.Items());
  // The view was activated in each of the three calls but refreshed only for a and d, as the last
  // call gave it d again.
  EXPECT_EQ(first->refreshes, 2);
  EXPECT_EQ(first->activations, 3);
  list.SetItems({});
  EXPECT_EQ(Texts(list), "");
  EXPECT_TRUE(list.Empty);
}

TEST_F(DynamicListViewTest, ARowIsNewWithAnotherItemAndNotWithNewsOfTheSame) {
  WriteRow("row", "BellView");
  BellListView& list = ListTest::Open<BellListView>("BellListView");
  list.SetItems({New<Bell>("a", 1)});
  const SceneObject& row = list.Views()[0].Object();
  // Lets time pass, for otherwise an untouched row could be as new as the present moment.
  Frames(2);
  list.SetItems({New<Bell>("a", 2)});
  EXPECT_LT(row.NewSince(), Clock::TouchTime());
  list.SetItems({New<Bell>("b", 2)});
  EXPECT_EQ(row.NewSince(), Clock::TouchTime());
}

TEST_F(DynamicListViewTest, ShowsAsManyAsItMay) {
  WriteContent("templates/more.json", R"({"name": "more", "rect": {}, "components": {
      "Text": {"text": "+"}}})");
  // Each list first holds five rows, so a case also has to remove or reuse views. The overflow
  // object takes one of the three places, which leaves room for a and b. Bookends repeat the last
  // item in front and the first one at the end: abc becomes c, abc, a.
  const struct {
    std::string settings, items, texts;
    bool overflowing;
  } cases[] = {
      {R"("maxItems": 3)", "abc", "abc", false},
      {R"("maxItems": 3)", "abcd", "abc", true},
      {R"("maxItems": 3, "overflowPrefab": {"template": "more"})", "abcd", "ab+", true},
      {R"("maxItems": 3, "overflowPrefab": {"template": "more"}, "overflowObjectFirst": true)",
       "abcd", "+ab", true},
      {R"("invertOrder": true)", "abc", "cba", false},
      {R"("addBookends": true)", "abc", "cabca", false},
      {R"("addBookends": true, "shouldPoolObjects": true)", "abc", "cabca", false},
      {R"("addBookends": true)", "", "", false},
  };
  for (const auto& [settings, items, texts, overflowing] : cases) {
    SCOPED_TRACE(settings + " " + items);
    AcrobatListView& list = Open(settings);
    list.SetItems(Named("stuvw"));
    list.SetItems(Named(items));
    EXPECT_EQ(Texts(list), texts);
    EXPECT_EQ(list.Overflowing, overflowing);
    EXPECT_EQ(list.Empty, items.empty());
    list.SetItems(Named("y"));
    EXPECT_EQ(Texts(list), list.addBookends ? "yyy" : "y");
    Scenes::Unload("page");
    Frames(1);
  }
}

TEST_F(DynamicListViewTest, SortsItemsThatHaveAnOrder) {
  AcrobatListView& list = Open();
  const Acrobats acrobats{New<Acrobat>("a", 3), New<Acrobat>("b", 1), New<Acrobat>("c", 3),
                          New<Acrobat>("d", 2)};
  list.SetItems(acrobats);
  // Equal ranks keep the order they came in: a and c both have 3, and a came first.
  EXPECT_EQ(Texts(list), "bdac");
  acrobats[1]->rank = 9;
  acrobats[2]->NetworkBusy = true;
  // Sorts again by the changed ranks: d 2, a 3, c 3, b 9. One busy item is enough to make the list
  // busy.
  list.Refresh();
  EXPECT_EQ(Texts(list), "dacb");
  EXPECT_TRUE(list.NetworkBusy);
  // The index counts sorted places, so 3 is b, the second item given, and 4 is past the end.
  EXPECT_EQ(std::any_cast<Ref<Acrobat>>(list.GetItem(3)), acrobats[1]);
  EXPECT_FALSE(list.GetItem(4).has_value());
}

TEST_F(DynamicListViewTest, SortsByAStaticOrderToo) {
  WriteRow("row", "HorseView");
  auto& list = ListTest::Open<HorseListView>("HorseListView");
  list.SetItems({New<Horse>(3), New<Horse>(1), New<Horse>(2)});
  std::string speeds;
  for (const HorseView& view : list.Views()) speeds += std::to_string(view.Item()->speed);
  EXPECT_EQ(speeds, "123");
}

TEST_F(DynamicListViewTest, PicksTheTemplateOfTheItemsClass) {
  WriteRow("juggler", "JugglerView");
  struct Clown : Juggler {
    using Juggler::Juggler;
  };
  for (const char* pools : {"false", "true"}) {
    AcrobatListView& list = Open(R"("specialisedViewPrefabs": [{"template": "juggler"}],
                                 "shouldPoolObjects": )" +
                                 std::string(pools));
    auto names = [&] {
      std::string all;
      for (AcrobatView& view : list.Views()) all += view.Name() + " ";
      return all;
    };
    list.SetItems({New<Juggler>("a"), New<Acrobat>("b"), New<Clown>("c"), New<Acrobat>("d")});
    EXPECT_EQ(names(), "juggler row row row ");
    const Handle<AcrobatView> juggler = &list.Views()[0], last = &list.Views()[3];
    list.SetItems({New<Acrobat>("e"), New<Acrobat>("f"), New<Acrobat>("g"), New<Acrobat>("h")});
    EXPECT_EQ(Texts(list), "efgh");
    EXPECT_EQ(&list.Views()[3], last.get());
    // The juggler's view does not serve a plain acrobat: a pool keeps it for the next Juggler, and
    // without a pool it is destroyed. The row at index 3 stays in place.
    EXPECT_EQ(bool(juggler), list.shouldPoolObjects);
    list.SetItems({New<Acrobat>("i"), New<Juggler>("j")});
    EXPECT_EQ(Texts(list), "ij");
    EXPECT_EQ(&list.Views()[1] == juggler.get(), list.shouldPoolObjects);
    Scenes::Unload("page");
    Frames(1);
    EXPECT_FALSE(juggler);
  }
}

TEST_F(DynamicListViewTest, AnInactiveListWaits) {
  AcrobatListView& list = Open();
  list.Object().SetActive(false);
  list.SetItems(Named("abc"));
  list.SetItems(Named("de"));
  EXPECT_EQ(list.Views().size(), 0);
  list.Object().SetActive(true);
  EXPECT_EQ(Texts(list), "de");
  EXPECT_EQ(list.processed, "0d1e");
}

TEST_F(DynamicListViewTest, FillsSlowlyWithoutBlinking) {
  AcrobatListView& list = Open(R"("shouldStaggerSpawning": true, "staggerTime": 0.1)");
  int finished = 0;
  list.FinishedRefreshHandlers += {kNoOwner, [&] { ++finished; }};
  auto after = [&](double seconds) {
    Frames(1, seconds);
    return Texts(list);
  };
  list.SetItems(Named("abcd"));
  // The first row comes at once and each further one after 0.1 seconds.
  EXPECT_EQ(Texts(list), "a");
  EXPECT_EQ(after(0.11), "ab");
  // Other items meanwhile: what is there changes at once, and the rest follows.
  list.SetItems(Named("efgh"));
  // Two views stand already and take e and f; g is the one new row allowed at once.
  EXPECT_EQ(Texts(list), "efg");
  EXPECT_TRUE(list.Refreshing);
  // Switched off in the middle.
  list.Object().SetActive(false);
  EXPECT_EQ(after(1), "");
  list.Object().SetActive(true);
  // Waking shows the three rows and spawns one more at once, but the refresh counts as finished
  // only after another step.
  EXPECT_EQ(Texts(list), "efgh");
  EXPECT_EQ(finished, 0);
  after(0.11);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(list.Refreshing);
  list.SetItems(Named("ij"));
  EXPECT_EQ(Texts(list), "ij");
  EXPECT_EQ(finished, 2);
  list.ForceRemoveAllExistingViews();
  list.SetItems(Named("kl"));
  // With all views gone there is nothing to reuse, so it starts from one row again.
  EXPECT_EQ(Texts(list), "k");
}

TEST_F(DynamicListViewTest, ShowsOnePageOfMany) {
  AcrobatListView& list = Open("", R"("DynamicListViewPaginator": {"itemsPerPage": 3}, )");
  DynamicListViewPaginator& pages = *list.paginator;
  std::vector<int> told;
  pages.OnPageChanged += {kNoOwner, [&](int page) { told.push_back(page); }};
  list.SetItems(Named("abcdefgh"));
  EXPECT_EQ(Texts(list), "abc");
  EXPECT_FALSE(pages.CanMovePrevious);
  // Eight items make three pages, so 9 is cut to 3, where g and h remain.
  pages.SetPage(9);
  EXPECT_EQ(Texts(list), "gh");
  EXPECT_FALSE(pages.CanMoveNext);
  // On the last page this moves nowhere and tells nobody, so told holds just 3 and 2.
  pages.NextPage();
  pages.PreviousPage();
  EXPECT_EQ(Texts(list), "def");
  EXPECT_EQ(told, (std::vector{3, 2}));
  list.SetItems(Named("ab"));
  EXPECT_EQ(Texts(list), "ab");
  EXPECT_EQ(pages.CurrentPage, 1);
  EXPECT_FALSE(pages.Paginating);
}

TEST_F(DynamicListViewTest, ARefreshInsideARefreshHasTheLastWord) {
  const std::pair<const char*, const char*> cases[] = {
      {"", "e"}, {R"("shouldStaggerSpawning": true)", "e"}, {R"("addBookends": true)", "eee"}};
  for (const auto& [settings, texts] : cases) {
    AcrobatListView& list = Open(settings);
    list.SetItems(Named("ab"));
    Frames(3);
    list.Views()[0].ItemBinding.Changed += {kNoOwner, [&] {
                                              // The check stops the recursion: inside, the list
                                              // holds only e, so its own change does not call
                                              // SetItems again.
                                              if (list.Items().size() == 4)
                                                list.SetItems(Named("e"));
                                            }};
    list.SetItems(Named("abcd"));
    Frames(6);
    EXPECT_EQ(Texts(list), texts);
    EXPECT_EQ(list.ListSize, 1);
    EXPECT_FALSE(list.Refreshing);
    Scenes::Unload("page");
    Frames(1);
  }
}

TEST_F(DynamicListViewTest, WhoHearsOfARefreshMayStartAnother) {
  AcrobatListView& list = Open(R"("shouldStaggerSpawning": true, "staggerTime": 0.1)");
  int finished = 0;
  list.RefreshHandlers += {kNoOwner, [&] {
                             if (list.Items().size() == 2) list.SetItems(Named("cdef"));
                           }};
  list.FinishedRefreshHandlers += {kNoOwner, [&] {
                                     ++finished;
                                     if (list.Items().size() == 4) list.SetItems(Named("ghijk"));
                                   }};
  list.SetItems(Named("ab"));
  Frames(2, 0.11);
  // The refresh for ab was replaced before it finished. The row c came at once, d and e in the two
  // frames, and nobody heard an end yet.
  EXPECT_EQ(Texts(list), "cde");
  EXPECT_EQ(finished, 0);
  EXPECT_TRUE(list.Refreshing);
  Frames(2, 0.11);
  // The first frame adds f and the second ends the refresh, whose listener sets ghijk: four views
  // change at once and k is spawned with them.
  EXPECT_EQ(Texts(list), "ghijk");
  EXPECT_EQ(finished, 1);
  EXPECT_TRUE(list.Refreshing);
  Frames(1, 0.11);
  EXPECT_EQ(finished, 2);
  EXPECT_FALSE(list.Refreshing);
}

TEST_F(DynamicListViewTest, ANewRowMayChangeTheList) {
  for (const char* settings :
       {"", R"("shouldPoolObjects": true)", R"("shouldStaggerSpawning": true)"}) {
    for (const char* others : {"", "a", "efgh"}) {
      SCOPED_TRACE(std::string(settings) + others);
      AcrobatListView& list = Open(settings);
      const Acrobats acrobats = Named("abcd");
      // Runs while the second row is being filled, so the outer refresh finds its items replaced
      // halfway. The new items are none, fewer or as many as before.
      acrobats[1]->whenShown = [&] { list.SetItems(Named(others)); };
      list.SetItems(acrobats);
      Frames(8);
      EXPECT_EQ(Texts(list), others);
      EXPECT_EQ(list.Container->ChildCount(), int(std::string(others).size()));
      EXPECT_FALSE(list.Refreshing);
      EXPECT_EQ(logged, std::vector<std::string>());
      acrobats[1]->whenShown = {};
      Scenes::Unload("page");
      Frames(1);
    }
  }
}

TEST_F(DynamicListViewTest, ARowMayCloseThePage) {
  AcrobatListView& list = Open();
  list.SetItems(Named("abcd"));
  list.Views()[1].ItemBinding.Changed += {kNoOwner, [&] {
                                            // Three items occur only in the outer call, so neither
                                            // x nor hi sets this off again.
                                            if (list.Items().size() != 3) return;
                                            list.Object().SetActive(false);
                                            list.SetItems(Named("x"));
                                          }};
  list.SetItems(Named("efg"));
  list.SetItems(Named("hi"));
  list.Object().SetActive(true);
  EXPECT_EQ(Texts(list), "hi");
  EXPECT_EQ(logged.size(), 0);
}

TEST_F(DynamicListViewTest, StaysRightWhateverHappens) {
  WriteRow("juggler", "JugglerView");
  for (const char* settings :
       {"", R"(, "shouldPoolObjects": true)", R"(, "shouldStaggerSpawning": true)",
        R"(, "shouldStaggerSpawning": true, "staggerTime": 0.1, "shouldPoolObjects": true)"}) {
    SCOPED_TRACE(settings);
    AcrobatListView& list =
        Open(R"("specialisedViewPrefabs": [{"template": "juggler"}])" + std::string(settings));
    auto some = [] {
      Acrobats acrobats;
      for (int i = Random::Range(0, 8); i > 0; --i) {
        // Letters stop before x, which the list would leave out, so items and rows stay equal in
        // number.
        const std::string name(1, char('a' + Random::Range(0, 20)));
        const int rank = Random::Range(0, 100);
        acrobats.push_back(Random::Range(0, 2) ? New<Acrobat>(name, rank)
                                               : Ref<Acrobat>(New<Juggler>(name, rank)));
      }
      return acrobats;
    };
    for (int i = 0; i < 100; ++i) {
      for (int step = Random::Range(1, 6); step > 0; --step) {
        const int what = Random::Range(0, 5), views = int(list.Container->ChildCount());
        if (what == 0) list.Object().SetActive(!list.Object().ActiveSelf());
        if (what == 1 && views > 0) {
          list.Container->Child(Random::Range(0, views)).Object().Destroy();
        }
        if (what == 2) list.ForceRemoveAllExistingViews();
        if (what == 3) Frames(1, 0.11);
        if (what == 4) list.SetItems(some());
      }
      // Whatever the steps left, the list gets new items and is switched on; ten frames of 0.11
      // seconds are more than the staggered rows need.
      list.SetItems(some());
      list.Object().SetActive(true);
      Frames(10, 0.11);
      std::string expected;
      // Items are already in sorted order, so the ranks need no sorting here.
      for (const Ref<Acrobat>& acrobat : list.Items()) expected += acrobat->name;
      ASSERT_EQ(Texts(list), expected) << i;
      ASSERT_EQ(list.Container->ChildCount(), int(expected.size()));
      ASSERT_FALSE(list.Refreshing);
    }
    EXPECT_EQ(logged.size(), 0);
    Scenes::Unload("page");
    Frames(1);
  }
}

TEST_F(DynamicListViewTest, RowsMayBeDestroyedWhileTheyAreShown) {
  AcrobatListView& list = Open();
  list.SetItems(Named("abc"));
  list.Views()[0].Object().Destroy();
  // GetItem goes by the view: with the row destroyed it gives nothing, though the list still holds
  // a. Refresh makes the row again.
  EXPECT_FALSE(list.GetItem(0).has_value());
  EXPECT_EQ(list.FindView([](AcrobatView& view) { return view.Item()->name == "c"; })->Item(),
            list.Items()[2]);
  list.Refresh();
  EXPECT_EQ(Texts(list), "abc");
}

TEST_F(DynamicListViewTest, MayBeFilledBeforeItsFirstHook) {
  AcrobatListView& list = Open(R"("Container": "list")", R"("Ringmaster": {"list": "list"}, )");
  EXPECT_EQ(Texts(list), "ab");
  list.SetItems(Named("cde"));
  EXPECT_EQ(Texts(list), "cde");
  // Rows made by the early call must be known to the list, or more than f would stay.
  list.SetItems(Named("f"));
  EXPECT_EQ(Texts(list), "f");
}

TEST_F(DynamicListViewTest, AnotherViewShowsOneOfItsItems) {
  struct Stranger : ItemView<int> {
  } stranger;
  AcrobatListView& list = Open();
  const Acrobats acrobats{New<Acrobat>("a", 2), New<Acrobat>("b", 1)};
  list.SetItems(acrobats);
  auto& detail = SceneObject::New("detail").Add<DetailView>();
  // Sorted by rank the items are b, a, so index 1 is the first one given; index 2 is past the end
  // and clears the view.
  list.ShowItem(detail, 1);
  EXPECT_EQ(detail.Item(), acrobats[0]);
  list.ShowItem(detail, 2);
  EXPECT_EQ(detail.Item(), nullptr);
  list.ShowItem(stranger, 0);
}

TEST_F(DynamicListViewTest, UsesTheRowsOfTheScene) {
  WriteContent("scenes/page.json", R"({"objects": [{"name": "list", "rect": {},
      "components": {"AcrobatListView": {"ViewPrefab": {"template": "row"}}},
      "children": [{"template": "row", "name": "first"}, {"name": "no row", "rect": {}}]}]})");
  ASSERT_EQ(Load("page"), "");
  auto& list = *Scenes::FindFirst<AcrobatListView>();
  // The child with a view is used before the prefab: a goes to first, the child without one is
  // passed over, and b gets a new row.
  list.SetItems(Named("ab"));
  EXPECT_EQ(list.Views()[0].Name(), "first");
  EXPECT_EQ(list.Views()[0].Item()->name, "a");
  EXPECT_EQ(list.Views()[1].Name(), "row");
}

TEST_F(DynamicListViewTest, AnErrorOfOneRowLeavesTheOthers) {
  AcrobatListView& list = Open();
  list.SetItems(Named("ab"));
  list.Views()[0].ItemBinding.Changed += {kNoOwner, [] { throw std::runtime_error("torn"); }};
  list.SetItems(Named("cde"));
  EXPECT_EQ(Texts(list), "cde");
  EXPECT_FALSE(list.Refreshing);
  EXPECT_EQ(logged.size(), 1);
}

TEST_F(DynamicListViewTest, ABinderFillsIt) {
  AcrobatListView& list = Open("", R"("Circus": {}, "SimpleBinder": {
      "Source": "Circus.Acrobats", "Target": "AcrobatListView.SetItems"}, )");
  Scenes::FindFirst<Circus>()->Acrobats = Named("abc");
  EXPECT_EQ(Texts(list), "abc");
}

}  // namespace
