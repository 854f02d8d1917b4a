/*
 * Plays fingers, keys and a wheel into an event system and checks who hears what, and in which
 * order. Small handler components write their object's name and the event into one shared string,
 * which the tests compare as a whole. The fixture lays out a screen of known areas, and Touch
 * plays a gesture over it with a frame for each step. Touch empties the string just before the
 * finger lands, so it returns the events of that gesture alone; tests that drive a Finger or Input
 * themselves must empty it where earlier notes would disturb.
 */
#include "engine/input/EventSystem.h"
#include "engine/input/InputModule.h"
#include "engine/input/PointerHandlers.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/CanvasRaycaster.h"
#include "engine/widgets/Graphic.h"
#include "engine/world/Camera.h"
#include "engine/world/Screen.h"
#include "support/EngineTest.h"
#include "support/Finger.h"

namespace {

std::string events;

void Note(const Component& component, const char* event) {
  // The gap comes before each note but the first, so two notes read "button.down button.up" with
  // nothing to trim at either end.
  events += (events.empty() ? "" : " ") + component.Name() + "." + event;
}

// Draws nothing, but being a Graphic it gives an object an area that a touch can hit.
struct Plate : Graphic {
  void BuildMesh(Triangles&, Rect) override {}
};

struct Presses : Component, PointerDownHandler, PointerUpHandler, PointerClickHandler {
  void OnPointerDown(PointerEventData&) override { Note(*this, "down"); }
  void OnPointerUp(PointerEventData&) override { Note(*this, "up"); }
  void OnPointerClick(PointerEventData& data) override {
    // Only a count of exactly 2 is a double click; a third quick one would be noted as a plain
    // click.
    Note(*this, data.clickCount == 2 ? "double" : "click");
  }
};

struct Drags : Component, PotentialDragHandler, BeginDragHandler, DragHandler, EndDragHandler {
  void OnPotentialDrag(PointerEventData&) override { Note(*this, "maybe"); }
  void OnBeginDrag(PointerEventData&) override { Note(*this, "begin"); }
  void OnDrag(PointerEventData&) override { Note(*this, "drag"); }
  void OnEndDrag(PointerEventData&) override { Note(*this, "end"); }
};

struct Drops : Component, DropHandler {
  void OnDrop(PointerEventData& data) override {
    // The joined text is a temporary that lives until Note returns, so its pointer holds long
    // enough.
    Note(*this, ("drop of " + data.dragged->name).c_str());
  }
};

struct Hovers : Component, PointerEnterHandler, PointerExitHandler {
  void OnPointerEnter(PointerEventData&) override { Note(*this, "enter"); }
  void OnPointerExit(PointerEventData&) override { Note(*this, "exit"); }
};

struct Selects : Component, SelectHandler, DeselectHandler, SubmitHandler, ScrollHandler {
  void OnSelect() override { Note(*this, "select"); }
  // The pointer is null when the selection is left by something other than a press.
  void OnDeselect(const PointerEventData* touch) override {
    Note(*this, touch ? "left by touch" : "left");
  }
  void OnSubmit() override { Note(*this, "submit"); }
  // Notes the same word "up" as Presses does for a lifted finger, so "button.up" can also mean the
  // wheel.
  void OnScroll(PointerEventData& data) override { Note(*this, data.scroll.y > 0 ? "up" : "down"); }
};

/// A screen of 100 pixels: a list with two entries on its left, a button and a bin on its right.
struct PointerEventsTest : EngineTest {
  // Put hangs objects without a parent onto this canvas; some tests point it at another one to
  // build there.
  Canvas* canvas = nullptr;
  SceneObject *list = nullptr, *first = nullptr, *second = nullptr, *button = nullptr,
              *bin = nullptr;

  PointerEventsTest() {
    events.clear();
    Screen::size = Vector2{100, 100};
    canvas = &MakeCanvas("canvas");
    list = &Put<Drags>("list", {0, 0, 50, 100});
    // The entries leave the rows from 40 to 50 free, where a finger meets the list itself. Between
    // 50 and 60 across there is nothing at all.
    first = &Put<Presses>("first", {0, 0, 50, 40}, list);
    second = &Put<Presses>("second", {0, 50, 50, 40}, list);
    button = &Put<Presses>("button", {60, 0, 30, 30});
    bin = &Put<Drops>("bin", {60, 60, 30, 30});
    SceneObject& system = SceneObject::New("events");
    system.Add<EventSystem>();
    system.Add<InputModule>();
    Frames(1);
  }

