// Every page with the account of a player of a year: much of everything, under long names.
#include "FullAccount.h"
#include "SessionTest.h"
#include "client/Pages.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Mask.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/OverlaySystem.h"

namespace {

// Walks through the page scenes of the content folder in one running session and collects the
// paths of buttons that a player could see but not bring into the window. Reach is judged by
// geometry alone: a button's rectangle is carried outwards through the masks above it up to the
// canvas, and no button is pressed. The pages share the session, so Close has to follow Open
// before the next one.
class EveryPageTest : public SessionTest {
 protected:
  EveryPageTest() : SessionTest(FullAccount()) {}

  // A directory is read in no fixed order, so the names are sorted to keep the order of pages, and
  // of failures, the same from run to run.
  static std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder() / "scenes")) {
      if (Pages::IsPage(file.path().stem())) names.push_back(file.path().stem());
    }
    std::ranges::sort(names);
    return names;
  }

  void Open(const std::string& name) {
    Pages::Open(name);
    EXPECT_TRUE(Until([] { return !GuiPageLoader::IsLoading(); })) << name;
    Frames(4, 0.2);  // it moves into its place
  }
  // A page may belong to the dialogs, the overlays or the menus, so all three are emptied. The
  // frames in between let it go before its scene is unloaded.
  void Close(const std::string& name) {
    DialogSystem::CloseAllPages(true);
    OverlaySystem::HideAllPages();
    MenuSystem::CloseAllPages();
    Frames(2, 0.2);
    GuiPageLoader::UnloadPage(GuiList::SceneNameToIdentifier(name));
  }

  // Allows two units of overhang at either end: in a window from 0 to 1280, a button from -2 to
  // 1282 fits and one that starts at -3 does not.
  static bool Fits(float start, float size, float windowStart, float windowSize) {
    constexpr float kClose = 2;
    return start >= windowStart - kClose && start + size <= windowStart + windowSize + kClose;
  }
  /// Whether the player can bring all of it into sight, by scrolling where that is possible.
  static bool IsInReach(const Selectable& button, const Canvas& canvas) {
    // Button and windows are all measured in the space of the canvas, otherwise their numbers
    // could not be compared.
    const Transform& screen = canvas.GetTransform();
    Rect area = RectTransform::Of(button).RectIn(screen);
    // Has no end condition because the way up must meet the canvas, where it returns. A button
    // that is not below this canvas must not be passed in.
    for (const SceneObject* at = &button.Object();; at = at->ParentObject()) {
      const bool isScreen = &at->GetTransform() == &screen;
      if (!isScreen && !at->Get<Mask>()) continue;
      const Rect window = at->GetTransform().AsRect()->RectIn(screen);
      Handle<ScrollView> scrolls = at->Get<ScrollView>();
      // The mask may lie one level below its scroll view, so the parent is asked as well.
      if (!scrolls && !isScreen) scrolls = at->ParentObject()->Get<ScrollView>();
      // Puts the button at the far end of the window, as if scrolled there, and outer masks are
      // checked from that place. With a window at 100 that is 300 wide and a button of 80, x
      // becomes 320 and the end 400. One wider than the window starts at its edge and fails by its
      // size.
      if (scrolls && scrolls->horizontal) {
        area.x = window.x + std::max(window.width - area.width, 0.0f);
      }
      if (scrolls && scrolls->vertical) {
        area.y = window.y + std::max(window.height - area.height, 0.0f);
      }
      if (!Fits(area.x, area.width, window.x, window.width)) return false;
      if (!Fits(area.y, area.height, window.y, window.height)) return false;
      if (isScreen) return true;
    }
  }

  static bool IsSeen(const Selectable& button, const Canvas* canvas) {
    // One nearly transparent group anywhere above is enough to hide the button.
    const CanvasGroup* hidden = nullptr;
    for (const SceneObject* at = &button.Object(); at; at = at->ParentObject()) {
      const Handle<CanvasGroup> group = at->Get<CanvasGroup>();
      if (group && group->opacity < 0.05f) hidden = group.get();
    }
    return canvas && canvas->Enabled() && !canvas->inWorld && !hidden;
  }

  static std::set<std::string> OutOfReach() {
    constexpr const char* kDrawer = "main_menu_bar/content/main_menu/drawer/";  // opens by a button
    std::set<std::string> names;
    for (const Handle<Selectable>& button : Scenes::FindAll<Selectable>()) {
      // IsSeen goes first since it also turns down a null canvas, which IsInReach would
      // dereference.
      const Canvas* canvas = Canvas::RootOf(*button);
      if (!IsSeen(*button, canvas) || IsInReach(*button, *canvas)) continue;
      const std::string name = button->Object().Path();
      if (!name.starts_with(kDrawer)) names.insert(name);
    }
    return names;
  }
  void ExpectAllInReach(const std::string& shown) {
    // One wide and one squarer screen. The last size stays set, so the next page opens at 960
    // high.
    for (const Vector2 size : {Vector2{1280, 720}, Vector2{1280, 960}}) {
      Screen::size = size;
      Frames(2, 0.05);
      for (const std::string& button : OutOfReach()) {
        ADD_FAILURE() << shown << ", " << size.y << " high: " << button;
      }
    }
  }

  static std::vector<Handle<Toggle>> OtherTabs() {
    std::vector<Handle<Toggle>> tabs;
    // The tab that is on was covered by the check before. The list is complete before a tab is
    // switched, hence its handles can run empty later.
    for (const Handle<Toggle>& toggle : Scenes::FindAll<Toggle>(SceneObject::Inactive::Skipped)) {
      if (*toggle->group && !toggle->on && toggle->CanBeUsed()) tabs.push_back(toggle);
    }
    return tabs;
  }
};

TEST_F(EveryPageTest, HasAllItsButtonsInReachBehindEachOfItsTabs) {
  Start();
  ASSERT_TRUE(EntersGame());
  ASSERT_TRUE(EntersChat());
  for (const std::string& name : Names()) {
    Open(name);
    ExpectAllInReach(name);
    for (const Handle<Toggle>& tab : OtherTabs()) {
      if (!tab) continue;  // another one has taken it away
      tab->on = true;
      Frames(4, 0.1);
      ExpectAllInReach(name + ", " + tab->Name());
    }
    Close(name);
  }
}

}  // namespace
