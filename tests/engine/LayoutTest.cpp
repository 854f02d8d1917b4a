/*
 * Places rectangles on a 200 x 100 layout and checks where the layout groups put them. A test
 * hands Layout the JSON of components and children, gets the loaded rectangle back, changes it if
 * need be and compares the text that Places makes of it. Many checks read a place or size straight
 * after a change with no frame between, so they rely on reading alone bringing the layout up to
 * date. LayoutGroup::updates is a shared counter, so tests compare it with a value they took
 * before.
 */
#include "engine/objects/RectTransform.h"
#include "engine/widgets/GridLayout.h"
#include "engine/widgets/HorizontalLayout.h"
#include "engine/widgets/LayoutElement.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/VerticalLayout.h"
#include "support/EngineTest.h"

namespace {

class LayoutTest : public EngineTest {
 protected:
  /// Loads one rectangle of 200 x 100 with the given components and children.
  RectTransform& Layout(const std::string& components, const std::string& children) {
    // Some tests load the page once for each case, so the process is reset before the scene is
    // written and loaded again.
    ResetProcess();
    // The pivot [0, 1] makes the upper left corner the origin of the children's local positions,
    // which Places relies on.
    WriteContent("scenes/page.json", R"({"objects": [{"name": "layout",
      "rect": {"sizeDelta": [200, 100], "pivot": [0, 1]}, "components": {)" +
                                         components + R"(}, "children": [)" + children + "]}]}");
    EXPECT_EQ(Load("page"), "");
    return *Scenes::Find("page")->Roots().at(0)->GetTransform().AsRect();
  }

