// What touches do while a dialog is open.
#include "PagesTest.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "ui/gestures/InputDragHandler.h"
#include "ui/pages/GlobalSpinner.h"

namespace {

// place goes in right before the width, so it is either empty or ends with a comma.
std::string Card(const std::string& name, const std::string& place) {
  return R"({"name": ")" + name + R"(", "rect": {)" + place + R"("width": 100, "height": 100},
      "components": {"Image": {}, "InputDragHandler": {}}})";
}

// Two cards lie on the menu page behind the dialog, and a third is part of the dialog's content.
// "behind" is covered by the dialog, while "beside" is close to the left edge and stays clear of
// it.
class DialogTouchesTest : public PagesTest {
 protected:
  DialogTouchesTest() {
    WritePage("s_menu_vip", "", Card("behind", "") + "," + Card("beside", R"("left": 10, )"));
    WriteContent("scenes/s_dialog_quests.json", R"({"objects": [{"template": "dialog",
        "components": {"Diary": {}}, "children": [{"name": "content of it", "rect": {},
        "in": "content", "children": [)" + Card("inside", "") +
                                                    "]}]}]}");
    MenuSystem::MoveToPage({s_menu_vip});
    HeardOnceLoaded();
  }
  bool IsDragged(const char* card) {
    finger.Down(On(card));
    Frames(4);
    // Read while the finger rests, before the move. The move by 60 keeps the touch from ending as
    // a tap, which would close the dialog when made beside it.
    const bool dragged = The<InputDragHandler>(card).IsBeingDragged;
    finger.Move(On(card) + Vector2{0, 60});
    Frames(1);
    finger.Up();
    Frames(2);
    return dragged;
  }
};

TEST_F(DialogTouchesTest, OnlyItsOwnCardsCanBeDragged) {
  EXPECT_TRUE(IsDragged("behind"));
  DialogSystem::ShowPage({s_dialog_quests});
  EXPECT_EQ(HeardOnceLoaded(), "+quests");
  Frames(10, 0.1);  // it grows into its place
  EXPECT_FALSE(IsDragged("behind"));
  EXPECT_FALSE(IsDragged("beside"));
  EXPECT_TRUE(IsDragged("inside"));
  EXPECT_EQ(Heard(), "") << "no drag closes it";
}

TEST_F(DialogTouchesTest, ATapBesideItClosesItAndOneOnItDoesNot) {
  DialogSystem::ShowPage({s_dialog_quests});
  HeardOnceLoaded();
  Frames(10, 0.1);
  Tap("inside");
  EXPECT_EQ(Heard(), "");
  Tap("beside");
  EXPECT_EQ(Heard(), "-quests");
}

TEST_F(DialogTouchesTest, AQuickSecondTapDoesNotReachWhatTheFirstHasUncovered) {
  // Counts both ways a tap can get past the dialog: to the world, where it is not over the
  // interface, and to the button beside the dialog.
  int taps = 0;
  Gestures::Taps += {kNoOwner, [&](const TouchGesture& tap) { taps += !tap.overInterface; }};
  Named("beside").Add<Button>().onClick += {kNoOwner, [&] { ++taps; }};
  DialogSystem::ShowPage({s_dialog_quests});
  HeardOnceLoaded();
  Frames(10, 0.1);
  Tap("beside");
  EXPECT_EQ(Heard(), "-quests");
  Tap("beside");  // while the dialog fades
  // These 0.2 seconds are still too short for a new tap to count; after another 0.5 seconds it
  // does.
  Frames(4, 0.05);
  Tap("beside");
  EXPECT_EQ(taps, 0);
  Frames(10, 0.05);
  Tap("beside");
  Tap("beside");
  EXPECT_EQ(taps, 2) << "both are meant for the same button";
}

TEST_F(DialogTouchesTest, TheBackKeyRestsWhileTouchesAreBlocked) {
  DialogSystem::ShowPage({s_dialog_quests});
  HeardOnceLoaded();
  GlobalSpinner::BeginSpinnerBlocking();
  Hit(Key::Back);
  EXPECT_EQ(Heard(), "");
  // The key pressed before this is not kept for later. The timed spinner then blocks for 0.5
  // seconds, and the 6 frames of 0.1 seconds below outlast it.
  GlobalSpinner::EndSpinnerBlocking();
  GlobalSpinner::ShowBlockingSpinnerForSeconds(0.5f);
  Hit(Key::Back);
  EXPECT_EQ(Heard(), "");
  Frames(6, 0.1);
  Hit(Key::Back);
  EXPECT_EQ(Heard(), "-quests");
}

TEST_F(DialogTouchesTest, TheBackKeyAndATapBesideItFirstEndWhatThePlayerDoesInIt) {
  WriteContent("scenes/s_dialog_quests.json", R"({"objects": [{"template": "dialog",
      "components": {"Diary": {}}, "children": [
        {"template": "input_field", "name": "words", "in": "content"},
        {"template": "drop_down", "in": "content"}]}]})");
  for (const bool byKey : {true, false}) {
    const auto leave = [&] { byKey ? Hit(Key::Back) : Tap("shade", {0.02f, 0.5f}); };
    DialogSystem::ShowPage({s_dialog_quests});
    HeardOnceLoaded();
    Frames(10, 0.1);
    InputField& words = The<InputField>("words");
    words.text = "";
    Tap("words");
    Type("A long text");
    // Ends the typing and keeps the text. The next leave closes the list, and with nothing left to
    // end the third closes the dialog.
    leave();
    EXPECT_FALSE(words.IsEditing());
    EXPECT_EQ(*words.text, "A long text");
    Tap("drop_down");
    EXPECT_TRUE(Named("list").ActiveSelf());
    leave();
    EXPECT_FALSE(Named("list").ActiveSelf());
    EXPECT_EQ(Heard(), "");
    leave();
    EXPECT_EQ(Heard(), "-quests");
  }
}

}  // namespace
