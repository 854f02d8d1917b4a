/*
 * Plays short scripts of tutorial commands over a small page built from JSON, and checks what
 * lights up, which touches get through and when the phase ends. Play puts a test's commands into
 * phase kFirst with an empty kLast behind it, so reaching kLast without being put there means the
 * script got to its end. Listeners on the page's widgets append to heard, and DoneStep reads the
 * step the server was told of. Both follow the order of events, so a test has to tap, wait and
 * read in the order of its commands.
 */
#include "TutorialTest.h"
#include "core/scenes/TransformUtils.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "enums/GuiPageIdentifier.h"
#include "tutorial/guide/GuideObjects.h"
#include "ui/gestures/GestureMonitor.h"
#include "ui/gestures/InputDropHandler.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"

namespace {

using Command = Server::FTUECommandDefinition;

/// A page with a few things, and a tutorial about them.
class GuidedStepsTest : public TutorialTest {
 protected:
  // The layout carries the tests: gate, flag and market stand above one another at left 900, so a
  // light on one leaves the others apart from it. The row called last comes after a space 900 high
  // in a list 200 high, so it starts out of sight. The thing called other can be dragged like card
  // but has no identifier, which makes it the wrong card for the slot.
  GuidedStepsTest() {
    WriteContent("scenes/desk.json", R"({"objects": [
      {"name": "desk", "rect": {}, "components": {"Canvas": {"referenceResolution": [1280, 720]}, "CanvasRaycaster": {}},
       "children": [
        {"template": "button", "name": "gate", "rect": {"left": 900, "top": 80},
         "components": {"UIElementIdentifier": {"id": "gate"}}},
        {"template": "button", "name": "market", "rect": {"left": 900, "top": 500},
         "components": {"UIElementIdentifier": {"id": "market"}}},
        {"template": "toggle", "name": "flag", "rect": {"left": 900, "top": 300},
         "components": {"UIElementIdentifier": {"id": "flag"}}},
        {"template": "slider", "name": "amount", "rect": {"left": 300, "top": 80},
         "components": {"UIElementIdentifier": {"id": "amount"}}},
        {"name": "card", "rect": {"left": 100, "top": 300, "width": 100, "height": 100},
         "components": {"Image": {}, "InputDragHandler": {}, "UIElementIdentifier": {"id": "card"}}},
        {"name": "bell", "rect": {}, "components": {"CanvasGroup": {}, "Animator": {"controller": "toast"}, "UIElementIdentifier": {"id": "bell"}},
         "children": [{"name": "slab", "rect": {}}]},
        {"template": "scroll_list", "name": "list", "rect": {"left": 650, "top": 100, "width": 200, "height": 200}, "children": [
          {"name": "space", "in": "rows", "rect": {}, "components": {"LayoutElement": {"preferredHeight": 900}}},
          {"template": "row", "in": "rows", "name": "last", "components": {"UIElementIdentifier": {"id": "last"}}}]},
        {"name": "other", "rect": {"left": 100, "top": 450, "width": 100, "height": 100},
         "components": {"Image": {}, "InputDragHandler": {}}},
        {"name": "slot", "rect": {"left": 500, "top": 300, "width": 150, "height": 150},
         "components": {"BoxCollider2D": {}, "InputDropHandler": {}, "UIElementIdentifier": {"id": "slot"}}}
       ]}]})");
    EXPECT_EQ(Load("desk"), "");
    // The trailing space keeps the entries apart, so one comparison such as "gate flag " checks at
    // once what was called, how often and in which order. The lambda copies the pointer name,
    // which stays valid because it points to a literal.
    for (const char* name : {"gate", "market"}) {
      The<Button>(name).onClick += {kNoOwner, [this, name] { heard += std::string(name) + " "; }};
    }
    The<Toggle>("flag").onValueChanged +=
        {kNoOwner, [this](bool on) { heard += on ? "flag " : "no flag "; }};
  }

  // May be called several times in a test. A test that wants the first phase left in between has
  // to put the player into kLast itself.
  void Play(const std::vector<Command>& commands) {
    Define({.type = FTUETypes::Intro, .enforced = true}, {{kFirst, commands}, {kLast, {}}});
    PutInto(kFirst);
  }
  // Takes the next such message from the server side, so call it once for a finished step. The
  // content is the command's type and its element, as in "PressUIButton: gate".
  std::string DoneStep() { return server.Next<Server::FTUEStepIncremented>().stepContent; }
  GuideObjects& Guide() { return The<GuideObjects>("tutorial_cover"); }
  // The search comes first because the cover may be hidden or gone; Guide() is then asked only
  // while there is an active one.
  bool IsLit() {
    return Search("tutorial_cover", SceneObject::Inactive::Skipped) &&
           Guide().touchable->lit->Object().ActiveInHierarchy();
  }
  // Waits for the light, while IsLit() tells of this very moment. Use IsLit() to show that
  // something is dark, after giving it frames to light up.
  bool Lights() {
    return Until([&] { return IsLit(); });
  }
  // The finger rests for two frames and then moves in ten steps with a frame after each, so that
  // the page sees a path and not a jump: the seventh step lies at 70 percent of the way, the tenth
  // exactly on the target. The caller works out the target before the finger goes down.
  void Drag(std::string_view from, Vector2 to) {
    finger.Down(On(from));
    Frames(2);
    const Vector2 start = On(from);
    for (int i = 1; i <= 10; ++i) {
      finger.Move(start + (to - start) * (float(i) / 10));
      Frames(1);
    }
    finger.Up();
    Frames(2);
  }
};

