/*
 * Drives the static MenuSystem through page moves, back steps and snapshots and compares what the
 * pages heard with an expected text. The constructor writes three page files; a test then asks for
 * pages, lets frames run in HeardOnceLoaded and reads the diary, which each read empties. Heard
 * alone is enough where the pages are already loaded. Some tests also call MenuSystem from within
 * the hooks of a page that is just opening or closing.
 */
#include "ui/pages/MenuSystem.h"

#include "PagesTest.h"
#include "engine/objects/Members.h"

MEMBERS(Diary)

namespace {

class MenuSystemTest : public PagesTest {
 protected:
  MenuSystemTest() { WritePages({"s_menu_city_map", "s_menu_vip", "s_menu_hero"}); }
};

TEST_F(MenuSystemTest, LeadsThroughPagesAndTheSameWayBack) {
  std::string changes;
  MenuSystem::OnSystemOpened += {kNoOwner, [&] { changes += "opened "; }};
  MenuSystem::OnSystemClosed += {kNoOwner, [&] { changes += "closed "; }};
  MenuSystem::OnPageChanged +=
      {kNoOwner, [&](GuiPageIdentifier page) { changes += EnumName(page) + " "; }};

  MenuSystem::MoveToPage({s_menu_city_map});
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), None);  // until it is loaded
  EXPECT_EQ(HeardOnceLoaded(), "+city_map");
  MenuSystem::MoveToPage({s_menu_vip, Subject{"gold"}});
  // Both requests come before a frame runs, so vip never opens, yet it keeps its place on the way
  // back, as the next step shows.
  MenuSystem::MoveToPage({s_menu_hero});
  EXPECT_EQ(HeardOnceLoaded(), "-city_map +hero");  // the page that was wanted last

  MenuSystem::MoveToPreviousPage();
  EXPECT_EQ(HeardOnceLoaded(), "-hero +vip(gold)");
  MenuSystem::MoveToPreviousPage();
  // The first step back opens city_map; the second finds nothing behind it and closes the menus,
  // which adds "closed None" to changes.
  MenuSystem::MoveToPreviousPage();
  EXPECT_EQ(HeardOnceLoaded(), "-vip +city_map -city_map");
  EXPECT_EQ(changes, "opened s_menu_city_map s_menu_hero s_menu_vip s_menu_city_map closed None ");
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), None);
}

TEST_F(MenuSystemTest, InTheGameEveryWayBackEndsAtHome) {
  MenuSystem::home = s_menu_city_map;
  MenuSystem::MoveToPage({s_menu_hero});
  EXPECT_EQ(HeardOnceLoaded(), "+hero");
  EXPECT_TRUE(MenuSystem::CanUseBackButton());
  // Nothing lies behind hero, so home decides: city_map opens instead of the menus closing, and
  // from there a further step does nothing.
  MenuSystem::MoveToPreviousPage();
  EXPECT_EQ(HeardOnceLoaded(), "-hero +city_map");
  EXPECT_FALSE(MenuSystem::CanUseBackButton());
  MenuSystem::MoveToPreviousPage();
  EXPECT_EQ(HeardOnceLoaded(), "");
}

// A page may be on the way several times, for different things.
TEST_F(MenuSystemTest, GoesBackToThePageWithAnEqualRecord) {
  for (const char* name : {"ann", "bob"}) MenuSystem::MoveToPage({s_menu_hero, Subject{name}});
  MenuSystem::MoveToPage({s_menu_vip});
  HeardOnceLoaded();

  // The way now holds ann, bob and vip. The equal record is the first of them, so bob and vip are
  // dropped and nothing is left behind it.
  MenuSystem::MoveToPage({s_menu_hero, Subject{"ann"}});
  EXPECT_EQ(Heard(), "-vip +hero(ann)");
  EXPECT_FALSE(MenuSystem::CanMoveBack());
}

