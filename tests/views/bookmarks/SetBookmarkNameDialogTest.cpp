/*
 * Names a place by touch in a running session, keeps it as a bookmark and then shares it. The
 * second half needs the first, because it opens the dialog for a place that is already kept.
 */
#include "views/bookmarks/SetBookmarkNameDialog.h"

#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "model/map/ChatFacts.h"
#include "protocol/Bookmarks.h"
#include "protocol/Chat.h"
#include "session/SessionTest.h"

namespace {

class SetBookmarkNameDialogTest : public SessionTest {
 protected:
  void Open() {
    BookmarkState::Instance->PromptAddBookmark(New<BookmarkDataTypeLocation>(4, 5), "Bay");
    ASSERT_TRUE(Until([] {
      return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_set_bookmark_name;
    }));
    Frames(20, 0.05);
  }
};

TEST_F(SetBookmarkNameDialogTest, APlaceIsNamedAndKeptOnceAndCanBeShared) {
  Start();
  ASSERT_TRUE(EntersGame());
  ASSERT_TRUE(EntersChat());
  Open();
  The<InputField>("bookmark/field").text = "";
  EXPECT_FALSE(UsableWidget("bookmark/keep"));
  The<InputField>("bookmark/field").text = "Bay";
  TapOnceThere("bookmark/field");
  // The key is added to the text in the field, so "Bay" is kept as "Bays".
  Type("s");
  const std::size_t before = BookmarkState::Instance->Bookmarks.size();
  TapOnceThere("bookmark/keep");
  EXPECT_TRUE(Until([&] { return BookmarkState::Instance->Bookmarks.size() == before + 1; }));
  EXPECT_EQ(BookmarkState::Instance->GetBookmark("n1")->bookmarkName, "Bays");

  std::string shared;
  // This handler takes the place of the chat and records the name. Its true reports success, after
  // which the dialog is expected to close.
  ChatFacts::Share = {kNoOwner, [&](const Chat::ChatBookmark& bookmark, const std::string&) {
                        shared = bookmark.name.value_or("");
                        return true;
                      }};
  Open();
  // The same place cannot be kept twice, yet sharing it must remain possible.
  EXPECT_FALSE(The<SetBookmarkNameDialog>("bookmark").CanBookmark);
  TapOnceThere("bookmark/share");
  EXPECT_EQ(shared, "Bay");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
}

}  // namespace
