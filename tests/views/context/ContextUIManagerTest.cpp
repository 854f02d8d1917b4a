/*
 * Checks which scene objects are told when something is selected, replaced, left behind by the
 * camera or moved off the screen. The page holds two houses whose context events are wired to a
 * component that appends a word for each call, so a test reads the order of events as one string.
 * Reading also empties that string, and tests read once just to drop what came before the step
 * they look at.
 */
#include "views/context/ContextUIManager.h"

#include <gmock/gmock.h>

#include "engine/objects/Members.h"
#include "support/WidgetTest.h"
#include "ui/cameras/GameCamera.h"
#include "views/context/ContextUIInstance.h"

namespace {

/// Writes down what the scene is told.
class Witness : public Component {
 public:
  // Shared by all instances and kept between tests, which is why the fixture clears it before
  // building its page.
  static inline std::string heard;
  void Hear(const std::string& what) { heard += what + " "; }
};
MEMBERS(Witness, Hear)

class Eye : public GameCamera {};
MEMBERS(Eye)

/// Two houses with a menu each, which is open while its house is selected.
class ContextUIManagerTest : public WidgetTest {
 protected:
  ContextUIManagerTest() {
    Witness::heard.clear();
    Show(R"({"name": "manager", "rect": {}, "components": {"ContextUIManager": {}, "Witness": {}}},
            {"name": "house", "rect": {"left": 100, "width": 100, "height": 100}, "children": [)" +
         Menu("house") + R"(]},
            {"name": "mill", "rect": {"left": 300, "width": 100, "height": 100}, "children": [)" +
         Menu("mill") + "]}");
    SceneObject& eye = SceneObject::New("eye");
    eye.GetTransform().SetPosition({500, 250, -10});
    Camera& camera = eye.Add<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = 250;
    eye.Add<Eye>();
    Frames(2);
    Heard();
  }
  // The sign is active from the start and switches the menu on from inside its own enable event.
  // The menu therefore joins in while the selection is still being announced.
  static std::string Menu(const std::string& of) {
    return R"({"name": "sign", "rect": {}, "components": {"ContextUIInstance": {
        "OnContextEnableThisEvent": [{"call": "manager:Witness.Hear", "with": ")" +
           of + R"("}, {"call": "menu:SetActive", "with": true}],
        "OnContextDisableThisEvent": [{"call": "manager:Witness.Hear", "with": "-)" +
           of + R"("}],
        "OnContextOffscreenEvent": [{"call": "manager:Witness.Hear", "with": "off"}],
        "OnContextMovedEvent": [{"call": "manager:Witness.Hear", "with": "moved"}]}}},
      {"template": "button", "name": "menu", "active": false, "components": {"ContextUIInstance": {
        "OnContextEnableThisEvent": [{"call": "manager:Witness.Hear", "with": "menu"}]}}})";
  }
  static std::string Heard() { return std::exchange(Witness::heard, ""); }
  static ContextUIManager& Manager() { return *ContextUIManager::Instance; }
  void Select(const char* name) { Manager().OnSelected(true, Named(name)); }
  void MoveCamera(float by) {
    Transform& eye = Named("eye").GetTransform();
    eye.SetPosition(eye.Position() + Vector3(by, 0, 0));
    Frames(1);
  }
};

TEST_F(ContextUIManagerTest, AnotherObjectTakesThePlaceOfTheSelectedOne) {
  Select("house");
  EXPECT_EQ(Heard(), "house menu ") << "what opens meanwhile hears it too";
  Select("mill");
  EXPECT_EQ(Heard(), "-house mill menu ");
  // The house is no longer the selected one, so letting go of it must not take the selection from
  // the mill.
  Manager().OnSelected(false, Named("house"));
  EXPECT_EQ(Manager().Selected(), &Named("mill"));
  // While suppressed, neither clearing nor letting go has an effect; the same call works again
  // after the flag is taken back.
  Manager().SelectionSuppressed = true;
  Manager().ClearSelection();
  Manager().OnSelected(false, Named("mill"));
  EXPECT_EQ(Manager().Selected(), &Named("mill"));
  Manager().SelectionSuppressed = false;
  Heard();
  Manager().OnSelected(false, Named("mill"));
  EXPECT_EQ(Heard(), "-mill ");
}

TEST_F(ContextUIManagerTest, ALeavingListenerHidesNobody) {
  struct Listener : Trackable {
    int heard = 0;
    void Hear() { ++heard; }
  } first, second, third;
  // The first handler removes the second in the middle of the call. The second must not be called
  // any more, and the third must not be skipped because the list got shorter.
  Manager().Handlers += {&first, [&] { Manager().Handlers -= {&second, &Listener::Hear}; }};
  Manager().Handlers += {&second, &Listener::Hear};
  Manager().Handlers += {&third, &Listener::Hear};
  Manager().OnItemSelected();
  EXPECT_EQ(second.heard, 0);
  EXPECT_EQ(third.heard, 1);
}

TEST_F(ContextUIManagerTest, LookingElsewhereEndsTheSelection) {
  Select("house");
  Heard();
  MoveCamera(2);
  EXPECT_TRUE(Manager().Selected()) << "as far as it may";
  // The distance adds up from where the camera stood at the selection: 2 is still allowed, 2 + 0.1
  // is too far, though the last step alone is tiny.
  MoveCamera(0.1f);
  EXPECT_FALSE(Manager().Selected());
  EXPECT_THAT(Heard(), testing::HasSubstr("moved moved"));

  // Where the camera goes by itself, the menu may leave the screen.
  Manager().cameraMoveDistanceToDisable = 10000;
  Select("mill");
  Frames(1);
  Heard();
  // The mill spans 300 to 400 while the camera goes from about 502 to 1402. The raised limit keeps
  // the selection alive, so leaving the screen is reported instead of ending it.
  MoveCamera(900);
  EXPECT_THAT(Heard(), testing::HasSubstr("off"));
  MoveCamera(50);
  EXPECT_EQ(Heard(), "") << "it is told once";
}

}  // namespace
