/*
 * Puts fingers on a screen and checks which gestures come out of the GestureMonitor, in which
 * order and with what data. Listeners append a word for each event to one string; a test leads the
 * fingers frame by frame and compares that string, which Heard empties. They stay until the test
 * ends, so those added earlier go on writing. Other tests watch the event system, which is off
 * while a finger drags the world and comes back when the finger is lifted or recognition is
 * switched off.
 */
#include "diagnostics/VNBuildConfiguration.h"
#include "diagnostics/debug/DebugMenu.h"
#include "diagnostics/telemetry/MetricsSystem.h"
#include "engine/input/EventSystem.h"
#include "engine/language/Format.h"
#include "engine/widgets/Button.h"
#include "engine/world/BoxCollider.h"
#include "engine/world/BoxCollider2D.h"
#include "engine/world/Camera.h"
#include "support/WidgetTest.h"
#include "ui/gestures/EventSystemModuleManager.h"
#include "ui/gestures/GestureMonitor.h"

/// A world of 1000 x 500 units, one for each pixel, with a tower that wants its gestures for
/// itself, and a button over it. A finger may move 22 pixels and still tap; a swipe takes 252.
class GesturesTest : public WidgetTest {
 protected:
  GesturesTest() {
    Show(R"(
      {"name": "gestures", "rect": {}, "components": {
        "EventSystemModuleManager": {"eventSystem": "events"}, "GestureMonitor": {}}},
      {"name": "ok", "rect": {"left": 0, "bottom": 0, "width": 100, "height": 50},
       "components": {"Image": {}, "Button": {}}})");
    eye = Eye("UI Camera");
    SceneObject& tower = SceneObject::New("tower");
    tower.tag = "Gesture Blocker";
    tower.Add<BoxCollider2D>().area = Rect{800, 400, 50, 50};
    The<Button>("ok").onClick += {kNoOwner, [this] { heard += "click "; }};
    Hear(Gestures::Taps, "tap");
    Hear(Gestures::Holds, "hold");
    Gestures::Swipes += {kNoOwner, [this](const SwipeGesture& swipe) {
                           // Picks the letter by the enum's value, so it depends on the order up,
                           // down, left, right.
                           heard += Format("swipe{0} ", "UDLR"[int(swipe.direction)]);
                         }};
  }

  Handle<Camera> Eye(const std::string& tag) {
    SceneObject& object = SceneObject::New("eye");
    object.tag = tag;
    object.GetTransform().SetPosition({500, 250, -10});
    Camera& camera = object.Add<Camera>();
    camera.orthographic = true;
    // Half the height of 500 pixels; with the eye at (500, 250), world and screen coordinates are
    // equal, and a finger at (810, 410) is on the tower.
    camera.orthographicSize = 250;
    return camera;
  }

  void Hear(Event<const TouchGesture&>& event, const std::string& name) {
    event += {kNoOwner, [this, name](const TouchGesture& touch) {
                heard += name + At(touch.position) + Where(touch) + " ";
              }};
  }
  void HearDrags(bool use) {
    Hear(Gestures::Touches, "touch");
    Gestures::Drags += {kNoOwner, [this, use](DragGesture& drag) {
                          // Or-ed, so that a listener with no use for the drag leaves another's
                          // claim standing.
                          drag.used |= use;
                          heard += (drag.first ? "first" : "drag") +
                                   At(drag.offset * Screen::size) + Where(drag) + " ";
                        }};
    Gestures::Releases += {kNoOwner, [this](const ReleaseGesture& release) {
                             heard += "release" + At(release.velocity * Screen::size) + " ";
                           }};
  }
  void HearPinches() {
    auto hear = [this](Event<const PinchGesture&>& event, const std::string& name) {
      event += {kNoOwner, [this, name](const PinchGesture& pinch) {
                  heard += Format("{0}{1:0.##} ", name, pinch.ratio);
                }};
    };
    hear(Gestures::PinchStarts, "start");
    hear(Gestures::Pinches, "pinch");
    hear(Gestures::PinchEnds, "end");
  }

