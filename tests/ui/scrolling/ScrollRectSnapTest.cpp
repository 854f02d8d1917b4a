// Lists that come to rest with an entry in place, under a player's finger.
#include "engine/widgets/Button.h"
#include "engine/widgets/LayoutElement.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "support/WidgetTest.h"
#include "ui/scrolling/Carousel.h"
#include "ui/scrolling/ScrollRectSelection.h"

namespace {

class ScrollRectSnapTest : public WidgetTest {
 protected:
  /// A view of 100 x 200 units on a column of entries that are 200 high.
  void ShowColumn(int entries, const std::string& snap, const std::string& more = "") {
    std::string rows;
    for (int i = 0; i < entries; ++i) {
      rows += (i ? ", " : "") + std::string(R"({"name": "entry)") + std::to_string(i) +
              R"(", "rect": {}, "components": {"LayoutElement": {"preferredHeight": 200}}})";
    }
    // The text in snap follows a comma and must hold at least one component; more adds siblings of
    // the picker and has to begin with a comma itself.
    Show(R"({"name": "picker", "rect": {"width": 100, "height": 200}, "components": {
               "Image": {}, "ScrollView": {"content": "rows"}, )" +
         snap + R"(}, "children": [{"name": "rows", "rect": {"left": 0, "right": 0, "top": 0,
               "height": 0, "pivot": [0.5, 1]}, "components": {"VerticalLayout":
               {"fitHeight": true}}, "children": [)" +
         rows + "]}]}" + more);
    Frames(2);
  }
  /// Which entry fills the view; -1 where it stands between two.
  int Seen() {
    // View and entries are both 200 high, so an entry fills the view once one corner of each is at
    // the same height, give or take half a unit. The result is the child index, which also counts
    // hidden entries.
    const RectTransform& view = *Named("picker").GetTransform().AsRect();
    const Transform& rows = Named("rows").GetTransform();
    for (int i = 0; i < rows.ChildCount(); ++i) {
      const Vector3 corner = rows.Child(i).AsRect()->WorldCorners()[0];
      if (std::abs(corner.y - view.WorldCorners()[0].y) < 0.5f) return i;
    }
    return -1;
  }
  /// Moves the finger up by so many units in so many frames, and lifts it.
  void Push(float distance, int frames) {
    Vector2 at = On("picker");
    finger.Down(at);
    Frames(1);
    for (int i = 0; i < frames; ++i) {
      // The way is split evenly, so the number of frames sets the speed: 40 units in 30 frames is
      // a slow drag, in 2 frames a flick.
      at.y += distance / float(frames);
      finger.Move(at);
      Frames(1);
    }
    finger.Up();
    Frames(1);
  }
};

TEST_F(ScrollRectSnapTest, StandsOnAPageAfterEveryDrag) {
  ShowColumn(5, R"("ScrollRectSnap": {"EnableScroll": false, "startingPage": 1,
                                      "PreviousPageButton": "before", "NextPageButton": "after"})",
             R"(, {"name": "before", "rect": {}}, {"name": "after", "rect": {}})");
  ScrollRectSnap& snap = The<ScrollRectSnap>("picker");
  std::string chosen;
  snap.OnPageChanged += {kNoOwner, [&](int page) { chosen += std::to_string(page); }};
  EXPECT_EQ(Seen(), 1);

  struct Case {
    float distance;
    int frames, page;
  };
  // Each push starts on the page where the last one ended. 40 of 200 units is too little and falls
  // back to 1; 120 is more than half and leads to 2; -40 is short but fast and still leads back to
  // 1; 450 is two and a quarter pages and ends on 3.
  for (const Case& push : {Case{40, 30, 1}, Case{120, 30, 2}, Case{-40, 2, 1}, Case{450, 30, 3}}) {
    Push(push.distance, push.frames);
    Frames(60);
    EXPECT_EQ(snap.CurrentPage, push.page) << push.distance;
    EXPECT_EQ(Seen(), push.page) << push.distance;
  }
  // There are only five pages, so 9 is cut to the last, index 4, where the button for the next
  // page is hidden.
  snap.SetPage(9);
  Frames(60);
  EXPECT_EQ(Seen(), 4);
  EXPECT_TRUE(Named("before").ActiveSelf());
  EXPECT_FALSE(Named("after").ActiveSelf());
  chosen.clear();
  snap.SetPage(0);
  Frames(60);
  // Gliding from page 4 to 0 passes three others, but listeners hear only of the destination.
  EXPECT_EQ(chosen, "0") << "not those in between";

  // With entry4 gone, page 3 is the last one. When its entry goes too, the view has to fall back
  // to page 2.
  Named("entry4").SetActive(false);
  snap.SetPage(3);
  Frames(60);
  Named("entry3").SetActive(false);
  Frames(2);
  EXPECT_EQ(Seen(), 2) << "the page is gone";
}

