// What the player keeps to find it again, by touches.
#include "MapTest.h"
#include "engine/widgets/InputField.h"
#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "enums/Privacy.h"
#include "map/overview/MapOverviewDetailView.h"
#include "model/map/BookmarkPageParameters.h"
#include "model/map/BookmarkState.h"
#include "model/map/ChatFacts.h"
#include "protocol/Bases.h"
#include "protocol/Bookmarks.h"
#include "protocol/Chat.h"
#include "protocol/Map.h"
#include "protocol/Monument.h"
#include "protocol/Snapshots.h"
#include "ui/lists/DropDownBox.h"
#include "views/bookmarks/BookmarkEntryView.h"
#include "world/game/Land.h"

namespace {

using enum GuiPageIdentifier;
using Names = std::vector<std::string>;

// The tests compare whole lists of row names, so both the order and the absence of further rows
// are checked.
class BookmarkPagesTest : public MapTest {
 protected:
  BookmarkPagesTest() : MapTest(true) {}

  bool OpensMenu(GuiPageIdentifier page) {
    return Until([=] { return MenuSystem::CurrentlyOpenPage() == page; });
  }
  bool OpensDialog(GuiPageIdentifier page) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == page; });
  }
  void OpenPlaces() {
    MenuSystem::MoveToPage({s_menu_bookmark_page});
    ASSERT_TRUE(OpensMenu(s_menu_bookmark_page));
  }
  /// On the rows that the player sees, from above.
  template <class View>
  static Names Rows(Bindable<std::string> View::*name) {
    Names names;
    // Inactive rows are skipped, so views that exist but are hidden do not count.
    for (const auto& view : Scenes::FindAll<View>(SceneObject::Inactive::Skipped)) {
      names.push_back((*view).*name);
    }
    return names;
  }
  // The result of the wait is dropped, because the comparison after it fails by itself and prints
  // both lists.
  void ExpectBookmarks(const Names& names) {
    const auto shown = [] { return Rows(&BookmarkEntryView::BookmarkName); };
    Until([&] { return shown() == names; });
    EXPECT_EQ(shown(), names);
  }
  // Selecting an entry and calling back are separate steps, and the rows follow the callback; the
  // frames give them time to change.
  void Choose(int type) {
    Types().SelectEntry(type);
    Types().CallSelectedEntryCallback();
    Frames(2);
  }
  // Takes the first box that is active, so a page with such a box must be open.
  static DropDownBox& Types() {
    return *Scenes::FindAll<DropDownBox>(SceneObject::Inactive::Skipped).at(0);
  }
};

TEST_F(BookmarkPagesTest, TheNewestComesFirstAndAFilterStaysAsLongAsItFindsAny) {
  // Added after the two bookmarks that the world begins with, so it heads the list.
  BookmarkState::Instance->AddBookmark(BookmarkDataTypeLocation(4, 5), "Bay");
  OpenPlaces();
  ExpectBookmarks({"Bay", "Neighbour", "Old ruin"});
  EXPECT_EQ(*Types().TopItemText, "All");
  // Entry 2 is the one labelled "Player", and of the three bookmarks only "Neighbour" is of that
  // kind.
  Choose(2);
  EXPECT_EQ(*Types().TopItemText, "Player");
  ExpectBookmarks({"Neighbour"});
  // The answer is held back to show that the row goes before the server has spoken.
  world.game.Hold<Server::RequestRemoveBookmark>();
  BookmarkState::Instance->RemoveBookmark("k2");
  // Without "Neighbour" the chosen filter would find nothing, so the list falls back to "All" and
  // shows the other two.
  ExpectBookmarks({"Bay", "Old ruin"});
  EXPECT_EQ(*Types().TopItemText, "All");
  world.game.Release();
  EXPECT_TRUE(Until([] { return !BookmarkState::Instance->GetBookmark("k2"); }));

  // A refusal undoes the removal: "Old ruin" is gone at first and then returns, so these two
  // expectations cannot change places.
  world.game.Refuse<Server::RequestRemoveBookmark>();
  BookmarkState::Instance->RemoveBookmark("k1");
  ExpectBookmarks({"Bay"});
  ExpectBookmarks({"Bay", "Old ruin"});
}

TEST_F(BookmarkPagesTest, ANewNameIsMoreThanBlanks) {
  // Leaves a single row, so there is no doubt which one is renamed.
  BookmarkState::Instance->RemoveBookmark("k2");
  OpenPlaces();
  ExpectBookmarks({"Old ruin"});
  Press("bookmark_row/rename");
  ASSERT_TRUE(OpensDialog(s_dialog_rename_bookmark));
  // Two blanks count as no name, while the blanks around " Tower " are cut off and the rest is
  // kept.
  The<InputField>("field").text = "  ";
  EXPECT_FALSE(Usable("rename/ok"));
  The<InputField>("field").text = " Tower ";
  Press("rename/ok");
  ExpectBookmarks({"Tower"});
  EXPECT_TRUE(DialogSystem::Empty());
}

TEST_F(BookmarkPagesTest, InTheChatTheyAreShared) {
  // Stands for the chat's connection: the handler's result tells the dialog whether the bookmark
  // was sent, and it closes only on true.
  bool hasConnection = false;
  Names shared;
  ChatFacts::Share = {kNoOwner, [&](const Chat::ChatBookmark& bookmark, const std::string& room) {
                        if (hasConnection) shared.push_back(room + " " + *bookmark.name);
                        return hasConnection;
                      }};
  DialogSystem::ShowPage({s_dialog_chat_bookmark, BookmarkPageParameters{"room"}});
  ExpectBookmarks({"Neighbour", "Old ruin"});
  EXPECT_FALSE(Usable("bookmark_to_share/rename"));
  Press("bookmark_to_share/share");
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), s_dialog_chat_bookmark) << "nothing was sent";
  hasConnection = true;
  Press("bookmark_to_share/share");
  // The first press has added nothing, so the list holds one entry: the room, a blank and the name
  // from the first row.
  EXPECT_EQ(shared, Names{"room Neighbour"});
  EXPECT_TRUE(DialogSystem::Empty());
}