  /// "x,y,w,h" of each child, from the upper left corner of the layout.
  static std::string Places(const RectTransform& layout) {
    std::string places;
    for (int i = 0; i < layout.ChildCount(); ++i) {
      const RectTransform& child = *layout.Child(i).AsRect();
      // The rectangle is relative to the child's own pivot and y points up, so the top edge is
      // negated to count downwards. A centred child of 20 x 10 stands at (100, -50) with r from
      // (-10, -5), which gives 100 - 10 = 90 and -(-50 + 5) = 45.
      Rect r = child.LocalRect();
      Vector3 at = child.LocalPosition();
      for (float number : {at.x + r.x, -(at.y + r.Max().y), r.width, r.height}) {
        places += std::to_string(int(number)) + ",";
      }
      // Turns the last comma into the space that ends each child, also the last one, so expected
      // texts end with a space too.
      places.back() = ' ';
    }
    return places;
  }
};

TEST_F(LayoutTest, ARectangleHangsBetweenItsAnchors) {
  // Sizes add to the span of the anchors: -20 between anchors 0 and 1 is 200 - 20 = 180 wide. The
  // four numbers of "fill" are left, bottom, right and top, so [1, 2, 3, 4] leaves 196 x 94 at
  // 1,4.
  struct {
    std::string rect, place;
  } cases[] = {
      {R"({"sizeDelta": [20, 10]})", "90,45,20,10 "},
      {R"({"sizeDelta": [20, 10], "pivot": [0, 0], "anchoredPosition": [5, 5]})", "105,35,20,10 "},
      {R"({"sizeDelta": [20, 10], "anchorMin": [1, 1], "anchorMax": [1, 1], "pivot": [1, 1]})",
       "180,0,20,10 "},
      {R"({"sizeDelta": [-20, 10], "anchorMin": [0, 0], "anchorMax": [1, 0], "pivot": [0.5, 0]})",
       "10,90,180,10 "},
      {R"({"fill": [1, 2, 3, 4]})", "1,4,196,94 "},
      {R"({"fill": [1, 2, 3, 4], "anchorMax": [0.5, 1], "pivot": [0, 0]})", "1,4,96,94 "},
      {R"({"fill": 5})", "5,5,190,90 "},
      {R"({"left": 5, "width": 20, "top": 10, "bottom": 30})", "5,10,20,60 "},
      {R"({"right": 5, "width": 20, "bottom": 10, "height": 30, "pivot": [0, 1]})",
       "175,60,20,30 "},
      {R"({"width": 20, "height": 10, "anchoredPosition": [0, 5]})", "90,40,20,10 "},
  };
  for (auto& c : cases) {
    RectTransform& parent = Layout("", R"({"name": "a", "rect": )" + c.rect + "}");
    EXPECT_EQ(Places(parent), c.place) << c.rect;
    RectTransform& rect = *parent.Child(0).AsRect();
    Vector2 min = rect.OffsetMin(), max = rect.OffsetMax();
    // Makes the rectangle 5 wider and 10 higher, which the next line takes back through the size.
    // After the move, setting the saved offsets alone must restore both place and size.
    rect.SetOffsets(min - Vector2{5, 0}, max + Vector2{0, 10});
    rect.SetSize(rect.Size() - Vector2{5, 10});
    rect.SetLocalPosition({7, 8, 9});
    EXPECT_EQ(rect.LocalPosition(), Vector3(7, 8, 9));
    rect.SetOffsets(min, max);
    EXPECT_EQ(Places(parent), c.place) << c.rect;
  }
}

// The sanitizers look for what is used after its end.
TEST_F(LayoutTest, ALayoutMayChangeInTheFrameThatEndsIt) {
  RectTransform& parent = Layout(R"("VerticalLayout": {})", R"({"name": "a", "rect": {}})");
  Frames(1);
  // The change makes the layout due for an update in the very frame that destroys it. The count is
  // taken after that, so an update of the dying layout in the next two frames would show.
  parent.Object().Get<VerticalLayout>()->spacing = 5;
  parent.Object().Destroy();
  int updates = LayoutGroup::updates;
  Frames(2);
  EXPECT_EQ(LayoutGroup::updates, updates);
}

TEST_F(LayoutTest, CornersGoRoundFromTheLowerLeft) {
  RectTransform& parent = Layout("", R"({"name": "a", "rect": {"sizeDelta": [4, 2]}})");
  // The parent's pivot is its upper left corner, so this puts its centre, and with it the child,
  // at the world's origin. The lower left corner (-2, -1) then turns by 90 degrees to (1, -2).
  parent.SetPosition({-100, 50});
  Transform& child = parent.Child(0);
  child.SetRotation(Quaternion::Euler({0, 0, 90}));
  std::string corners;
  for (Vector3 corner : child.AsRect()->WorldCorners()) {
    // Rounds because a rotation can leave 1.9999 for 2, which a plain cast would cut to 1.
    corners += std::to_string(int(std::lround(corner.x))) + "," +
               std::to_string(int(std::lround(corner.y))) + " ";
  }
  EXPECT_EQ(corners, "1,-2 -1,-2 -1,2 1,2 ");
}

TEST_F(LayoutTest, ChildrenStandWhereTheLayoutSaysWhateverTheirAnchors) {
  // The anchors of "b" run from 0 to the default 0.5, so it is 40 + 100 / 2 = 90 high, and that is
  // the height a column gives it.
  const std::string two = R"({"name": "a", "rect": {"sizeDelta": [30, 20]}},
    {"name": "b", "rect": {"sizeDelta": [50, 40], "anchorMin": [0, 0], "pivot": [0, 1]}})";
  // Left without its closing brace, so that each case can add settings or just close it.
  const std::string grid = R"("GridLayout": {"cellSize": [40, 30], "spacing": [10, 5])";
  const std::string five = R"({"name": "1", "rect": {}}, {"name": "2", "rect": {}},
    {"name": "3", "rect": {}}, {"name": "4", "rect": {}}, {"name": "5", "rect": {}})";
  // Padding runs left, bottom, right, top. The inactive "off" takes neither room nor spacing, so
  // "b" follows at 4 + 20 + 5 = 29. Shares divide what the preferred widths leave: of 200 - 30 -
  // 10 = 160, "b" gets 40 and "c" gets 10 + 120. Where room is short, shares don't count: 150 and
  // 50 shrink into the remaining 80 as 60 and 20, while the fixed 100 stays.
  struct {
    std::string layout, children, places;
  } cases[] = {
      {R"("VerticalLayout": {})", two, "0,0,200,20 0,20,200,90 "},
      {R"("VerticalLayout": {"padding": [1, 2, 3, 4], "spacing": 5})", R"(
         {"name": "a", "rect": {"sizeDelta": [30, 20]}}, {"name": "off", "active": false,
         "rect": {"sizeDelta": [7, 7]}}, {"name": "b", "rect": {"sizeDelta": [30, 20]}})",
       "1,4,196,20 96,46,7,7 1,29,196,20 "},
      {R"("VerticalLayout": {"stretch": false, "alignment": "LowerRight", "reversed": true})",
       R"({"name": "a", "rect": {"sizeDelta": [30, 20]}},
          {"name": "b", "rect": {"sizeDelta": [50, 10]}})",
       "170,80,30,20 150,70,50,10 "},
      {R"("HorizontalLayout": {"equal": true, "spacing": 20})", two, "0,0,90,100 110,0,90,100 "},
      {R"("HorizontalLayout": {})", R"({"name": "a", "rect": {"sizeDelta": [30, 20]}},
         {"name": "b", "rect": {}, "components": {"LayoutElement": {"share": 1}}},
         {"name": "c", "rect": {}, "components": {"LayoutElement":
           {"share": 3, "preferredWidth": 10}}},
         {"name": "d", "rect": {"fill": [0, 0, 0, 0]}, "components": {"LayoutElement":
           {"ignoresLayout": true}}})",
       "0,0,30,100 30,0,40,100 70,0,130,100 0,0,200,100 "},
      {R"("HorizontalLayout": {"spacing": 10})", R"({"name": "a", "rect": {"width": 100}},
         {"name": "b", "rect": {}, "components": {"LayoutElement":
           {"share": 1, "preferredWidth": 150}}},
         {"name": "c", "rect": {}, "components": {"LayoutElement":
           {"share": 9, "preferredWidth": 50}}})",
       "0,0,100,100 110,0,60,100 180,0,20,100 "},
      {grid + "}", five, "0,0,40,30 50,0,40,30 100,0,40,30 150,0,40,30 0,35,40,30 "},
      {grid + R"(, "constraint": "FixedColumns", "alignment": "UpperRight"})", five,
       "110,0,40,30 160,0,40,30 110,35,40,30 160,35,40,30 110,70,40,30 "},
      {grid + R"(, "constraint": "FixedRows", "constraintCount": 1})", five,
       "0,0,40,30 50,0,40,30 100,0,40,30 150,0,40,30 200,0,40,30 "},
      {R"("FlowLayout": {"spacing": [10, 5]})", R"({"name": "a", "rect": {"sizeDelta": [90, 20]}},
         {"name": "b", "rect": {"sizeDelta": [90, 30]}},
         {"name": "c", "rect": {"sizeDelta": [50, 20]}},
         {"name": "d", "rect": {"sizeDelta": [300, 20]}})",
       "0,5,90,20 100,0,90,30 0,35,50,20 0,60,200,20 "},
      {R"("VerticalLayout": {})", R"({"name": "a", "rect": {"height": 80}},
         {"name": "b", "rect": {"height": 60}, "components": {"LayoutElement":
           {"givesWay": true}}})",
       "0,0,200,80 0,80,200,20 "},
  };
  // Four cells of 40 with three gaps of 10 take 190 of 200, so the fifth wraps. A flow centres
  // each child in the height of its line, hence "a" at 5 beside the 30 high "b", and cuts the 300
  // wide "d" to 200.
  for (auto& c : cases) EXPECT_EQ(Places(Layout(c.layout, c.children)), c.places) << c.layout;
}

