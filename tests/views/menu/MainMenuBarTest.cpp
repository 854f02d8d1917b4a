/*
 * Drives the main menu bar inside the loaded "s_gui" scene and checks where its first button
 * leads, how its drawer opens and closes, and what the Back key does. The fixture shows the bar's
 * overlay page and waits until the bar is visible, so a test body can fetch it by name at once.
 * Page changes reach the bar through MenuSystem, touches through the simulated finger, and facts
 * about the city through replaceable CityFacts functions. Whether the drawer is open is read from
 * the static MoreMenuVisible, which can be asked without a bar.
 */
#include "views/menu/MainMenuBar.h"

#include "engine/widgets/Button.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "model/StateTest.h"
#include "model/entities/CityFacts.h"
#include "model/map/MapFacts.h"
#include "ui/cameras/GameCamera.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/TypePageParameters.h"
#include "ui/widgets/MenuDragHandler.h"

namespace {

using enum GuiPageIdentifier;

class MainMenuBarTest : public StateTest {
 protected:
  MainMenuBarTest() {
    EXPECT_EQ(Load("s_gui"), "");
    OverlaySystem::ShowPage({s_overlay_main_menu_bar});
    EXPECT_TRUE(Until([] { return Search("main_menu", kSeen) != nullptr; }));
  }
  // Passed to Search, this leaves inactive objects out, so a result means the object is there and
  // active, not merely present in the scene.
  static constexpr auto kSeen = SceneObject::Inactive::Skipped;
  MainMenuBar& Bar() { return The<MainMenuBar>("main_menu"); }
};

TEST_F(MainMenuBarTest, TheFirstButtonLeadsBackToWhereThePlayerCameFrom) {
  // The order is the point: s_menu_events comes twice with different answers. Reached from the
  // city by way of s_menu_vip it leads to the city; reached from s_menu_main_map it does not.
  const std::pair<GuiPageIdentifier, bool> steps[] = {
      {s_menu_city_map, false}, {s_menu_vip, true},     {s_menu_events, true},
      {s_menu_main_map, true},  {s_menu_events, false}, {s_menu_city_map, false}};
  for (const auto& [page, leadsToCity] : steps) {
    MenuSystem::OnPageChanged(page);
    EXPECT_EQ(Bar().LeadsToCity, leadsToCity) << EnumName(page);
  }
}

TEST_F(MainMenuBarTest, TheArenaOpensWithItsPlaceInTheCity) {
  bool isLocked = true;
  CityFacts::TilesOf = {kNoOwner, [](Entities) { return std::vector{CityTiles(7)}; }};
  CityFacts::IsLocked = {kNoOwner, [&](CityTiles) { return isLocked; }};
  MenuSystem::OnPageChanged(s_menu_city_map);
  EXPECT_FALSE(Bar().ArenaIsEnabled);
  isLocked = false;
  // Changing the local variable tells nobody. Opening the drawer is the step between the two
  // readings after which the bar must have the new answer.
  Bar().ToggleMoreMenu();
  EXPECT_TRUE(Bar().ArenaIsEnabled);
}

TEST_F(MainMenuBarTest, PressedInTheCityItShowsTheCastle) {
  std::vector<CityTiles> selected;
  bool isInView = true;
  constexpr auto kSlot = CityTiles(7);
  // Tiles are given for the castle alone, so a selected kSlot proves that the bar asked for the
  // castle and not for another building.
  CityFacts::TilesOf = {kNoOwner, [&](Entities type) {
                          return type == Entities::Castle ? std::vector{kSlot}
                                                          : std::vector<CityTiles>();
                        }};
  CityFacts::IsInView = {kNoOwner, [&](CityTiles) { return isInView; }};
  CityFacts::SelectTile = {kNoOwner, [&](CityTiles slot, Entities) {
                             selected.push_back(slot);
                             return true;
                           }};
  // The same call has two meanings: from elsewhere it changes the page, and with the city already
  // open it turns to the castle. The camera is added between the two, before the calls that deal
  // with the view.
  Bar().MoveToCityMap();
  EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_city_map; }));
  SceneObject& eye = SceneObject::New("eye");
  eye.Add<Camera>();
  eye.Add<GameCamera>();
  Bar().MoveToCityMap();
  EXPECT_TRUE(selected.empty());
  // With the castle in view the press selected nothing. Out of view it is selected once, and the
  // comparison with a one-element vector would also notice a second selection.
  isInView = false;
  Bar().MoveToCityMap();
  EXPECT_EQ(selected, std::vector{kSlot});
}

