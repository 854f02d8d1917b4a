// An evening in the game, from the login to signing out, by touches.
#include "engine/language/CRCUtils.h"
#include "enums/EntityCategories.h"
#include "enums/Resources.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "model/alliance/AllianceHelpState.h"
#include "model/entities/EntityState.h"
#include "model/heroes/CraftingState.h"
#include "model/map/Grid.h"
#include "model/map/MapFacts.h"
#include "model/map/Tile.h"
#include "protocol/Reports.h"
#include "session/SessionTest.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/UIElementRepository.h"
#include "views/menu/MainMenuBar.h"
#include "views/research/ResearchView.h"
#include "world/Pace.h"

namespace {

using testing::IsEmpty;

/// Stands before the world, so that it begins with it.
struct QuickPace {
  QuickPace() { Pace::factor = 0.01; }
  ~QuickPace() { Pace::factor = 1; }
};

// Bases are built from left to right and destroyed in reverse. The factor is thus set before
// SessionTest sets up anything, and goes back to 1 only after SessionTest is gone.
class WholeGameTest : private QuickPace, public SessionTest {
 protected:
  void GoTo(const char* button, Page page) {
    // A fatal failure in TapOnceThere() would return from that function only. The macro ends this
    // one too, so the page is not waited for in vain.
    ASSERT_NO_FATAL_FAILURE(TapOnceThere(button));
    ASSERT_TRUE(Reaches(page)) << button;
  }
  void OpenDrawer(const char* link, Page page) {
    // An open drawer is not tapped again; its link can be used at once.
    if (!*MainMenuBar::MoreMenuVisible) Tap(*UIElementRepository::GetNamedElement("menu/more"));
    GoTo(link, page);
  }
  /// So that he can sign out.
  void HaveAnAccount() {
    // The access token leads to the player's number, under which the e-mail address and the other
    // login are then added. The device identifier is passed along unchanged.
    const int player = world.authentication.Accepts(Account().AccessToken);
    world.authentication.Change(player, {.device = Account().DeviceIdentifier,
                                         .email = "aldis@example.com",
                                         .facebookId = "1000001"});
    const int logins = GameServer4X::Connection()->GetClient().Openings();
    // The account was changed on the server's side only, so the line is cut to make the client log
    // in again.
    world.game.Cut();
    ASSERT_TRUE(Until([&] {
      // The count is tested first: until a new connection is open, EntersGame() could still speak
      // of the old session.
      return GameServer4X::Connection()->GetClient().Openings() > logins && EntersGame();
    }));
  }
  /// What he has earned is told him meanwhile.
  void CloseNews() {
    // One second, 20 frames of 0.05, in which a dialog that is due can open. The loop waits as
    // long after each Back, because closing one may bring up the next.
    Frames(20, 0.05);
    while (DialogSystem::CurrentlyOpenPage() != Page::None) {
      Hit(Key::Back);
      Frames(20, 0.05);
    }
  }
  // News is closed before the move, so that no dialog is in its way, and once more for what
  // appears on arrival.
  void GoHome() {
    CloseNews();
    MenuSystem::MoveToPage({Page::s_menu_city_map}, {.flattenStack = true});
    ASSERT_TRUE(Reaches(Page::s_menu_city_map));
    CloseNews();
  }
  // True at once if no such work is running, so it serves both to wait for a free place and to
  // wait for the end.
  bool Ends(EntityCategories work) {
    return Until([=] { return !EntityState::Instance->CurrentUpgrade(work); });
  }

