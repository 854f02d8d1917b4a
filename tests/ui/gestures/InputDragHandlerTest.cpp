/*
 * Plays drags with simulated fingers on a small interface scene and checks when a card is picked
 * up, where its copy goes and what the slot under it hears. Each listener of the fixture appends a
 * word to one string, so a single comparison covers which events came and in what order. Tests
 * clear that string between phases. A press stays down until Lift, so Hold or another press comes
 * first, moves may follow, and Lift ends it.
 */
#include "engine/language/Format.h"
#include "support/WidgetTest.h"
#include "ui/gestures/InputCoverHandler.h"
#include "ui/gestures/InputDragHandler.h"

/// A card that is held for half a second before it can be dragged to a slot, and one beside it.
class InputDragHandlerTest : public WidgetTest {
 protected:
  // The card is 100 wide and the slot 200, so a copy scaled to the slot has an x scale of 2. Their
  // centres are at x 150 and x 700, which the tests use as start and target.
  InputDragHandlerTest() {
    Show(R"(
      {"name": "gestures", "rect": {}, "components": {
        "EventSystemModuleManager": {"eventSystem": "events"}, "GestureMonitor": {}}},
      {"name": "cards", "rect": {"fill": 0}, "children": [
        {"name": "card", "rect": {"left": 100, "bottom": 100, "width": 100, "height": 100},
         "components": {"Image": {}, "BoxCollider2D": {}, "InputDropHandler": {}, "InputDragHandler": {
           "timeToBeginDrag": 0.5, "dragAreaRoot": "cards", "scaleToSurfaces": true}}},
        {"name": "other", "rect": {"left": 300, "bottom": 100, "width": 100, "height": 100},
         "components": {"InputDragHandler": {}}}]},
      {"name": "slot", "rect": {"left": 600, "bottom": 100, "width": 200, "height": 100},
       "components": {"BoxCollider2D": {}, "InputCoverHandler": {}}})");
    auto& slot = The<InputCoverHandler>("slot");
    slot.Dropped += {kNoOwner, [this](SceneObject& copy, Vector2 start) {
                       Vector3 at = copy.GetTransform().Position();
                       heard += Format("{0} from {1:0} at {2:0} ", copy.name, start.x, at.x);
                     }};
    slot.Left += {kNoOwner, [this] { heard += "exit "; }};
    slot.onCovered += {kNoOwner, [this] { heard += "covered "; }};
    The<InputDragHandler>("card").onDragEnd += {kNoOwner, [this] { heard += "end "; }};
  }

  void Hold(std::string_view name, int frames) {
    finger.Down(On(name));
    Frames(frames);
  }
  void Move(Vector2 to, int frames = 1) {
    finger.Move(to);
    Frames(frames);
  }
  void Lift() {
    finger.Up();
    Frames(2);
  }
  bool Dragged(std::string_view name) { return The<InputDragHandler>(name).IsBeingDragged; }
  Finger second{1};
  // Finds a copy of the card only, by its name; drags of the other object are checked through
  // Dragged instead.
  Handle<SceneObject> Copy() { return Named("canvas").Find("card_dragObject"); }
};

TEST_F(InputDragHandlerTest, ACopyFollowsTheFingerToItsTarget) {
  Hold("card", 10);
  EXPECT_FALSE(Copy());
  Frames(10);
  ASSERT_TRUE(Copy());
  EXPECT_TRUE(Dragged("card"));
  Move({700, 150});
  EXPECT_EQ(Copy()->GetTransform().LocalScale().x, 2) << "fills the slot";
  Move({500, 300});
  EXPECT_EQ(Copy()->GetTransform().LocalScale().x, 1);
  Move({690, 150}, 76);
  // The first visit to the slot lasted one frame and gave no covered, only the exit on leaving;
  // the stay of 76 frames gave two.
  EXPECT_EQ(heard, "exit covered covered ");
  heard.clear();
  Lift();
  // The end is heard twice for one drop: before the slot is left and after it has taken the copy.
  EXPECT_EQ(heard, "end exit card_dragObject from 150 at 690 end ");
  EXPECT_FALSE(Copy());
  EXPECT_FALSE(Dragged("card"));

  // The next one is free again, and is dropped on nothing.
  heard.clear();
  Hold("other", 4);
  EXPECT_TRUE(Dragged("other"));
  Lift();
  EXPECT_FALSE(Dragged("other"));
}

