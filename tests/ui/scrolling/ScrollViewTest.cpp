/*
 * Drives a list of rows with fingers, wheel, bar and direct calls, and checks where the content
 * then stands. List builds the view and notes what onValueChanged tells. Drag leaves the finger on
 * the screen, so that a test can look at the pulled content before LetGo ends the gesture. A
 * position of 1 is the top and 0 the end. Input is handled in a frame, so the tests run Frames
 * before they look at its result.
 */
#include "engine/widgets/ScrollView.h"

#include "engine/content/Assets.h"
#include "engine/objects/Template.h"
#include "support/WidgetTest.h"

namespace {

/// A list 300 high, whose rows are 92 high with gaps of 8 and a padding of 12 on each side.
class ScrollViewTest : public WidgetTest {
 protected:
  // What is passed in set lands right behind the padding entry of the JSON object, so a text that
  // isn't empty has to begin with a comma.
  ScrollView& List(int rows, const std::string& set = "") {
    Show(R"({"template": "scroll_list", "name": "list", "rect": {"sizeDelta": [400, 300]},
             "set": {"rows:VerticalLayout.padding": [12, 12, 24, 12])" +
         set + "}}");
    ScrollView& list = The<ScrollView>("list");
    AddRows(list, rows);
    list.onValueChanged += {kNoOwner, [this](Vector2 position) {
                              heard += std::to_string(int(std::lround(position.y * 100))) + " ";
                            }};
    return list;
  }
  static void AddRows(ScrollView& list, int count) {
    for (int i = 0; i < count; ++i) {
      // With its gap a row takes 92 + 8 = 100. Ten rows and the padding make 10 * 100 - 8 + 24 =
      // 1016, of which 1016 - 300 = 716 can be scrolled.
      SceneObject& row = SceneObject::Clone(Assets::Find<Template>("button")->Root(), list.content);
      row.GetTransform().AsRect()->sizeDelta = Vector2{300, 92};
    }
  }
  void Drag(Vector2 by, int steps = 1) {
    Vector2 from = On("list");
    finger.Down(from);
    Frames(1);
    // The way is split evenly with a frame for each step: {0, 100} in 5 steps is 20 pixels a
    // frame.
    for (int i = 1; i <= steps; ++i) {
      finger.Move(from + by * float(i) / float(steps));
      Frames(1);
    }
  }
  void LetGo() {
    finger.Up();
    Frames(1);
  }
};

TEST_F(ScrollViewTest, RowsThatAllFitStayAtTheTop) {
  // Two rows are 2 * 100 - 8 + 24 = 216 high and fit into 300, so even a glide to the second one
  // has nowhere to go.
  ScrollView& list = List(2);
  Frames(1);
  const Vector2 top = On("rows", {0.5f, 1});
  list.GlideTo(list.content->Child(1).AsRect());
  Frames(60);
  EXPECT_EQ(On("rows", {0.5f, 1}), top);
}

TEST_F(ScrollViewTest, FollowsTheFingerThatDragsItAndNoOther) {
  const ScrollView& list = List(30);
  Frames(1);
  Drag({0, 100}, 5);
  const float at = list.content->LocalPosition().y;
  Finger second(1);
  second.Down(On("list"));
  Frames(1);
  second.Move(On("list") + Vector2{0, 60});
  Frames(1);
  second.Up();
  Frames(2);
  // The first finger is still down and rests, so any share of the second one's 60 pixels would
  // show in this exact comparison.
  EXPECT_EQ(list.content->LocalPosition().y, at);
  LetGo();
}

TEST_F(ScrollViewTest, GlidesToARowHoweverLongAFrameTakes) {
  // One long frame falls into the glide. The 60 frames after it must still end with the row in the
  // middle, neither short of it nor beyond.
  for (const double slow : {1 / 30.0, 0.5, 1.5}) {
    ScrollView& list = List(30);
    Frames(1);
    const Handle<RectTransform> row = list.content->Child(15).AsRect();
    list.GlideTo(row);
    Frames(1, slow);
    Frames(60);
    EXPECT_NEAR(On(row->Object()).y, On("list").y, 2) << slow << " s";
  }
}

TEST_F(ScrollViewTest, AShortListLeavesWheelAndFingerToWhatScrollsAroundIt) {
  // One row fits into the inner list of 250 and ten don't, so the dialog around it may move in the
  // first round and must stay in the second.
  for (const int rows : {1, 10}) {
    Show(R"({"name": "dialog", "rect": {"width": 400, "height": 300},
        "components": {"Image": {}, "ScrollView": {"content": "all"}},
        "children": [{"name": "all", "rect": {"top": 0, "height": 900, "pivot": [0.5, 1]},
          "children": [{"template": "scroll_list", "name": "list",
            "rect": {"top": 0, "width": 400, "height": 250}}]}]})");
    AddRows(The<ScrollView>("list"), rows);
    Frames(1);
    const ScrollView& dialog = The<ScrollView>("dialog");
    Input::Take({.kind = InputEvent::Kind::Wheel, .position = On("list"), .wheel = {0, -1}});
    Frames(1);
    EXPECT_EQ(dialog.VerticalPosition() < 1, rows == 1) << "by the wheel";
    // The wheel may have moved the dialog already, so the drag is measured from here and not from
    // 1.
    const float before = dialog.VerticalPosition();
    Drag({0, 100}, 5);
    EXPECT_EQ(dialog.VerticalPosition() < before, rows == 1) << "by the finger";
    LetGo();
  }
}

