// The small components from which pages are wired, as the player meets them.
#include <gmock/gmock.h>

#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Text.h"
#include "engine/world/Camera.h"
#include "support/LoadTexts.h"
#include "support/WidgetTest.h"
#include "ui/widgets/AnimateBetweenPoints.h"
#include "ui/widgets/AutoType.h"
#include "ui/widgets/EmojiText.h"
#include "ui/widgets/MenuDragHandler.h"
#include "ui/widgets/RadioHandler.h"
#include "ui/widgets/UIObjectPositioner.h"
#include "ui/widgets/UIOrderCanvasWorldSpace.h"

namespace {

/// Writes down the events that are wired to it.
class Ear : public Component {
 public:
  // Static, so that tests can read it without looking for the component. It therefore outlives a
  // test, and the fixture empties it at the start of each.
  static inline std::string heard;
  void Hear(const std::string& what) { heard += what + " "; }
};
MEMBERS(Ear, Hear)

class WidgetComponentsTest : public WidgetTest {
 protected:
  WidgetComponentsTest() { Ear::heard.clear(); }

  // Hands over what was heard and empties it, so each check sees just the events since the one
  // before.
  std::string Heard() { return std::exchange(Ear::heard, ""); }
};

TEST_F(WidgetComponentsTest, OneToggleOfAGroupIsOn) {
  Show(R"({"name": "tabs", "rect": {"fill": 0}, "components": {"RadioHandler": {
             "defaultSelection": 1,
             "toggleList": [{"toggleObject": "a"}, {"toggleObject": "b"}, {"toggleObject": "c"}]}},
           "children": [
    {"template": "toggle", "name": "a", "rect": {"left": 0, "top": 0}},
    {"template": "toggle", "name": "b", "rect": {"left": 0, "top": 100},
     "set": {"Toggle.onValueChanged": ["ear:Hear"]}},
    {"template": "toggle", "name": "c", "rect": {"left": 0, "top": 200}}]},
    {"name": "ear", "rect": {}, "components": {"Ear": {}}})");
  auto on = [&] {
    std::string names;
    for (const char* name : {"a", "b", "c"}) names += *The<Toggle>(name).on ? name : "";
    return names;
  };
  EXPECT_EQ(on(), "b");
  EXPECT_EQ(Heard(), "True True ") << "what belongs to it must show";
  Named("tabs").SetActive(false);
  Named("tabs").SetActive(true);
  EXPECT_EQ(Heard(), "") << "it still does";
  Tap("c");
  EXPECT_EQ(on(), "c");
  Tap("c");
  EXPECT_EQ(on(), "c") << "the player can't turn the last one off";
  Named("tabs").SetActive(false);
  Named("tabs").SetActive(true);
  EXPECT_EQ(on(), "c");
  // With the reset switched off the group accepts the state in which it finds its toggles. Here
  // that is "a", although "c" was chosen last.
  Named("tabs").SetActive(false);
  The<RadioHandler>("tabs").resetToggleStateOnEnable = false;
  The<Toggle>("c").on = false;
  The<Toggle>("a").on = true;  // code leads to another one
  Named("tabs").SetActive(true);
  EXPECT_EQ(on(), "a");
  The<RadioHandler>("tabs").SetOn(2);
  // There is no eighth toggle, so this call is ignored and the choice of "c" stands.
  The<RadioHandler>("tabs").SetOn(7);
  EXPECT_EQ(on(), "c");
  // Unlike a tap, code may turn off the last one and leave the group with none.
  The<RadioHandler>("tabs").SetOff(2);
  EXPECT_EQ(on(), "");
}