/// However slowly it is turned.
TEST_F(ScrollRectSnapTest, EachNotchOfTheWheelLeadsAPageOn) {
  ShowColumn(5, R"("ScrollRectSnap": {})");
  // The pages follow from one another: a notch of -1 leads from 0 to 1 and then to 2, -2 leads to
  // 4, and 1 leads back to 3.
  for (const auto& [notches, page] : {std::pair{-1, 1}, {-1, 2}, {-2, 4}, {1, 3}}) {
    Input::Take(
        {.kind = InputEvent::Kind::Wheel, .position = On("picker"), .wheel = {0, float(notches)}});
    Frames(60);
    EXPECT_EQ(Seen(), page);
  }
}

TEST_F(ScrollRectSnapTest, AFastPushRunsOnOverManyPages) {
  ShowColumn(30, R"("ScrollRectSnap": {})");
  // The finger covers 190 units, less than one page of 200, so arriving beyond entry 2 is due to
  // the speed alone.
  Push(190, 3);
  Frames(200);
  EXPECT_GT(Seen(), 2);
  EXPECT_EQ(The<ScrollRectSnap>("picker").CurrentPage, Seen());
}

TEST_F(ScrollRectSnapTest, ThePickedValueStandsInTheMiddle) {
  // The column starts empty and gets its entries afterwards, so the pages have to be counted anew.
  ShowColumn(0, R"("ScrollRectSnap": {"CentrePagesToLayout": true})");
  Transform& rows = Named("rows").GetTransform();
  for (int i = 0; i < 4; ++i) {
    SceneObject::NewRect("value", rows).Add<LayoutElement>().preferredHeight = 60;
  }
  Frames(2);
  // The two ends are the hard cases: held at the edge of the 200-unit view, a 60-unit entry would
  // have its middle 70 units away from that of the view.
  for (int page : {0, 3}) {
    The<ScrollRectSnap>("picker").SetPage(page);
    Frames(60);
    const Vector3 middle = rows.Child(page).AsRect()->LocalToWorld().Point(
        {rows.Child(page).AsRect()->LocalRect().Centre().x,
         rows.Child(page).AsRect()->LocalRect().Centre().y, 0});
    EXPECT_NEAR(middle.y, On("picker").y, 1) << page;
  }
}

TEST_F(ScrollRectSnapTest, ACarouselHasNoEnd) {
  ShowColumn(5, R"("Carousel": {"autoScroll": 2})",  // three entries and two bookends
             R"(, {"name": "pips", "rect": {}, "components": {"CarouselPips": {
                  "carousel": "picker:Carousel", "pipPrefab": {"template": "toggle"}}}})");
  Carousel& carousel = The<Carousel>("picker");
  auto pips = [&] {
    std::string on;
    const Transform& all = Named("pips").GetTransform();
    for (int i = 0; i < all.ChildCount(); ++i) {
      on += *all.Child(i).Object().Get<Toggle>()->on ? "x" : "-";
    }
    return on;
  };
  // The bookends are children 0 and 4, so the first real entry is child 1 and belongs to the first
  // pip.
  EXPECT_EQ(Seen(), 1);
  EXPECT_EQ(pips(), "x--");
  // A step back from the first entry has to come out at child 3, the last real one, and not at
  // child 0, which lies before it in the column.
  carousel.PreviousPage();
  Frames(60);
  EXPECT_EQ(Seen(), 3) << "the last one, and not the bookend";
  EXPECT_EQ(pips(), "--x");
  // No input comes here; autoScroll alone leads on from the last entry round to the first.
  Frames(80);
  EXPECT_EQ(pips(), "x--") << "it goes on by itself";
  Tap("pips/toggle");
  EXPECT_EQ(pips(), "x--") << "marks only show something";
}