TEST_F(MainMenuBarTest, TheDrawerIsAsHighAsItHasButtons) {
  // Worked heights: at width 1280 two rows give 32 + 86 * 2 + 12 = 216, at width 1600 one row
  // gives 32 + 86 = 118, without a gap.
  for (const auto& [width, rows] : {std::pair(1280, 2), {1600, 1}}) {
    Screen::size = Vector2{float(width), 720};
    Frames(20, 0.05);
    const auto lowerEdge = [this](const char* name) {
      return Named(name).GetTransform().AsRect()->WorldCorners()[0].y;
    };
    // Measured before the drawer opens, because the drawer must then reach down to where the
    // strip's lower edge was.
    const float lowest = lowerEdge("strip");
    Bar().ToggleMoreMenu();
    const RectTransform& drawer = *Named("drawer").GetTransform().AsRect();
    EXPECT_EQ(drawer.Size().y, 32 + 86 * rows + 12 * (rows - 1)) << width;
    EXPECT_NEAR(lowerEdge("drawer"), lowest, 0.5);
    Frames(20, 0.05);
    // Closes the drawer again, so that the next width also starts from a closed one.
    Bar().ToggleMoreMenu();
  }
}

// A press that lasts a few frames is a drag to the drawer, too.
TEST_F(MainMenuBarTest, PressedAtItsUpperEdgeItStaysWhereItIs) {
  finger.Down(On("strip", {0.5f, 0.95f}));
  Frames(5);
  finger.Up();
  Frames(2);
  EXPECT_FALSE(*MainMenuBar::MoreMenuVisible);
}

TEST_F(MainMenuBarTest, AQuickPullMovesTheDrawer) {
  // The rounds build on each other: the first pull opens the drawer, the second needs it open to
  // pull it down. The grip is looked up anew in both, as the strip may have moved.
  for (const bool opens : {true, false}) {
    const Vector2 grip = On("strip", {0.4f, 0.2f});
    finger.Down(grip);
    Frames(2, 0.05);
    finger.Move({grip.x, opens ? 400.0f : 20.0f});
    Frames(3, 0.05);
    finger.Up();
    Frames(20, 0.05);
    EXPECT_EQ(*MainMenuBar::MoreMenuVisible, opens);
  }
}

/// Before it leads from the map to the city.
TEST_F(MainMenuBarTest, TheBackKeyClosesWhatIsOpenFirst) {
  // Visiting the city first and the map second leaves the map open with the city to go back to,
  // which the last press of Back relies on.
  for (const GuiPageIdentifier page : {s_menu_city_map, s_menu_main_map}) {
    MenuSystem::MoveToPage({page});
    ASSERT_TRUE(Until([=] { return MenuSystem::CurrentlyOpenPage() == page; }));
  }
  const auto isChatOpen = [this] { return bool(Search("small_chat", kSeen)); };
  Bar().ToggleMoreMenu();
  Frames(20, 0.05);
  Hit(Key::Back);
  EXPECT_FALSE(*MainMenuBar::MoreMenuVisible);
  Frames(20, 0.05);
  The<Button>("strip/chat").onClick();
  ASSERT_TRUE(isChatOpen());
  Hit(Key::Back);
  EXPECT_FALSE(isChatOpen());
  // Two presses have closed the drawer and then the chat, and the page is still the map. The third
  // press finds nothing open and changes the page.
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), s_menu_main_map);
  Hit(Key::Back);
  EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_city_map; }));
}

TEST_F(MainMenuBarTest, TheDrawerDoesNotStayOpenWithoutTheBar) {
  Bar().ToggleMoreMenu();
  EXPECT_TRUE(*MainMenuBar::MoreMenuVisible);
  // Destroying the page takes the bar with it while the drawer is open. The flag is static and
  // outlives the bar, so it has to be reset on the way out.
  Bar().ParentPage().Object().Destroy();
  Frames(2);
  EXPECT_FALSE(*MainMenuBar::MoreMenuVisible);
}

}  // namespace
