/*
 * Fills a page with the player's kept bookmarks and lets a drop-down box narrow them to one type.
 * Showing the page or an update of the bookmarks takes a fresh copy, from which both the list and
 * the offered types are made. Choosing a type only filters that copy again, so the box isn't
 * rebuilt while one of its own entries is being handled.
 */
#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/BookmarkTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/map/BookmarkPageParameters.h"
#include "model/map/BookmarkState.h"
#include "net/PlayerOrder.h"
#include "texts/StringTable.h"
#include "ui/lists/DropDownBox.h"
#include "ui/pages/GuiPageContent.h"
#include "views/bookmarks/BookmarkEntryView.h"

namespace {

/// Bookmarks that can be shared in a chat room, where there is one.
class ShareableBookmarkListView : public DynamicListView<BookmarkEntryView> {
 public:
  std::string chatRoomId;

 protected:
  void ProcessView(BookmarkEntryView& view, int) override { view.SetShareTarget(chatRoomId); }
};
MEMBERS(ShareableBookmarkListView)

/// The player's bookmarks, the newest first: all of them, or those of one type.
class BookmarkPage : public GuiPageContent {
 public:
  Handle<ShareableBookmarkListView> list;
  Handle<DropDownBox> dropDownBox;  ///< offers the types that the player has

 protected:
  void OnEnable() override {
    ListenWhileOpen(BookmarkState::BookmarksUpdated, &BookmarkPage::RepopulateContent);
    ListenWhileOpen(PlayerOrder::Changed, [this] {
      // Other changes of orders leave the page alone: it is filled again only when the kept
      // bookmarks differ from the copy on show.
      if (Kept() != bookmarks_) RepopulateContent();
    });
  }
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<BookmarkPageParameters>();
    // This has to come before the list is filled, since ProcessView hands the id on to the views.
    if (opened) list->chatRoomId = opened->ChatRoomId;
    RepopulateContent();
  }

 private:
  /// Without those that the player has deleted.
  static std::vector<BookmarkData> Kept() {
    std::vector<BookmarkData> kept;
    for (const auto& [id, bookmark] : BookmarkState::Instance->Bookmarks) {
      if (!BookmarkState::Instance->IsBeingRemoved(id)) kept.push_back(bookmark);
    }
    // Gives the newest first only as long as Bookmarks is walked from the oldest.
    std::ranges::reverse(kept);
    return kept;
  }

  void RepopulateContent() {
    bookmarks_ = Kept();
    // When the last bookmark of the chosen type is gone, the page falls back to all. Otherwise the
    // list would be empty and no entry of the box would match the filter.
    if (std::ranges::count(bookmarks_, filter_, &BookmarkData::type) == 0) filter_ = {};
    ShowList();
    OfferTypes();
  }

  void ShowList() {
    std::vector<BookmarkData> shown = bookmarks_;
    std::erase_if(shown, [this](const BookmarkData& bookmark) {
      return filter_ != BookmarkTypes() && filter_ != bookmark.type;
    });
    list->SetItems(shown);
  }

  /// In the same order for everybody.
  void OfferTypes() {
    std::vector<BookmarkTypes> types;
    for (const BookmarkData& bookmark : bookmarks_) types.push_back(bookmark.type);
    // Sorting also brings equal types together, which unique needs: 3, 1, 3 becomes 1, 3, 3 and
    // then 1, 3.
    std::ranges::sort(types, {}, [](BookmarkTypes type) { return std::uint32_t(type); });
    types.erase(std::ranges::unique(types).begin(), types.end());

    dropDownBox->ClearEntries();
    Offer({}, StringTable::GetString(Strings::MENU_ALL));
    for (const BookmarkTypes type : types) {
      const auto kind = GameDefinitions::BookmarkTypesDefinitions[type];
      const std::string name =
          kind ? definitions::GetString(kind->Labels, LabelTypes::Description) : "";
      // Bookmarks of a type without a name can still be found under the entry for all.
      if (!name.empty()) Offer(type, name);
    }
  }
  void Offer(BookmarkTypes type, const std::string& name) {
    const auto choose = [this, type] {
      filter_ = type;
      ShowList();
    };
    const int entry = dropDownBox->AddEntry(name, {this, choose});
    // The entries are new after each rebuild, so the one that fits the current filter is selected
    // again.
    if (type == filter_) dropDownBox->SelectEntry(entry);
  }

  std::vector<BookmarkData> bookmarks_;  // of all types
  BookmarkTypes filter_{};               // 0: all
};
MEMBERS(BookmarkPage, list, dropDownBox)

}  // namespace
