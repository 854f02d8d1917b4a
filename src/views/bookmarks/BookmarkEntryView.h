#pragma once

#include "engine/math/Vector2.h"
#include "engine/objects/SceneEvent.h"
#include "model/map/BookmarkData.h"
#include "ui/lists/DynamicListView.h"

/// A bookmark in a list, in the chat or in news: it leads there, and its owner can rename, delete
/// and share it. One without a type is none.
class BookmarkEntryView : public ItemView<BookmarkData> {
 public:
  SceneEvent<> _onSelect;
  Bindable<std::string> Data, BookmarkName;
  Bindable<BookmarkTypes> BookmarkType;
  Bindable<bool> BookmarkHasLocation;
  Bindable<Vector2> BookmarkLocation;
  Bindable<std::string> ChatRoomId;  ///< where it may be shared; empty for nowhere

  void Refresh() override;
  void SetShareTarget(const std::string& chatRoomId) { ChatRoomId = chatRoomId; }

  /// Leads the player there, out of all dialogs.
  static void View(const BookmarkData& bookmark);

  // What buttons do.
  void OnSelect() { _onSelect(); }
  void RequestViewBookmark();
  void RequestRenameBookmark();
  void RequestDeleteBookmark();
  void ShareBookmark();

 private:
  bool IsSet() const { return Item().type != BookmarkTypes(); }
};