  static std::string At(Vector2 point) { return Format("({0:0} {1:0})", point.x, point.y); }
  template <class Gesture>
  static std::string Where(const Gesture& gesture) {
    return (gesture.blocker ? "on " + gesture.blocker->name : "") +
           (gesture.overInterface ? "!" : "");
  }

  /// Puts the finger down and leads it along the way, a point in each frame.
  void Lead(std::initializer_list<Vector2> way) {
    finger.Down(*way.begin());
    Frames(1);
    for (auto at = way.begin() + 1; at != way.end(); ++at) {
      finger.Move(*at);
      Frames(1);
    }
  }
  void Lift(int frames = 1) {
    finger.Up();
    Frames(frames);
  }
  std::string Heard() { return std::exchange(heard, ""); }

  Finger second{1};
  Handle<Camera> eye;
};

TEST_F(GesturesTest, TellsWhatOneFingerDoes) {
  struct Case {
    const char* name;
    std::initializer_list<Vector2> way;
    int rest;  // frames before it is lifted; 8 are more than 0.25 seconds
    const char* heard;
  };
  // Coming back to the start makes no tap, as 30 pixels were already more than 22. A way of 240
  // pixels is short of 252; one of (260, 100) is enough, the longer axis gives the direction, and
  // going on to 900 adds no second swipe.
  for (const Case& c : std::initializer_list<Case>{
           {"tap", {{300, 200}, {310, 210}}, 3, "tap(300 200) "},
           {"hold", {{300, 200}}, 20, "hold(300 200) "},
           {"there and back", {{300, 200}, {330, 200}, {300, 200}}, 0, ""},
           {"on the tower", {{810, 410}}, 0, "tap(810 410)on tower "},
           {"on the interface", {{10, 10}}, 0, "click tap(10 10)! "},
           {"short of a swipe", {{300, 200}, {540, 200}}, 0, ""},
           {"right", {{300, 200}, {400, 200}, {560, 300}, {900, 300}}, 0, "swipeR "},
           {"left", {{600, 200}, {300, 200}}, 0, "swipeL "},
           {"up", {{300, 100}, {400, 400}}, 0, "swipeU "},
           {"down", {{300, 400}, {400, 100}}, 0, "swipeD "},
           {"too slow", {{300, 200}}, 65, "hold(300 200) "}}) {
    SCOPED_TRACE(c.name);
    Lead(c.way);
    Frames(c.rest);
    if (c.rest > 60) {
      finger.Move({900, 200});
      Frames(1);
    }
    Lift(2);
    EXPECT_EQ(Heard(), c.heard);
  }
}

TEST_F(GesturesTest, AShortTouchIsATapOnASlowDeviceToo) {
  finger.Down({300, 200});
  // Two frames take 0.4 seconds here, as long as a dozen ordinary ones, and still it has to be a
  // tap and not a hold.
  Frames(2, 0.2);
  finger.Move({301, 200});
  finger.Up();
  Frames(3, 0.2);
  EXPECT_EQ(Heard(), "tap(300 200) ");
}

TEST_F(GesturesTest, TapsFollowEachOtherAndEndWithACall) {
  for (int i = 0; i < 2; ++i) {
    Lead({{300, 200}});
    Lift();
  }
  EXPECT_EQ(Heard(), "tap(300 200) tap(300 200) ") << "a double tap";

  Lead({{300, 200}});
  Input::Take({.kind = InputEvent::Kind::FocusLost});
  Frames(2);
  EXPECT_EQ(Heard(), "") << "a call is no tap";

  // Of two fingers that are lifted together, one taps.
  finger.Down({300, 200});
  second.Down({500, 200});
  Frames(1);
  second.Up();
  Lift();
  EXPECT_EQ(Heard(), "tap(300 200) ");
}