TEST_F(WidgetComponentsTest, AGroupOutlivesAnErrorOfItsPage) {
  Show(R"({"name": "tabs", "rect": {"fill": 0}, "components": {"RadioHandler": {
             "toggleList": [{"toggleObject": "a"}, {"toggleObject": "b"}, {"toggleObject": "c"}]}},
           "children": [
    {"template": "toggle", "name": "a", "rect": {"left": 0, "top": 0}},
    {"template": "toggle", "name": "b", "rect": {"left": 0, "top": 100}},
    {"template": "toggle", "name": "c", "rect": {"left": 0, "top": 200}}]},
    {"name": "ear", "rect": {}, "components": {"Ear": {}}})");
  // Kept in a variable because the same callback is needed again to take it off the event.
  const Callback<void(bool)> fails{kNoOwner, [](bool) { throw std::runtime_error("broken"); }};
  The<Toggle>("a").onValueChanged += fails;
  // The listener on "a" throws in the middle of the change to "b". The group must not be left
  // believing that it is still busy or that "a" is chosen, or the tap on "c" would fail to turn
  // "b" off.
  Tap("b");
  The<Toggle>("a").onValueChanged -= fails;
  Tap("c");
  EXPECT_FALSE(*The<Toggle>("b").on);
  EXPECT_TRUE(*The<Toggle>("c").on);
}

TEST_F(WidgetComponentsTest, ABarIsAsLongAsItsValueAlsoWhenItShowsLater) {
  Show(R"({"name": "bar", "rect": {"width": 200, "height": 20}, "components": {
             "ConstantFloat": {}, "SimpleBinder": {"Source": "ConstantFloat.Output",
                                                   "Target": "fill:RectTransformBinder.Right"}},
           "children": [{"name": "fill", "active": false, "rect": {"fill": 0}, "components":
             {"RectTransformBinder": {}}}]})");
  Named("fill").SetActive(true);
  // The bound value is 0, so the right anchor has to be 0 too. It was set while "fill" was still
  // inactive; were it lost, the fill would stay stretched over the whole bar.
  EXPECT_EQ(*Named("fill").GetTransform().AsRect()->anchorMax, Vector2(0, 1));
}

TEST_F(WidgetComponentsTest, AHeldButtonIsNotPressed) {
  Show(R"({"name": "buy", "rect": {"width": 200, "height": 100}, "components": {"Image": {},
             "DebounceButton": {"onClick": [{"call": "ear:Hear", "with": "buy"}]}}},
          {"name": "ear", "rect": {}, "components": {"Ear": {}}})");
  Tap("buy");
  EXPECT_EQ(Heard(), "buy ");
  finger.Down(On("buy"));
  // Holds the button for 1.2 s, which is too long to count as a press when the finger goes up.
  Frames(12, 0.1);
  finger.Up();
  Frames(1);
  EXPECT_EQ(Heard(), "");
}

TEST_F(WidgetComponentsTest, ATextIsSubmittedOrCancelled) {
  Show(R"({"name": "name", "rect": {"width": 200, "height": 50}, "components": {"Image": {},
             "InputFieldExtended": {"onSubmit": ["ear:Hear"],
                                    "onCancel": [{"call": "ear:Hear", "with": "cancelled"}]}}},
          {"name": "other", "rect": {"left": 0, "top": 0},
           "components": {"Image": {}, "Button": {}}},
          {"name": "ear", "rect": {}, "components": {"Ear": {}}})");
  Tap("name");
  Type("Ann");
  // Enter submits and ends the editing, so the tap elsewhere that follows has nothing left to
  // cancel.
  Hit(Key::Enter);
  EXPECT_EQ(Heard(), "Ann ");
  Tap("other");
  EXPECT_EQ(Heard(), "") << "editing had ended";
  Tap("name");
  // Cancelling tells the listener but doesn't take back the text: this "a" joins the "Ann" from
  // before, and the next Enter submits "Anna".
  Type("a");
  Tap("other");
  EXPECT_EQ(Heard(), "cancelled ");
  Tap("name");
  Hit(Key::Enter);
  EXPECT_EQ(Heard(), "Anna ");
  Tap("other");
  Tap("name");
  Hit(Key::Back);
  EXPECT_EQ(Heard(), "cancelled ");
  Tap("other");
  Tap("name");
  Type("half a mess");
  Named("name").SetActive(false);
  EXPECT_EQ(Heard(), "cancelled ") << "its page was hidden";
}

