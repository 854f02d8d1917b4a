#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/BookmarkTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/map/BookmarkPageParameters.h"
#include "model/map/BookmarkState.h"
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
  }
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<BookmarkPageParameters>();
    if (opened) list->chatRoomId = opened->ChatRoomId;
    RepopulateContent();
  }

 private:
  void RepopulateContent() {
    ShowList();
    OfferTypes();
  }

  void ShowList() {
    std::vector<BookmarkData> shown;
    for (const auto& [id, bookmark] : BookmarkState::Instance->Bookmarks) {
      if (filter_ == BookmarkTypes() || filter_ == bookmark.type) shown.push_back(bookmark);
    }
    std::ranges::reverse(shown);
    list->SetItems(shown);
  }

  /// In the same order for everybody. The one in force stays, also without bookmarks.
  void OfferTypes() {
    std::vector<BookmarkTypes> types{filter_};
    for (const auto& [id, bookmark] : BookmarkState::Instance->Bookmarks) {
      types.push_back(bookmark.type);
    }
    std::ranges::sort(types, {}, [](BookmarkTypes type) { return std::uint32_t(type); });
    types.erase(std::ranges::unique(types).begin(), types.end());

    dropDownBox->ClearEntries();
    Offer({}, StringTable::GetString(Strings::MENU_ALL));
    for (const BookmarkTypes type : types) {
      const auto kind = GameDefinitions::BookmarkTypesDefinitions[type];
      const std::string name =
          kind ? definitions::GetString(kind->Labels, LabelTypes::Description) : "";
      if (!name.empty()) Offer(type, name);
    }
  }
  void Offer(BookmarkTypes type, const std::string& name) {
    const auto choose = [this, type] {
      filter_ = type;
      ShowList();
    };
    const int entry = dropDownBox->AddEntry(name, {this, choose});
    if (type == filter_) dropDownBox->SelectEntry(entry);
  }

  BookmarkTypes filter_{};  // 0: all
};
MEMBERS(BookmarkPage, list, dropDownBox)

}  // namespace
