/*
 * Drives the player's bookmarks against a test server and checks what comes back: the list itself,
 * the texts that describe a target, and the page or map place a target leads to. Orders go out
 * through the one BookmarkState, and the tests then wait for the event, the request or the dialog
 * that follows. Targets take another path: BookmarkDataType::FromJSONData turns a type and a text
 * into an object, whose ViewBookmark opens something. A refusal has to be arranged before the
 * order it is meant for.
 */
#include "model/map/BookmarkState.h"

#include <gmock/gmock.h>

#include "MapPageTest.h"
#include "enums/BookmarkTypes.h"
#include "enums/CardTypes.h"
#include "enums/CityTiles.h"
#include "model/bases/SquadMovementState.h"
#include "model/squads/SquadState.h"
#include "net/GameServer4X.h"
#include "protocol/Bookmarks.h"
#include "protocol/Chat.h"
#include "protocol/Snapshots.h"
#include "ui/pages/GeneralInfoDialog.h"

namespace {

using testing::ElementsAre;

class BookmarkStateTest : public MapPageTest {
 protected:
  BookmarkStateTest() {
    for (const char* menu : {"s_menu_main_map", "s_menu_vip"}) WritePage(menu, "Menu");
    for (const char* dialog : {"s_dialog_general_info", "s_dialog_squad_overview"}) {
      WritePage(dialog, "Dialog");
    }
    WritePage("s_overlay_region_snapshot_view", "Overlay");
  }
  std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const auto& [id, bookmark] : state.Bookmarks) names.push_back(bookmark.bookmarkName);
    return names;
  }
  // A failed ASSERT_TRUE leaves only this method, so the calling test still goes on to its next
  // line.
  void View(BookmarkTypes type, const std::string& json) {
    const Ref<BookmarkDataType> target = BookmarkDataType::FromJSONData(type, json);
    ASSERT_TRUE(target) << json;
    target->ViewBookmark();
  }
  BookmarkState& state = *BookmarkState::Instance;
};

TEST_F(BookmarkStateTest, ChangesWhenTheServerSaysSo) {
  EXPECT_THAT(Names(), ElementsAre("Old ruin", "Neighbour"));
  int changes = 0;
  // One event is expected for each change, so the running count tells which answer has arrived;
  // the checks after a wait would otherwise read the list too early.
  BookmarkState::BookmarksUpdated += {kNoOwner, [&] { ++changes; }};
  auto wait = [&](int count) {
    ASSERT_TRUE(TestServer::WaitUntil([&] { return changes == count; }));
  };

  const BookmarkDataTypeLocation place(-3, 17);
  EXPECT_FALSE(state.HasBookmark(place));
  state.AddBookmark(place, "Bay");
  wait(1);
  EXPECT_TRUE(state.HasBookmark(place));
  state.SetBookmarkName("k1", "Ruin");
  wait(2);
  // Renaming keeps a bookmark's place in the list, and a new one goes to the end.
  EXPECT_THAT(Names(), ElementsAre("Ruin", "Neighbour", "Bay"));
  state.RemoveBookmark("k2");
  wait(3);
  EXPECT_FALSE(state.GetBookmark("k2"));
  state.AddBookmark(BookmarkDataTypeLocation(1, 2), "Ford");
  wait(4);
  EXPECT_THAT(Names(), ElementsAre("Ruin", "Bay", "Ford"));

  world.game.Refuse<Server::SetBookmarkName>();
  state.SetBookmarkName("k1", "Tower");
  // Taking the request proves that the order went out; the name must still be the old one, because
  // only the server's consent changes it.
  server.Next<Server::SetBookmarkName>();
  EXPECT_EQ(state.GetBookmark("k1")->bookmarkName, "Ruin");
  SessionEvents::_onShutdown();
  EXPECT_TRUE(state.Bookmarks.empty());
}

