/*
 * Checks that tapping a tab and calling Show both leave one page and its own tab on and the others
 * off. The choice has to survive a second tap and a time in which the page is hidden.
 */
#include "ui/widgets/SubPages.h"

#include "engine/widgets/Toggle.h"
#include "support/WidgetTest.h"

namespace {

// The values serve as places in the list of pages below, so Members = 0 has to be the first pair
// there.
enum class Part { Members, Research };

TEST_F(WidgetTest, TabsAndCodeLeadToTheSameParts) {
  Show(R"({"name": "page", "rect": {"fill": 0}, "components": {"SubPages": {"pages": [
        {"tab": "members_tab", "page": "members"}, {"tab": "research_tab", "page": "research"}]}},
      "children": [
        {"name": "tabs", "rect": {"left": 0, "width": 300}, "components": {"ToggleGroup": {}, "VerticalLayout": {}},
         "children": [{"template": "tab", "name": "members_tab"}, {"template": "tab", "name": "research_tab"}]},
        {"name": "members", "rect": {}}, {"name": "research", "rect": {}}]})");
  auto shows = [this](const char* part, const char* other) {
    return Named(part).ActiveSelf() && !Named(other).ActiveSelf() &&
           The<Toggle>(std::string(part) + "_tab").on &&
           !The<Toggle>(std::string(other) + "_tab").on;
  };
  EXPECT_TRUE(shows("members", "research"));
  Tap("research_tab");
  EXPECT_TRUE(shows("research", "members"));
  // A second tap on the chosen tab must not turn it off, or no page would be left.
  Tap("research_tab");
  EXPECT_TRUE(shows("research", "members"));
  SubPages& pages = The<SubPages>("page");
  pages.Show(Part::Members);
  EXPECT_TRUE(shows("members", "research"));

  Named("page").SetActive(false);
  // The page is inactive during this call, so the choice has to be kept and still hold when it is
  // enabled.
  pages.Show(Part::Research);
  Named("page").SetActive(true);
  EXPECT_TRUE(shows("research", "members"));
}

}  // namespace
