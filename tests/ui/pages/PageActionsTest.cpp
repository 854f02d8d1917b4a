// What scenes do with pages without code of their own, used as a player does it.
#include "PagesTest.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/telemetry/Analytics.h"
#include "engine/platform/Files.h"
#include "engine/widgets/CanvasGroup.h"
#include "ui/pages/TutorialFacts.h"

namespace {

/// A button that does what the component says, in one of twenty places.
std::string Button(const std::string& name, int place, const std::string& components) {
  // Four columns lie 240 units apart and rows 90 apart, so that no two places overlap on the 1000
  // x 500 screen of the tests: place 9 is column 1 of row 2, at left 240 and top 180.
  return R"({"template": "button", "name": ")" + name + R"(", "rect": {"left": )" +
         std::to_string(place % 4 * 240) + R"(, "top": )" + std::to_string(place / 4 * 90) +
         R"(}, "components": {)" + components + "}}";
}

class PageActionsTest : public PagesTest {
 protected:
  // Drops what was heard on the way, so that the next comparison holds only what the next action
  // causes.
  void Open(const GuiPageData& page) {
    MenuSystem::MoveToPage(page);
    HeardOnceLoaded();
  }
  std::string TapAndLoad(const std::string& button) {
    Frames(5, 0.1);  // the player looks where he taps
    Tap(button);
    return HeardOnceLoaded();
  }
  std::string Back() {
    Hit(Key::Back);
    return HeardOnceLoaded();
  }
};

TEST_F(PageActionsTest, ButtonsLeadThroughTheGame) {
  WritePage("s_menu_city_map", "",
            Button("vip", 0, R"("OpenPage": {"page": "s_menu_vip"})") + "," +
                Button("bar", 1, R"("OpenPage": {"page": "s_overlay_resource_bar"})") + "," +
                Button("no bar", 2, R"("ClosePage": {"page": "s_overlay_resource_bar"})") + "," +
                Button("arena", 3, R"("OpenPage": {"page": "s_menu_arena_main",
                                                    "hidesWithoutPage": true})"));
  // The three requests of "later" are made by one tap. vip_rules opens at once, vip_rewards goes
  // to the end of the queue, and vipxp goes right behind the current dialog, so it comes before
  // vip_rewards although it was asked for last.
  WritePage("s_menu_vip", "",
            Button("rules", 0, R"("OpenPage": {"page": "s_dialog_vip_rules"})") + "," +
                Button("later", 1, R"("OpenPage": [
                    {"page": "s_dialog_vip_rules"},
                    {"page": "s_dialog_vip_rewards", "dialogTurn": "Enqueue"},
                    {"page": "s_dialog_vipxp", "dialogTurn": "EnqueueAfterCurrent"}])") +
                "," + Button("leave", 2, R"("ClosePage": {})"));
  // The dialogs keep their buttons in the third row, away from those of the menu pages in the
  // first, so a tap on one cannot be mistaken for a tap on the other.
  for (const char* dialog : {"s_dialog_vip_rules", "s_dialog_vip_rewards", "s_dialog_vipxp"}) {
    WritePage(dialog, "",
              Button("close " + std::string(dialog), 8, R"("ClosePage": {})") + "," +
                  Button("close all", 9, R"("CloseAllPages": {})"));
  }
  WritePages({"s_overlay_resource_bar"});
  Open({s_menu_city_map});

  // s_menu_arena_main was never written to the content folder, and hidesWithoutPage makes the
  // button hide itself for that reason.
  EXPECT_FALSE(Named("arena").ActiveSelf()) << "there is no such page";
  EXPECT_EQ(TapAndLoad("vip"), "-city_map +vip");
  EXPECT_EQ(TapAndLoad("rules"), "+vip_rules");
  // The content of a dialog fills the screen with an Image, which takes the tap before it reaches
  // the menu page.
  EXPECT_EQ(TapAndLoad("leave"), "") << "the dialog lies over it";
  EXPECT_EQ(TapAndLoad("close s_dialog_vip_rules"), "-vip_rules");
  EXPECT_EQ(TapAndLoad("later"), "+vip_rules");
  EXPECT_EQ(TapAndLoad("close s_dialog_vip_rules"), "-vip_rules +vipxp");
  EXPECT_EQ(TapAndLoad("close s_dialog_vipxp"), "-vipxp +vip_rewards");
  // vip_rewards is still open and would take the tap on "leave"; its closing is of no interest
  // here and is thrown away.
  DialogSystem::CloseAllPages();
  Heard();
  // ClosePage without a page name closes the page that the button is on, which for a menu page
  // means a step back.
  EXPECT_EQ(TapAndLoad("leave"), "-vip +city_map");
}