TEST_F(LayoutTest, OneThatFitsItsChildrenCanStayWithinItsParent) {
  // The frame wants the 150 of its page but keeps a margin of 10 on both sides: in a height of 100
  // it gets 80, in 400 the full 150, centred at 125, and in 160 it gets 140.
  RectTransform& parent = Layout("", R"({"name": "frame", "rect": {"width": 50},
    "components": {"VerticalLayout": {"fitHeight": true, "margin": 10}},
    "children": [{"name": "page", "rect": {"height": 150}}]})");
  EXPECT_EQ(Places(parent), "75,10,50,80 ");
  parent.SetSize({200, 400});
  EXPECT_EQ(Places(parent), "75,125,50,150 ");
  parent.SetSize({200, 160});
  EXPECT_EQ(Places(parent), "75,10,50,140 ");
}

/// A button's icon, word and price, of which only the word can have another line.
TEST_F(LayoutTest, TextsTakeMoreLinesAndThenSmallerLettersWhereThereIsNoRoom) {
  struct {
    const char *what, *text;
    float width;
    std::size_t lines;
    bool smaller;
  } cases[] = {
      {"room for all", "Finish now", 400, 1, false},
      {"two lines", "Finish now", 200, 2, false},
      {"a word that is too long for a line", "Fertigstellen", 200, 1, true},
      {"more lines than there is height", "Finish all of it right now", 200, 2, true},
  };
  for (auto& c : cases) {
    RectTransform& face = Layout(R"("HorizontalLayout": {"stretch": true})", R"(
      {"name": "icon", "rect": {"width": 40}},
      {"name": "word", "rect": {}, "components": {"Text": {"size": 24, "leastSize": 8}}},
      {"name": "price", "rect": {}, "components": {"Text":
        {"text": "1,140", "size": 24, "wrap": false}}})");
    // A line of unshrunk letters is at least 32 high here, so 66 has room for two lines but not
    // for a third.
    face.SetSize({c.width, 66});
    Text& word = *face.Child(1).Object().Get<Text>();
    word.text = c.text;
    // The price is the last in the row, so its right edge, the centre plus half the width, shows
    // whether the whole row fits. Half a unit is allowed for rounding.
    const float end =
        face.Child(2).AsRect()->anchoredPosition->x + face.Child(2).AsRect()->Size().x / 2;
    EXPECT_LE(end, c.width + 0.5f) << c.what;
    EXPECT_EQ(word.Layout().lines.size(), c.lines) << c.what;
    EXPECT_FALSE(word.Layout().breaksWords) << c.what;
    EXPECT_EQ(word.Layout().lines[0].height < 32, c.smaller) << c.what;
  }
}