TEST_F(ScrollRectSnapTest, StaysWhereItIsLeftWhenDragsLeadToNoPage) {
  ShowColumn(5, R"("ScrollRectSnap": {"OnEndDragLerpToPage": false})");
  Push(80, 30);
  // Long enough for a late snap to show itself: 80 units of a 200-unit page leave the view between
  // two entries.
  Frames(600);
  EXPECT_EQ(Seen(), -1);
  // Only the end of a drag is without effect; a page asked for by code is still reached.
  The<ScrollRectSnap>("picker").SetPage(2);
  Frames(60);
  EXPECT_EQ(Seen(), 2);
}

TEST_F(ScrollRectSnapTest, AFingerHoldsItAsLongAsItRests) {
  ShowColumn(5, R"("ScrollRectSnap": {})",
             R"(, {"name": "bar", "rect": {"right": 0, "width": 20, "top": 0, "bottom": 0},
                   "components": {"Image": {}, "ScrollBar": {"vertical": true, "handle": "handle"}},
                   "children": [{"name": "handle", "rect": {"fill": 0},
                                 "components": {"Image": {}}}]})");
  ScrollView& view = The<ScrollView>("picker");
  view.SetEnabled(false);
  // The bar is set while the view is off, so that the view is switched on with it in place.
  view.verticalBar = The<ScrollBar>("bar");
  view.SetEnabled(true);
  Frames(1);
  finger.Down(On("handle"));
  Frames(1);
  // Pulling the handle moves the list without a drag on the view itself, and the snap has to wait
  // for this finger as well.
  finger.Move(On("handle") - Vector2{0, 70});
  Frames(60);
  EXPECT_EQ(Seen(), -1) << "it stays under the finger";
  finger.Up();
  Frames(60);
  EXPECT_NE(Seen(), -1);

  const Vector2 at = On("picker");
  finger.Down(at);
  Frames(1);
  finger.Move(at + Vector2{0, 60});
  Frames(1);
  // The finger is lifted while the view is off, so the end of the drag does not reach it in the
  // usual way. Afterwards the snap must not believe that it is still being dragged, and must come
  // to rest on an entry.
  view.SetEnabled(false);  // under the finger
  finger.Up();
  Frames(2);
  view.SetEnabled(true);
  Frames(60);
  EXPECT_FALSE(The<ScrollRectSnap>("picker").Dragging());
  EXPECT_NE(Seen(), -1);
}

TEST_F(ScrollRectSnapTest, PagesSideBySide) {
  Show(R"({"name": "picker", "rect": {"width": 200, "height": 100}, "components": {"Image": {},
             "ScrollView": {"content": "rows", "horizontal": true, "vertical": false},
             "ScrollRectSnap": {"EnableScroll": false}}, "children": [
      {"name": "rows", "rect": {"left": 0, "width": 0, "top": 0, "bottom": 0, "pivot": [0, 0.5]},
       "components": {"HorizontalLayout": {"fitWidth": true}}, "children": [
         {"name": "a", "rect": {}, "components": {"LayoutElement": {"preferredWidth": 200}}},
         {"name": "b", "rect": {}, "components": {"LayoutElement": {"preferredWidth": 200}}},
         {"name": "c", "rect": {}, "components": {"LayoutElement": {"preferredWidth": 200}}}]}]})");
  Frames(2);
  const ScrollRectSnap& snap = The<ScrollRectSnap>("picker");
  // Each drag starts where the last one ended. 120 units is more than half of a 200-unit page, so
  // each leads exactly one page on, and a finger moving left leads forward.
  for (const auto& [way, page] : {std::pair{-120, 1}, {-120, 2}, {120, 1}}) {
    const Vector2 at = On("picker");
    finger.Down(at);
    for (int i = 1; i <= 30; ++i) {
      Frames(1);
      finger.Move(at + Vector2{float(way * i) / 30, 0});
    }
    Frames(1);
    finger.Up();
    Frames(60);
    EXPECT_EQ(snap.CurrentPage, page);
    // Three pages of 200 units in a view of 200 leave 400 to scroll, so the pages stand at 0, 0.5
    // and 1.
    EXPECT_NEAR(The<ScrollView>("picker").HorizontalPosition(), float(page) / 2, 0.01f);
  }
}

