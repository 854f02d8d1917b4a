/*
 * Checks that a list with OpensAtTop starts at its top when its dialog opens, but keeps its place
 * when the dialog was only covered, and gives way to a glide begun in the page's own hook.
 * Vertical position 1 is the top and 0 the bottom.
 */
#include "engine/widgets/ScrollView.h"
#include "ui/pages/PagesTest.h"

namespace {

using OpensAtTopTest = PagesTest;

TEST_F(OpensAtTopTest, ItDoesSoUnlessItOnlyComesBackOrSomebodyLeadsElsewhere) {
  WritePage("s_dialog_quests", "", R"({ "name": "list", "rect": { "width": 100, "height": 100 },
      "components": { "Image": {}, "ScrollView": { "content": "rows" }, "OpensAtTop": {} }, "children": [
        { "name": "rows", "rect": { "left": 0, "right": 0, "top": 0, "height": 500, "pivot": [0.5, 1] },
          "children": [ { "name": "last", "rect": { "height": 20, "bottom": 0 } } ] } ] })");
  WritePage("s_dialog_vip_rules");
  const auto position = [this] { return The<ScrollView>("list").VerticalPosition(); };
  const auto open = [this](GuiPageIdentifier page) {
    DialogSystem::ShowPage({page});
    HeardOnceLoaded();
  };
  open(s_dialog_quests);
  EXPECT_EQ(position(), 1);
  // Any place other than the top will do, so that a wrong return to the top would show.
  The<ScrollView>("list").SetVerticalPosition(0.4f);
  open(s_dialog_vip_rules);
  DialogSystem::CloseCurrentPage();
  Frames(2);
  EXPECT_NEAR(position(), 0.4f, 0.01f) << "it was only covered";

  // This time the dialog is really closed, so opening it again counts as a new start.
  DialogSystem::CloseCurrentPage();
  open(s_dialog_quests);
  EXPECT_EQ(position(), 1);

  DialogSystem::CloseCurrentPage();
  Diary::reaction = [this](const std::string& event) {
    // The entry lies at the very bottom of 500 units of rows in a view of 100, so a glide that is
    // not cut short ends at 0.
    if (event == "+quests") The<ScrollView>("list").GlideTo(Named("last").GetTransform().AsRect());
  };
  open(s_dialog_quests);
  Frames(40, 0.05);
  EXPECT_EQ(position(), 0);
}

}  // namespace
