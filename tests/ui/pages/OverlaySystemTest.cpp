/*
 * Checks which overlays open, hide or reset when requests to OverlaySystem meet menus, dialogs and
 * loads that are still under way. The tests ask for pages by identifier, let frames run and
 * compare the diary, where "+" is shown, "*" is reset and "-" is hidden. Calls made before the
 * next frame act on pages that are not loaded yet, and several tests depend on that order.
 */
#include "ui/pages/OverlaySystem.h"

#include "PagesTest.h"

namespace {

class OverlaySystemTest : public PagesTest {
 protected:
  OverlaySystemTest() {
    WritePages({"s_overlay_city", "s_overlay_alliance", "s_overlay_resource_bar", "s_menu_vip",
                "s_menu_hero"});
  }
};

TEST_F(OverlaySystemTest, OverlaysStayWhileMenusChange) {
  OverlaySystem::ShowPage({s_overlay_city, Subject{"rome"}});
  MenuSystem::MoveToPage({s_menu_vip});
  MenuSystem::MoveToPage({s_menu_hero});
  EXPECT_EQ(HeardOnceLoaded(), "+city(rome) +hero");
  // city is open already, so it is reset with the new parameters and not opened twice; they carry
  // no Subject, so the diary shows no name.
  OverlaySystem::ShowPage({s_overlay_city});
  EXPECT_EQ(Heard(), "*city");

  OverlaySystem::ShowPage({s_overlay_alliance});
  HeardOnceLoaded();
  // city is not in the list and closes, alliance is open and only gets a reset, and resource_bar
  // has to be loaded first.
  OverlaySystem::ShowOnlyPages({s_overlay_alliance, s_overlay_resource_bar});
  EXPECT_EQ(HeardOnceLoaded(), "-city *alliance +resource_bar");
  OverlaySystem::HideAllPages();
  EXPECT_EQ(Heard(), "-alliance -resource_bar");
}

TEST_F(OverlaySystemTest, WhatIsHiddenWhileItLoadsDoesNotOpen) {
  using Hide = void (*)();
  const std::vector<Hide> ways{[] { OverlaySystem::HidePage(s_overlay_city); },
                               &OverlaySystem::HideAllPages,
                               [] { OverlaySystem::ShowOnlyPages({}); },
                               [] { OverlaySystem::SuppressPages({s_overlay_city}); }};
  for (Hide hide : ways) {
    OverlaySystem::ShowPage({s_overlay_city, Subject{"old"}});
    hide();
    EXPECT_EQ(HeardOnceLoaded(), "");
    // Needed after the fourth way, which would otherwise keep city from opening in the steps
    // below.
    OverlaySystem::UnsuppressPages();

    // Makes the next request load the page anew, so that it is again hidden in the middle of a
    // load.
    GuiPageLoader::UnloadPage(s_overlay_city);
    OverlaySystem::ShowPage({s_overlay_city, Subject{"old"}});
    hide();
    OverlaySystem::UnsuppressPages();
    OverlaySystem::ShowPage({s_overlay_city, Subject{"new"}});
    EXPECT_EQ(HeardOnceLoaded(), "+city(new)");
    EXPECT_EQ(OverlaySystem::OpenPages().size(), 1u);  // asked for twice, it is there once
    GuiPageLoader::UnloadPage(s_overlay_city);
    EXPECT_EQ(Heard(), "-city");
  }
}

TEST_F(OverlaySystemTest, OneThatLiesOverTheDialogsStaysInSightAndHasTheBackKey) {
  WritePage("s_dialog_vip_rules");
  // WritePage gives overlays the sort order of dialogs, so the offset of 100 is what puts this one
  // in front; backButton names the child that the key uses.
  WritePage("s_overlay_card_draw_animation", R"(, "sortOrderOffset": 100, "backButton": "done")",
            R"({"name": "done", "rect": {"width": 9, "height": 9},
                "components": {"Button": {}, "ClosePage": {}}})");
  DialogSystem::ShowPage({s_dialog_vip_rules});
  HeardOnceLoaded();
  OverlaySystem::ShowPage({s_overlay_card_draw_animation});
  EXPECT_EQ(HeardOnceLoaded(), "+card_draw_animation");
  Hit(Key::Back);
  EXPECT_EQ(Heard(), "-card_draw_animation");
  Hit(Key::Back);
  EXPECT_EQ(Heard(), "-vip_rules");
}

TEST_F(OverlaySystemTest, ADialogLeavesTheOverlayThatThePageIsOpening) {
  const std::string bar = R"({"name": "ensure", "components": {"EnsureOverlays": {
      "identifiers": ["s_overlay_resource_bar"]}}})";
  WritePage("s_menu_events", "", bar);
  WritePage("s_dialog_login_bonus", "", bar);
  DialogSystem::SetReady(false);
  DialogSystem::ShowPage({s_dialog_login_bonus});
  HeardOnceLoaded();
  auto ready = [] { DialogSystem::SetReady(true); };
  // The waiting dialog is let go as events is shown, while the bar that events wants is still
  // loading. The dialog wants the same bar, but must not take it away when it closes.
  MenuSystem::MoveToPage({s_menu_events}, {.whenShown = {kNoOwner, ready}});
  EXPECT_EQ(HeardOnceLoaded(), "+events +login_bonus +resource_bar");
  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(HeardOnceLoaded(), "-login_bonus");
  EXPECT_TRUE(OverlaySystem::IsOpen(s_overlay_resource_bar));
}

TEST_F(OverlaySystemTest, HidesItselfFromItsOwnHook) {
  // The page now holds two diaries, one at its root and one in this child, so each event is heard
  // twice. The hide is asked for in the first "+", yet the second diary still hears its "+" before
  // either hears "-".
  WritePage("s_overlay_city_context_menu", "",
            R"({"name": "second", "components": {"Diary": {}}})");
  Diary::reaction = [](const std::string& event) {
    if (event == "+city_context_menu") OverlaySystem::HidePage(s_overlay_city_context_menu);
  };
  OverlaySystem::ShowPage({s_overlay_city_context_menu});
  EXPECT_EQ(HeardOnceLoaded(),
            "+city_context_menu +city_context_menu -city_context_menu -city_context_menu");
  EXPECT_FALSE(Named("s_overlay_city_context_menu").Find("content")->ActiveSelf());
}

}  // namespace