TEST_F(ScrollViewTest, CodeScrollsToWhatItHasJustAdded) {
  ScrollView& list = List(10);
  EXPECT_EQ(list.content->Size().y, 10 * 100 - 8 + 24) << "without waiting for a frame";
  for (float position : {1.0f, 0.25f, 0.0f}) {
    list.SetVerticalPosition(position);
    EXPECT_NEAR(list.VerticalPosition(), position, 1e-4f);
    float above = On("rows", {0.5f, 1}).y - On("list", {0.5f, 1}).y;
    // At 0.25 the content's top edge stands 0.75 * 716 = 537 above that of the list.
    EXPECT_NEAR(above, (1 - position) * (1016 - 300), 1e-2f);
  }
  SceneObject& last = list.content->Child(9).Object();
  last.Destroy();
  EXPECT_EQ(list.content->Size().y, 916) << "without what is destroyed";
  list.SetVerticalPosition(1);
  Frames(2);
  // The positions set since the list was built came and went without a frame between them.
  // Listeners hear in a frame where the content is by then, so nothing is told of the way there.
  EXPECT_EQ(heard, "") << "it was at the top before, and is again";
  list.SetVerticalPosition(0.5f);
  Frames(2);
  EXPECT_EQ(heard, "50 ");
}

TEST_F(ScrollViewTest, TheContentFollowsTheFingerAndComesBackFromItsEnds) {
  ScrollView& list = List(10);
  Frames(1);
  // Of the 716 pixels that can be scrolled 71.6 are a tenth, which leads from 1 to 0.9.
  Drag({0, 10 + 71.6f});  // the first 10 pixels tell a drag from a press
  EXPECT_NEAR(list.VerticalPosition(), 0.9f, 1e-3f);
  for (int i = 0; i < 20; ++i) Frames(1);  // a finger that rests takes the speed away
  LetGo();
  EXPECT_NEAR(list.VerticalPosition(), 0.9f, 1e-3f);

  list.SetVerticalPosition(1);
  Drag({0, -100});
  float pulled = list.VerticalPosition();
  EXPECT_GT(pulled, 1.02f);
  // If the content kept up with all 100 pixels, it would be 100 / 716 = 0.14 past the start.
  EXPECT_LT(pulled, 1.14f) << "less far than the finger";
  LetGo();
  EXPECT_GT(list.VerticalPosition(), 1);
  Frames(30);
  // Exact on purpose: the way back has to arrive and stop, not just come close.
  EXPECT_EQ(list.VerticalPosition(), 1);
  EXPECT_EQ(list.velocity, Vector2{});

  Drag({300, 0}, 3);
  LetGo();
  EXPECT_EQ(list.content->LocalPosition().x, 0) << "it scrolls up and down only";
}

