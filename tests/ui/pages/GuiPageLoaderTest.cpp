/*
 * Checks that pages are loaded, kept and unloaded without holding up the others. The menu, overlay
 * and dialog systems ask for pages, the loader reads their scenes, and the notes tell which were
 * shown. Requests can fail, be withdrawn, or wait for a bundle or for work behind them, and the
 * blocking spinner must be gone once they are settled. Further tests free memory and check which
 * pages survive; the last one needs a server, as a closed page stays while an answer may still
 * concern it.
 */
#include "ui/pages/GuiPageLoader.h"

#include "PagesTest.h"
#include "assets/BundleDownload.h"
#include "assets/BundleRegistry.h"
#include "assets/CurrentAssetList.h"
#include "diagnostics/native/NativePlugin.h"
#include "protocol/Assets.h"
#include "protocol/Session.h"
#include "support/GameTest.h"
#include "ui/pages/GlobalSpinner.h"

namespace {

class GuiPageLoaderTest : public PagesTest {};

// No request may leave the spinner behind, or keep others from their pages.
TEST_F(GuiPageLoaderTest, GoesOnWhenAPageCannotBeLoaded) {
  WritePages({"s_menu_vip", "s_menu_hero", "s_dialog_quests"});
  // The requests below fail in different ways: this scene holds no page, the next has a misspelt
  // key, the overlay has no file, and 12345 is no known page.
  WriteContent("scenes/s_menu_arena_main.json", R"({"objects": [{"name": "no page"}]})");
  WriteContent("scenes/s_dialog_speedup.json", R"({"objects": [{"nam": "mistake"}]})");
  MenuSystem::MoveToPage({s_menu_vip});
  HeardOnceLoaded();

  // The failed page was to replace vip, but vip stays open and in the history.
  MenuSystem::MoveToPage({s_menu_arena_main}, {.replaceCurrent = true});
  OverlaySystem::ShowPage({s_overlay_city});  // has no scene at all
  DialogSystem::ShowPage({s_dialog_speedup});
  DialogSystem::EnqueuePage({s_dialog_quests});
  MenuSystem::MoveToPage({GuiPageIdentifier(12345)});
  EXPECT_EQ(HeardOnceLoaded(), "+quests");
  EXPECT_FALSE(GlobalSpinner::HasBlockingSpinner());
  EXPECT_FALSE(Scenes::Find("s_menu_arena_main"));

  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), s_menu_vip);  // the way back leads over no holes
  MenuSystem::MoveToPage({s_menu_hero});
  EXPECT_EQ(HeardOnceLoaded(), "-vip +hero");
  MenuSystem::MoveToPreviousPage();
  EXPECT_EQ(HeardOnceLoaded(), "-hero +vip");
}

/// As at the end of a session: the next page must not wait for the one that is gone.
TEST_F(GuiPageLoaderTest, GoesOnAtOnceWhenAPageIsUnloadedAsSoonAsItIsThere) {
  struct Unloader : Component {
    // Tries in each frame, so the dialog is gone as soon as it is loaded. vip was asked for after
    // it and must still get its turn.
    void OnUpdate() override { GuiPageLoader::UnloadPage(s_dialog_quests); }
  };
  WritePages({"s_menu_vip", "s_dialog_quests"});
  SceneObject::New("unloader").Add<Unloader>();
  DialogSystem::ShowPage({s_dialog_quests});
  MenuSystem::MoveToPage({s_menu_vip});
  Frames(30);
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), s_menu_vip);
  EXPECT_TRUE(logged.empty());
}

TEST_F(GuiPageLoaderTest, LetsOthersGoFirstWhileABundleIsOnItsWay) {
  BundleDownload::downloadState = BundleDownload::DownloadStates::DownloadingBundles;
  // Places vip in bundle 7, which is not loaded yet. The lookup is built from this list, so it
  // must be generated afterwards.
  CurrentAssetList::StoreAssetList({.assets = {{.bundleId = 7, .assetName = "s_menu_vip"}}});
  BundleRegistry::GenerateAssetLookup();
  WritePages({"s_menu_vip", "s_dialog_quests"});  // stands in for the bundle
  MenuSystem::MoveToPage({s_menu_vip});
  DialogSystem::ShowPage({s_dialog_quests});
  Frames(30);
  EXPECT_EQ(Heard(), "+quests");
  ASSERT_FALSE(logged.empty());
  EXPECT_EQ(std::count(logged.begin(), logged.end(), logged.back()), 1);
  EXPECT_NE(logged.back().find("before bundle is ready: s_menu_vip"), std::string::npos);
  BundleDownload::downloadState = BundleDownload::DownloadStates::DownloadComplete;
  EXPECT_EQ(HeardOnceLoaded(), "+vip");
}

