/*
 * Checks that a bookmark's row acts on the bookmark it was given. Requests from the row open pages
 * in DialogSystem, and the tests read the page on top and its parameters; a deletion reaches the
 * server only through the question's okAction.
 */
#include "views/bookmarks/BookmarkEntryView.h"

#include "enums/BookmarkTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "model/StateTest.h"
#include "model/map/RenameBookmarkDialogParameters.h"
#include "protocol/Bookmarks.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"

namespace {

class BookmarkEntryViewTest : public StateTest {
 protected:
  const BookmarkData friendly{BookmarkTypes::PlayerLink, "k2", "Neighbour", "1",
                              R"({"playerId":"2"})"};
  // The coordinates are quoted strings in the JSON and must still come out as numbers, as
  // Vector2(44, 34).
  const BookmarkData ruin{BookmarkTypes::MapTileLink, "k1", "Ruin", "1", R"({"X":"44", "Y":"34"})"};
  BookmarkEntryView& view = SceneObject::New("bookmark").Add<BookmarkEntryView>();

  // At least one page must be open here, since back() needs an element.
  static GuiPageData Page() { return DialogSystem::GetAllPageDatas().back(); }
};

TEST_F(BookmarkEntryViewTest, LeadsThereInPlaceOfOpenDialogs) {
  view.SetItem(ruin);
  EXPECT_TRUE(view.BookmarkHasLocation);
  EXPECT_EQ(*view.BookmarkLocation, Vector2(44, 34));
  view.SetItem(friendly);
  EXPECT_FALSE(view.BookmarkHasLocation);
  view.RequestRenameBookmark();
  EXPECT_EQ(Page().parameters.As<RenameBookmarkDialogParameters>()->bookmarkName, "Neighbour");
  view.RequestViewBookmark();
  // The rename dialog was still open, so a count of 1 shows that the profile replaced it.
  EXPECT_EQ(DialogSystem::PageCount(), 1);
  EXPECT_EQ(Page().identifier, GuiPageIdentifier::s_dialog_player_profile);

  DialogSystem::CloseAllPages();
  view.SetItem({});
  EXPECT_FALSE(view.ValidItemSet);
  view.RequestViewBookmark();
  view.RequestDeleteBookmark();
  EXPECT_TRUE(DialogSystem::Empty());
}

TEST_F(BookmarkEntryViewTest, DeletesTheOneThatThePlayerWasAskedAbout) {
  view.SetItem(ruin);
  view.RequestDeleteBookmark();
  // The question is copied and the row then moves to another bookmark. The action must keep "k1",
  // the one asked about.
  const GuiPageData question = Page();
  view.SetItem(friendly);
  question.parameters.As<ConfirmationDialogParameters>()->okAction();
  EXPECT_EQ(server.Next<Server::RequestRemoveBookmark>().bookmarkId, "k1");
}

}  // namespace