TEST_F(BookmarkPagesTest, ThePlayersOwnPlacesAreListedByThemselves) {
  // This tower on the server's land is where the row "Ruined tower" comes from, so it must be
  // there before the list is asked for.
  world.Shared<Land>().At({50, 40}).bases = {
      {.baseType = Entities::DebrisTower, .privacyType = Privacy::Tharnum, .baseLevel = 1}};
  OpenPlaces();
  // The connection is lost while the list still waits for its tiles, and the rows must be complete
  // all the same.
  world.game.Hold<Server::TileListRequest>();
  Press("own_tab");
  LoseLine();
  const auto shown = [] { return Rows(&MapOverviewDetailView::Name); };
  const Names atHome{"Ruined tower", "Gull", "Heron", "City", "Frontier base", "Monument"};
  EXPECT_TRUE(Until([&] { return shown() == atHome; })) << testing::PrintToString(shown());

  // Starts from the bases the world already has and alters just one, so the others stay as they
  // were listed.
  Server::UpdateBaseStates bases = world.Read<Server::UpdateBaseStates>("bases");
  // The result is used unchecked, so "b3", the base called Gull, has to be in that data.
  const auto ark = std::ranges::find(bases.bases, "b3", &Server::Base::baseId);
  ark->state = ArkStates::Deploying;
  // It set out just now and needs 600 seconds, so it is still under way when the rows are
  // compared.
  ark->task = Server::Task{.startLocation = Server::FloatCoord{40, 25},
                           .endLocation = Server::Coord{42, 25},
                           .startTime = In(0),
                           .endTime = In(600)};
  server.Push(bases);
  // This and the empty monument update take "Frontier base" and "Monument" off the list.
  server.Push(Server::DeleteBases{.baseIds = {"b2"}});
  server.Push(Server::AllianceMonumentUpdate());
  // An ark under way gets a row for its destination, ahead of the places themselves.
  const Names underWay{"Destination of Gull", "Ruined tower", "Gull", "Heron", "City"};
  EXPECT_TRUE(Until([&] { return shown() == underWay; })) << testing::PrintToString(shown());
  // The top row is now the destination, so the map has to centre on (42, 25) and not on the ark.
  Press("place_row");
  ASSERT_TRUE(OpensMenu(s_menu_main_map));
  EXPECT_TRUE(Until([] { return Middle() == IntVector2{42, 25}; }));
}

TEST_F(BookmarkPagesTest, AKeptViewOfTheMapOpensFromElsewhereAndClosesAgain) {
  OpenMap();
  Press("keep_view");
  ASSERT_TRUE(OpensDialog(s_dialog_set_bookmark_name));
  // Nothing was typed, so the bookmark keeps the name it was offered, which the list shows as
  // "Region".
  Press("bookmark/keep");
  EXPECT_TRUE(OpensDialog(None)) << "it was asked once";

  MenuSystem::MoveToPage({s_menu_city_map}, {.flattenStack = true});
  ASSERT_TRUE(OpensMenu(s_menu_city_map));
  OpenPlaces();
  // The new bookmark is on top, and the press that follows takes that row.
  ExpectBookmarks({"Region", "Neighbour", "Old ruin"});
  Press("bookmark_row");
  ASSERT_TRUE(OpensMenu(s_menu_main_map));
  EXPECT_TRUE(Until([] { return OverlaySystem::IsOpen(s_overlay_region_snapshot_view); }));
  EXPECT_TRUE(Map().BookmarkPreview());
  EXPECT_FALSE(OverlaySystem::IsOpen(s_overlay_main_menu_bar));

  // Another page hides the overlay but does not end the preview, which must be there again on the
  // way back.
  MenuSystem::MoveToPage({s_menu_vip});
  ASSERT_TRUE(OpensMenu(s_menu_vip));
  EXPECT_FALSE(OverlaySystem::IsOpen(s_overlay_region_snapshot_view));
  Press("back");
  ASSERT_TRUE(OpensMenu(s_menu_main_map));
  EXPECT_TRUE(Map().BookmarkPreview());
  // Closing leads to the list from which the preview was opened, not to the ordinary map.
  Press("way_back/close");
  ASSERT_TRUE(OpensMenu(s_menu_bookmark_page));
  EXPECT_FALSE(OverlaySystem::IsOpen(s_overlay_region_snapshot_view));
  // Opened in the usual way, the map has its menu bar and its selection back, so nothing of the
  // preview lingers.
  OpenMap();
  EXPECT_TRUE(OverlaySystem::IsOpen(s_overlay_main_menu_bar));
  TapCell(42, 25);
  EXPECT_TRUE(Map().selection->Selected()) << "taps work again";

  // A snapshot that fails must not leave the button locked, nor ask for a name.
  world.game.Refuse<Server::SnapshotRegion>();
  Press("keep_view");
  ASSERT_TRUE(OpensDialog(s_dialog_general_info)) << "it says so";
  Press("ok");
  EXPECT_TRUE(Until([] { return bool(Usable("keep_view")); })) << "it can be tried again";
}

}  // namespace