TEST_F(GuiPageLoaderTest, LeavesOnlyTheLoadingPage) {
  WritePages({"s_menu_vip", "s_dialog_quests", "s_dialog_general_info", "s_overlay_city"});
  MenuSystem::MoveToPage({s_menu_vip});
  OverlaySystem::ShowPage({s_overlay_city});
  DialogSystem::ShowPage({s_dialog_quests});
  DialogSystem::ShowPage({s_dialog_general_info});
  // Taken while vip is open, so the restore below would bring vip back if returning to the loading
  // page did not put an end to the snapshot.
  MenuSystem::SaveSnapshot();
  HeardOnceLoaded();
  GuiPageLoader::ReturnToLoadingPage();
  MenuSystem::RestoreSnapshot();
  EXPECT_EQ(HeardOnceLoaded(), "*general_info -city -vip");
  EXPECT_EQ(DialogSystem::PageCount(), 1);
}

TEST_F(GuiPageLoaderTest, LetsDialogsWaitForWhatLiesBehindThem) {
  WritePages({"s_dialog_quests"});
  GuiPageLoader::BackgroundWork work;
  GuiPageLoader::PageLoadPreprocess +=
      {kNoOwner, [&](bool active, GuiPageLoader::BackgroundWork given) {
         // Keeping this object is what holds the dialog back. Setting work to nullptr lets go of
         // it, and the dialog shows.
         if (active) work = std::move(given);
       }};
  DialogSystem::ShowPage({s_dialog_quests});
  Frames(10);
  EXPECT_EQ(Heard(), "");
  EXPECT_TRUE(GlobalSpinner::HasBlockingSpinner());
  work = nullptr;
  EXPECT_EQ((Frames(1), HeardOnceLoaded()), "+quests");
  EXPECT_FALSE(GlobalSpinner::HasBlockingSpinner());
}

TEST_F(GuiPageLoaderTest, UnloadsWhatNobodyNeedsWhenMemoryRunsLow) {
  const std::vector<GuiPageIdentifier> menus{s_menu_vip,      s_menu_hero,     s_menu_events,
                                             s_menu_settings, s_menu_city_map, s_menu_crafting,
                                             s_menu_trading};
  for (GuiPageIdentifier menu : menus) WritePage(EnumName(menu));
  WritePage("s_menu_dungeon", R"(, "doNotUnload": true)");
  WritePages({"s_dialog_quests", "s_dialog_speedup", "s_overlay_city", "s_overlay_alliance"});
  MenuSystem::MoveToPage({s_menu_dungeon});
  for (GuiPageIdentifier menu : menus) MenuSystem::MoveToPage({menu});
  for (GuiPageIdentifier dialog : {s_dialog_quests, s_dialog_speedup})
    DialogSystem::ShowPage({dialog});
  for (GuiPageIdentifier overlay : {s_overlay_city, s_overlay_alliance}) {
    OverlaySystem::ShowPage({overlay});
  }
  HeardOnceLoaded();
  DialogSystem::CullPage(s_dialog_quests);
  OverlaySystem::HidePage(s_overlay_city);

  NativePlugin::MemoryLow(false);
  EXPECT_TRUE(GuiPageLoader::IsLoaded(s_menu_vip));
  NativePlugin::MemoryLow(true);
  Frames(3, 1);
  // vip and hero are the oldest of the seven menus. events, the third, and trading, the open one,
  // are kept, and so is dungeon, which is older still but marked doNotUnload.
  for (GuiPageIdentifier gone : {s_menu_vip, s_menu_hero, s_dialog_quests, s_overlay_city}) {
    EXPECT_FALSE(Scenes::Find(EnumName(gone))) << EnumName(gone);
  }
  for (GuiPageIdentifier kept :
       {s_menu_events, s_menu_trading, s_menu_dungeon, s_dialog_speedup, s_overlay_alliance}) {
    EXPECT_TRUE(GuiPageLoader::IsLoaded(kept)) << EnumName(kept);
  }
  MenuSystem::CullPage(s_menu_hero);
  // From trading the five steps lead to crafting, city_map, settings, events and, with hero taken
  // out, vip, which has to be loaded again.
  for (int i = 0; i < 5; ++i) MenuSystem::MoveToPreviousPage();  // over the pages that are gone
  EXPECT_TRUE(HeardOnceLoaded().ends_with("+vip"));
}