TEST_F(ScrollRectSnapTest, ACarouselStartsAnewWhenItIsShownAgain) {
  ShowColumn(5, R"("Carousel": {})");
  Carousel& carousel = The<Carousel>("picker");
  carousel.NextPage();
  Frames(60);
  // The carousel has moved on by one entry; hiding and showing it has to bring it back to the
  // first.
  Named("picker").SetActive(false);
  Frames(1);
  Named("picker").SetActive(true);
  Frames(2);
  EXPECT_EQ(carousel.ContentIndex, 0);
  carousel.PreviousPage();
  Frames(60);
  // ContentIndex leaves out the bookends: five children hold three entries, so the step back from
  // 0 arrives at 2.
  EXPECT_EQ(carousel.ContentIndex, 2);
}

TEST_F(ScrollRectSnapTest, ACarouselNeverRestsOnABookend) {
  ShowColumn(5, R"("Carousel": {})");
  Carousel& carousel = The<Carousel>("picker");
  carousel.PreviousPage();
  Frames(2);
  // Child indexes stay as they are, but there is one page less while the glide to the old target
  // is still under way.
  Named("entry2").SetActive(false);  // an entry leaves while it glides
  Frames(60);
  EXPECT_NE(Seen(), 0);
  carousel.SnapSpeed = 0;
  // The three steps are asked for before a frame runs, so the carousel cannot settle between them.
  for (int i = 0; i < 3; ++i) carousel.PreviousPage();
  Frames(2);
  // Only the bookend at child 0 is ruled out; where else the view stands is not compared.
  EXPECT_NE(Seen(), 0);
}

TEST_F(ScrollRectSnapTest, HiddenEntriesAreNoPages) {
  ShowColumn(9, R"("ScrollRectSnap": {}, "ScrollRectSelection": {})");
  Named("entry1").SetActive(false);
  Frames(2);
  // With entry1 hidden, entry4 is only the fourth page, number 3. The selection has to go by the
  // entry and not by its child index, whereas Seen does count hidden children and so gives 4.
  The<ScrollRectSelection>("picker").Select(Named("entry4"));
  Frames(60);
  EXPECT_EQ(Seen(), 4);
}

TEST_F(ScrollRectSnapTest, AnEntryComesIntoView) {
  ShowColumn(9, R"("ScrollRectSelection": {})");
  // This picker has no ScrollRectSnap, so the selection has to move the ScrollView by itself.
  The<ScrollRectSelection>("picker").Select(Named("entry4"));
  Frames(40);
  EXPECT_EQ(Seen(), 4);
}

// A strip within a list.
TEST_F(ScrollRectSnapTest, ADragAcrossGoesToTheViewAround) {
  Show(R"({"name": "list", "rect": {"width": 400, "height": 200}, "components":
             {"Image": {}, "ScrollView": {"content": "rows"}}, "children": [
    {"name": "rows", "rect": {"left": 0, "right": 0, "top": 0, "height": 900, "pivot": [0.5, 1]},
     "children": [{"name": "strip", "rect": {"left": 0, "right": 0, "top": 0, "height": 150},
       "components": {"Image": {}, "ScrollView": {"content": "cards", "horizontal": true,
                                                  "vertical": false}},
       "children": [{"name": "cards", "rect": {"left": 0, "width": 2000, "height": 150,
                                               "pivot": [0, 0.5]}}]}]}]})");
  auto drag = [&](Vector2 way) {
    const Vector2 at = On("strip");
    finger.Down(at);
    Frames(1);
    // The way is covered in two moves, so the view first has to decide on a direction and then
    // follow it.
    for (float part : {0.5f, 1.0f}) {
      finger.Move(at + way * part);
      Frames(1);
    }
    finger.Up();
    Frames(60);
  };
  // The finger starts on the strip both times. 60 up against 10 sideways belongs to the list
  // around it; the second drag, 60 sideways against 10, belongs to the strip.
  drag({10, 60});
  EXPECT_LT(The<ScrollView>("list").VerticalPosition(), 1);
  EXPECT_EQ(The<ScrollView>("strip").HorizontalPosition(), 0);
  drag({-60, 10});
  EXPECT_GT(The<ScrollView>("strip").HorizontalPosition(), 0);

  ScrollView& list = The<ScrollView>("list");
  list.SetVerticalPosition(0.5f);
  list.velocity = {0, 300};
  // The finger lands on the inner strip while the outer list is still running.
  finger.Down(On("strip"));
  Frames(1);
  EXPECT_EQ(list.velocity.y, 0) << "a touch holds it, wherever it lands";
  finger.Up();
  Frames(1);
}

}  // namespace
