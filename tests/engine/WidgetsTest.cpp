/*
 * Builds small scenes from JSON, drives their buttons, toggles and sliders with a simulated
 * finger, keys or direct writes to properties, and checks what they show and which events they
 * send. Show makes the scene, The finds a component by the name of its object, and Frames lets
 * input and animation take effect. Several tests walk through a table whose steps share one scene,
 * so a step starts from what the one before it left, and their order matters.
 */
#include "engine/widgets/Button.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "engine/widgets/ToggleGroup.h"
#include "support/WidgetTest.h"

namespace {

class WidgetsTest : public WidgetTest {
 protected:
  // Writes the name and the value, cut to a whole number, into the shared log: b turned on gives
  // "b1 ". The handler has no owner and holds this, so the fixture has to outlive the event.
  template <class T>
  void Note(SceneEvent<T>& event, const std::string& name) {
    event +=
        {kNoOwner, [this, name](T value) { heard += name + std::to_string(int(value)) + " "; }};
  }
  // Empties the log as it reads it, so the next step sees only its own events.
  std::string Heard() { return std::exchange(heard, ""); }
};

TEST_F(WidgetsTest, AButtonClicksWhileItCanBeUsed) {
  Show(R"({"name": "group", "rect": {"fill": [0, 0, 0, 0]}, "components": {"CanvasGroup": {}},
           "children": [{"name": "button", "rect": {}, "components": {"Image": {}, "Button": {}}}]})");
  Button& button = The<Button>("button");
  int clicks = 0;
  button.onClick += {kNoOwner, [&] { ++clicks; }};
  Tap("button");
  EXPECT_EQ(clicks, 1);

  finger.Down(On("button"));
  Frames(1);
  EXPECT_EQ(button.target->tint, button.pressedTint);
  // Height 2 lies above the button, whose own range is 0 to 1. Letting go there ends the press
  // without a click.
  finger.Move(On("button", {0.5f, 2}));
  Frames(1);
  finger.Up();
  Frames(1);
  EXPECT_EQ(clicks, 1) << "let go beside it";
  EXPECT_EQ(button.target->tint, Colour{});

  finger.Down(On("button"));
  Frames(1);
  // The finger is not lifted here; the loss of focus alone has to end the press and take back the
  // tint.
  Input::Take({.kind = InputEvent::Kind::FocusLost});
  Frames(1);
  EXPECT_EQ(clicks, 1) << "the window has lost the player";
  EXPECT_EQ(button.target->tint, Colour{});

  // The button can be barred by its own switch or by the group around it. The tint is compared
  // before a frame runs, so it must follow the write at once.
  for (Property<bool>* allowed : {&button.interactable, &The<CanvasGroup>("group").interactable}) {
    *allowed = false;
    EXPECT_EQ(button.target->tint, button.disabledTint);
    Tap("button");
    Hit(Key::Enter);
    *allowed = true;
  }
  EXPECT_EQ(clicks, 1);
  // The call from code, the tap and the Enter key count once each, which makes 1 + 3 = 4.
  button.onClick();
  Tap("button");
  Hit(Key::Enter);
  EXPECT_EQ(clicks, 4);
}

TEST_F(WidgetsTest, AButtonHasPicturesForItsStatesAndItsLabelGoesDownWithIt) {
  Show(
      R"({"name": "button", "rect": {}, "components": {"Image": {"sprite": "white"}, "Button": {"interactable": false,
             "pressedSprite": "kit/slab-primary-pressed", "disabledSprite": "kit/slab-disabled",
             "label": "label", "labelDrop": 4, "disabledLabelTint": "#808080"}},
           "children": [{"template": "label", "name": "label", "rect": {"bottom": 10}}]})");
  Button& button = The<Button>("button");
  Image& image = The<Image>("button");
  const char *kPressed = "kit/slab-primary-pressed", *kDisabled = "kit/slab-disabled";
  // The label rests at 10 and drops by labelDrop, 4, to 6 while pressed. A write of 66 to its
  // anchored position during the press puts its lower edge at 46. That counts as the dropped
  // place, so the release raises it to 50 and not back to 10.
  struct {
    const char* what;
    std::function<void()> act;
    const char* picture;
    float labelAt;
    bool grey;
  } cases[] = {
      {"disabled by the scene", [] {}, kDisabled, 10, true},
      {"enabled", [&] { button.interactable = true; }, "", 10, false},
      {"pressed", [&] { finger.Down(On("button")); }, kPressed, 6, false},
      {"its label is moved meanwhile",
       [&] {
         The<RectTransform>("label").anchoredPosition = Vector2{0, 66};
       },
       kPressed, 46, false},
      {"disabled while it is pressed", [&] { button.interactable = false; }, kDisabled, 50, true},
      {"let go", [&] { finger.Up(); }, kDisabled, 50, true},
      {"enabled again", [&] { button.interactable = true; }, "", 50, false},
      {"pressed again", [&] { finger.Down(On("button")); }, kPressed, 46, false},
      {"switched off while it is pressed", [&] { button.SetEnabled(false); }, "", 50, false},
  };
  for (auto& c : cases) {
    c.act();
    Frames(1);
    // An empty name means that no state sprite is set and the image shows its own.
    EXPECT_EQ(*image.stateSprite ? image.stateSprite->get()->name : "", c.picture) << c.what;
    EXPECT_EQ(On("label", {0, 0}).y - On("button", {0, 0}).y, c.labelAt) << c.what;
    EXPECT_EQ(The<Text>("label").tint != Colour{}, c.grey) << c.what;
    // With sprites for its states the button must leave the tint of the image alone.
    EXPECT_EQ(image.tint, Colour{}) << c.what;
  }
}

