/*
 * Checks how long the spinner is seen, when it blocks touches and what ends it. Blocking and
 * showing are apart: a blocking spinner catches touches from the start, while its picture appears
 * after a while unless asked for at once. Calls that begin it are paired with calls that end it,
 * except where a time, an error page or the life of a waiting object decides. The page tests move
 * time on by frames, and the last test plays against a game server.
 */
#include "ui/pages/GlobalSpinner.h"

#include "PagesTest.h"
#include "assets/BundleDownload.h"
#include "core/LoadingScreen.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Image.h"
#include "protocol/Session.h"
#include "support/GameTest.h"
#include "ui/pages/GUILockout.h"

namespace {

using States = BundleDownload::DownloadStates;

class GlobalSpinnerTest : public PagesTest {
 protected:
  // Frames last 0.05 seconds. Adding 0.5 rounds to the nearest count, so 0.3 seconds make 6 frames
  // even if the product comes out a little below 6.
  void Pass(double seconds) { Frames(int(seconds * 20 + 0.5), 0.05); }
  float Opacity() { return The<CanvasGroup>("group").opacity; }
  bool Blocks() {
    return GlobalSpinner::IsActive() && GlobalSpinner::Instance->spinnerBlocker->catchesTouches;
  }
};

TEST_F(GlobalSpinnerTest, ShowsAfterAWhileAndBlocksAtOnce) {
  GlobalSpinner::_onGlobalSpinnerStateChange +=
      {kNoOwner, [&](bool on) { heard += on ? "on " : "off "; }};
  GlobalSpinner::BeginSpinnerBlocking();
  Pass(1.5);
  EXPECT_TRUE(Blocks());
  EXPECT_EQ(Opacity(), 0);
  GlobalSpinner::EndSpinnerBlocking();
  Pass(0.1);
  EXPECT_EQ(heard, "on off ");

  GlobalSpinner::BeginSpinner();
  Pass(2.5);
  EXPECT_FALSE(Blocks());
  EXPECT_EQ(Opacity(), 1);
  GlobalSpinner::EndSpinner();
  Pass(0.05);
  GlobalSpinner::BeginSpinnerBlocking();  // what is seen comes back at once
  Pass(0.3);
  EXPECT_EQ(Opacity(), 1);
  GlobalSpinner::EndSpinnerBlocking();
  Pass(0.3);
  EXPECT_FALSE(GlobalSpinner::IsActive());

  GlobalSpinner::BeginSpinnerBlocking(GlobalSpinner::Appears::AtOnce);
  Pass(0.3);
  EXPECT_EQ(Opacity(), 1);
  GlobalSpinner::EndSpinnerBlocking();
  GlobalSpinner::ShowBlockingSpinnerForSeconds(2);
  // The longer time wins: this call does not cut the 2 seconds to 1, so touches are still blocked
  // after 1.5 and free after 2.5.
  GlobalSpinner::ShowBlockingSpinnerForSeconds(1);
  Pass(1.5);
  EXPECT_TRUE(Blocks());
  Pass(1);
  EXPECT_FALSE(GlobalSpinner::IsActive());

  GlobalSpinner::BeginSpinner();  // "at once" was for those before
  Pass(1);
  EXPECT_EQ(Opacity(), 0);
}

// What he waits for may come only with the next login, and what the page says may need him.
TEST_F(GlobalSpinnerTest, LeavesAnErrorOfTheLoadingPageToThePlayer) {
  struct Failed : LoadingScreen {
    bool HasError() const override { return true; }
  };
  WritePages({"s_menu_loading_page"});
  LoadingScreen::Current = std::make_shared<Failed>();
  // Nothing in this test ends the spinner. It blocks until the loading page with its error is
  // open, and then gives way by itself.
  GlobalSpinner::BeginSpinnerBlocking();
  Pass(0.3);
  EXPECT_TRUE(Blocks());
  MenuSystem::MoveToPage({s_menu_loading_page});
  HeardOnceLoaded();
  Pass(0.3);
  EXPECT_FALSE(GlobalSpinner::BlocksTouches());
  EXPECT_FALSE(GlobalSpinner::IsActive());
}

// A page that needs all bundles may be closed, or unloaded, before they are there.
TEST_F(GlobalSpinnerTest, APageWaitsForTheBundlesOnlyWhileItIsWanted) {
  WritePage("s_menu_arena_main", R"(, "requireAllAssetBundles": true)");
  WritePages({"s_menu_vip"});
  Named("services").Add<BundleDownload>();
  // A reference to the live text, so it follows the changes in each round.
  const std::string& message = *GlobalSpinner::Instance->message->text;
  using Leave = void (*)();
  for (Leave leave : {Leave([] {}), Leave([] { MenuSystem::CloseAllPages(); }),
                      Leave([] { GuiPageLoader::UnloadPage(s_menu_arena_main); })}) {
    BundleDownload::downloadState = States::DownloadingBundles;
    MenuSystem::MoveToPage({s_menu_arena_main});
    EXPECT_EQ(HeardOnceLoaded(), "");
    EXPECT_TRUE(GlobalSpinner::HasBlockingSpinner());
    EXPECT_EQ(message, " 100%");  // behind the words, which this test does not load
    leave();
    Frames(2);
    // True only in the round where leave does nothing: one of the others empties the menus, the
    // other unloads the page.
    const bool stays = GuiPageLoader::IsLoaded(s_menu_arena_main) && !MenuSystem::Empty();
    EXPECT_EQ(GlobalSpinner::HasBlockingSpinner(), stays);
    BundleDownload::downloadState = States::DownloadComplete;
    Frames(2);
    EXPECT_EQ(Heard(), stays ? "+arena_main" : "");
    EXPECT_FALSE(GlobalSpinner::HasBlockingSpinner());
    EXPECT_EQ(message, "");
    MenuSystem::CloseAllPages();
    Heard();
  }
}

TEST_F(GlobalSpinnerTest, TheLockoutEndsWhenTheGameIsReady) {
  DialogSystem::SetReady(false);
  GUILockout::Enable();
  EXPECT_TRUE(Named("lockout").ActiveSelf());
  // Ends the lockout without a call to GUILockout.
  DialogSystem::SetReady(true);
  EXPECT_FALSE(Named("lockout").ActiveSelf());
}

class AnswerSpinnerTest : public GameTest {};

TEST_F(AnswerSpinnerTest, LetsThePlayerLookAroundWhileTheLineIsBroken) {
  // The spinner lasts as long as this object, and the optional lets the test end it with reset.
  std::optional<AnswerSpinner> wait(std::in_place);
  EXPECT_TRUE(GlobalSpinner::BlocksTouches());
  // Must come before the cut: the new login then hangs, and the line stays broken long enough to
  // see the touches set free.
  world.game.Hold<Server::AuthRequest>();
  world.game.Cut();
  EXPECT_TRUE(Until([] { return !GlobalSpinner::BlocksTouches(); }));
  world.game.Release();
  EXPECT_TRUE(Until([] { return GlobalSpinner::BlocksTouches(); })) << "the answer is on its way";
  wait.reset();
  EXPECT_FALSE(GlobalSpinner::BlocksTouches());
}

}  // namespace