TEST_F(WidgetComponentsTest, SceneEventsComeWhenTheyAreDue) {
  Show(R"({"name": "late", "rect": {}, "components": {"DelayedSceneEvent": {"delayTime": 1,
             "event": [{"call": "ear:Hear", "with": "late"}]}}},
          {"name": "clip", "rect": {}, "components": {"AnimatableEvent": {"namedEvents": {
             "hit": [{"call": "ear:Hear", "with": "hit"}]}}, "Button": {"onClick": [
             {"call": "clip:AnimatableEvent.TriggerEvent", "with": "hit"},
             {"call": "clip:AnimatableEvent.TriggerEvent", "with": "miss"},
             "late:Trigger", "late:Trigger"]}}},
          {"name": "ear", "rect": {}, "components": {"Ear": {}}})");
  // One click calls four things. "hit" is heard at once, "miss" has no event and is passed over,
  // and each of the two triggers starts a delay of its own, so "late" comes twice after 1 s.
  The<Button>("clip").onClick();
  EXPECT_EQ(Heard(), "hit ");
  Frames(12, 0.1);
  EXPECT_EQ(Heard(), "late late ");
  The<Button>("clip").onClick();
  Heard();
  // Hiding the object drops the events that are still waiting, and showing it again doesn't bring
  // them back.
  Named("late").SetActive(false);
  Named("late").SetActive(true);
  Frames(12, 0.1);
  EXPECT_EQ(Heard(), "");
}

TEST_F(WidgetComponentsTest, ATextIsTypedLetterByLetter) {
  Show(R"({"name": "speech", "rect": {"width": 400, "height": 100}, "components": {
             "Text": {"text": "<b>Hail</b> there"}, "BetterOutline": {"vertexMultiplier": 1},
             "AutoType": {"delayedStart": 1, "lettersPerFrame": 2, "speedUpButton": "skip",
                          "onComplete": [{"call": "ear:Hear", "with": "done"}]}}},
          {"name": "skip", "rect": {"left": 0, "top": 0}, "components":
             {"Image": {}, "Button": {}}},
          {"name": "ear", "rect": {}, "components": {"Ear": {}}})");
  auto shown = [&] {  // how many letters have triangles
    // Works on a copy of the text's mesh and applies the effects itself, so the count doesn't
    // depend on anything being drawn.
    Triangles mesh = The<Text>("speech").Layout().triangles;
    for (const auto& effect : Named("speech").GetAll<MeshEffect>()) effect->ModifyMesh(mesh);
    int letters = 0;
    // A letter is a quad of 4 vertices and 6 indices. Rounding an index down to a multiple of 4
    // finds the quad's first vertex, as 6 / 4 * 4 = 4. Vertices 0 and 2 are opposite corners, and
    // they coincide when the letter is folded away.
    for (std::size_t i = 0; i < mesh.indices.size(); i += 6) {
      const auto first = std::size_t(mesh.indices[i]) / 4 * 4;
      letters += mesh.vertices[first].position != mesh.vertices[first + 2].position;
    }
    return letters / 2;  // each has one copy for its outline
  };
  EXPECT_EQ(shown(), 0);
  // 1.1 s is just past the start delay of 1 s, so a single portion of two letters is out, and the
  // next frame adds another two.
  Frames(11, 0.1);
  EXPECT_EQ(shown(), 2) << "tags are no letters";
  Frames(1);
  EXPECT_EQ(shown(), 4);
  Tap("skip");
  // "Hail" and "there" have 4 + 5 = 9 letters; the space has no triangles. Skipping shows them all
  // and counts as complete.
  EXPECT_EQ(shown(), 9);
  EXPECT_EQ(Heard(), "done ");
}

