/*
 * Checks how the scroll_area template shares the height of a column with what lies below it, and
 * how it keeps its place when its content changes. The box is 100 units high and "below" takes 20,
 * so at most 80 are left for the area.
 */
#include "engine/widgets/LayoutElement.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/VerticalLayout.h"
#include "support/WidgetTest.h"

namespace {

class ScrollAreaTest : public WidgetTest {
 protected:
  ScrollAreaTest() {
    Show(R"({ "name": "box", "rect": { "width": 200, "height": 100 },
      "components": { "VerticalLayout": {} }, "children": [
        { "template": "scroll_area", "children": [
          { "name": "text", "in": "content", "rect": { "height": 60 } },
          { "name": "more", "in": "content", "active": false, "rect": { "height": 200 } } ] },
        { "name": "below", "rect": { "height": 20 } } ] })");
  }
  float HeightOf(const char* name) { return Named(name).GetTransform().AsRect()->Size().y; }
};

TEST_F(ScrollAreaTest, IsAsHighAsItsContentWhereThereIsRoom) {
  EXPECT_EQ(HeightOf("scroll_area"), 60);
  Named("more").SetActive(true);
  EXPECT_EQ(HeightOf("scroll_area"), 80);
  // The two entries make 260; the other 12 come in with the second entry, since the first alone
  // gave exactly 60.
  EXPECT_EQ(HeightOf("content"), 272);
  EXPECT_EQ(HeightOf("below"), 20);
}

TEST_F(ScrollAreaTest, LetsItsContentFillTheRoomItGets) {
  The<LayoutElement>("scroll_area").share = 1;
  EXPECT_EQ(HeightOf("scroll_area"), 80);
  // The content is stretched to the room, although its only visible entry needs just 60.
  EXPECT_EQ(HeightOf("content"), 80);
}

// A countdown in it changes its size each second.
TEST_F(ScrollAreaTest, StaysWhereThePlayerHasScrolledTo) {
  Named("more").SetActive(true);
  ScrollView& view = The<ScrollView>("scroll_area");
  Frames(2);
  EXPECT_EQ(view.VerticalPosition(), 1) << "it begins at its top";
  view.SetVerticalPosition(0);
  const float place = On("more").y;
  // The text above grows from 60 to 70. The distance from the top is kept, not the fraction, so
  // "more" moves down by those 10 units.
  Named("text").GetTransform().AsRect()->SetSize({100, 70});
  Frames(2);
  EXPECT_NEAR(On("more").y, place - 10, 0.1);
  Named("more").SetActive(false);
  Frames(2);
  // The remaining 70 units fit into the 80 available, so there is nothing to scroll and the
  // position returns to the top.
  EXPECT_EQ(HeightOf("scroll_area"), 70);
  EXPECT_NEAR(view.VerticalPosition(), 1, 0.01);
}

}  // namespace