TEST_F(WidgetsTest, OneToggleOfAGroupIsOn) {
  Show(R"({"name": "group", "rect": {"fill": [0, 0, 0, 0]},
           "components": {"ToggleGroup": {}, "VerticalLayout": {}}, "children": [
      {"template": "toggle", "name": "a", "set": {"Toggle.group": "group", "Toggle.on": true}},
      {"template": "toggle", "name": "b", "set": {"Toggle.group": "group"}},
      {"template": "toggle", "name": "c", "set": {"Toggle.group": "group", "Toggle.on": true}},
      {"template": "toggle", "name": "free"}]})");
  // The handlers are added after the scene is built, so the log holds nothing from the loading.
  for (const char* name : {"a", "b", "c", "free"}) Note(The<Toggle>(name).onValueChanged, name);
  ToggleGroup& group = The<ToggleGroup>("group");
  EXPECT_FALSE(The<Toggle>("c").on) << "the scene said so, but a was first";
  // When one toggle takes over, the former one reports first: "a0 b1 ". A tap cannot turn off the
  // last one unless mayBeTurnedOff is set, but code can. Writing the value that is already there
  // sends no event.
  struct {
    const char* what;
    std::function<void()> act;
    const char* heard;
  } cases[] = {
      {"tap the next", [&] { Tap("b"); }, "a0 b1 "},
      {"tap it again", [&] { Tap("b"); }, ""},
      {"code writes what is there", [&] { The<Toggle>("b").on = true; }, ""},
      {"code turns another on", [&] { The<Toggle>("c").on = true; }, "b0 c1 "},
      {"code turns the last one off", [&] { The<Toggle>("c").on = false; }, "c0 "},
      {"tap the one outside", [&] { Tap("free"), Tap("free"); }, "free1 free0 "},
      {"may be turned off", [&] { group.mayBeTurnedOff = true, Tap("a"), Tap("a"); }, "a1 a0 "},
      {"code tells without a change", [&] { The<Toggle>("a").onValueChanged(true); }, "a1 "},
  };
  for (auto& c : cases) {
    c.act();
    EXPECT_EQ(Heard(), c.heard) << c.what;
  }
  // The last step only called the event of a with true. That reaches the listeners but does not
  // turn the toggle on, so the group still has no current one and the mark stays hidden.
  EXPECT_FALSE(group.Current());
  EXPECT_FALSE(The<Toggle>("a").onMark->Enabled());
}

TEST_F(WidgetsTest, TabsBelongToTheGroupAroundThemAndShowWhichOneIsOn) {
  Show(
      R"({"name": "tabs", "rect": {"fill": 0}, "components": {"ToggleGroup": {}, "VerticalLayout": {}},
           "children": [{"template": "tab", "name": "a", "set": {"Toggle.on": true}},
                        {"template": "tab", "name": "b"}]})");
  // Names the tabs whose label is tinted and checks on the way that the "on" image is shown for
  // the same ones.
  auto lit = [&] {
    std::string names;
    for (const char* name : {"a", "b"}) {
      const bool dark = Named(name).Find("label")->Get<Text>()->tint != Colour{};
      EXPECT_EQ(dark, Named(name).Find("on")->Get<Image>()->Enabled());
      if (dark) names += name;
    }
    return names;
  };
  EXPECT_EQ(lit(), "a");
  Tap("b");
  EXPECT_EQ(lit(), "b");
  // A second tap must not leave the group without a tab.
  Tap("b");
  EXPECT_EQ(lit(), "b");
}

TEST_F(WidgetsTest, ASmallButtonTakesTouchesOnMoreThanItShows) {
  Show(R"({"template": "icon_button", "name": "close", "rect": {"width": 72, "height": 64}})");
  The<Button>("close").onClick += {kNoOwner, [this] { heard += "closed "; }};
  const Vector2 middle = On("close");
  // The button shows 32 units above and below its middle. Touches 35 away still count and one 37
  // away does not, so three of the four close it.
  for (float away : {0.0f, 35.0f, -35.0f, 37.0f}) {
    finger.Down(middle + Vector2{0, away});
    Frames(1);
    finger.Up();
    Frames(1);
  }
  EXPECT_EQ(Heard(), "closed closed closed ");
}

