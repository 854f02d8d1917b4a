/*
 * Follows a teleport from the player's request through the server's check to the map that shows
 * where it may lead. TeleportState asks, sorts out the answer and then opens or moves the map, or
 * shows a dialog that says why not. The fixture writes the pages this needs and, with the map
 * open, records each request to move the view. Player 1 is the one who plays.
 */
#include "model/bases/TeleportState.h"

#include <gmock/gmock.h>

#include "MapPageTest.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/TeleportRuleTypes.h"
#include "enums/Teleports.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "protocol/Alliance.h"
#include "protocol/Player.h"
#include "protocol/Teleports.h"
#include "ui/pages/GeneralInfoDialog.h"

namespace {

using Server::ValidateTeleportResponse;

class TeleportStateTest : public MapPageTest {
 protected:
  TeleportStateTest() {
    WritePage("s_menu_main_map", "Menu");
    WritePage("s_menu_city_map", "Menu");
    WritePage("s_dialog_teleport_invalid", "Dialog");
  }
  /// The map is open, and is asked to move.
  void OpenMap() {
    // The page has to be open and shown before the hook is put in place, so moved holds what is
    // asked of an open map and not the opening itself.
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_main_map});
    ShownOnMap();
    MapFacts::MoveView = {kNoOwner,
                          [this](const MapViewPageParameters& view) { moved.push_back(view); }};
  }
  void Push(Server::Player player) {
    server.Push(Server::UpdatePlayerData{.players = {std::move(player)}});
  }

  std::vector<MapViewPageParameters> moved;
};

TEST_F(TeleportStateTest, ShowsTheMapAroundTheCityOnceTheServerAgrees) {
  TeleportState::Instance->InitiateTeleportModeRequest(Teleports::AdvancedTeleport);
  EXPECT_EQ(server.Next<Server::PreValidateTeleportRequest>().teleportType,
            Teleports::AdvancedTeleport);
  // The view opens on the city, at (40, 25), and carries the kind of teleport so that the map
  // knows what is being placed.
  EXPECT_EQ(ShownOnMap(), (MapViewPageParameters{.DesiredFocusPoint = {40, 25},
                                                 .TeleportType = Teleports::AdvancedTeleport}));
}

TEST_F(TeleportStateTest, ARuneThatIsMissingForbidsNothing) {
  using enum TeleportRuleTypes;
  // Unmet TeleportItemRequired rules are taken out of the list, and validity is worked out anew
  // from the rest: two of them leave an empty list and a valid answer, while the unmet
  // PlayerNotCooldown keeps the last case invalid with both its rules.
  struct Case {
    std::vector<std::pair<TeleportRuleTypes, bool>> rules;
    bool isValid;
    std::size_t left;
  } cases[] = {{{}, true, 0},
               {{{TeleportItemRequired, false}, {TeleportItemRequired, false}}, true, 0},
               {{{PlayerInAlliance, true}, {TeleportItemRequired, false}}, true, 1},
               {{{PlayerInAlliance, true}, {PlayerNotCooldown, false}}, false, 2}};
  for (const Case& c : cases) {
    std::optional<ValidateTeleportResponse> heard;
    // heard lives for one round, and the handler holds a reference to it. Without the Clear, the
    // handler of the round before would write to a variable that is gone.
    TeleportState::_onValidateTeleportResponseReceived.Clear();
    TeleportState::_onValidateTeleportResponseReceived +=
        {kNoOwner, [&](const ValidateTeleportResponse& response) { heard = response; }};
    // The server's own flag is set to the opposite of what is expected, so the test fails if it is
    // passed on unchanged.
    ValidateTeleportResponse response{.isValid = !c.isValid};
    for (auto [type, isSatisfied] : c.rules) {
      response.validationList.push_back({.isSatisfied = isSatisfied, .ruleType = type});
    }
    server.Push(response);
    ASSERT_TRUE(heard);
    EXPECT_EQ(heard->isValid, c.isValid);
    ASSERT_EQ(heard->validationList.size(), c.left);
    // Valid cases may have an empty list, so the first test has to come before front(). In the
    // last case the unmet rule was added second and has to be moved to the front.
    const bool brokenComesFirst = c.isValid || !heard->validationList.front().isSatisfied;
    EXPECT_TRUE(brokenComesFirst);
  }
}