// The three kinds of steps differ in what the page hears. A pressed button calls its listeners, a
// fake press completes the step without them, which is why "market " is missing from heard at the
// end, and the toggle's listener is told of on.
TEST_F(GuidedStepsTest, OnlyWhatIsLitReacts) {
  Play({{.type = Types::PressUIButton, .sceneElementName = "gate"},
        {.type = Types::PressUIButtonFake, .sceneElementName = "market"},
        {.type = Types::PressUIToggle, .sceneElementName = "flag"}});
  ASSERT_TRUE(Lights());
  Tap("market");
  EXPECT_EQ(heard, "");
  Tap("gate");
  EXPECT_EQ(DoneStep(), "PressUIButton: gate");
  ASSERT_TRUE(Lights());
  // The gate was lit a moment ago and is covered again by now. A second "gate " in heard would
  // show that the old hole was still open.
  Tap("gate");
  Tap("market");
  EXPECT_EQ(DoneStep(), "PressUIButtonFake: market");
  ASSERT_TRUE(Lights());
  Tap("flag");
  EXPECT_EQ(DoneStep(), "PressUIToggle: flag");
  EXPECT_EQ(heard, "gate flag ");
  // The listener has heard true, yet the toggle itself is off after the step.
  EXPECT_FALSE(The<Toggle>("flag").on);
  EXPECT_TRUE(Enters(kLast));
  EXPECT_FALSE(IsLit());
}

TEST_F(GuidedStepsTest, WhatIsLitFollowsItsElement) {
  SceneObject& gate = Named("gate");
  gate.SetActive(false);
  Play({{.type = Types::PressUIButton, .sceneElementName = "gate"}});
  Frames(30);
  EXPECT_FALSE(IsLit());
  gate.SetActive(true);
  EXPECT_TRUE(Lights());
  // An element that is there but cannot be pressed is no more lit than one that is hidden, and the
  // light has to go within one frame.
  gate.Get<Button>()->interactable = false;
  Frames(1);
  EXPECT_FALSE(IsLit());
  // A list makes its rows anew.
  SceneObject& another = SceneObject::Clone(gate, gate.GetTransform().Parent());
  // The clone keeps the identifier "gate" under its new name. The guide goes by the identifier, so
  // it must light the clone, and the step is still reported as gate.
  another.name = "another";
  another.GetTransform().SetPosition(On("market"));
  // It was cloned while the gate could not be pressed, and would stay dark without this.
  another.Get<Button>()->interactable = true;
  another.Get<Button>()->onClick += {kNoOwner, [this] { heard += "another "; }};
  gate.Destroy();
  EXPECT_TRUE(Lights());
  Tap("another");
  EXPECT_EQ(DoneStep(), "PressUIButton: gate");
  EXPECT_EQ(heard, "another ");
}