TEST_F(WidgetsTest, ABarIsEmptyOnlyAtItsStart) {
  Show(R"({"template": "bar", "name": "bar", "rect": {"width": 332, "height": 22}})");
  const RectTransform& fill = The<RectTransform>("fill");
  // The fill starts at 26 wide and grows by 300 over the range: 0.5 gives 26 + 150 = 176, and 1
  // gives 326. At 0 its object is switched off instead, which the check reads as width 0.
  for (auto [value, width] : {std::pair{0.0f, 0.0f}, {0.001f, 26.3f}, {0.5f, 176.0f}, {1, 326}}) {
    The<Slider>("bar").value = value;
    EXPECT_NEAR(fill.Object().ActiveSelf() ? fill.Size().x : 0, width, 0.1f) << value;
  }
}

TEST_F(WidgetsTest, ABarRunsToItsNewValueWhileItIsSeen) {
  Show(R"({"template": "bar", "name": "bar", "rect": {"width": 332, "height": 22},
           "set": {"Slider.value": 0.2, "Slider.runsFor": 0.4}})");
  Slider& bar = The<Slider>("bar");
  auto filled = [&] { return The<RectTransform>("fill").anchorMax->x; };
  EXPECT_EQ(filled(), 0.2f) << "at first at once";
  bar.value = 1;
  // Six frames end somewhere inside the run of 0.4 seconds, so only a range can be checked; the
  // fifteen frames further down are enough to finish one.
  Frames(6);
  EXPECT_GT(filled(), 0.4f);
  EXPECT_LT(filled(), 0.9f);
  bar.value = 0.6f;  // from where it is
  Frames(15);
  EXPECT_EQ(filled(), 0.6f);
  bar.value = 0;
  Frames(3);
  // Switching the bar off and on in the middle of a run ends it: the fill stands at the new value
  // without another frame.
  bar.Object().SetActive(false);
  bar.Object().SetActive(true);
  EXPECT_EQ(filled(), 0);
}

TEST_F(WidgetsTest, ASliderKeepsItsValueWithinItsRange) {
  Show(R"({"template": "slider", "name": "s", "rect": {"sizeDelta": [232, 48]},
           "set": {"Slider.maximum": 10, "Slider.value": 40}})");
  Slider& slider = The<Slider>("s");
  Note(slider.onValueChanged, "");
  // The 40 from the scene is brought down to the maximum while loading.
  EXPECT_EQ(slider.value, 10);
  // Listeners hear the value after it was fitted into the range, and only if it changed: 12
  // becomes 10, and 13 after it is silent. NaN falls to the minimum, 0, and raising the minimum to
  // 2 lifts the value along. Whole numbers round 7.6 to 8.
  struct {
    const char* what;
    std::function<void()> act;
    const char* heard;
  } cases[] = {
      {"code writes another value", [&] { slider.value = 5; }, "5 "},
      {"the same", [&] { slider.value = 5; }, ""},
      {"too much", [&] { slider.value = 12; }, "10 "},
      {"too much again", [&] { slider.value = 13; }, ""},
      {"no number", [&] { slider.value = std::nanf(""); }, "0 "},
      {"the range moves away", [&] { slider.minimum = 2; }, "2 "},
      {"whole numbers", [&] { slider.wholeNumbers = true, slider.value = 7.6f; }, "8 "},
      {"tap on the track",
       [&] {
         // The middle of the track between 2 and 10 is 2 + 0.5 * 8 = 6.
         Tap("track", {0.5f, 0.5f});
       },
       "6 "},
      {"grab the handle at its side and let it go",
       [&] {
         // Grabbing the handle off its middle must not make it jump, so the value stays 6.
         Tap("handle", {0.9f, 0.5f});
       },
       ""},
      {"drag beyond the end",
       [&] {
         finger.Down(On("handle"));
         Frames(1);
         // The finger is far above the track by now, but the drag still follows its x: 2 + 0.75 *
         // 8 = 8. Beyond the end it stops at 10.
         finger.Move(On("track", {0.75f, 3}));
         Frames(1);
         finger.Move(On("track", {1.5f, 3}));
         Frames(1);
         finger.Up();
         Frames(1);
       },
       "8 10 "},
  };
  for (auto& c : cases) {
    c.act();
    EXPECT_EQ(Heard(), c.heard) << c.what;
  }
  EXPECT_EQ(*slider.handle->anchorMin, (Vector2{1, 0.5f}));
}

}  // namespace