TEST_F(PageActionsTest, NothingCanBeTappedWhileAPageIsLoading) {
  WritePage("s_menu_city_map", "",
            Button("vip", 0, R"("OpenPage": {"page": "s_dialog_vip_rules"})"));
  WritePages({"s_dialog_vip_rules"});
  Open({s_menu_city_map});
  // Holding on to the work that the loader hands out keeps the load unfinished, as a slow device
  // would; setting slow to nullptr lets it end.
  GuiPageLoader::BackgroundWork slow;
  GuiPageLoader::PageLoadPreprocess +=
      {kNoOwner, [&](bool, GuiPageLoader::BackgroundWork work) { slow = std::move(work); }};
  // Only the first tap may get through. If the other two did, the dialog would be asked for again
  // and the count below could exceed one.
  for (int i = 0; i < 3; ++i) Tap("vip");
  slow = nullptr;
  Frames(1);
  EXPECT_EQ(HeardOnceLoaded(), "+vip_rules");
  EXPECT_EQ(DialogSystem::PageCount(), 1);
}

TEST_F(PageActionsTest, TheBackKeyGoesToWhatIsInFront) {
  WritePage("s_menu_city_map");
  WritePage("s_menu_vip");
  WritePage("s_menu_guest_login", R"(, "prohibitBackButtonUse": true)");
  WritePage("s_dialog_vip_rules");
  WritePage("s_dialog_ftue", R"(, "prohibitBackButtonUse": true)");
  WritePage("s_dialog_confirmation", "", "");
  Open({s_menu_city_map});
  Open({s_menu_vip});
  DialogSystem::ShowPage({s_dialog_vip_rules});
  HeardOnceLoaded();

  bool tutorial = true;
  TutorialFacts::BlocksInterface = Callback<bool()>{kNoOwner, [&] { return tutorial; }};
  EXPECT_EQ(Back(), "");
  tutorial = false;
  EXPECT_EQ(Back(), "-vip_rules");
  DialogSystem::ShowPage({s_dialog_ftue});
  EXPECT_EQ(HeardOnceLoaded(), "+ftue");
  // ftue itself stays open; it is the menu page behind it that steps back.
  EXPECT_EQ(Back(), "-vip +city_map") << "a dialog that forbids the key passes it on";
  DialogSystem::CloseAllPages();
  Heard();

  // city_map has nothing behind it, so the key opens the question, and the same key closes it
  // again.
  EXPECT_EQ(Back(), "+confirmation") << "whether to leave the game";
  EXPECT_EQ(Back(), "-confirmation");
  Open({s_menu_guest_login});
  // city_map does lie behind this page, but the page forbids the key, so the question comes
  // instead of a step back.
  EXPECT_EQ(Back(), "+confirmation");
  // The callback refers to the local variable tutorial and must not outlive this test.
  TutorialFacts::BlocksInterface = Callback<bool()>();
}

TEST_F(PageActionsTest, TheForgeIsLeftFromEitherOfItsPages) {
  const std::string leave = Button("leave", 0, R"("CloseAllCraftingMenus": {})");
  WritePages({"s_menu_city_map"});
  WritePage("s_menu_crafting_main_menu", "", leave);
  WritePage("s_menu_crafting", "", leave);
  // The first round leaves from the main crafting page, the second from the page opened on top of
  // it; both have to end at city_map, without a stop in between.
  for (const bool further : {false, true}) {
    Open({s_menu_city_map});
    Open({s_menu_crafting_main_menu});
    if (further) Open({s_menu_crafting});
    Heard();
    // Which page is heard closing differs between the rounds, so only the end is compared.
    EXPECT_TRUE(TapAndLoad("leave").ends_with("+city_map"));
  }
}