TEST_F(MenuSystemTest, MovesAsItIsTold) {
  const GuiPageData city{s_menu_city_map}, vip{s_menu_vip, Subject{"gold"}}, hero{s_menu_hero};
  MenuSystem::MoveToPage(city);
  MenuSystem::MoveToPage(vip);
  // hero takes the place of vip, so the step back from it leads to city_map.
  MenuSystem::MoveToPage(hero, {.replaceCurrent = true});
  EXPECT_EQ(HeardOnceLoaded(), "+hero");
  MenuSystem::MoveToPreviousPage();
  EXPECT_EQ(Heard(), "-hero +city_map");

  MenuSystem::MoveToPage(vip, {.flattenStack = true});
  EXPECT_EQ(Heard(), "-city_map +vip(gold)");
  EXPECT_FALSE(MenuSystem::CanMoveBack());

  int shown = 0;
  const Callback<void(GuiPage&)> count{kNoOwner, [&](GuiPage&) { ++shown; }};
  // The open page is neither reset nor shown again, but whenShown is still called, so this call
  // and the next one count to two.
  MenuSystem::MoveToPage(vip, {.resetPageIfCurrent = false, .whenShown = count});
  EXPECT_EQ(Heard(), "");  // it stays as the player left it
  MenuSystem::MoveToPage(vip, {.whenShown = count});
  EXPECT_EQ(Heard(), "-vip +vip(gold)");
  EXPECT_EQ(shown, 2);
}

TEST_F(MenuSystemTest, ChangesPagesFromWithinAPagesOwnHooks) {
  Diary::reaction = [](const std::string& event) {
    if (event == "+vip") MenuSystem::MoveToPage({s_menu_hero}, {.replaceCurrent = true});
    // Runs while the step back from hero is under way: city_map still opens first, and vip follows
    // on top of it.
    if (event == "-hero") MenuSystem::MoveToPage({s_menu_vip, Subject{"end"}});
  };
  MenuSystem::MoveToPage({s_menu_city_map});
  MenuSystem::MoveToPage({s_menu_vip});
  EXPECT_EQ(HeardOnceLoaded(), "+vip -vip +hero");
  MenuSystem::MoveToPreviousPage();
  EXPECT_EQ(HeardOnceLoaded(), "-hero +city_map -city_map +vip(end)");
  EXPECT_TRUE(Named("s_menu_vip").Find("content")->ActiveSelf());
  EXPECT_FALSE(Named("s_menu_hero").Find("content")->ActiveSelf());
}

TEST_F(MenuSystemTest, ReturnsFromADetour) {
  WritePages({"s_dialog_quests", "s_dialog_vip_rules"});
  MenuSystem::MoveToPage({s_menu_vip, Subject{"gold"}});
  DialogSystem::ShowPage({s_dialog_quests});
  DialogSystem::ShowPage({s_dialog_vip_rules});
  HeardOnceLoaded();
  MenuSystem::SaveSnapshot();
  DialogSystem::CloseAllPages();
  MenuSystem::MoveToPage({s_menu_hero});
  HeardOnceLoaded();

  bool done = false;
  MenuSystem::RestoreSnapshot({kNoOwner, [&] { done = true; }});
  EXPECT_EQ(HeardOnceLoaded(), "-hero +vip(gold) +quests -quests +vip_rules");
  EXPECT_TRUE(done);
  // The dialogs came back in their old order, with quests below vip_rules, so closing the upper
  // one shows quests again.
  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(HeardOnceLoaded(), "-vip_rules +quests");
}

TEST_F(MenuSystemTest, TellsThatAPageIsShownOnceItIs) {
  MenuSystem::MoveToPage({s_menu_hero});
  MenuSystem::MoveToPage({s_menu_city_map});
  HeardOnceLoaded();
  GuiPageIdentifier open{};
  const Callback<void(GuiPage&)> look{kNoOwner, [&] { open = MenuSystem::CurrentlyOpenPage(); }};
  Diary::reaction = [&](const std::string& event) {
    // whenShown must come after MenuSystem has taken hero as its open page, even if the move
    // begins within the hook of vip.
    if (event == "+vip") MenuSystem::MoveToPage({s_menu_hero}, {.whenShown = look});
  };
  MenuSystem::MoveToPage({s_menu_vip});
  HeardOnceLoaded();
  EXPECT_EQ(open, s_menu_hero);
}

}  // namespace