TEST_F(ScrollViewTest, LetGoInMotionTheContentRunsOn) {
  ScrollView& list = List(30);
  Drag({0, 100}, 5);
  LetGo();
  float speed = list.velocity.y, position = list.VerticalPosition();
  EXPECT_GT(speed, 200);
  Frames(10);
  EXPECT_LT(list.VerticalPosition(), position);
  EXPECT_LT(list.velocity.y, speed);
  finger.Down(On("list"));
  Frames(1);
  EXPECT_EQ(list.velocity, Vector2{}) << "a touch stops it";
  LetGo();

  list.SetEnabled(false);
  position = list.VerticalPosition();
  Drag({0, 100}, 5);
  LetGo();
  EXPECT_EQ(list.VerticalPosition(), position);
}

TEST_F(ScrollViewTest, ASmallContentRestsAtItsPivotAndStillTellsWhereItIsPulled) {
  ScrollView& list = List(1);
  EXPECT_EQ(list.VerticalPosition(), 1);
  // A single row leaves nothing to scroll, yet a pull down must read as more than 1 and a pull up
  // as less than 0, and both must return to 1.
  for (float by : {-50.0f, 50.0f}) {
    Drag({0, by});
    EXPECT_EQ(list.VerticalPosition() > 1, by < 0);
    EXPECT_EQ(list.VerticalPosition() < 0, by > 0);
    LetGo();
    Frames(30);
    EXPECT_EQ(list.VerticalPosition(), 1);
  }
}

TEST_F(ScrollViewTest, TellsWhenItIsLetGoPastAnEnd) {
  for (int rows : {2, 10}) {
    ScrollView& list = List(rows);
    std::string pulled;
    list.onPulledPastStart += {kNoOwner, [&] { pulled += "start "; }};
    list.onPulledPastEnd += {kNoOwner, [&] { pulled += "end "; }};
    for (float by : {-50.0f, 50.0f, -50.0f}) {
      // Puts the content at the very end that the next pull goes past, the top for a pull down and
      // the bottom for a pull up.
      list.SetVerticalPosition(by < 0 ? 1 : 0);
      Drag({0, by});
      LetGo();
      Frames(30);
    }
    EXPECT_EQ(pulled, "start end start ") << rows;

    // By the wheel: the first turn only leads to the end.
    pulled.clear();
    // A turn of the wheel moves 60 pixels. From 20 below the top the first turn stops at the top,
    // the second goes past it, and the third leads back down without an event. Two rows have no
    // way to go, so there each turn counts.
    list.SetVerticalPosition(rows > 2 ? 1 - 20 / 716.0f : 1);
    for (float notch : {1.0f, 1.0f, -1.0f}) {
      Input::Take({.kind = InputEvent::Kind::Wheel, .position = On("list"), .wheel = {0, notch}});
      Frames(1);
    }
    EXPECT_EQ(pulled, rows > 2 ? "start " : "start start end ");
  }
}

TEST_F(ScrollViewTest, BarAndWheelMoveTheContent) {
  ScrollView& list = List(10);
  Frames(1);
  EXPECT_NEAR(list.verticalBar->size, 300 / 1016.0f, 1e-4f);
  finger.Down(On("handle"));
  Frames(1);
  finger.Move(On("bar", {0.5f, 0}));
  Frames(1);
  LetGo();
  EXPECT_NEAR(list.VerticalPosition(), 0, 1e-4f);
  Input::Take({.kind = InputEvent::Kind::Wheel, .position = On("list"), .wheel = {0, 1}});
  Frames(1);
  EXPECT_NEAR(list.VerticalPosition(), 60 / 716.0f, 1e-4f);
  EXPECT_NEAR(list.verticalBar->value, list.VerticalPosition(), 1e-4f);
}

}  // namespace