TEST_F(GesturesTest, ADragBeginsOnTheSecondFrameAndKeepsItsBlocker) {
  HearDrags(false);
  // The tower reaches from 800 to 850, so at 710 the finger has left it, but the drag keeps the
  // blocker it began on. The point at 1010 is past the screen's width of 1000 and is not reported;
  // the next offset is still measured from it, 610 - 1010 = -400.
  Lead({{810, 410}, {810, 410}, {710, 410}, {1010, 410}, {610, 410}});
  EXPECT_EQ(Heard(),
            "touch(810 410)on tower first(0 0)on tower drag(-100 0)on tower drag(-400 0)on tower ")
      << "nothing off the screen";
  Lift();
  // Steps of -100 and -400, shared among five, are -100 a frame, and 30 frames a second make
  // -3000; the step off the screen adds nothing.
  EXPECT_EQ(Heard(), "release(-3000 0) ") << "the mean of five steps";

  Lead({{300, 200}, {340, 200}});  // at once, and no swipe from there to here
  Input::Take({.kind = InputEvent::Kind::FocusLost});
  Frames(1);
  EXPECT_EQ(Heard().substr(0, 43), "touch(300 200) first(40 0) release(-2760 0)");
  Frames(2);
  Heard();
  // The drag begins with the whole way as its first offset. The finger is off the tower by then,
  // but it touched down on it.
  Lead({{810, 410}, {700, 300}});  // in a slow frame
  EXPECT_EQ(Heard(), "touch(810 410)on tower first(-110 -110)on tower ");
}

TEST_F(GesturesTest, TheInterfaceHearsNothingOfAFingerThatDragsTheWorld) {
  HearDrags(true);
  Lead({{200, 25}, {210, 25}});
  EXPECT_TRUE(EventSystem::current) << "it may still be a tap";
  // Now 150 pixels away, it cannot be a tap any more, and the interface stays off until the finger
  // is lifted, even over the button.
  finger.Move({50, 25});
  Frames(1);
  EXPECT_FALSE(EventSystem::current);
  EXPECT_FALSE(GestureMonitor::TapValid());
  Lift();
  EXPECT_TRUE(EventSystem::current);
  EXPECT_TRUE(GestureMonitor::TapValid());
  EXPECT_EQ(Heard().find("click"), std::string::npos);
  Tap("ok");
  EXPECT_NE(Heard().find("click"), std::string::npos);

  // The listener from HearDrags(true) is still there, and its claim holds although this one uses
  // nothing.
  HearDrags(false);
  Lead({{200, 225}, {410, 225}});
  EXPECT_FALSE(EventSystem::current) << "whoever else listens";
}

TEST_F(GesturesTest, PinchesCompareWithTheirStart) {
  HearPinches();
  // Keeps the resting fingers from being heard as a hold.
  GestureMonitor::Instance->holdSeconds = 60;
  Lead({{400, 200}});
  second.Down({500, 200});
  Frames(1);
  EXPECT_EQ(Heard(), "") << "nothing has moved";
  // The pinch starts with the first movement, at a distance of 200 and not at the 100 of the
  // touch; then 50 / 200 gives 0.25.
  for (float x : {600.0f, 450.0f}) {
    second.Move({x, 200});
    Frames(1);
  }
  EXPECT_EQ(Heard(), "start1 pinch1 pinch0.25 ");

  second.Up();
  Frames(2);
  EXPECT_EQ(Heard(), "end0.25 ");
  second.Down({400, 200});  // returns to where the other one is
  Frames(1);
  // The fingers touched at one point, and no ratio can be taken of a distance of zero. The pinch
  // starts with this movement, at one pixel, so that 3 / 1 gives 3.
  second.Move({401, 200});
  Frames(1);
  second.Move({403, 200});
  Frames(1);
  EXPECT_EQ(Heard(), "start1 pinch1 pinch3 ");

  Finger third{2};
  third.Down({100, 400});
  Frames(1);
  EXPECT_EQ(Heard(), "end3 ");
}