TEST_F(PageActionsTest, TheLogAndTheMetricsFollowThePlayer) {
  WritePage("s_menu_vip", R"(, "category": "VIP")");
  WritePages({"s_dialog_vip_rules"});
  Open({s_menu_vip, Subject{"gold"}});
  DialogSystem::ShowPage({s_dialog_vip_rules});
  HeardOnceLoaded();
  EXPECT_EQ(GameFacts::OpenMenuPage(), s_menu_vip);
  EXPECT_EQ(GameFacts::OpenDialogPage(), s_dialog_vip_rules);
  DialogSystem::CloseCurrentPage();
  Frames(2);

  // The events are written out here; before this call the file need not hold them yet.
  VNPlugin::Analytics::PushTelemetryEvents();
  const std::string told = Files::Read(folder / "outside_services.txt").value_or("");
  // Opening and closing the dialog are each told as a change of page, once in either direction. A
  // page without a category counts as "None", and the subject comes from GatherPageMetrics in
  // Diary.
  for (const char* part :
       {"exitID: s_menu_vip, enterID: s_dialog_vip_rules, exitCategory: VIP, enterCategory: None",
        "pageMetrics.subject: gold", "exitID: s_dialog_vip_rules, enterID: s_menu_vip"}) {
    EXPECT_NE(told.find(part), std::string::npos) << part << "\n" << told;
  }
}

TEST_F(PageActionsTest, OverlaysFollowThePages) {
  WritePages({"s_overlay_city", "s_overlay_resource_bar", "s_overlay_map_sidebar"});
  WritePage("s_menu_city_map", "",
            R"({"name": "a", "components": {"EnsureOverlays": {
              "identifiers": ["s_overlay_city", "s_overlay_resource_bar"]}}})");
  WritePage("s_menu_main_map", "",
            R"({"name": "b", "components": {"ShowSpecificOverlaysOnly": {
              "identifiers": ["s_overlay_resource_bar"],
              "conditionalIdentifiers": ["s_overlay_map_sidebar"]}}})");
  OverlaySystem::ShowPage({s_overlay_resource_bar});
  HeardOnceLoaded();
  Open({s_menu_city_map});
  EXPECT_TRUE(OverlaySystem::IsOpen(s_overlay_city));
  // EnsureOverlays takes back only what it opened itself: city goes, while resource_bar was open
  // before the page and stays.
  MenuSystem::CloseAllPages();
  EXPECT_EQ(OverlaySystem::OpenPages(), std::vector{s_overlay_resource_bar})
      << "it was there before";

  OverlaySystem::ShowPage({s_overlay_city});
  HeardOnceLoaded();
  // Here city was opened by hand and is not on the page's list, so it closes; resource_bar is kept
  // and map_sidebar is added after it.
  Open({s_menu_main_map});
  EXPECT_EQ(OverlaySystem::OpenPages(),
            (std::vector{s_overlay_resource_bar, s_overlay_map_sidebar}));
}

TEST_F(PageActionsTest, PagesThatMustNotBeUsedBehindDialogsAreDisabledMeanwhile) {
  WritePage("s_overlay_city", R"(, "blockIfDialogVisible": true, "blockToastTriggering": true)");
  WritePages({"s_dialog_quests"});
  OverlaySystem::ShowPage({s_overlay_city});
  HeardOnceLoaded();
  EXPECT_TRUE(GuiPageLoader::BlocksToasts.Value());
  const CanvasGroup& group = The<CanvasGroup>("s_overlay_city");
  // A second round shows that the group is blocked anew after it has been released once.
  for (int round = 0; round < 2; ++round) {
    DialogSystem::ShowPage({s_dialog_quests});
    HeardOnceLoaded();
    EXPECT_FALSE(*group.interactable);
    DialogSystem::CloseCurrentPage();
    EXPECT_TRUE(*group.interactable);
  }
  OverlaySystem::HideAllPages();
  EXPECT_FALSE(GuiPageLoader::BlocksToasts.Value());
}

}  // namespace