TEST_F(GuidedStepsTest, WhoCannotTouchWhatHeShallFindsHisOwnWay) {
  Play({{.type = Types::PressUIButton, .sceneElementName = "gate"}});
  ASSERT_TRUE(Lights());
  The<Button>("gate").interactable = false;
  // Ten frames with a time step of 1 are not enough for the guide to give up, so the market stays
  // covered. After ten more the player is free and gestures are recognised again.
  Frames(10, 1);
  Tap("market");
  EXPECT_EQ(heard, "");
  Frames(10, 1);
  EXPECT_TRUE(GestureMonitor::Instance->recognising);
  Tap("market");
  EXPECT_EQ(heard, "market ");
  // Letting go is not final: once the gate can be pressed the cover takes the touches back. The
  // next tap on the market therefore leaves no second "market " in heard.
  The<Button>("gate").interactable = true;
  ASSERT_TRUE(Lights());
  Frames(2);
  EXPECT_FALSE(GestureMonitor::Instance->recognising);
  Tap("market");
  Tap("gate");
  EXPECT_TRUE(Enters(kLast));
  EXPECT_EQ(heard, "market gate ");
}

/// Below the end of its list, and moved to for him once that has all its rows.
TEST_F(GuidedStepsTest, WhatIsOutOfSightIsNotLit) {
  // The row begins at least 900 below the top of a view 200 high, so some 700 or more of scrolling
  // are missing and there is nothing to light.
  Play({{.type = Types::PressUIButton, .sceneElementName = "last"}});
  Frames(10);
  EXPECT_FALSE(IsLit());
  Frames(20, 1);
  Tap("market");
  EXPECT_EQ(heard, "market ");
  // The player had already been let go. Bringing the row into view lights it all the same, and the
  // step can still be finished in the ordinary way.
  The<ScrollView>("list").ScrollToEnd();
  ASSERT_TRUE(Lights());
  Tap("last");
  EXPECT_TRUE(Enters(kLast));
}

TEST_F(GuidedStepsTest, WhoCannotSlideFindsHisOwnWay) {
  // First the slider is there but cannot be moved, then it could be moved but is hidden. Both have
  // to end in the same freedom.
  for (const bool isThere : {true, false}) {
    The<Slider>("amount").interactable = !isThere;
    Named("amount").SetActive(isThere);
    Play({{.type = Types::SlideUIArea, .sceneElementName = "amount"}});
    Frames(10, 1);
    Tap("market");
    // Emptying heard while comparing it lets the second round start from nothing.
    EXPECT_EQ(std::exchange(heard, ""), "");
    Frames(10, 1);
    Tap("market");
    EXPECT_EQ(std::exchange(heard, ""), "market ") << isThere;
    // Leaves the phase, so that the next Play enters kFirst from outside and the waiting begins
    // anew.
    PutInto(kLast);
  }
}

TEST_F(GuidedStepsTest, WhatNeverComesLocksNobodyOut) {
  // Asks for an active cover, so a cover that is merely hidden counts as gone.
  const auto isCovered = [] {
    return bool(Search("tutorial_cover", SceneObject::Inactive::Skipped));
  };
  Play({{.type = Types::PressUIButton, .sceneElementName = "tower"}});
  EXPECT_TRUE(isCovered());
  EXPECT_TRUE(Until([&] { return !isCovered(); }));
  EXPECT_THAT(logged, testing::Contains(testing::HasSubstr("tower missing in PressUIButton")));
}

// Nobody taps here, so the phase has to get past all of it alone. The market exists but is
// inactive and counts as not present, so the first gate press is skipped. The second is skipped
// because the gate is present. The third runs because there is no tower. With the flag activated
// before them that gives "flag gate ", and a wrong skip would show as a missing or additional
// "gate ".
TEST_F(GuidedStepsTest, SomeElementsMayBeMissing) {
  Named("market").SetActive(false);
  const Command gate{.type = Types::SimulateButtonPress, .sceneElementName = "gate"};
  Play(
      {{.type = Types::PressUIButtonIfAvailable, .sceneElementName = "tower", .durationSeconds = 1},
       {.type = Types::PressUIButtonIfAvailable,
        .sceneElementName = "tower",
        .durationSeconds = -1},
       {.type = Types::PressUIButtonIfAvailable, .sceneElementName = "gate"},
       {.type = Types::ActivateUIElementIfAvailable,
        .sceneElementName = "market",
        .durationSeconds = 1},
       {.type = Types::ActivateUIElementIfAvailable,
        .sceneElementName = "flag",
        .durationSeconds = 1},
       {.type = Types::SkipNextStepIfNotPresent,
        .sceneElementName = "market",
        .durationSeconds = 1},
       gate,
       {.type = Types::SkipNextStepIfPresent, .sceneElementName = "gate", .durationSeconds = 1},
       gate,
       {.type = Types::SkipNextStepIfPresent, .sceneElementName = "tower"},
       gate});
  EXPECT_TRUE(Enters(kLast));
  EXPECT_EQ(heard, "flag gate ");
}