TEST_F(GuiPageLoaderTest, UnloadsAllPagesWithoutShowingTheNextDialog) {
  WritePages({"s_menu_vip", "s_dialog_quests", "s_dialog_speedup", "s_overlay_city"});
  MenuSystem::MoveToPage({s_menu_vip});
  OverlaySystem::ShowPage({s_overlay_city});
  for (const char* name : {"a", "b"}) DialogSystem::ShowPage({s_dialog_quests, Subject{name}});
  HeardOnceLoaded();
  // Spares the overlay it is given. Dialog a waits behind b on the same page and must not come up
  // when b goes.
  GuiPageLoader::UnloadAllPages({s_overlay_city});
  EXPECT_EQ(HeardOnceLoaded(), "-quests -vip");
  EXPECT_TRUE(GuiPageLoader::IsLoaded(s_overlay_city));
  EXPECT_FALSE(Scenes::Find("s_menu_vip"));
  EXPECT_TRUE(DialogSystem::Empty());
}

// The store is named like a dialog, and the menus show it.
TEST_F(GuiPageLoaderTest, NoPageIsUnloadedWhileAnySystemShowsIt) {
  GuiPageLoader::memoryManagement = MemoryManagement::Moderate;
  WritePages({"s_menu_vip", "s_dialog_general_store", "s_dialog_quests", "s_dialog_speedup"});
  MenuSystem::MoveToPage({s_menu_vip});
  HeardOnceLoaded();
  MenuSystem::MoveToPage({s_dialog_general_store});
  EXPECT_EQ(HeardOnceLoaded(), "-vip +general_store");
  // Time enough to unload what nobody shows. The store is not in the dialog system's queue, but
  // the menus have it open.
  Frames(3, 1);
  EXPECT_TRUE(Scenes::Find("s_dialog_general_store"));

  DialogSystem::ShowPage({s_dialog_quests});
  DialogSystem::EnqueuePage({s_dialog_speedup});
  HeardOnceLoaded();
  DialogSystem::CloseCurrentPage();      // stays until the next one is loaded
  // quests is closed but still on the screen while speedup loads. Freeing it now would leave a
  // gap, so "-quests" is noted just before "+speedup".
  MenuSystem::MoveToPage({s_menu_vip});  // and frees memory meanwhile
  EXPECT_EQ(HeardOnceLoaded(), "-general_store +vip -quests +speedup");
}

class ClosedPagesTest : public GameTest {};

TEST_F(ClosedPagesTest, StayUntilTheServerHasAnswered) {
  EXPECT_EQ(Load("s_gui"), "");
  DialogSystem::ShowPage({s_dialog_help_scouting});
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_help_scouting; }));
  world.game.Hold<Server::SyncClocks>();
  GameServer4X::Send(Server::SyncClocks());
  DialogSystem::CloseAllPages(true);
  // Asks for the unloading while the answer to SyncClocks is held back, so the closed page has to
  // stay until the release.
  GuiPageLoader::RemoveExcessUIPages();
  ASSERT_TRUE(Until([this] { return world.game.IsHolding(); }));
  Frames(10);
  EXPECT_TRUE(GuiPageLoader::IsLoaded(s_dialog_help_scouting)) << "it may have asked";
  // Opened after the unloading was asked for, so the release must not take this page along,
  // although it is closed by then too.
  DialogSystem::ShowPage({s_dialog_synthesis_help});
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_synthesis_help; }));
  DialogSystem::CloseAllPages(true);
  world.game.Release();
  EXPECT_TRUE(Until([] { return !GuiPageLoader::IsLoaded(s_dialog_help_scouting); }));
  EXPECT_TRUE(GuiPageLoader::IsLoaded(s_dialog_synthesis_help)) << "it was opened since";
}

}  // namespace