TEST_F(GesturesTest, FingersThatMoveApartDragNothing) {
  HearDrags(false);
  finger.Down({400, 200});
  second.Down({500, 300});
  Frames(1);
  // The touch lies midway between the fingers, at (450, 250); steps of 20 and 40 have a mean of
  // 30.
  finger.Move({420, 200});
  second.Move({540, 300});
  Frames(1);
  EXPECT_EQ(Heard(), "touch(450 250) first(30 0) ") << "together: by their mean";
  // Opposite steps of 20 cancel out, and the drag ends instead of going on by zero.
  finger.Move({400, 180});
  second.Move({560, 320});
  Frames(2);
  EXPECT_EQ(Heard().substr(0, 8), "release(");
}

TEST_F(GesturesTest, WhatLiesOverTheWorldTakesItsGestures) {
  SceneObject& card = SceneObject::New("card");
  card.tag = "Gesture Blocker";
  card.GetTransform().SetPosition({500, 200, 0});
  card.Add<BoxCollider>().size = {20, 20, 1};
  HearDrags(false);
  Hear(Gestures::Taps3D, "3D");
  Gestures::Drags3D +=
      {kNoOwner, [&](DragGesture& drag) {
         GestureMonitor::Walk(drag, 0.01f, {kNoOwner, [&](const DragGesture& step) {
                                              if (step.blocker) heard += At(step.position);
                                            }});
       }};
  GestureMonitor::Instance->Use3DRays(Eye("cards"));
  Lead({{500, 200}});
  Lift();
  EXPECT_EQ(Heard(), "3D(500 200)on card release(0 0) ");
  // The card covers 490 to 510 across. The finger stops at 470, short of it, and still Walk hands
  // over steps that have the card as their blocker.
  Lead({{430, 200}, {470, 200}});
  EXPECT_EQ(Heard(), "(490 200)(500 200)(500 200)") << "what the finger has not reached yet";
  Lift(2);
  Heard();

  // Without an eye for 3D rays the same finger is heard by Taps again, and names no blocker
  // although the card is still there.
  GestureMonitor::Instance->Use3DRays(nullptr);
  Lead({{500, 200}});
  Lift();
  EXPECT_EQ(Heard().substr(0, 13), "tap(500 200) ");
}

TEST_F(GesturesTest, SwitchedOffItLeavesTheButtonsAlone) {
  Lead({{300, 200}, {400, 200}});
  EXPECT_FALSE(GestureMonitor::TapValid());
  GestureMonitor::Instance->recognising = false;
  EXPECT_TRUE(GestureMonitor::TapValid());
  finger.Move({700, 200});
  Frames(1);
  Lift(2);
  Lead({{300, 200}});
  Lift(2);
  EXPECT_EQ(Heard(), "swipeR ") << "swipes go on";
}

// A tutorial does that, and waits for a button.
TEST_F(GesturesTest, SwitchedOffDuringADragItGivesTheInterfaceBack) {
  Gestures::Drags += {kNoOwner, [](DragGesture& drag) { drag.used = true; }};
  bool isCancelled = false;
  Gestures::Releases += {kNoOwner, [&](const ReleaseGesture& r) { isCancelled = r.cancelled; }};
  // Kept here, as EventSystem::current is empty while the system is off.
  const EventSystem& events = *EventSystemModuleManager::Instance->eventSystem;
  Lead({{300, 200}, {400, 200}, {500, 200}});
  ASSERT_FALSE(events.ActiveAndEnabled());
  GestureMonitor::Instance->recognising = false;
  Frames(1);
  EXPECT_TRUE(isCancelled);
  EXPECT_TRUE(events.ActiveAndEnabled());
}