TEST_F(TeleportStateTest, TellsThePlayerWhyHeMayNotTeleport) {
  // The answer is not valid and its one rule is not satisfied, as both flags are left at false.
  // The dialog gets the whole response to list the reasons from.
  server.Push(ValidateTeleportResponse{
      .teleportType = Teleports::AllianceTeleport,
      .validationList = {{.ruleType = TeleportRuleTypes::PlayerInAlliance}},
      .isPreValidation = true});
  const auto* why =
      Shown<InvalidTeleportDialogParameters>(GuiPageIdentifier::s_dialog_teleport_invalid);
  ASSERT_TRUE(why);
  EXPECT_EQ(why->response->validationList.size(), 1u);
}

TEST_F(TeleportStateTest, ARefusedQuestionIsTold) {
  WritePage("s_dialog_general_info", "Dialog");
  world.game.Refuse<Server::PreValidateTeleportRequest>();
  TeleportState::Instance->InitiateTeleportModeRequest(Teleports::AllianceTeleport);
  Shown<GeneralInfoDialogParameters>(GuiPageIdentifier::s_dialog_general_info);
}

TEST_F(TeleportStateTest, GoesToTheAlliancesLeaderOnceHeIsKnown) {
  OpenMap();
  Push({.playerId = "1", .allianceId = "A"});
  server.Push(Server::AllianceInfo{
      .alliance = Server::Alliance{
          .allianceId = "A",
          .members = {{.playerId = "L", .memberLevel = AllianceMemberLevels::Leader},
                      {.playerId = "1"}}}});
  // The leader is known as a member, but not where his city is, so the agreement alone moves
  // nothing. It is kept until his player data arrives, and that moves the map once. With his city
  // known, the second agreement moves it right away.
  const ValidateTeleportResponse allowed{
      .teleportType = Teleports::AllianceTeleport, .isValid = true, .isPreValidation = true};
  server.Push(allowed);
  EXPECT_TRUE(moved.empty());
  const Server::Player leader{.playerId = "L", .cityLocation = Server::Coord{7, 8}};
  Push(leader);
  ASSERT_EQ(moved.size(), 1u);
  EXPECT_EQ(moved[0].DesiredFocusPoint, (Vector2{7, 8}));
  Push(leader);  // nobody waits for him any more
  EXPECT_EQ(moved.size(), 1u);
  server.Push(allowed);
  EXPECT_EQ(moved.size(), 2u);
}

TEST_F(TeleportStateTest, ComesHomeAfterATeleport) {
  OpenMap();
  Server::Player me{.playerId = "1", .teleporting = Server::PlayerTeleport{.teleporting = true}};
  Push(me);
  // While the teleport is under way the map stays where it is.
  Frames(1);
  EXPECT_TRUE(moved.empty());
  // The end of the teleport and the new city arrive in the same update. The view goes to the new
  // place and, unlike when a teleport is being chosen, carries no kind of teleport.
  me.teleporting.reset();
  me.cityLocation = Server::Coord{70, 60};
  Push(me);
  Frames(1);
  ASSERT_EQ(moved.size(), 1u);
  EXPECT_EQ(moved[0], (MapViewPageParameters{.DesiredFocusPoint = {70, 60}}));
}

TEST_F(TeleportStateTest, TheNextPlayerIsNotTheOneWhoTeleports) {
  OpenMap();
  Push({.playerId = "1", .teleporting = Server::PlayerTeleport{.teleporting = true}});
  SessionEvents::_onShutdown();
  OpenMap();
  // The id is the same as before, so nothing but the shutdown can tell the two sessions apart. If
  // the teleport were still remembered, this update would look like its end and move the map.
  Push({.isMe = true, .playerId = "1"});
  Frames(1);
  EXPECT_TRUE(moved.empty());
}

}  // namespace
