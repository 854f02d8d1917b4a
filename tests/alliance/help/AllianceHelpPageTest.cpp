/*
 * Drives the alliance help dialog from both sides: the player helps others, and others help with
 * his own building. The fixture loads the scene, opens the dialog and waits for its list. The
 * tests then press buttons, check the messages that arrive at the server, and push updates to see
 * the rows, slots and badge follow.
 */
#include "alliance/help/AllianceHelpPage.h"

#include "alliance/help/AllianceHelpRequestView.h"
#include "alliance/help/AlliancePlayerHelpRequestView.h"
#include "definitions/GameDefinitions.h"
#include "engine/widgets/Text.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "model/StateTest.h"
#include "model/alliance/AllianceHelpState.h"
#include "model/entities/EntityState.h"
#include "model/notifications/NotificationState.h"
#include "protocol/AllianceHelp.h"
#include "ui/pages/DialogSystem.h"

namespace {

class AllianceHelpPageTest : public StateTest {
 protected:
  AllianceHelpPageTest() {
    EXPECT_EQ(Load("s_gui"), "");
    DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_alliance_help});
    // Either sign shows that the list has been filled; before that a test would count rows too
    // early.
    EXPECT_TRUE(Until([this] { return Usable("all") || Rows() > 0; }));
  }
  static std::size_t Rows() {
    // Inactive rows are left out, so a row that is merely hidden doesn't count as a request.
    return Scenes::FindAll<AllianceHelpRequestView>(SceneObject::Inactive::Skipped).size();
  }
  AlliancePlayerHelpRequestView& Slot(const char* name) {
    return The<AlliancePlayerHelpRequestView>(name);
  }
};

TEST_F(AllianceHelpPageTest, ThePlayerHelpsOneAndThenAll) {
  EXPECT_EQ(Rows(), 3u);
  EXPECT_EQ(*The<Text>("all/label").text, "Help all: 3");
  Press("help_row/help");
  EXPECT_EQ(server.Next<Server::RequestAllianceHelpContribution>().helpId, "h1");
  EXPECT_TRUE(Until([this] { return Rows() == 2; }));
  Press("all");
  EXPECT_EQ(server.Next<Server::RequestAllianceHelpContribution>().helpId, "");
  EXPECT_TRUE(Until([this] { return Rows() == 0; }));
  EXPECT_FALSE(Usable("all"));
}

TEST_F(AllianceHelpPageTest, HelpThatIsLostWithTheLineIsGivenAgain) {
  for (const auto& [button, id] : {std::pair("help_row/help", "h1"), std::pair("all", "")}) {
    // The request is held back unanswered, so the line breaks while it is still open.
    world.game.Hold<Server::RequestAllianceHelpContribution>();
    Press(button);
    // Without this wait the line could be lost before the request has reached the game.
    ASSERT_TRUE(Until([this] { return world.game.IsHolding(); }));
    LoseLine();
    EXPECT_EQ(server.Next<Server::RequestAllianceHelpContribution>().helpId, id);
    DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_alliance_help});
  }
}

TEST_F(AllianceHelpPageTest, WhoLooksAtItHasSeenWhatComes) {
  server.Next<Server::NotifyAllianceHelpRequestsChecked>();
  // An hour passes after the check, so a request made one second ago is newer than what the player
  // has seen.
  Skip(3600);
  const Server::UpdateAllianceHelp news{
      .helpRequests = {
          {.id = "new", .playerId = "3", .contributionLimit = 3, .requestTime = In(-1)}}};
  // As a reference it shows the current count at both checks below.
  const int& unseen = NotificationState::UnseenNotifications[NotificationBadges::AllianceHelp];
  server.Push(news);
  EXPECT_EQ(unseen, 0);
  // Closing the dialog reports the requests as checked once more. The news pushed later carries
  // its old request time, which now lies before that check, so it doesn't count as unseen even
  // with the dialog closed.
  DialogSystem::CloseCurrentPage();
  server.Next<Server::NotifyAllianceHelpRequestsChecked>();
  Skip(3600);
  server.Push(news);  // others have helped, for example
  EXPECT_EQ(unseen, 0);
}

TEST_F(AllianceHelpPageTest, ThePlayersOwnWorkIsHelpedThenFinishedForNothing) {
  EXPECT_TRUE(Slot("building").SuggestBeginTask);
  const Server::Entity castle{.id = "c1", .type = Entities::Castle, .level = 4};
  // Puts the castle, which has level 4, to work towards the given level. Level 0 is pulling it
  // down and 5 is the next upgrade; only the latter can be helped.
  const auto work = [&](std::int32_t level, double seconds) {
    Server::Entity working = castle;
    working.upgrades = {{.id = "up", .startTime = In(-10), .endTime = In(seconds), .level = level}};
    server.Push(Server::UpdateEntityState{.entities = {working}});
  };
  work(0, 9000);
  EXPECT_TRUE(Slot("building").SuggestBeginTask) << "nobody helps to pull down";
  work(5, 9000);
  EXPECT_FALSE(Slot("building").SuggestBeginTask);
  EXPECT_TRUE(Usable("building/ask"));
  // The entityId ties this request to the castle. Once it is known, the button for asking goes
  // away and the two contributors out of ten are shown.
  server.Push(Server::UpdateAllianceHelp{.helpRequests = {{.id = "own",
                                                           .playerId = "1",
                                                           .contributors = {"2", "3"},
                                                           .contributionLimit = 10,
                                                           .entityId = "c1"}}});
  EXPECT_TRUE(Until([] { return !Usable("building/ask"); }));
  EXPECT_EQ(*The<Text>("building/helped").text, "2 of 10 have helped");
  // One second is left, little enough to finish for nothing, and this takes the place of the help
  // display.
  work(5, 1);
  EXPECT_TRUE(Until([] { return bool(Usable("building/free")); })) << "although help was asked for";
  // Lets the layout settle. The frames add up to 0.2 seconds, short of the one second that the
  // work still has.
  Frames(20, 0.01);
  // The same point of both rectangles is compared, so the button may not reach below its slot.
  EXPECT_GE(On("building/free", {0.5f, 0}).y, On("building", {0.5f, 0}).y) << "within its place";
}

}  // namespace