TEST_F(InputDragHandlerTest, OnlyAHeldCardIsDraggedAndOnlyOne) {
  Hold("card", 5);
  Move({150, 300}, 20);
  Lift();
  finger.Down({50, 50});
  Frames(2);
  Move({150, 150}, 2);
  EXPECT_FALSE(Copy()) << "a new finger has to hold it, too";
  Lift();

  Hold("card", 5);
  Move({150, 300}, 20);
  EXPECT_FALSE(Copy()) << "the finger left it";
  // The time away counts: five frames on the card plus this one would fall short, as ten do in the
  // first test, yet the copy appears at once.
  Move({150, 150});
  EXPECT_TRUE(Copy()) << "and came back";
  Move({350, 150}, 5);
  EXPECT_FALSE(Dragged("other"));

  heard.clear();
  Move({700, 150});
  The<InputDragHandler>("card").SetEnabled(false);
  EXPECT_EQ(heard, "exit end ") << "no drop";
  EXPECT_FALSE(Copy());
  Lift();
}

TEST_F(InputDragHandlerTest, WhatLiesUnderOthersStaysThere) {
  SceneObject& cover = SceneObject::Clone(Named("card"), Named("canvas").GetTransform());
  // Without its own handler the clone can only cover the card, so a copy could come from nothing
  // but the card beneath.
  cover.Get<InputDragHandler>()->Destroy();
  Hold("card", 20);
  EXPECT_FALSE(Copy());
}

TEST_F(InputDragHandlerTest, OnlyTheFingerThatTookItDropsIt) {
  Hold("card", 20);
  Move({700, 150}, 2);
  second.Down({300, 350});
  Frames(2);
  second.Move({200, 450});
  Frames(2);
  EXPECT_EQ(Copy()->GetTransform().Position().x, 700);
  second.Up();
  Frames(2);
  EXPECT_TRUE(Dragged("card"));
  // The second finger is down again during the drop, which must still belong to the first.
  second.Down({300, 350});
  Frames(2);
  EXPECT_EQ(heard, "");
  Lift();
  EXPECT_EQ(heard, "end exit card_dragObject from 150 at 700 end ");
  second.Up();
  Frames(2);

  heard.clear();
  Hold("card", 20);
  Move({700, 150}, 2);
  Input::Take({.kind = InputEvent::Kind::FocusLost});
  Frames(2);
  EXPECT_EQ(heard, "end exit end ") << "a call drops nothing";
  EXPECT_FALSE(Copy());
}

TEST_F(InputDragHandlerTest, TheWorldRestsMeanwhile) {
  int steps = 0;
  Gestures::Drags += {kNoOwner, [&](DragGesture& drag) { steps += !drag.overInterface; }};
  Gestures::Releases +=
      {kNoOwner, [&](const ReleaseGesture& drag) { steps += !drag.overInterface; }};
  Gestures::Pinches += {kNoOwner, [&] { ++steps; }};
  Hold("card", 20);
  Move({500, 400}, 2);
  second.Down({300, 450});
  Frames(2);
  second.Move({200, 350});
  Frames(2);
  EXPECT_TRUE(Dragged("card"));
  Lift();
  EXPECT_EQ(steps, 0);
}

TEST_F(InputDragHandlerTest, AnErrorOfATargetLeavesNoCopyBehind) {
  auto& slot = The<InputCoverHandler>("slot");
  // Both the drop and the leaving throw, and yet the copy has to go and the next drag has to
  // start.
  slot.Dropped += {kNoOwner, [] { throw std::runtime_error("full"); }};
  slot.Left += {kNoOwner, [] { throw std::runtime_error("gone"); }};
  Hold("card", 20);
  Move({700, 150});
  Lift();
  EXPECT_FALSE(Copy());
  Hold("other", 4);
  EXPECT_TRUE(Dragged("other"));
}