  void Build() {
    // The city may be busy when the evening begins; building starts only once that work is done.
    ASSERT_TRUE(Ends(EntityCategories::City));
    Frames(40, 0.05);  // the camera comes to rest
    Tap("Plot52");
    TapOnceThere("build");
    TapOnceThere("select");
    TapOnceThere("start");
    EXPECT_TRUE(Shows(Page::None));
    EXPECT_TRUE(Ends(EntityCategories::City));
  }
  void Research() {
    // Somebody is busy with another one.
    const auto running = EntityState::Instance->CurrentUpgrade(EntityCategories::ResearchTree);
    // The running research is ended with an hourglass through the model and not by touch, to free
    // the place for the one under test.
    EntityState::Instance->RequestEntitySpeedup(running,
                                                Resources(CRCUtils::GenerateInt("Hourglass60")), 1);
    ASSERT_TRUE(Ends(EntityCategories::ResearchTree));
    ResearchView::ShowDetail(nullptr, Entities(CRCUtils::GenerateInt("DeepQuarries")));
    TapOnceThere("start");
    EXPECT_TRUE(Ends(EntityCategories::ResearchTree));
    CloseNews();
  }
  void Craft() {
    MenuSystem::MoveToPage({Page::s_menu_crafting_main_menu});
    ASSERT_TRUE(Reaches(Page::s_menu_crafting_main_menu));
    TapOnceThere("head/craft");
    ASSERT_TRUE(Reaches(Page::s_menu_crafting)) << int(DialogSystem::CurrentlyOpenPage());
    TapOnceThere("crafting_plan_row");
    TapOnceThere("craft");
    ASSERT_TRUE(Reaches(Page::s_menu_crafting_main_menu));
    EXPECT_TRUE(PlayerState::me->CraftingState);
  }
  void WinABattle(int x, int y) {
    MenuSystem::MoveToPage({Page::s_menu_main_map});
    ASSERT_TRUE(Reaches(Page::s_menu_main_map));
    MapFacts::ViewCoordinates({.DesiredFocusPoint = {float(x), float(y)}});
    // The tile has to be there before the finger goes down, or the tap would meet nothing that
    // opens a panel.
    ASSERT_TRUE(Until([=] { return bool(MapFacts::GetTile(x, y)); }));
    Frames(20, 0.05);
    finger.Down(
        MapView::Instance->mapCamera->Camera->WorldToScreen(Grid::GridReferenceToPosition(x, y))
            .XY());
    // The finger rests for one frame, so that press and release are seen in different frames.
    Frames(1);
    finger.Up();
    // Added before the attack is sent, so that an early report is not missed. Updates without
    // reports leave the flag as it is, and once true it stays true.
    GameServer4X::_onUpdatePlayerReports +=
        {kNoOwner, [this](const auto& update) { isReported |= !update.reports.empty(); }};
    TapOnceThere("panel/attack");
    TapOnceThere("squad_to_send");
    TapOnceThere("buttons/attack");
    // A march can outlast the time limit of one Until(), so the wait is repeated up to 30 times
    // and ends with the first report.
    for (int i = 0; i < 30 && !isReported; ++i) Until([&] { return isReported; });
    EXPECT_TRUE(isReported);
  }
  // Needs the report that WinABattle() has brought in, as it opens a row of the inbox.
  void WatchIt() {
    OpenDrawer("reports", Page::s_menu_report_inbox);
    CloseNews();
    TapOnceThere("battle_row");
    ASSERT_TRUE(Shows(Page::s_dialog_battle_report)) << EnumName(DialogSystem::CurrentlyOpenPage());
    GoTo("report/watch", Page::s_menu_battle_anamatic);
    Frames(100, 0.05);
    TapOnceThere("close");
    TapOnceThere("report/close");
  }
  static bool IsDrawing() { return OverlaySystem::IsOpen(Page::s_overlay_card_draw_animation); }
  void Buy() {
    GoTo("store", Page::s_menu_store_hub);
    TapOnceThere("monsters_tab");
    TapOnceThere("monsters/look");
    TapOnceThere("ticket");
    TapOnceThere("draw/pack");
    // The limit of 20 rounds keeps a drawing that never closes from hanging the test; the check
    // after the loop then fails instead.
    for (int i = 0; i < 20 && IsDrawing(); ++i) {
      Frames(20, 0.05);
      Hit(Key::Back);  // turns all cards over, and then closes
    }
    EXPECT_FALSE(IsDrawing());
    CloseNews();
  }
  void Talk() {
    TapOnceThere("chat");
    TapOnceThere("small_chat/field");
    Type("Good evening, moor!");
    TapOnceThere("small_chat/send");
    EXPECT_TRUE(Until([] {
      const Ref<ChatRoom>& room = ChatState::ActiveChatRoom;
      // The room can still be null while the chat connects, so it is tested before its messages
      // are searched.
      return room && std::ranges::any_of(room->Messages, [](const Ref<ChatMessage>& message) {
               return message->GetOriginalMessage() == "Good evening, moor!";
             });
    }));
    TapOnceThere("smaller");
  }
  bool isReported = false;

  void Help() {
    DialogSystem::ShowPage({Page::s_dialog_alliance_help});
    TapOnceThere("all");
    // The button goes away once there is nobody left to help, which shows that the request went
    // through.
    EXPECT_TRUE(Until([this] { return !UsableWidget("all"); }));
    CloseNews();
  }
};

// The order matters: the account comes first because signing out at the end needs it, and the
// battle comes before the visit to its report. GoHome() between the parts gives the next one the
// city map to start from.
TEST_F(WholeGameTest, AnEveningWithoutAnErrorOrARequestThatNobodyAnswers) {
  Start();
  ASSERT_TRUE(EntersGame());
  HaveAnAccount();
  ASSERT_NO_FATAL_FAILURE(Build());
  ASSERT_NO_FATAL_FAILURE(Research());
  ASSERT_NO_FATAL_FAILURE(Craft());
  ASSERT_NO_FATAL_FAILURE(WinABattle(43, 25));
  ASSERT_NO_FATAL_FAILURE(WatchIt());
  ASSERT_NO_FATAL_FAILURE(GoHome());
  ASSERT_NO_FATAL_FAILURE(Buy());
  ASSERT_NO_FATAL_FAILURE(GoHome());
  ASSERT_NO_FATAL_FAILURE(Talk());
  ASSERT_NO_FATAL_FAILURE(GoHome());
  ASSERT_NO_FATAL_FAILURE(Help());
  ASSERT_NO_FATAL_FAILURE(GoHome());
  ASSERT_NO_FATAL_FAILURE(OpenDrawer("account", Page::s_menu_account_management));
  TapOnceThere("facebook_out");
  // The other login has to be gone before the e-mail address is signed out, so the test waits for
  // the button that offers it again.
  ASSERT_TRUE(Until([this] { return bool(UsableWidget("facebook_in")); }));
  TapOnceThere("email_out");
  TapOnceThere("question/ok");
  EXPECT_TRUE(Reaches(Page::s_menu_login_page));

  // Looked at last, so that the complaints and the log cover the whole evening.
  EXPECT_THAT(TakeComplaints(), IsEmpty());
  for (const std::string& line : logged) EXPECT_FALSE(line.starts_with("Error")) << line;
}

}  // namespace