TEST_F(WidgetComponentsTest, EmojisArePictures) {
  Folders::content = folder;
  EXPECT_EQ(EmojiManager::StripEmojis("Hi 😀there👍❤️!🤡"), "Hi there!🤡")
      << "it may be a password's";
  std::string text = "😀";
  // There is no emojis.txt yet. The failure must not be remembered, since the same emoji has to be
  // found once the file is written below.
  EXPECT_TRUE(EmojiManager::ProcessEmojiString(text).empty()) << "the atlas comes later";
  // A line begins with the emoji's code points in hex, joined by hyphens where there are several:
  // 1f1fa-1f1f8 is the flag of the letters U and S.
  WriteContent("emojis.txt",
               "1f600 0 0 0.5 0.5\n1f44d 0.5 0 0.5 0.5\n1f937 0 0.5 0.5 0.5\n"
               "1f1fa-1f1f8 0.5 0.5 0.5 0.5\n");
  Show(R"({"name": "chat", "rect": {"width": 400, "height": 100}, "components":
             {"EmojiText": {"parsedText": "é😀 and 👍"}}})");
  // Each emoji leaves one wide space, U+2001, in the text, and its picture goes over the gap.
  EXPECT_EQ(*The<Text>("chat").text, "é\u2001 and \u2001");
  // Neither skin tones nor the female sign are in the file, so both fall back to the plain
  // picture. The whole sequence has to go with it, or its remains would stay in the text.
  text = "a👍🏽 b🤷🏽‍♀️ c";
  EXPECT_EQ(EmojiManager::ProcessEmojiString(text).size(), 2u);
  EXPECT_EQ(text, "a\u2001 b\u2001 c") << "the same pictures for everybody";
  // The letters A U S E U S pair up from the left as AU, SE and US, and the file has US alone. A
  // search that ignores the pairs would also find the U and S in the middle, which belong to two
  // different flags.
  text = "🇦🇺🇸🇪🇺🇸";
  EXPECT_EQ(EmojiManager::ProcessEmojiString(text).size(), 1u) << "of the last one alone";
  const Transform& chat = Named("chat").GetTransform();
  ASSERT_EQ(chat.ChildCount(), 2);
  EXPECT_LT(chat.Child(0).Position().x, chat.Child(1).Position().x);
  The<EmojiText>("chat").parsedText = "none";
  Frames(1);
  EXPECT_EQ(chat.ChildCount(), 0);
  The<EmojiText>("chat").parsedText = "אב😀גד";
  Frames(1);
  // Caret 3 stands behind two letters and the emoji. As the line runs to the left, that is the
  // left edge of the emoji's gap, where the picture has to begin.
  const float before =
      The<Text>("chat").Layout().carets.at(3).x;  // in a line that runs to the left
  EXPECT_NEAR(chat.Child(0).AsRect()->anchoredPosition->x, before, 0.5f);
}

TEST_F(WidgetComponentsTest, EmojisArePicturesWhileTheyAreTyped) {
  Folders::content = folder;
  WriteContent("emojis.txt",
               "1f600 0 0 0.5 0.5\n1f44d 0.5 0 0.5 0.5\n31-fe0f-20e3 0 0.5 0.5 0.5\n");
  Show(R"({"name": "field", "rect": {"width": 400, "height": 60}, "components":
             {"InputField": {"display": "written"}}, "children": [
    {"name": "written", "rect": {"fill": 0}, "components": {"EmojiText": {}}}]})");
  const Transform& written = Named("written").GetTransform();
  Tap("field");
  // A plain 1 is also the beginning of the keycap emoji typed next. It must stay a digit, so of
  // the two only the second becomes a picture.
  Type("1👍🏽");
  Type("1️⃣");
  Frames(1);
  const auto pictures = [&] {
    int count = 0;
    for (int i = 0; i < written.ChildCount(); ++i) count += written.Child(i).Name() == "emoji";
    return count;
  };
  EXPECT_EQ(pictures(), 2);
  // Behind the first of them.
  const std::vector<TextLayout::Caret>& carets = The<Text>("written").Layout().carets;
  // Carets count UTF-16 units of what was typed: 1 for the digit, 2 for the thumb, 2 for its skin
  // tone and 3 for the keycap make 8, with one more caret at the end. Caret 5 = 1 + 2 + 2 is
  // therefore right behind the thumb.
  ASSERT_EQ(carets.size(), 9u);
  // The place is a share of the field's width of 400, one pixel to the right of the caret so that
  // the tap falls clearly on its side.
  Tap("field", {(carets[5].x + 1) / 400, 0.5f});
  Type("b");
  EXPECT_EQ(*The<InputField>("field").text, "1👍🏽b1️⃣");
  Hit(Key::Backspace);
  // The first stroke took the "b". This one must take the thumb together with its skin tone, not
  // leave half of it behind.
  Hit(Key::Backspace);
  Frames(1);
  EXPECT_EQ(*The<InputField>("field").text, "11️⃣");
  EXPECT_EQ(pictures(), 1);
}