// The server and other players hold such texts, and compare them.
TEST_F(BookmarkStateTest, TargetsAreWrittenInOneWay) {
  // Coordinates are written as strings, and the spaces and the order of the keys count too, since
  // whole texts are compared.
  EXPECT_EQ(BookmarkDataTypeLocation(-3, 17).jsonData,
            R"({"X":"-3", "Y":"17", "THARNUM":"Local world"})");
  // The two bytes C3 A4 are one character in UTF-8, U+00E4, and come out as an escape, so the text
  // stays plain ASCII. The expected value is a raw string: its backslashes are part of the JSON.
  EXPECT_EQ(BookmarkDataTypePlayer("p\"1\n\xC3\xA4").jsonData,
            R"({"THARNUM":"Local world", "playerId":"p\"1\n\u00e4"})");
  EXPECT_EQ(
      BookmarkDataTypeCard("h", CardTypes::Commander).jsonData,
      "{\"snapshotId\":\"h\", \"cardType\":\"" + std::to_string(int(CardTypes::Commander)) + "\"}");
  EXPECT_EQ(BookmarkDataTypeSquadMovement("s").jsonData, R"({"squadId":"s"})");
}

TEST_F(BookmarkStateTest, TellsWhatCanBeReadFromWhatCannot) {
  using enum BookmarkTypes;
  // What is readable depends on the type: a text that is no JSON will do for a map tile but not
  // for an alliance, and an empty object is the other way round for a skill. Coordinates must be
  // strings that fit an int, so 5 without quotes and 99999999999 both fail, while blanks and a
  // plus sign are accepted.
  struct Case {
    BookmarkTypes type;
    const char* json;
    bool isReadable;
  } cases[] = {{MapTileLink, R"({"X":" -5 ", "Y":"+6"})", true},
               {MapTileLink, R"({"X":5})", false},
               {MapTileLink, R"({"X":"99999999999"})", false},
               {MapTileLink, R"({"X":null})", false},
               {MapTileLink, "nothing", true},
               {AllianceLink, "nothing", false},
               {AllianceLink, "{}", true},
               {AllianceLink, R"({"allianceId":["a"]})", false},
               {SkillLink, "nothing", true},
               {SkillLink, "{}", false},
               {BuildingLink, "{}", true},
               {SquadMovementLink, R"({"squadId":5})", true},
               {MonsterLink, "{}", false},
               {BookmarkTypes(12345), "{}", false}};
  // An unreadable text or an unknown type gives an empty reference, which the conversion to bool
  // turns into false.
  for (const Case& c : cases) {
    EXPECT_EQ(bool(BookmarkDataType::FromJSONData(c.type, c.json)), c.isReadable) << c.json;
  }
  auto place = RefCast<BookmarkDataTypeLocation>(
      BookmarkDataType::FromJSONData(MapTileLink, R"({"X":" -5 ", "Y":"+6"})"));
  EXPECT_EQ(place->location, (IntVector2{-5, 6}));
}

TEST_F(BookmarkStateTest, WhatTheServerRefusesIsTold) {
  world.game.Refuse<Server::RequestAddBookmark>();
  world.game.Refuse<Server::SetBookmarkName>();
  world.game.Refuse<Server::RequestRemoveBookmark>();
  world.game.Refuse<Server::SnapshotBattleLog>();
  world.game.Refuse<Server::SnapshotCard>();
  world.game.Refuse<Server::SnapshotEquipment>();
  const std::function<void()> orders[] = {
      [&] { state.AddBookmark(BookmarkDataTypeLocation(-3, 17), "Bay"); },
      [&] { state.SetBookmarkName("k1", "Ruin"); },
      [&] { state.RemoveBookmark("k2"); },
      [&] { state.SnapshotBattleLog("r1", "h"); },
      [&] { state.SnapshotCard("m1"); },
      [&] { state.SnapshotEquipment("e1"); }};
  // The dialog is closed after each order; left open, it would satisfy the check for the next
  // order as well.
  for (const auto& order : orders) {
    order();
    Shown<GeneralInfoDialogParameters>(GuiPageIdentifier::s_dialog_general_info);
    DialogSystem::CloseAllPages(true);
  }
}

