/*
 * Asks the dialog system for dialogs in many orders and checks which one the player sees next. The
 * tests write small page files, show, queue or close dialogs, let them load and compare what the
 * pages have noted since the last look: "+quests" for a page that shows, "-quests" for one that
 * goes. Looking empties the notes, so a HeardOnceLoaded whose result is dropped still matters: it
 * lets loading finish and clears the way for the next check.
 */
#include "ui/pages/DialogSystem.h"

#include "PagesTest.h"

namespace {

class DialogSystemTest : public PagesTest {
 protected:
  DialogSystemTest() {
    WritePages(
        {"s_dialog_quests", "s_dialog_speedup", "s_dialog_scouting", "s_dialog_general_info"});
  }
  static GuiPageData Message(const std::string& text) {
    return {s_dialog_general_info, Subject{text}};
  }
};

TEST_F(DialogSystemTest, ShowsOneAfterTheOther) {
  std::string changes;
  auto write = [&](auto... names) { ((changes += std::string(names) + " "), ...); };
  DialogSystem::OnSystemOpened += {kNoOwner, [&] { write("opened"); }};
  DialogSystem::OnSystemClosed += {kNoOwner, [&] { write("closed"); }};
  DialogSystem::OnPageClosed += {kNoOwner, [&] { write("gone"); }};
  DialogSystem::OnPagesUpdated += {kNoOwner, [&](GuiPageIdentifier now, GuiPageIdentifier old) {
                                     write(EnumName(old), "->", EnumName(now));
                                   }};

  DialogSystem::EnqueuePage({s_dialog_quests});
  DialogSystem::EnqueuePage({s_dialog_speedup});
  // Goes in ahead of speedup, which was queued earlier, so the order becomes quests, scouting,
  // speedup.
  DialogSystem::EnqueuePageAfterCurrent({s_dialog_scouting});
  EXPECT_EQ(HeardOnceLoaded(), "+quests");
  EXPECT_FALSE(GuiPageLoader::IsLoaded(s_dialog_speedup));  // before its turn comes

  DialogSystem::ShowPage(Message("in front"));
  EXPECT_EQ(HeardOnceLoaded(), "-quests +general_info(in front)");
  changes.clear();
  // Four dialogs are in the queue by now. The fifth close finds it empty and must neither show nor
  // hide a page.
  for (const char* next :
       {"-general_info +quests", "-quests +scouting", "-scouting +speedup", "-speedup", ""}) {
    DialogSystem::CloseCurrentPage();
    EXPECT_EQ(HeardOnceLoaded(), next);
  }
  EXPECT_TRUE(changes.ends_with("closed s_dialog_speedup -> None gone ")) << changes;
}

// The answer to a request often brings a notice and closes the dialog that it was made in.
TEST_F(DialogSystemTest, ClosesWhatThePlayerSeesAndNotWhatIsStillLoading) {
  DialogSystem::ShowPage({s_dialog_quests});
  HeardOnceLoaded();
  DialogSystem::ShowPage(Message("notice"));
  // The notice is in front but still loading, so this closes quests, the dialog on the screen.
  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(HeardOnceLoaded(), "-quests +general_info(notice)");
  EXPECT_EQ(DialogSystem::PageCount(), 1);

  DialogSystem::EnqueuePage({s_dialog_speedup});
  // The second call comes while the notice is already on its way out. It must not take speedup,
  // the next in line, for the dialog it names.
  for (int i = 0; i < 2; ++i) DialogSystem::CloseCurrentPage(s_dialog_general_info);
  EXPECT_EQ(HeardOnceLoaded(), "-general_info +speedup") << "it can close only once";
}

TEST_F(DialogSystemTest, ADialogCanTakeThePlaceOfTheOneThatLedToIt) {
  for (GuiPageIdentifier page : {s_dialog_quests, s_dialog_speedup}) DialogSystem::ShowPage({page});
  HeardOnceLoaded();
  // The hook runs once scouting is loaded, so speedup stays on the screen until its successor is
  // ready, and quests does not show in between.
  DialogSystem::ShowPage(
      {s_dialog_scouting},
      {.whenLoaded = {kNoOwner, [](GuiPage&) { DialogSystem::CullPage(s_dialog_speedup); }}});
  EXPECT_EQ(HeardOnceLoaded(), "-speedup +scouting");
  DialogSystem::CullPage(s_dialog_scouting);
  EXPECT_EQ(HeardOnceLoaded(), "") << "the player looks at it";
  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(HeardOnceLoaded(), "-scouting +quests");
}

TEST_F(DialogSystemTest, KeepsTheSystemsMessagesWhenAllOthersClose) {
  struct Case {
    std::vector<GuiPageData> queue;  // the shown one last
    bool all;
    std::string heard;
    int left;
  };
  const GuiPageData quests{s_dialog_quests}, speedup{s_dialog_speedup};
  // ShowPage puts a dialog in front, so each queue is stacked from back to front. In the first
  // case message a is on the screen and stays, with b behind it, which leaves 2. In the second
  // quests goes, speedup is dropped unseen and b comes up, which leaves 1.
  for (const Case& c :
       {Case{{speedup, Message("b"), quests, Message("a")}, false, "*general_info", 2},
        Case{{speedup, Message("b"), quests}, false, "-quests +general_info", 1},
        Case{{speedup, Message("b"), quests}, true, "-quests", 0}}) {
    for (const GuiPageData& page : c.queue) DialogSystem::ShowPage(page);
    HeardOnceLoaded();
    DialogSystem::CloseAllPages(c.all);
    EXPECT_EQ(HeardOnceLoaded(), c.heard);
    EXPECT_EQ(DialogSystem::PageCount(), c.left);
    DialogSystem::CloseAllPages(true);
    HeardOnceLoaded();
  }
}

TEST_F(DialogSystemTest, SuppressedPagesCloseAndStayAway) {
  DialogSystem::ShowPage({s_dialog_quests});
  HeardOnceLoaded();
  DialogSystem::SuppressPages({s_dialog_quests, s_dialog_speedup});
  DialogSystem::ShowPage({s_dialog_quests});
  DialogSystem::EnqueuePage({s_dialog_speedup});
  EXPECT_EQ(HeardOnceLoaded(), "-quests");
  // speedup is still suppressed, so the request for it below brings nothing and quests alone
  // appears.
  DialogSystem::UnsuppressPages({s_dialog_quests});
  DialogSystem::ShowPage({s_dialog_speedup});
  DialogSystem::ShowPage({s_dialog_quests});
  EXPECT_EQ(HeardOnceLoaded(), "+quests");
}

TEST_F(DialogSystemTest, NewDialogsWaitUntilTheGameIsReady) {
  DialogSystem::SetReady(false);
  int loaded = 0;
  DialogSystem::ShowPage({s_dialog_quests},
                         {.whenLoaded = {kNoOwner, [&](GuiPage&) { ++loaded; }}});
  DialogSystem::EnqueuePage({s_dialog_speedup});
  EXPECT_EQ(HeardOnceLoaded(), "");
  EXPECT_TRUE(GuiPageLoader::IsLoaded(s_dialog_quests));
  DialogSystem::CullPage(s_dialog_speedup);
  EXPECT_EQ(HeardOnceLoaded(), "");
  DialogSystem::SetReady(true);
  EXPECT_EQ(HeardOnceLoaded(), "+quests");
  EXPECT_EQ(loaded, 1);
}

// The hero may rise twice, and another dialog may come in front of the first notice.
TEST_F(DialogSystemTest, APageThatIsUnloadedWhenHiddenStillShowsAllItsDialogs) {
  WritePage("s_dialog_hero_level_up", R"(, "unloadWhenHidden": true)");
  for (const char* level : {"2", "3"}) {
    DialogSystem::EnqueuePage({s_dialog_hero_level_up, Subject{level}});
  }
  EXPECT_EQ(HeardOnceLoaded(), "+hero_level_up(2)");
  // Hides the notice for level 2, and its scene is unloaded. The request stays in the queue with
  // its subject, so closing quests loads the page again with 2.
  DialogSystem::ShowPage({s_dialog_quests});
  HeardOnceLoaded();
  EXPECT_FALSE(Scenes::Find("s_dialog_hero_level_up"));
  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(HeardOnceLoaded(), "-quests +hero_level_up(2)");
  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(HeardOnceLoaded(), "-hero_level_up +hero_level_up(3)");
  DialogSystem::CloseCurrentPage();
  Frames(3);
  EXPECT_FALSE(Scenes::Find("s_dialog_hero_level_up"));
}

TEST_F(DialogSystemTest, OpensAndClosesFromWithinAPagesOwnHooks) {
  Diary::reaction = [](const std::string& event) {
    if (event == "+quests") DialogSystem::CloseCurrentPage();
    // Empty is true here already: the closed dialog has left the queue before its page hears that
    // it is hidden.
    if (event == "-general_info" && DialogSystem::Empty()) DialogSystem::ShowPage(Message("next"));
  };
  DialogSystem::ShowPage({s_dialog_quests});
  EXPECT_EQ(HeardOnceLoaded(), "+quests -quests");
  DialogSystem::ShowPage(Message("first"));
  HeardOnceLoaded();
  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(HeardOnceLoaded(), "-general_info +general_info(next)");
  // The page was shown again in the middle of being hidden. The rest of the hiding must not switch
  // off the content of the new dialog.
  EXPECT_TRUE(Named("s_dialog_general_info").Find("content")->ActiveSelf());
}

// The login holds new dialogs back while it goes on.
TEST_F(DialogSystemTest, AHeldBackDialogKeepsNoneOpenAndIsNotThrownAwayUnseen) {
  using Close = void (*)();
  for (Close close : {Close([] { DialogSystem::CloseCurrentPage(); }),
                      Close([] { DialogSystem::SuppressPages({s_dialog_quests}); })}) {
    DialogSystem::ShowPage({s_dialog_quests});
    HeardOnceLoaded();
    DialogSystem::SetReady(false);
    DialogSystem::ShowPage({s_dialog_speedup});
    EXPECT_EQ(HeardOnceLoaded(), "");
    // The game is still not ready, yet speedup follows, since it was held behind an open dialog.
    // scouting below is asked for when none is left and has to wait for SetReady.
    close();
    EXPECT_EQ(HeardOnceLoaded(), "-quests +speedup");
    DialogSystem::CloseCurrentPage();
    DialogSystem::ShowPage({s_dialog_scouting});
    EXPECT_EQ(HeardOnceLoaded(), "-speedup");
    EXPECT_FALSE(DialogSystem::CanUseBackButton());
    DialogSystem::SetReady(true);
    EXPECT_EQ(HeardOnceLoaded(), "+scouting");
    DialogSystem::CloseCurrentPage();
    HeardOnceLoaded();
  }
}

}  // namespace
