// How players protect their city, by touches.
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/Resources.h"
#include "model/entities/EntrenchmentState.h"
#include "session/SessionTest.h"
#include "ui/scrolling/ScrollRectSnap.h"
#include "views/protection/EntrenchmentTimeDialogue.h"
#include "views/protection/TimeWheel.h"

namespace {

using enum Player::EntrenchmentDisplayTypes;

// Plays whole sessions from the start of the game to the entrenchment dialogs, mostly by tapping
// named buttons. Dialogs and server answers take time, so a tap that depends on one follows a wait
// for it.
class EntrenchmentPagesTest : public SessionTest {
 protected:
  void Open() {
    Start();
    ASSERT_TRUE(EntersGame());
    DialogSystem::ShowPage({Page::s_dialog_city_entrenchment});
  }
  static const Player& Me() { return *PlayerState::me; }
  static int Owned(Resources type) { return Me().GetResourceCurrentAmount(type); }
  /// Turns a wheel as a finger would leave it.
  void Turn(const std::string& wheel, int entry) {
    // SetPage starts the wheel from code rather than by a drag; the frames after it let the wheel
    // come to rest before its entry is read or another is touched.
    The<ScrollRectSnap>(wheel).SetPage(entry);
    Frames(40, 0.05);
  }
};

TEST_F(EntrenchmentPagesTest, ThePlayerChoosesHoursForEveryDay) {
  Open();
  TapOnceThere("set_time");
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_set_time; }));
  Frames(10, 0.05);
  Turn("hours", 21);
  // The next entry stands below the chosen one, 56 units further.
  const Vector2 below = On("hours") - Vector2{0, 56};
  finger.Down(below);
  // Finger down and up need a frame between them to be noticed as a tap, and no movement, or it
  // would turn the wheel as a drag.
  Frames(1);
  finger.Up();
  Frames(40, 0.05);
  Turn("minutes", 30);
  TapOnceThere("ok");
  ASSERT_TRUE(Until([] { return Me().IsEntrenchmentRenewing(Daily); }));
  EXPECT_EQ(ToText(Me().GetEntrenchmentLocalTime(Daily, true), "HH:mm"), "22:30");
  // The renewal can be visible while the state is still busy, so removal waits until the former
  // request is over.
  ASSERT_TRUE(Until([] { return !*EntrenchmentState::Instance->IsBusy; }));
  TapOnceThere("remove_time");
  EXPECT_TRUE(Until([] { return !Me().IsEntrenchmentRenewing(Daily); }));
}

TEST_F(EntrenchmentPagesTest, EntrenchesAtOnceAndHasNoSecondItem) {
  Open();
  // Read before the item is used, and required to be above 0, so that the loss of exactly one can
  // be checked afterwards.
  const int items = Owned(Resources::InstantFortify);
  ASSERT_GT(items, 0);
  TapOnceThere("use_now");
  TapOnceThere("question/ok");
  EXPECT_TRUE(Until([] { return Me().IsEntrenched(); }));
  EXPECT_EQ(Owned(Resources::InstantFortify), items - 1);
  EXPECT_FALSE(Search("use_now", SceneObject::Inactive::Skipped));
}

TEST_F(EntrenchmentPagesTest, AShieldStartsWhenThePlayerSays) {
  Open();
  TapOnceThere("choose_shield");
  TapOnceThere("use");
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_set_time; }));
  Frames(20, 0.05);
  EXPECT_TRUE(The<Selectable>("time/ok").CanBeUsed());
  // One entry further in "years" must move the start by about a year. The bound of 24 * 300 = 7200
  // hours leaves room for a start somewhat less than a full year away. The wheel is then turned
  // back, so the shield is ordered for the current year.
  Turn("years", 1);
  const DateTime start = The<EntrenchmentTimeDialogue>("time").StartTime;
  EXPECT_GT((start - DateTime::Now()).TotalHours(), 24 * 300);
  Turn("years", 0);
  TapOnceThere("time/ok");
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_shield_warning; }));
  TapOnceThere("question/again");
  TapOnceThere("question/ok");
  EXPECT_TRUE(Until([] { return Me().IsEntrenchmentScheduled(Shield); }));
  EXPECT_TRUE(Shows(Page::s_dialog_city_entrenchment)) << "he can't have a second one";
}

TEST_F(EntrenchmentPagesTest, AShieldIsBoughtForGoldAndUsed) {
  Open();
  TapOnceThere("choose_shield");
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_use_shield; }));
  Frames(10, 0.05);
  // Under its new name this object can be tapped without meeting another one called "buy".
  Search("buy", SceneObject::Inactive::Skipped)->name = "dear";  // what the player has none of
  const int gold = Owned(Resources::Gold);
  TapOnceThere("dear");
  TapOnceThere("question/ok");
  // Buying leads straight on to choosing the time, without a separate tap on "use".
  EXPECT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_set_time; }));
  EXPECT_LT(Owned(Resources::Gold), gold);
}

}  // namespace