TEST_F(WidgetComponentsTest, PanelsGoToTheirPlaces) {
  Show(R"({"name": "panel", "rect": {"width": 500, "height": 200}, "components":
             {"UIObjectPositioner": {"bottomBorder": 10}}})");
  RectTransform& rect = *Named("panel").GetTransform().AsRect();
  auto& positioner = The<UIObjectPositioner>("panel");
  positioner.SetUIPosition(UIPosition::TopLeft);
  EXPECT_EQ(*rect.anchorMin, Vector2(0, 1));
  // The panel is 200 high and is placed by its lower edge, so it has to hang 200 below the top to
  // be fully in view.
  EXPECT_EQ(*rect.anchoredPosition, Vector2(0, -200));
  positioner.SetUIPosition(UIPosition::Bottom);
  EXPECT_EQ(*rect.anchorMin, Vector2(0.5f, 0));
  // At the bottom the border of 10 lifts it off the edge.
  EXPECT_EQ(*rect.anchoredPosition, Vector2(0, 10));
}

TEST_F(WidgetComponentsTest, WhatFloatsOverAPlotKeepsItsOrder) {
  Show(R"({"name": "city", "rect": {"width": 900, "height": 400}, "components":
             {"UIOrderCanvasWorldSpace": {}}},
          {"name": "plot", "rect": {"left": 10, "top": 10, "width": 50, "height": 50}},
          {"name": "lock", "rect": {}, "components": {"UIOrderWorldSpaceComponent":
             {"SiblingIndex": 1}}},
          {"name": "badge", "rect": {}, "components": {"UIOrderWorldSpaceComponent":
             {"SiblingIndex": 2}}},
          {"name": "alert", "rect": {}, "components": {"UIOrderWorldSpaceComponent": {}}})");
  const RectTransform& plot = *Named("plot").GetTransform().AsRect();
  const Vector3 before = Named("lock").GetTransform().Position();
  // They arrive in the order badge, lock, alert and must still be sorted by SiblingIndex. The
  // alert sets none and comes first, before 1 and 2.
  The<UIOrderWorldSpaceComponent>("badge").MoveToCanvasWorldSpace("castle", plot);
  The<UIOrderWorldSpaceComponent>("lock").MoveToCanvasWorldSpace("castle", plot);
  The<UIOrderWorldSpaceComponent>("alert").MoveToCanvasWorldSpace("castle", plot);
  const Transform& layer = *Named("lock").GetTransform().Parent();
  EXPECT_EQ(layer.Name(), "castle");
  EXPECT_EQ(layer.Child(0).Name(), "alert");
  EXPECT_EQ(layer.Child(1).Name(), "lock");
  EXPECT_EQ(layer.Child(2).Name(), "badge");
  // The lock has a new parent now, but its place in the world must not change with it.
  EXPECT_EQ(Named("lock").GetTransform().Position(), before);
}