TEST_F(GuidedStepsTest, WhatGoesForGoodIsNotWaitedFor) {
  Play({{.type = Types::PressUIButtonIfAvailable, .sceneElementName = "gate", .durationSeconds = 1},
        {.type = Types::PressUIButton, .sceneElementName = "market"}});
  ASSERT_TRUE(Lights());
  // The step is one that may be passed over, so losing its button while it is lit must lead on to
  // the market.
  Named("gate").Destroy();
  Frames(1);
  EXPECT_FALSE(IsLit());
  ASSERT_TRUE(Lights()) << "the next one";
  // This button is required. Its loss has to be logged instead of being waited out in silence.
  Named("market").Destroy();
  EXPECT_TRUE(Until([&] {
    return !logged.empty() && logged.back().find("market button missing") != std::string::npos;
  }));
}

TEST_F(GuidedStepsTest, ASliderStandsWhereItShall) {
  Play({{.type = Types::SlideUIArea, .sceneElementName = "amount"}});
  ASSERT_TRUE(Until([&] { return Guide().draggingHand->Object().ActiveInHierarchy(); }));
  // A drag elsewhere on the page must not count as sliding, nor press the buttons at its two ends.
  Drag("market", On("gate"));
  Slider& slider = The<Slider>("amount");
  // Gives a point along the slider, from 0 at its left end to 1 at its right, halfway up.
  const auto part = [&](float x) { return On("amount", {x, 0.5f}); };
  finger.Down(part(0.1f));
  Frames(1);
  finger.Move(part(0.6f));
  Frames(1);
  // The slider follows the finger during the step; at 60 percent of its length anything from 0.5
  // to 0.7 will do.
  EXPECT_NEAR(slider.value, 0.6f, 0.1f);
  finger.Move(part(1));
  Frames(1);
  finger.Up();
  EXPECT_EQ(DoneStep(), "SlideUIArea: amount");
  EXPECT_EQ(slider.value, 1);
  EXPECT_EQ(heard, "");
}

TEST_F(GuidedStepsTest, WhatIsOnlyShownStaysAsItIs) {
  const float before = The<Slider>("amount").value;
  // The second command holds the phase open, so the tap meets the element while it is still lit.
  // Lit here means seen, not usable.
  Play({{.type = Types::ShowUIElement, .sceneElementName = "amount"},
        {.type = Types::WaitForPhaseComplete}});
  ASSERT_TRUE(Lights());
  Tap("amount");
  EXPECT_EQ(The<Slider>("amount").value, before);
}

TEST_F(GuidedStepsTest, ACardIsDraggedToItsSlot) {
  // The first two commands free the page, without which the wrong card could not be dragged at
  // all. In "card,slot" the first name is what is dragged and the second where it goes.
  Play({{.type = Types::EnableFullUI},
        {.type = Types::EnableGestureMonitor},
        {.type = Types::AnimateBetweenPoints, .sceneElementName = "card,slot"},
        {.type = Types::OnItemDrop, .sceneElementName = "card,slot"}});
  ASSERT_TRUE(Until([&] { return Guide().draggingHand->Object().ActiveInHierarchy(); }));
  Frames(5);
  int drops = 0;
  The<InputDropHandler>("slot").Dropped += {kNoOwner, [&](SceneObject&, Vector2) { ++drops; }};
  Drag("other", On("slot"));
  // The slot did take the other card, so it is the tutorial that tells the cards apart: the phase
  // stays and the hand goes on showing the way.
  EXPECT_EQ(drops, 1);
  EXPECT_EQ(FTUEManager::Phase, kFirst);
  EXPECT_TRUE(Guide().draggingHand->Object().ActiveInHierarchy());
  // The page makes its slots anew.
  SceneObject& former = Named("slot");
  SceneObject::Clone(former, former.GetTransform().Parent());
  former.Destroy();
  Frames(2);
  // The new slot has to be found by the guide again, since whatever it knew of the former one went
  // with that.
  Drag("card", On("slot"));
  EXPECT_TRUE(Enters(kLast));
}