  static Canvas& MakeCanvas(std::string name) {
    SceneObject& object = SceneObject::NewRect(std::move(name));
    object.Add<CanvasRaycaster>();
    return object.Add<Canvas>();
  }
  /// The area counts from the canvas's lower left corner.
  template <class Handlers>
  SceneObject& Put(const char* name, Rect area, SceneObject* parent = nullptr) {
    SceneObject& object =
        SceneObject::NewRect(name, (parent ? *parent : canvas->Object()).GetTransform());
    // The cast holds because NewRect gives the object a RectTransform.
    auto& rect = static_cast<RectTransform&>(object.GetTransform());
    // With anchors and pivot at zero the position is the offset between the lower left corners of
    // object and parent. For the entries that equals the canvas's corner only because the list
    // starts at (0, 0).
    rect.anchorMin = rect.anchorMax = rect.pivot = Vector2{};
    rect.anchoredPosition = area.Min();
    rect.sizeDelta = area.Size();
    object.Add<Plate>();
    object.Add<Handlers>();
    return object;
  }

  /// Puts a finger down, moves it from point to point and lifts it; a frame for each.
  std::string Touch(const std::vector<Vector2>& way, double secondsBefore = 1) {
    // The wait passes before the finger lands and is what tells a double click from two single
    // ones. It is spread over ten frames, and whatever they cause is wiped by the clearing below.
    Frames(10, secondsBefore / 10);
    events.clear();
    Finger finger;
    // The way needs at least one point; with a single one the finger goes down and up in place.
    finger.Down(way[0]);
    Frames(1);
    for (std::size_t i = 1; i < way.size(); ++i) {
      finger.Move(way[i]);
      Frames(1);
    }
    finger.Up();
    Frames(1);
    return events;
  }
};

TEST_F(PointerEventsTest, PressesBecomeClicksDragsOrDrops) {
  // The button doesn't listen to drags, so a finger may wander on it and still click, and leaving
  // it costs the click only if the finger isn't back when it lifts. On the list 5 pixels are still
  // a press, while 10 start a drag, which takes the press from the entry: it hears "up" but no
  // click. A move to the point where the finger already is brings no further "drag". A drop is
  // heard before the drag ends.
  struct {
    std::vector<Vector2> way;
    const char* heard;
  } cases[] = {
      {{{70, 10}}, "button.down button.up button.click"},
      {{{70, 10}, {75, 20}}, "button.down button.up button.click"},
      {{{70, 10}, {70, 40}}, "button.down button.up"},
      {{{70, 10}, {70, 40}, {70, 10}}, "button.down button.up button.click"},
      {{{70, 40}, {70, 10}}, ""},
      {{{10, 10}}, "first.down list.maybe first.up first.click"},
      {{{10, 10}, {15, 10}}, "first.down list.maybe first.up first.click"},
      // From the threshold on the list has the finger, wherever it goes.
      {{{10, 10}, {20, 10}, {20, 10}, {10, 10}},
       "first.down list.maybe list.begin first.up list.drag list.drag list.end"},
      {{{10, 10}, {10, 30}, {70, 10}},
       "first.down list.maybe list.begin first.up list.drag list.drag list.end"},
      {{{10, 45}, {70, 70}}, "list.maybe list.begin list.drag bin.drop of list list.end"},
      {{{55, 50}, {10, 10}}, ""},
  };
  for (auto& c : cases) EXPECT_EQ(Touch(c.way), c.heard);
}

TEST_F(PointerEventsTest, WhatIsCoveredOrSwitchedOffHearsNothing) {
  struct {
    std::function<void()> change;
    const char* heard;
  } cases[] = {
      {[] {}, "button.down button.up button.click"},
      {[&] { button->Get<Presses>()->SetEnabled(false); }, ""},
      {[&] { button->Get<Presses>()->SetEnabled(true); }, "button.down button.up button.click"},
      {[&] {
         // Comes last on the canvas and therefore lies over the button.
         Put<Presses>("cover", {0, 0, 100, 100});
       },
       "cover.down cover.up cover.click"},
      {[&] { canvas->Object().Find("cover")->Get<Graphic>()->catchesTouches = false; },
       "button.down button.up button.click"},
      {[&] { button->Add<CanvasGroup>().catchesTouches = false; }, ""},
      {[&] {
         button->Get<CanvasGroup>()->catchesTouches = true;
         // A group that can't be seen can't be touched either, even though it catches touches
         // again.
         button->Get<CanvasGroup>()->opacity = 0;
       },
       ""},
      {[&] { button->Get<CanvasGroup>()->SetEnabled(false); },
       "button.down button.up button.click"},
      {[&] { canvas->Object().Get<CanvasRaycaster>()->SetEnabled(false); }, ""},
  };
  // Each change stays in force for the cases after it, so their order matters: the fifth, for
  // example, uncovers the button only because the fourth has covered it.
  for (auto& c : cases) {
    c.change();
    EXPECT_EQ(Touch({{70, 10}}), c.heard);
  }
}

TEST_F(PointerEventsTest, TheFrontmostCanvasIsTouched) {
  // The declarators run from left to right: the first pointer keeps the old canvas before the
  // member moves on to the new one, into which Put then builds.
  Canvas *below = canvas, *above = canvas = &MakeCanvas("above");
  Put<Presses>("other", {0, 0, 100, 100});
  EXPECT_EQ(Touch({{70, 10}}), "other.down other.up other.click");
  // With equal sorting the later canvas was in front; a higher order now beats that.
  below->sortingOrder = 1;
  EXPECT_EQ(Touch({{70, 10}}), "button.down button.up button.click");
  // The layer counts before the order: layer 1 with order 0 wins over layer 0 with order 1.
  above->sortingLayer = {1};
  EXPECT_EQ(Touch({{70, 10}}), "other.down other.up other.click");
  Camera& camera = SceneObject::New("camera").Add<Camera>();
  // Even its higher layer doesn't help a canvas that belongs to a camera against one that lies on
  // the screen.
  above->camera = &camera;
  EXPECT_EQ(Touch({{70, 10}}), "button.down button.up button.click")
      << "the screen lies over all cameras";
}

TEST_F(PointerEventsTest, CanvasesInTheWorldAreTouchedThroughTheirCamera) {
  canvas = &MakeCanvas("sign");
  canvas->inWorld = true;
  static_cast<RectTransform&>(canvas->GetTransform()).sizeDelta = Vector2{4, 2};
  SceneObject& plate = Put<Presses>("plate", {0, 0, 4, 2});
  canvas->GetTransform().SetPosition({3, 0, 6});
  canvas->GetTransform().SetRotation(Quaternion::Euler({90, 0, 0}));  // flat on the ground
  Camera& camera = SceneObject::New("camera").Add<Camera>();
  camera.GetTransform().SetRotation(Quaternion::Euler({31, 45, 0}));
  canvas->camera = &camera;
  // These lie on the screen, in front of everything a camera shows, and would catch the touches;
  // the two entries vanish with the list.
  for (SceneObject* other : {list, button, bin}) other->SetActive(false);
  for (bool orthographic : {true, false}) {
    camera.orthographic = orthographic;
    // Without perspective the camera may stand in the very place of the sign; with it, it has to
    // stand back and above to have the sign in view.
    camera.GetTransform().SetPosition(orthographic ? Vector3{3, 0, 6} : Vector3{0, 4, 2});
    // Goes the opposite way to a touch: from a point on the plate through the world to the pixel
    // where the camera shows it.
    auto touch = [&](Vector2 local) {
      Vector3 world = plate.GetTransform().LocalToWorld().Point(local);
      return Touch({camera.WorldToScreen(world).XY()});
    };
    // The plate's pivot is its corner, so its own coordinates run from 0 to 4 and from 0 to 2.
    // These points lie a tenth inside each corner, the next ones a tenth beyond each side.
    for (Vector2 inside : {Vector2{0.1f, 0.1f}, {3.9f, 0.1f}, {3.9f, 1.9f}, {0.1f, 1.9f}}) {
      EXPECT_EQ(touch(inside), "plate.down plate.up plate.click");
    }
    for (Vector2 outside : {Vector2{-0.1f, 1}, {4.1f, 1}, {2, -0.1f}, {2, 2.1f}}) {
      EXPECT_EQ(touch(outside), "");
    }
  }
}

TEST_F(PointerEventsTest, EveryFingerPressesOnItsOwn) {
  Finger one(1), two(2);
  one.Down({70, 10});
  two.Down({10, 10});
  Frames(1);
  one.Up();
  two.Move({10, 40});
  Frames(1);
  // Both fingers act within the same frames. The first one's click and the start of the second
  // one's drag don't disturb each other, and within a frame the first finger's events come first.
  EXPECT_EQ(
      events,
      "button.down first.down list.maybe button.up button.click list.begin first.up list.drag");
}

TEST_F(PointerEventsTest, AQuickSecondPressMakesADoubleClick) {
  Touch({{70, 10}});
  EXPECT_EQ(Touch({{70, 10}}, 0.1), "button.down button.up button.double");
  // A press on something else in between starts the count anew, so the button hears a single click
  // although the pause was short.
  Touch({{10, 10}}, 0.1);
  EXPECT_EQ(Touch({{70, 10}}, 0.1), "button.down button.up button.click");
  // Again the same button, but the pause is now too long for a double click.
  EXPECT_EQ(Touch({{70, 10}}, 0.3), "button.down button.up button.click");
}

/// Not on a slow device, nor where what lies behind takes half a second to come back.
TEST_F(PointerEventsTest, AQuickSecondTapDoesNotReachWhatTheFirstHasUncovered) {
  struct Closes : Component, PointerClickHandler {
    void OnPointerClick(PointerEventData&) override { Object().Destroy(); }
  };
  // How long something must have been in view before a press on it counts. Several tests set it to
  // 0.3 s and then play touches on either side of that time.
  EventSystem::current->Object().Get<InputModule>()->secondsToSee = 0.3f;
  struct Slow {
    double frame, closing;
  };
  for (const Slow slow : {Slow{1 / 30.0, 1 / 30.0}, {0.15, 0.15}, {1 / 30.0, 0.5}}) {
    // Closes notes nothing, so any event in the string must come from the button underneath. The
    // handle turns empty once the page is destroyed.
    const Handle<SceneObject> page = Put<Closes>("page", {0, 0, 100, 100});
    Frames(10, 0.1);
    events.clear();
    Finger finger;
    // Both taps are taken in before a frame runs, as when a device lags behind the player's
    // finger. The second must not go through to the button after the first has closed the page.
    for (int tap = 0; tap < 2; ++tap) {
      finger.Down({70, 10});
      finger.Move({71, 10});
      finger.Up();
    }
    Frames(3, slow.frame);
    EXPECT_FALSE(page);
    // This one frame may last longer than the time to see: in the last case 0.5 s against 0.3 s.
    // Such a frame must not count as time in which the player saw the button.
    Frames(1, slow.closing);
    Frames(5, slow.frame);
    EXPECT_EQ(events, "") << slow.frame << " s a frame, " << slow.closing << " s to close";
  }
}

/// "Show me" in place of "Collect".
TEST_F(PointerEventsTest, SteadyTapsDoNotReachWhatHasTakenTheButtonsPlace) {
  struct GivesWay : Component, PointerClickHandler {
    SceneObject* next = nullptr;
    void OnPointerClick(PointerEventData&) override {
      // One click swaps the two, so the next tap in the same place meets an object that has only
      // just appeared.
      Object().SetActive(false);
      next->SetActive(true);
    }
  };
  EventSystem::current->Object().Get<InputModule>()->secondsToSee = 0.3f;
  SceneObject& next = Put<Presses>("next", {0, 0, 100, 100});
  const Handle<SceneObject> collect = Put<GivesWay>("collect", {0, 0, 100, 100});
  collect->Get<GivesWay>()->next = &next;
  for (const auto& [seconds, reaches] : {std::pair(0.33, false), std::pair(0.5, true)}) {
    next.SetActive(false);
    collect->SetActive(true);
    Frames(10, 0.1);
    std::string heard;
    // Touch adds a frame for down and one for up, which are taken off the pause so that taps
    // follow each other at the given distance. Even 0.33 s, a little over the time to see, reaches
    // nothing in five taps, while 0.5 s does. The notes are gathered here because each Touch
    // clears the string.
    for (int tap = 0; tap < 5; ++tap) heard += Touch({{70, 10}}, seconds - 2 / 30.0);
    EXPECT_EQ(heard.find("next.click") != std::string::npos, reaches) << seconds;
  }
}

TEST_F(PointerEventsTest, WhatHasJustAppearedCanOnlyBeDragged) {
  EventSystem::current->Object().Get<InputModule>()->secondsToSee = 0.3f;
  Frames(10, 0.1);
  for (SceneObject* one : {button, first}) one->SetActive(false);
  // A whole frame without them is what makes them new when they return; switching off and on
  // between two frames would not.
  Frames(1);
  for (SceneObject* one : {button, first}) one->SetActive(true);
  EXPECT_EQ(Touch({{70, 10}}, 0.1), "");
  // The entry is still too new to hear the press, but the list behind it has been in view all
  // along and can be dragged.
  EXPECT_EQ(Touch({{10, 10}, {10, 60}}, 0.05), "list.maybe list.begin list.drag list.end");
  EXPECT_EQ(Touch({{70, 10}}, 0.3), "button.down button.up button.click");
}

TEST_F(PointerEventsTest, WhatIsNewDependsOnWhatThePlayerSees) {
  EventSystem::current->Object().Get<InputModule>()->secondsToSee = 0.3f;
  const struct {
    const char* what;
    std::function<void()> change;
    // Tells whether a press 0.1 s after the change must go unheard. Marking the canvas as new or
    // seen also reaches the button below it.
    bool isNew;
  } cases[] = {
      {"switched off and on by a refresh",
       [&] {
         button->SetActive(false);
         button->SetActive(true);
       },
       false},
      {"part of what offers something else", [&] { canvas->Object().CountAsNew(); }, true},
      {"drawn into sight",
       [&] {
         button->SetActive(false);
         Frames(1);
         button->SetActive(true);
         canvas->Object().CountAsSeen();
       },
       false},
  };
  for (const auto& [what, change, isNew] : cases) {
    // A second of rest lets everything count as seen, so that no case inherits newness from the
    // one before.
    Frames(10, 0.1);
    change();
    EXPECT_EQ(Touch({{70, 10}}, 0.1), isNew ? "" : "button.down button.up button.click") << what;
  }
}

TEST_F(PointerEventsTest, APressIsForgottenWhereSomethingElseIsShownMeanwhile) {
  struct Changes : Component, PointerUpHandler {
    SceneObject* changed = nullptr;
    // Runs while the finger is being lifted, after the press has been noted but before the click
    // is given out, so it can still prevent the click.
    void OnPointerUp(PointerEventData&) override { EventSystem::current->ForgetPress(*changed); }
  };
  Changes& change = first->Add<Changes>();
  // Forgetting the press on the list also forgets the one on the entry inside it. Its neighbour,
  // tried last, has no such effect and the click comes through.
  for (SceneObject* changed : {first, list}) {
    change.changed = changed;
    EXPECT_EQ(Touch({{10, 10}}), "first.down list.maybe first.up");
  }
  change.changed = second;
  EXPECT_EQ(Touch({{10, 10}}), "first.down list.maybe first.up first.click");
}

TEST_F(PointerEventsTest, AHandlerCanRefuseTheClick) {
  struct Refuses : Component, PointerUpHandler {
    // "Up" is heard before the decision about the click, so a handler can still withdraw it here.
    void OnPointerUp(PointerEventData& data) override { data.eligibleForClick = false; }
  };
  button->Add<Refuses>();
  EXPECT_EQ(Touch({{70, 10}}), "button.down button.up");
  struct Dies : Component, PointerDownHandler {
    // With the object gone in the middle of the press, neither "up" nor a click follows, and the
    // list isn't even told of a possible drag.
    void OnPointerDown(PointerEventData&) override { Object().Destroy(); }
  };
  first->Add<Dies>();
  EXPECT_EQ(Touch({{10, 10}}), "first.down");
}

TEST_F(PointerEventsTest, AncestorsKnowThatTheFingerIsOverThem) {
  list->Add<Hovers>();
  first->Add<Hovers>();
  second->Add<Hovers>();
  // Without the other handlers the string holds nothing but "enter" and "exit".
  list->Get<Drags>()->Destroy();
  for (SceneObject* entry : {first, second}) entry->Get<Presses>()->Destroy();
  // Moving from one entry to the other leaves the list entered, as the finger is still over its
  // child. Leaving both sideways ends the entry first and then the list, and lifting the finger in
  // the gap counts as leaving too.
  EXPECT_EQ(
      Touch({{10, 10}, {10, 60}, {55, 50}, {10, 45}}),
      "first.enter list.enter first.exit second.enter second.exit list.exit list.enter list.exit");
}

TEST_F(PointerEventsTest, KeysGoToTheSelectedObjectUntilTheFingerPressesElsewhere) {
  button->Add<Selects>();
  EventSystem& system = *EventSystem::current;
  system.Select(button);
  Input::Take({.kind = InputEvent::Kind::KeyDown, .key = Key::Enter});
  // The wheel goes to what lies under its position, the key to the selected object. The wheel is
  // heard first although it was taken in last.
  Input::Take({.kind = InputEvent::Kind::Wheel, .position = {70, 10}, .wheel = {0, 1}});
  Frames(1);
  EXPECT_EQ(events, "button.select button.up button.submit");
  // Pressing the selected object itself keeps it selected.
  Touch({{70, 10}});
  EXPECT_EQ(system.Selected(), button);
  SceneObject& dialog = Put<Presses>("dialog", {0, 0, 100, 100});
  events.clear();
  Input::Take({.kind = InputEvent::Kind::KeyDown, .key = Key::Enter});
  Frames(1);
  EXPECT_EQ(events, "") << "the player doesn't see the button any more";
  dialog.Destroy();
  // A press on empty space is enough to end the selection, and the handler is handed the touch
  // that did it.
  EXPECT_EQ(Touch({{55, 50}}), "button.left by touch");
  EXPECT_FALSE(system.Selected());
}

TEST_F(PointerEventsTest, SwitchedOffInTheMiddleItLeavesNothingPressedOrDragged) {
  EventSystem& system = *EventSystem::current;
  Finger finger;
  finger.Down({10, 10});
  Frames(1);
  EXPECT_TRUE(system.IsOverInterface(0));
  finger.Move({10, 30});
  Frames(1);
  events.clear();
  // The drag ends within this call, without waiting for a frame, so the list isn't left hanging in
  // mid-drag.
  system.SetEnabled(false);
  EXPECT_EQ(events, "list.end");
  EXPECT_FALSE(EventSystem::current);
  EXPECT_FALSE(system.IsOverInterface(0));
  system.SetEnabled(true);
  // This finger has been down since before the switch. Its remaining moves and its release must
  // not start anything in the system that is on again.
  finger.Move({10, 60});
  finger.Up();
  Frames(3);
  EXPECT_EQ(events, "list.end") << "the rest of that touch is nobody's";
  EXPECT_EQ(Touch({{70, 10}}), "button.down button.up button.click");
}

TEST_F(PointerEventsTest, AnotherModuleMayTakeOverAndHearsOfClicks) {
  struct Counts : InputModule {
    std::string clicked;
    void OnClicked(SceneObject& object) override { clicked += object.name; }
  };
  // Looked up before Counts is added, since a Counts is an InputModule as well.
  EventSystem::current->Object().Get<InputModule>()->SetEnabled(false);
  Counts& counts = EventSystem::current->Object().Add<Counts>();
  Touch({{70, 10}});
  Touch({{70, 10}, {70, 40}});
  Touch({{10, 10}, {10, 30}});
  // Only the first touch ends as a click: the second lifts off the button, and the third turns
  // into a drag of the list.
  EXPECT_EQ(counts.clicked, "button");
}

}  // namespace
