/*
 * Opens a drop-down box from its template and checks by taps how it chooses, opens and closes. The
 * box's state is read from the scene: the label shows the choice, and the list object is active
 * while the box is open.
 */
#include "ui/lists/DropDownBox.h"

#include "engine/widgets/Text.h"
#include "support/WidgetTest.h"
#include "ui/lists/DropDownBoxEntry.h"

namespace {

class DropDownBoxTest : public WidgetTest {
 protected:
  DropDownBox& Open(const std::string& entries = "", const std::string& set = "") {
    Show(R"({"template": "drop_down", "rect": {"left": 10, "width": 300, "top": 10, "height": 64},
             "set": {)" +
         set + R"(}, "children": [)" + entries + R"(]},
            {"name": "far", "rect": {"right": 10, "bottom": 10}, "components": {"Image": {}}})");
    return The<DropDownBox>("drop_down");
  }
  std::string Top() { return *The<Text>("label").text; }
  bool IsOpen() { return Named("list").ActiveSelf(); }
};

TEST_F(DropDownBoxTest, ChoosesWhatIsTapped) {
  DropDownBox& box = Open();
  for (const char* name : {"one", "two", "three", "four"}) {
    box.AddEntry(name, {&box, [this, name] { heard += std::string(name) + " after " + Top(); }});
  }
  Frames(2);
  EXPECT_EQ(Top(), "one");
  EXPECT_EQ(heard, "");
  Tap("drop_down");
  EXPECT_TRUE(IsOpen());
  Frames(1);
  EXPECT_EQ(Named("window").GetTransform().AsRect()->Size().y, 192);  // three of 64
  // The middle of a window 192 high is at 96, inside the second row, which spans 64 to 128.
  Tap("window", {0.5f, 0.5f});
  // The entry's callback runs before the label changes, so it still reads the old choice.
  EXPECT_EQ(heard, "two after one");
  EXPECT_EQ(Top(), "two");
  EXPECT_FALSE(IsOpen());
  box.SelectEntry("four");
  EXPECT_EQ(box.SelectedIndex(), 3);
  // Four entries have indices 0 to 3, so neither this index nor the unknown name changes the
  // choice.
  box.SelectEntry(4);
  box.SelectEntry("five");
  EXPECT_EQ(Top(), "four");
  box.ClearEntries();
  EXPECT_EQ(box.AddEntry("six"), 0);
}

TEST_F(DropDownBoxTest, ATapElsewhereOnlyCloses) {
  Open(R"({"template": "drop_down_entry", "in": "entries"})",
       R"("DropDownBox.TopItemText": "Choose")");
  Frames(2);
  EXPECT_EQ(Top(), "Choose");
  Tap("drop_down");
  EXPECT_TRUE(IsOpen());
  Tap("far");
  EXPECT_FALSE(IsOpen());
  Tap("drop_down");
  Tap("drop_down");
  EXPECT_FALSE(IsOpen());
  Tap("far");
  EXPECT_FALSE(IsOpen());
}

}  // namespace
