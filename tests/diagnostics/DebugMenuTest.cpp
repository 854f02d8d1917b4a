/*
 * Drives the debug menu through its widgets and reads back the labels it shows, then checks debug
 * lines by their pixels. Buttons are registered through static calls, while opening, swiping and
 * releasing go to the menu's instance. Buttons() runs a frame and turns the menu's state into one
 * string, and Press() taps a row by its label.
 */
#include "diagnostics/debug/DebugMenu.h"

#include "diagnostics/debug/DebugDrawing.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Picture.h"
#include "engine/widgets/Text.h"
#include "support/WidgetTest.h"

namespace {

class DebugMenuTest : public WidgetTest {
 protected:
  DebugMenuTest() { Show(R"({"template": "debug_menu"})"); }

  DebugMenu::Action Note(const std::string& what) {
    return {kNoOwner, [this, what] { heard += what; }};
  }
  std::string Buttons() {
    Frames(1);
    std::string all;
    if (!Named("panel").ActiveSelf()) return "hidden";
    for (const auto& text : Named("rows").GetAllInChildren<Text>(SceneObject::Inactive::Skipped)) {
      all += *text->text + ", ";
    }
    return all;
  }
  void Press(const std::string& button) {
    for (const auto& text : Named("rows").GetAllInChildren<Text>(SceneObject::Inactive::Skipped)) {
      if (*text->text != button) continue;
      // Tap is given a name, so the row gets one of its own for the tap and its usual one back
      // afterwards.
      text->Object().ParentObject()->name = "pressed";
      Tap("pressed");
      text->Object().ParentObject()->name = "button";
      return;
    }
    FAIL() << "no button " << button;
  }
};

TEST_F(DebugMenuTest, MenusLeadToEachOther) {
  DebugMenu::AddButton("QA/Accounts", "New", Note("new"));
  DebugMenu::AddButton("QA/Accounts", "Old", Note("old"));
  // Same path and label as the first: the new action replaces the old one, and New is listed once,
  // before Old.
  DebugMenu::AddButton("QA/Accounts", "New", Note("newer"));
  EXPECT_EQ(Buttons(), "hidden");
  DebugMenu::Instance->ToggleMenu();
  EXPECT_EQ(Buttons(), "Close, QA, ");
  Press("QA");
  EXPECT_EQ(Buttons(), "Back, Accounts, ");
  Press("Accounts");
  EXPECT_EQ(Buttons(), "Back, New, Old, ");
  Press("New");
  EXPECT_EQ(heard, "newer");
  DebugMenu::RemoveButton("QA/Accounts", "New");
  DebugMenu::RemoveButton("QA/Accounts", "Old");
  // An emptied page stays open with Back alone, and its entry under QA remains.
  EXPECT_EQ(Buttons(), "Back, ");
  Press("Back");
  EXPECT_EQ(Buttons(), "Back, Accounts, ");
  Press("Back");
  Press("Close");
  EXPECT_EQ(Buttons(), "hidden");
}

TEST_F(DebugMenuTest, ATextMayChange) {
  std::string text = "[Local]";
  DebugMenu::Instance->shown = true;
  DebugMenu::AddButton("", {kNoOwner, [&] { return text; }}, Note("x"));
  EXPECT_EQ(Buttons(), "Close, [Local], ");
  text = "Local";
  EXPECT_EQ(Buttons(), "Close, Local, ");
  // Removal compares with what the function returns now, so the earlier text matches nothing.
  DebugMenu::RemoveButton("", "[Local]");
  EXPECT_EQ(Buttons(), "Close, Local, ");
  DebugMenu::RemoveButton("", "Local");
  EXPECT_EQ(Buttons(), "Close, ");
}

TEST_F(DebugMenuTest, SixFingersPullItOutOfTheEdge) {
  std::vector<Finger> fingers;
  for (int i = 0; i < 6; ++i) {
    // The rounds run with 0 to 5 fingers down, too few even for a swipe in range.
    DebugMenu::Instance->OnSwipeRight({29.9f, 100});
    EXPECT_EQ(Buttons(), "hidden");
    fingers.emplace_back(i).Down({500, 50.0f * float(i)});
    Frames(1);
  }
  // With six fingers down the position decides: 30 is too far from the edge, 29.9 is not.
  DebugMenu::Instance->OnSwipeRight({30, 100});
  EXPECT_EQ(Buttons(), "hidden");
  DebugMenu::Instance->OnSwipeRight({29.9f, 100});
  EXPECT_EQ(Buttons(), "Close, ");
  DebugMenu::Instance->OnRelease({5, 100});
  EXPECT_EQ(Buttons(), "Close, ");
  DebugMenu::Instance->OnRelease({4.9f, 100});
  EXPECT_EQ(Buttons(), "hidden");
}

TEST_F(DebugMenuTest, LinesShowForOneFrame) {
  Picture screen(1000, 500);
  Painter painter(screen);
  Screen::SetPainter(&painter);
  auto lit = [&](int x, int y) { return screen.At(x, y).r > 200; };
  DebugDrawing::DrawLine(Vector2{300, 100}, Vector2{100, 100}, {}, 4);
  // A rectangle gives its outline: the edges light up and the centre (450, 225) stays dark.
  DebugDrawing::DrawLine(Rect{400, 200, 100, 50}, {}, 4);
  Frames(1);
  EXPECT_TRUE(lit(200, 100) && lit(400, 225) && lit(500, 225) && lit(450, 200) && lit(450, 250));
  EXPECT_FALSE(lit(200, 104) || lit(450, 225) || lit(310, 100));
  Frames(1);
  EXPECT_FALSE(lit(200, 100));
  // The painter is a local, so the pointer to it must be cleared before the test ends.
  Screen::SetPainter(nullptr);
}

}  // namespace
