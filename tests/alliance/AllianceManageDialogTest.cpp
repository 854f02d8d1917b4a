/*
 * Drives the dialog in which a player changes his own alliance, and checks both what it shows and
 * what the alliance holds afterwards. Each change goes to the server by itself, and NetworkBusy
 * tells that one is on its way, so the tests wait for it to fall before they go on. News are
 * imitated by raising OnAllianceUpdated for the unchanged alliance, while held or refused requests
 * show the slow and the failing way.
 */
#include "alliance/members/AllianceManageDialog.h"

#include "engine/widgets/Text.h"
#include "enums/AllianceRecruitStatuses.h"
#include "enums/Languages.h"
#include "model/PagesTest.h"
#include "model/alliance/AllianceState.h"
#include "support/LateNews.h"
#include "ui/lists/DropDownBox.h"
#include "ui/lists/DropDownBoxEntry.h"

namespace {

class AllianceManageDialogTest : public PagesTest {
 protected:
  void Open() {
    DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_alliance_manage,
                            AlliancePageParameters{AllianceState::me->Alliance()}});
    ASSERT_TRUE(Shows(GuiPageIdentifier::s_dialog_alliance_manage));
    Frames(10, 0.05);
  }
  AllianceManageDialog& Dialog() { return The<AllianceManageDialog>("manage"); }
  static AllianceData& Own() { return *AllianceState::me->Alliance(); }
  static Ref<AllianceData> OwnRef() { return AllianceState::me->Alliance(); }
  // Opens the box and taps the entry at that position, counted from 0. The entries are looked up
  // after the box has had a few frames to open, and the position is checked before it is used.
  void Pick(const std::string& box, int entry) {
    Press(box);
    Frames(3);
    const auto entries = Named(box).GetAllInChildren<DropDownBoxEntry>();
    ASSERT_LT(std::size_t(entry), entries.size());
    Tap(entries[std::size_t(entry)]->Object());
    Frames(2);
  }
};

TEST_F(AllianceManageDialogTest, EveryChangeIsSentAtOnce) {
  Open();
  EXPECT_EQ(*The<DropDownBox>("recruits").TopItemText, Own().RecruitStatusString());
  Pick("recruits", 0);
  EXPECT_TRUE(Until([] { return Own().RecruitStatus == AllianceRecruitStatuses::Open; }));
  EXPECT_TRUE(Until([&] { return !Dialog().NetworkBusy; }));

  // A requirement with its level, and none.
  Enter("level_needed", "12");
  // Still the old level: 12 is sent only with Enter.
  EXPECT_EQ(Own().JoinPrerequisites.front().level, 2) << "not with each letter";
  Hit(Key::Enter);
  EXPECT_TRUE(Until([] { return Own().JoinPrerequisites.front().level == 12; }));
  EXPECT_TRUE(Until([&] { return !Dialog().NetworkBusy; }));
  // The first entry means no requirement, so the whole list of prerequisites becomes empty, and
  // the level with it.
  Pick("requirement", 0);
  EXPECT_TRUE(Until([] { return Own().JoinPrerequisites.empty(); }));
  EXPECT_TRUE(Until([&] { return !Dialog().HasJoinRequirement; }));
}

TEST_F(AllianceManageDialogTest, NewsLeaveWhatThePlayerWritesAlone) {
  Open();
  EXPECT_FALSE(Usable("save_tagline"));
  Enter("tagline", "Watch the shore");
  // If the dialog refilled its fields on news, the unsaved words would be lost here.
  AllianceState::OnAllianceUpdated(OwnRef());
  EXPECT_EQ(*The<InputField>("tagline").text, "Watch the shore");
  Press("save_tagline");
  EXPECT_TRUE(Until([] { return Own().tagLine == "Watch the shore"; }));
  EXPECT_TRUE(Until([&] { return !Dialog().NetworkBusy && !Dialog().TaglineReadyToSet; }));

  // Too long for a bio: the problem is named and the text cannot be saved.
  Enter("bio", std::string(2000, 'x'));
  AllianceState::OnAllianceUpdated(OwnRef());
  EXPECT_NE(*The<Text>("problem").text, "");
  EXPECT_FALSE(Dialog().BioReadyToSet);

  // Kept from before the typing, because an empty field must fall back to this and not to the 7,
  // which was never sent.
  const std::string level = The<InputField>("level_needed").text;
  Enter("level_needed", "7");
  AllianceState::OnAllianceUpdated(OwnRef());
  EXPECT_EQ(*The<InputField>("level_needed").text, "7");
  The<InputField>("level_needed").text = "";
  Hit(Key::Enter);
  EXPECT_EQ(*The<InputField>("level_needed").text, level) << "no number changes nothing";
  EXPECT_FALSE(Dialog().NetworkBusy);

  Press("language");
  ASSERT_TRUE(The<DropDownBox>("language").list->ActiveSelf());
  AllianceState::OnAllianceUpdated(OwnRef());
  EXPECT_TRUE(The<DropDownBox>("language").list->ActiveSelf()) << "he is choosing";
}

TEST_F(AllianceManageDialogTest, AChangeIsBusyUntilItsNewsAreThereAlsoForWhoComesBack) {
  const LateNews late;
  Open();
  // The answer is held back while the dialog is closed and opened again, so the second dialog has
  // to learn from elsewhere than its own fields that a change is under way.
  world.game.Hold<Server::ChangeAllianceRecruitStatus>();
  Pick("recruits", 0);
  DialogSystem::CloseAllPages();
  Frames(10, 0.05);
  Open();
  EXPECT_TRUE(Dialog().NetworkBusy);
  world.game.Release();
  EXPECT_TRUE(Until([&] { return !Dialog().NetworkBusy; }));
  // Asked without waiting: once the dialog is no longer busy, the new status must already be
  // there.
  EXPECT_EQ(Own().RecruitStatus, AllianceRecruitStatuses::Open);
}

TEST_F(AllianceManageDialogTest, ARefusedChangeShowsWhatHolds) {
  Open();
  // A copy of the text, since the box itself may change in between.
  const std::string before = The<DropDownBox>("recruits").TopItemText;
  world.game.Refuse<Server::ChangeAllianceRecruitStatus>();
  Pick("recruits", 0);
  EXPECT_TRUE(Until([&] { return !Dialog().NetworkBusy; }));
  EXPECT_EQ(*The<DropDownBox>("recruits").TopItemText, before);
  EXPECT_TRUE(Shows(GuiPageIdentifier::s_dialog_general_info)) << "and it says so";
}

}  // namespace
