/*
 * Plays the example scene from the content folder by touch. Taps raise and lower a banner, whose
 * two buttons take turns, and a drag scrolls the list of buildings from its start to its end.
 */
#include "engine/widgets/ScrollView.h"
#include "support/ContentFolder.h"
#include "support/WidgetTest.h"

namespace {

class ExampleSceneTest : public WidgetTest {
 protected:
  ExampleSceneTest() {
    Folders::content = ContentFolder();
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("example"), "");
  }
  bool Shown(const char* name) { return Named(name).ActiveInHierarchy(); }
};

TEST_F(ExampleSceneTest, ThePlayerRaisesTheBannerAndLowersItAgain) {
  for (bool raised : {true, false}) {
    Tap(raised ? "raise" : "lower");
    EXPECT_EQ(Shown("banner"), raised);
    EXPECT_EQ(Shown("lower"), raised);
    EXPECT_EQ(Shown("raise"), !raised);
    // The same tap in both rounds brings the night and then ends it, so it works as a switch.
    Tap("nightfall", {0.05f, 0.5f});
    EXPECT_EQ(Shown("night"), raised);
  }
}

TEST_F(ExampleSceneTest, TheListFollowsTheFinger) {
  ScrollView& list = The<ScrollView>("buildings");
  EXPECT_EQ(list.VerticalPosition(), 1);
  finger.Down(On("buildings"));
  Frames(1);
  finger.Move(On("buildings", {0.5f, 3}));
  Frames(1);
  finger.Up();
  Frames(30);
  EXPECT_EQ(list.VerticalPosition(), 0);
}

}  // namespace