TEST_F(WidgetComponentsTest, TheHandGoesBackAndForth) {
  Show(R"({"name": "hand", "rect": {}, "components": {"AnimateBetweenPoints":
             {"animationCurve": [[0, 0], [1, 2]]}}})");
  Transform& hand = Named("hand").GetTransform();
  The<AnimateBetweenPoints>("hand").SetAnimationPoints({0, 0, 0}, {100, 0, 0});
  // The curve rises to 2 within 1 s, so after 3 * 0.125 = 0.375 s it gives 0.75, which is 75 of
  // 100. After 0.75 s it gives 1.5, which is held at the end point. The eighth frame completes the
  // second and starts over at 0; steps of 0.125 add up to it without rounding.
  Frames(3, 0.125);
  EXPECT_FLOAT_EQ(hand.LocalPosition().x, 75);
  Frames(3, 0.125);
  EXPECT_FLOAT_EQ(hand.LocalPosition().x, 100) << "never past its end";
  Frames(2, 0.125);
  EXPECT_FLOAT_EQ(hand.LocalPosition().x, 0);
  Named("hand").SetActive(false);
  Named("hand").SetActive(true);
  // Showing the hand again starts the curve from 0, so the same three frames lead to the same 75.
  Frames(3, 0.125);
  EXPECT_FLOAT_EQ(hand.LocalPosition().x, 75);
}

TEST_F(WidgetComponentsTest, ADrawerIsPulledOpenAndShut) {
  Show(R"({"name": "gestures", "rect": {}, "components": {
             "EventSystemModuleManager": {"eventSystem": "events"}, "GestureMonitor": {}}},
          {"name": "handle", "tag": "Gesture Blocker", "components": {"BoxCollider2D": {}},
           "rect": {"left": 0, "right": 0, "bottom": 0, "height": 400}},
          {"name": "drawer", "rect": {"left": 0, "right": 0, "bottom": 0, "height": 400},
           "components": {"MenuDragHandler": {"menuPageCollider": "handle", "timeToBeginDrag": 0.5,
             "dragEndPosition": 200, "midpointThreshold": 100,
             "onOpened": [{"call": "ear:Hear", "with": "open"}],
             "onClosed": [{"call": "ear:Hear", "with": "shut"}]}}},
          {"name": "ear", "rect": {}, "components": {"Ear": {}}})");
  SceneObject& eye = SceneObject::New("eye");  // sees what is tagged
  eye.tag = "UI Camera";
  eye.GetTransform().SetPosition({500, 250, -10});
  Camera& camera = eye.Add<Camera>();
  camera.orthographic = true;
  camera.orthographicSize = 250;
  const MenuDragHandler& drawer = The<MenuDragHandler>("drawer");
  // Rests for some frames before moving, because a drag begins only after 0.5 s of holding.
  // Returns how far the drawer was open with the finger still down; the 10 frames after that let
  // it run to the end it chooses.
  auto pull = [&](float from, float to, int holds) {
    finger.Down({500, from});
    Frames(holds);
    finger.Move({500, to});
    Frames(1);
    const float open = drawer.ProportionOpen;
    finger.Up();
    Frames(10);
    return open;
  };
  EXPECT_EQ(pull(250, 300, 2), 0) << "too fast";
  // Once more, to see that the first failed pull left no drag half begun.
  EXPECT_EQ(pull(250, 300, 2), 0);
  EXPECT_EQ(Heard(), "");
  // 100 of the 200 pixels are 0.5. That reaches the threshold of 100, so the drawer opens fully
  // once it is let go.
  EXPECT_EQ(pull(50, 150, 20), 0.5f);
  EXPECT_EQ(drawer.ProportionOpen, 1);
  EXPECT_EQ(Heard(), "open ");
  // It starts open at 200, and a pull of 150 down leaves 50, which is 0.25. That is below the
  // threshold, so it shuts.
  EXPECT_EQ(pull(240, 90, 20), 0.25f);
  EXPECT_EQ(drawer.ProportionOpen, 0);
  EXPECT_EQ(Heard(), "shut ");
}

}  // namespace
