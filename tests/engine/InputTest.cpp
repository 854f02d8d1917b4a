/*
 * Feeds device events into the input and checks what each following frame reports. Take only
 * collects events; a frame has to run before touches, keys, typed text or wheel show them, so Next
 * runs one and then writes the touches as short text. Fingers and the left mouse button share one
 * list of touches.
 */
#include "engine/input/Input.h"

#include "engine/frame/FrameLoop.h"
#include "support/EngineTest.h"

namespace {

using Kind = InputEvent::Kind;

struct InputTest : EngineTest {
  /// The touches of the next frame, each as finger, phase and position: "0B10 1M20".
  std::string Next() {
    Frames(1);
    std::string text;
    for (const Touch& touch : Input::Touches()) {
      text += text.empty() ? "" : " ";
      // The phase picks its letter by its number, so the letters must keep the order of the
      // phases: B for a new touch, M moved, S still, E lifted, C when the focus is lost.
      text += std::to_string(touch.finger) + "BMSEC"[int(touch.phase)] +
              std::to_string(int(touch.position.x));
    }
    return text;
  }
  static void Finger(Kind kind, int finger, float x) {
    Input::Take({.kind = kind, .position = {x, 5}, .finger = finger});
  }
  static void Mouse(Kind kind, float x, int button = 0) {
    Input::Take({.kind = kind, .position = {x, 5}, .button = button});
  }
};

TEST_F(InputTest, FingersAreListedFromTheFirstFrameToTheLast) {
  // The device's own number does not matter: 77 becomes 0, the lowest one free.
  Finger(Kind::TouchDown, 77, 10);
  EXPECT_EQ(Next(), "0B10");
  EXPECT_EQ(Next(), "0S10");
  Finger(Kind::TouchDown, 5, 50);
  Finger(Kind::TouchMove, 77, 15);
  // Two moves in one frame become one, from 10 to 20.
  Finger(Kind::TouchMove, 77, 20);
  EXPECT_EQ(Next(), "0M20 1B50");
  EXPECT_EQ(Input::Touches()[0].movement, (Vector2{10, 0}));
  Finger(Kind::TouchUp, 77, 20);
  EXPECT_EQ(Next(), "0E20 1S50");
  // 0 is free again, but the list goes by age, so the new touch stands behind 1.
  Finger(Kind::TouchDown, 6, 30);
  EXPECT_EQ(Next(), "1S50 0B30") << "the lowest free number";
  Input::Take({.kind = Kind::FocusLost});
  EXPECT_EQ(Next(), "1C50 0C30");
  // This touch was already cancelled, so lifting the finger changes nothing.
  Finger(Kind::TouchUp, 5, 50);
  EXPECT_EQ(Next(), "");
}

TEST_F(InputTest, NothingOfAQuickTouchIsLost) {
  // All six events arrive before one frame. Each touch still gets a frame to begin, to move and to
  // end, and the second waits for the first.
  for (int tap = 0; tap < 2; ++tap) {
    Mouse(Kind::MouseDown, 10);
    Mouse(Kind::MouseMove, 30);
    Mouse(Kind::MouseUp, 40);
  }
  for (const char* frame : {"0B10", "0M40", "0E40", "0B10", "0M40", "0E40", ""}) {
    EXPECT_EQ(Next(), frame);
  }
}

TEST_F(InputTest, TheMouseIsAFingerWhileItsLeftButtonIsDown) {
  Mouse(Kind::MouseMove, 10);
  // Another button moves the pointer but makes no touch.
  Mouse(Kind::MouseDown, 20, 1);
  EXPECT_EQ(Next(), "");
  EXPECT_EQ(Input::MousePosition(), (Vector2{20, 5}));
  // A finger the device calls 0 must not be confused with the mouse.
  Finger(Kind::TouchDown, 0, 70);
  Mouse(Kind::MouseDown, 30);
  EXPECT_EQ(Next(), "0B70 1B30");
}

TEST_F(InputTest, KeysTextAndWheelBelongToOneFrame) {
  Input::Take({.kind = Kind::KeyDown, .key = Key::Back});
  Input::Take({.kind = Kind::Text, .text = "é"});
  Input::Take({.kind = Kind::Wheel, .wheel = {0, 1}});
  Input::Take({.kind = Kind::Wheel, .wheel = {0, 2}});
  EXPECT_FALSE(Input::WentDown(Key::Back));
  Frames(1);
  EXPECT_TRUE(Input::WentDown(Key::Back));
  // The key and the text stand in one list, in the order they came.
  ASSERT_EQ(Input::Typed().size(), 2u);
  EXPECT_EQ(Input::Typed()[1].text, "é");
  EXPECT_EQ(Input::Wheel(), (Vector2{0, 3}));
  Frames(1);
  EXPECT_FALSE(Input::WentDown(Key::Back));
  EXPECT_TRUE(Input::Typed().empty());
  // Wheel steps add up within a frame, 1 + 2 above, and start again from nothing.
  EXPECT_EQ(Input::Wheel(), Vector2{});
}

}  // namespace