TEST_F(GuidedStepsTest, TheGuideSpeaksUntilHeIsHeard) {
  // With mapTargetIndex 1 the words appear in other_speech; tests that leave it out find theirs in
  // speech.
  Play({{.type = Types::ShowStaticPUD, .sceneElementName = "Hello", .mapTargetIndex = 1},
        {.type = Types::ShowAdvancePUD, .sceneElementName = "Welcome"},
        {.type = Types::RemoveStaticPUD},
        {.type = Types::WaitForPhaseComplete}});
  ASSERT_TRUE(Until([&] { return bool(Usable("go_on")); }));
  EXPECT_EQ(*The<Text>("advance_speech/words").text, "Welcome");
  EXPECT_EQ(*The<Text>("other_speech/words").text, "Hello");
  // A hundred frames without a touch show that the script waits at the second speech and does not
  // run on to the removal of the first.
  Frames(100);
  EXPECT_TRUE(Named("other_speech").ActiveInHierarchy());
  Tap("go_on");
  EXPECT_TRUE(Until([&] { return !Named("other_speech").ActiveInHierarchy(); }));
  EXPECT_FALSE(Named("advance_speech").ActiveInHierarchy());
  EXPECT_EQ(heard, "");
}

/// He comes with his cover, which goes with him again.
TEST_F(GuidedStepsTest, TheGuideSpeaksWhileThePlayerIsFree) {
  Play({{.type = Types::DisableUIBlocking},
        {.type = Types::ShowAdvancePUD, .sceneElementName = "Look around"},
        {.type = Types::WaitForPhaseComplete}});
  ASSERT_TRUE(Until([&] { return bool(Usable("go_on")); }));
  Tap("go_on");
  // The cover needs a few frames to leave after the speech. A tap before that could still land on
  // it.
  Frames(3);
  Tap("gate");
  EXPECT_EQ(heard, "gate ");
}

TEST_F(GuidedStepsTest, TheGuideStandsBesideWhatHePointsAt) {
  RectTransform& gate = RectTransform::Of(The<Button>("gate"));
  Play({{.type = Types::ShowStaticPUD, .sceneElementName = "Hello", .positionIndex = 1},
        {.type = Types::PressUIButton, .sceneElementName = "gate"}});
  ASSERT_TRUE(Lights());
  for (const Vector2 part :
       {Vector2(0.1f, 0.1f), {0.1f, 0.45f}, {0.9f, 0.1f}, {0.1f, 0.9f}, {0.9f, 0.9f}}) {
    // The parts are shares of the screen: on one of 1280 by 720, (0.9, 0.1) would put the gate at
    // (1152, 72). The speech has to move out of the way each time, and gets three frames for it.
    gate.SetPosition(Screen::size * part);
    Frames(3);
    const Transform& speech = Named("speech").GetTransform();
    for (int i = 0; i < speech.ChildCount(); ++i) {
      // Hidden parts of the speech are passed over, because they have a rectangle too and could
      // overlap the gate without anybody seeing it.
      if (!speech.Child(i).Object().ActiveSelf()) continue;
      const Rect shown = TransformUtils::CalculateScreenRect(speech.Child(i));
      EXPECT_FALSE(shown.Meets(TransformUtils::CalculateScreenRect(gate)))
          << speech.Child(i).Name() << " at " << part.x << ", " << part.y;
    }
  }
}