TEST_F(BookmarkStateTest, LeadsToPlacesOfThisWorldOnly) {
  // This text names another world than the "Local world" that the game writes into its own
  // targets, so a dialog comes instead of the map.
  View(BookmarkTypes::MapTileLink, R"({"X":"4", "Y":"5", "THARNUM":"Elsewhere"})");
  Shown<GeneralInfoDialogParameters>(GuiPageIdentifier::s_dialog_general_info);
  DialogSystem::CloseAllPages(true);
  // Without a world's name the place counts as one of this world.
  View(BookmarkTypes::MapTileLink, R"({"X":"4", "Y":"5"})");
  EXPECT_EQ(ShownOnMap(), (MapViewPageParameters{.DesiredFocusPoint = {4, 5}, .SelectTile = true}));
}

// Anybody in the chat can send one.
TEST_F(BookmarkStateTest, OpensNoPagesThatThereAreNot) {
  View(BookmarkTypes::MenuLink, R"({"pageName":"vip"})");
  Shown<int*>(GuiPageIdentifier::s_menu_vip);
  // The page name "vip" led to s_menu_vip above. These lead to no menu, the last for want of any
  // name, and the menu that was open has to stay open beneath the dialog.
  for (const char* json : {R"({"pageName":"made_up"})", R"({"pageName":"login_page"})", "{}"}) {
    View(BookmarkTypes::MenuLink, json);
    Shown<GeneralInfoDialogParameters>(GuiPageIdentifier::s_dialog_general_info);
    EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), GuiPageIdentifier::s_menu_vip);
    DialogSystem::CloseAllPages(true);
  }
}

TEST_F(BookmarkStateTest, ShowsAPartOfTheMapAsItWas) {
  state.SnapshotRegion(10, 20, 25, 41);
  server.Next<Server::SnapshotRegion>();
  View(BookmarkTypes::MapSnapshot, R"({"snapshotId":"region0"})");
  const MapViewPageParameters view = ShownOnMap();
  // The view centres on the middle of the region, halves dropped: (10 + 25) / 2 gives 17 and (20 +
  // 41) / 2 gives 30.
  EXPECT_EQ(view.DesiredFocusPoint, (Vector2{17, 30}));
  ASSERT_TRUE(view.BookmarkViewMode());
}

TEST_F(BookmarkStateTest, ShowsASquadThatSomebodyHasShared) {
  state.SnapshotSquad("s1");
  server.Next<Server::SnapshotSquad>();
  View(BookmarkTypes::UnitConfigSnapshot, R"({"snapshotId":"squad0"})");
  const auto* shown =
      Shown<SquadOverviewDialogParameters>(GuiPageIdentifier::s_dialog_squad_overview);
  // Ends the test here if there is no squad, because the next lines read through the pointer.
  ASSERT_TRUE(shown && shown->Squad);
  EXPECT_EQ(shown->Squad->PlayerId, "1");
  EXPECT_EQ(shown->Squad->GetMonsters().size(),
            SquadState::Instance->Squads["s1"]->GetMonsters().size());
}

TEST_F(BookmarkStateTest, SharedOnesGetAnIdOfTheirOwn) {
  const Chat::ChatBookmark shared{.name = "Bay", .dataType = BookmarkTypes::MapTileLink};
  const BookmarkData one = BookmarkData::Of(shared, "2"), other = BookmarkData::Of(shared, "2");
  // The pattern has to match the whole id: 32 hexadecimal digits grouped as in a GUID, with a z
  // where the hyphens would be.
  EXPECT_THAT(one.bookmarkId, testing::MatchesRegex("[0-9a-f]{8}(z[0-9a-f]{4}){3}z[0-9a-f]{12}"));
  EXPECT_NE(one.bookmarkId, other.bookmarkId);
}

}  // namespace