TEST_F(LayoutTest, LettersGetSmallerBeforeLinesAreLeftOut) {
  RectTransform& plate = Layout("", R"({"name": "name", "rect": {"width": 170, "height": 38},
    "components": {"Text": {"size": 18, "leastSize": 13, "lineSpacing": 0.75, "cut": true}}})");
  Text& name = *plate.Child(0).Object().Get<Text>();
  const std::string leader = "Hesper, who reads the mist";
  for (const bool isShort : {true, false}) {
    // The short text must fit with all its letters once they shrink, while the long one must still
    // lose some at the least size. Both fill the two lines.
    name.text = isShort ? leader : leader + " over the moor, and in it all that is yet to come";
    EXPECT_EQ(name.Layout().visibleCharacters == int(name.text->size()), isShort);
    EXPECT_EQ(name.Layout().lines.size(), 2u);
  }
}

/// Messages below each other, each as high as its text within a padding.
TEST_F(LayoutTest, ASizeAskedForIsThatOfTheFinishedLayout) {
  // Lacks the opening brace and the name, which are put in front of it for each message.
  const std::string message = R"("rect": {}, "components": {"VerticalLayout": {
    "padding": [10, 5, 10, 5]}}, "children": [{"name": "words", "rect": {}, "components": {"Text":
      {"size": 20}}}]})";
  RectTransform& list = Layout(R"("VerticalLayout": {"fitHeight": true, "spacing": 4})",
                               R"({"name": "a", )" + message + R"(, {"name": "b", )" + message);
  auto text = [&](int i) { return list.Child(i).Object().GetInChildren<Text>(); };
  float line = text(0)->Layout().preferredHeight;
  // Each message is one line plus 5 above and 5 below, with the spacing of 4 between the two.
  EXPECT_EQ(list.Size().y, 2 * (line + 10) + 4);
  text(0)->text = "a text on two lines here";
  // The words have 200 less 10 on either side, and this text needs two lines in that width.
  EXPECT_EQ(text(0)->GetTransform().AsRect()->Size(), (Vector2{180, 2 * line}));
  EXPECT_EQ(list.Size().y, 3 * line + 24);
  // Positions are those of the pivot in the middle, so half of the second message's own height is
  // added to what lies above it.
  EXPECT_EQ(list.Child(1).LocalPosition().y, -(2 * line + 10 + 4) - (line + 10) / 2);

  // The reads above have already settled the layout, so just the updates caused by the new text
  // are counted.
  int before = LayoutGroup::updates;
  text(1)->text = "new";
  Frames(1);
  EXPECT_EQ(LayoutGroup::updates - before, 2) << "only that message and the list";
  // The height of 0 doesn't last, since fitHeight sets it from the children.
  list.sizeDelta = {400, 0};
  EXPECT_EQ(list.Size().y, 2 * (line + 10) + 4) << "there is room for the words again";
  list.Child(0).Object().SetActive(false);
  // An inactive message also takes its spacing with it.
  EXPECT_EQ(list.Size().y, line + 10);
  list.Child(0).Object().SetActive(true);
  list.Child(1).SetAsFirst();
  EXPECT_EQ(*text(0)->text, "new");
  EXPECT_EQ(list.Child(0).LocalPosition().y, -(line + 10) / 2);
}

}  // namespace