TEST_F(GuidedStepsTest, LongSpeechesStayOnTheScreen) {
  std::string words;
  // Makes 360 characters, enough to let the speech grow over many lines.
  for (int i = 0; i < 60; ++i) words += "squad ";
  for (const UIPosition place : {UIPosition::Bottom, UIPosition::Top, UIPosition::TopRight}) {
    Play({{.type = Types::ShowStaticPUD, .sceneElementName = words, .positionIndex = int(place)},
          {.type = Types::WaitForPhaseComplete}});
    EXPECT_TRUE(Until([&] { return Named("speech").ActiveInHierarchy(); }));
    const Rect shown = TransformUtils::CalculateScreenRect(Named("speech/name").GetTransform());
    EXPECT_LE(shown.Max().y, Screen::size.y) << int(place);
  }
}

TEST_F(GuidedStepsTest, NothingShownOutlivesThePhase) {
  Play({{.type = Types::ShowStaticPUD, .sceneElementName = "Hello"},
        {.type = Types::ShowUIElement, .sceneElementName = "gate"},
        {.type = Types::ShowGlobalSpinner},
        {.type = Types::ShowGlobalSpinner},
        {.type = Types::WaitForPhaseComplete}});
  ASSERT_TRUE(Until([] { return GlobalSpinner::HasBlockingSpinner(); }));
  EXPECT_TRUE(IsLit() && Named("speech").ActiveInHierarchy());
  EXPECT_FALSE(Guide().hand->Object().ActiveInHierarchy()) << "the player shall only see it";
  // Counts as a third spinner beside the tutorial's two. Leaving the phase must end exactly two:
  // ending none or one would keep the page blocked after the call below, and ending three would
  // take away somebody else's.
  GlobalSpinner::BeginSpinnerBlocking();  // of somebody else
  PutInto(kLast);
  EXPECT_TRUE(GlobalSpinner::HasBlockingSpinner());
  GlobalSpinner::EndSpinnerBlocking();
  EXPECT_FALSE(GlobalSpinner::HasBlockingSpinner());
  // Asks the objects themselves, since under a hidden parent they would seem inactive even if the
  // phase had left them switched on.
  EXPECT_FALSE(Guide().touchable->lit->Object().ActiveSelf() || Named("speech").ActiveSelf());
}

TEST_F(GuidedStepsTest, ThingsMoveForThePlayer) {
  // The middle of the row has to lie strictly between the lower and the upper edge of the list,
  // with y growing upwards.
  const auto isInSight = [&] {
    const Vector2 row = On("last"), low = On("list", {0, 0}), high = On("list", {1, 1});
    return row.y > low.y && row.y < high.y;
  };
  EXPECT_FALSE(isInSight());
  Play({{.type = Types::PlayAnimator, .sceneElementName = "bell,leave"},
        {.type = Types::ScrollToUIElement, .sceneElementName = "last"},
        {.type = Types::DestroyObject, .sceneElementName = "gate"},
        {.type = Types::WaitForPhaseComplete}});
  EXPECT_TRUE(Until(isInSight));
  EXPECT_EQ(The<Animator>("bell").State().name, "leave");
  // Hidden objects are searched as well, so a gate that was only switched off would fail.
  EXPECT_FALSE(Search("gate", SceneObject::Inactive::Included));
}

TEST_F(GuidedStepsTest, PlaysItself) {
  // In this mode the commands carry themselves out and the test never touches the screen. The last
  // one is marked testOnly and runs too, which gives "gate market "; the speech and the slider add
  // nothing to heard.
  FTUEManager::TestMode = true;
  Play({{.type = Types::PressUIButton, .sceneElementName = "gate"},
        {.type = Types::ShowAdvancePUD, .sceneElementName = "Welcome"},
        {.type = Types::SlideUIArea, .sceneElementName = "amount"},
        {.type = Types::AnimateBetweenPoints, .sceneElementName = "card,slot"},
        {.type = Types::OnItemDrop, .sceneElementName = "card,slot"},
        {.type = Types::SimulateButtonPress, .sceneElementName = "market", .testOnly = true}});
  std::string dropped;
  The<InputDropHandler>("slot").Dropped +=
      {kNoOwner, [&](SceneObject& card, Vector2) { dropped = card.name; }};
  EXPECT_TRUE(Enters(kLast));
  EXPECT_EQ(heard, "gate market ");
  EXPECT_EQ(dropped, "card");
}

}  // namespace
