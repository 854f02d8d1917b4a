/*
 * Fills a list entry from one bookmark and carries out what its buttons ask for. Refresh copies
 * the item into the bound fields, and the request methods act on that same item, doing nothing
 * while it has no type. Renaming and deleting go through a dialog first, and BookmarkState does
 * the deleting and sharing.
 */
#include "views/bookmarks/BookmarkEntryView.h"

#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/assets/Sprite.h"
#include "enums/BookmarkTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/map/BookmarkState.h"
#include "model/map/RenameBookmarkDialogParameters.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "views/alliance/OpenAllianceTradeMenu.h"

MEMBERS(BookmarkEntryView, _onSelect, Data, BookmarkName, BookmarkType, BookmarkHasLocation,
        BookmarkLocation, ChatRoomId, OnSelect, RequestViewBookmark, RequestRenameBookmark,
        RequestDeleteBookmark, ShareBookmark)

void BookmarkEntryView::Refresh() {
  ItemView::Refresh();
  ValidItemSet = IsSet();
  Data = Item().data;
  BookmarkName = Item().bookmarkName;
  BookmarkType = Item().type;
  const auto kind = GameDefinitions::BookmarkTypesDefinitions[Item().type];
  // A type without a definition gets empty maps instead of a null dereference.
  PopulateLabels(kind ? kind->Labels : LabelMap());
  PopulateImages(kind ? kind->Images : ImageMap());
  BookmarkHasLocation = Item().type == BookmarkTypes::MapTileLink;
  // For other types BookmarkLocation keeps its last value, so it only means something while
  // BookmarkHasLocation is true.
  if (!BookmarkHasLocation) return;
  const auto place =
      RefCast<BookmarkDataTypeLocation>(BookmarkDataType::FromJSONData(Item().type, Item().data));
  if (place) BookmarkLocation = Vector2{float(place->location.x), float(place->location.y)};
}

void BookmarkEntryView::RequestViewBookmark() {
  if (IsSet()) View(Item());
}

void BookmarkEntryView::View(const BookmarkData& bookmark) {
  const BookmarkData shown = bookmark;  // the dialog may take the view with it
  DialogSystem::CloseAllPages();
  // A donate link opens the trading page directly; its data is not parsed.
  if (shown.type == BookmarkTypes::PlayerDonateLink) {
    return OpenAllianceTradeMenu::AttemptOpenTradingPage();
  }
  const Ref<BookmarkDataType> target = BookmarkDataType::FromJSONData(shown.type, shown.data);
  if (target) target->ViewBookmark();
}

void BookmarkEntryView::RequestRenameBookmark() {
  if (!IsSet() || !DialogSystem::Empty()) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_rename_bookmark,
                          RenameBookmarkDialogParameters{Item().bookmarkId, Item().bookmarkName}});
}

void BookmarkEntryView::RequestDeleteBookmark() {
  if (!IsSet()) return;
  // Captures the id by value, so the answer deletes the bookmark asked about even if this entry
  // has been given another item meanwhile.
  const auto remove = [id = Item().bookmarkId] { BookmarkState::Instance->RemoveBookmark(id); };
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::MENU_DELETE_BOOKMARK,
       .infoText = {Strings::BOOKMARK_CONFIRM_DELETE, {Item().bookmarkName}},
       .okAction = {kNoOwner, remove},
       .okText = Strings::BUTTON_DELETE,
       .cancelText = Strings::BUTTON_LATER});
}

void BookmarkEntryView::ShareBookmark() {
  if (!IsSet() || ChatRoomId->empty()) return;
  const BookmarkData& item = Item();
  const bool isSent =
      BookmarkState::Instance->ShareBookmark(item.bookmarkName, item.data, item.type, ChatRoomId);
  // Stays open when nothing was sent, so that the player can try again.
  if (isSent) DialogSystem::CloseCurrentPage();
}