TEST_F(GesturesTest, AFingerLiftedWhileItWasOffTapsNothingLater) {
  finger.Down({300, 200});
  Frames(1);
  GestureMonitor::Instance->recognising = false;
  // Lifted with recognition off; once it is on again, the old touch must not end in a tap.
  finger.Up();
  Frames(30);
  GestureMonitor::Instance->recognising = true;
  Frames(3);
  EXPECT_EQ(Heard(), "");
}

TEST_F(GesturesTest, AnErrorOfAListenerEndsThatGestureOnly) {
  // The fixture's listener comes before this one and is heard, "late" comes after it and is not.
  // Releases is an event of its own and goes out all the same.
  Gestures::Taps += {kNoOwner, [] { throw std::runtime_error("no such tile"); }};
  Hear(Gestures::Taps, "late");
  HearDrags(false);
  Log::Written += {kNoOwner, [this](const LogLine& line) { logged.push_back(line.text); }};
  Lead({{300, 200}});
  Lift();
  EXPECT_EQ(Heard(), "tap(300 200) release(0 0) ");
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_NE(logged[0].find("no such tile"), std::string::npos);
}

TEST_F(GesturesTest, TheInterfacesDragsFitTheScreen) {
  struct Case {
    float dotsPerInch;
    int pixels;
  };
  EXPECT_EQ(EventSystem::current->dragThreshold, 8) << "this screen tells no density";
  // The figures fit 0.08 inch, rounded: 12.8, 25.6 and 38.4 pixels. The last case takes the
  // density away again and must return to 8.
  for (Case c : {Case{160, 13}, {320, 26}, {480, 38}, {0, 8}}) {
    Screen::dotsPerInch = c.dotsPerInch;
    Frames(1);
    EXPECT_EQ(EventSystem::current->dragThreshold, c.pixels) << "on another screen";
  }
}

TEST_F(GesturesTest, TheMetricsHearOfClicks) {
  Show(R"({"name": "clicks", "components": {"EventSystem": {}, "MetricsInputModule": {},
                                            "MetricsSystem": {}}},
          {"name": "ok", "rect": {"width": 100, "height": 50},
           "components": {"Image": {}, "Button": {}}})");
  MetricsSystem::ElementName = {kNoOwner, [this](const SceneObject& button) {
                                  heard += button.name;
                                  return std::optional<std::string>();
                                }};
  // The fixture's event system makes way for the new one, so that the tap goes through the
  // MetricsInputModule.
  Named("events").SetActive(false);
  Tap("ok");
  EXPECT_EQ(Heard(), "ok");
}

TEST_F(GesturesTest, SixFingersPullOutTheDevelopersMenu) {
  // Beta comes first: a menu made in the round for developers would still be found in the one that
  // expects none.
  for (const auto build :
       {VNBuildConfiguration::Build::Beta, VNBuildConfiguration::Build::Development}) {
    const bool isForDevelopers = build == VNBuildConfiguration::Build::Development;
    // Shown inactive, so that the build is set before the component wakes up.
    Show(R"({"name": "developers", "active": false, "rect": {"fill": 0}, "components": {
               "DebugMenuGestures": {"menu": {"template": "debug_menu"}}}})");
    VNBuildConfiguration::Current = build;
    Named("developers").SetActive(true);
    Frames(1);
    EXPECT_EQ(bool(DebugMenu::Instance), isForDevelopers);
  }
  std::vector<Finger> fingers;
  for (int i = 0; i < 6; ++i) fingers.emplace_back(i).Down({500, 50 + 60.0f * float(i)});
  Frames(1);
  // Raised by hand while six fingers are down; it starts ten pixels from the left edge. The
  // release at x = 2, back at that edge, hides the menu again.
  Gestures::Swipes(SwipeGesture{.direction = SwipeDirection::Right, .start = {10, 100}});
  EXPECT_TRUE(DebugMenu::Instance->shown);
  Gestures::Releases(ReleaseGesture{.position = {2, 100}});
  EXPECT_FALSE(DebugMenu::Instance->shown);
}
