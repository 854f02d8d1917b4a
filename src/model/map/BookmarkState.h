#pragma once

#include "engine/language/Dictionary.h"
#include "model/ServerStateBase.h"
#include "model/map/BookmarkData.h"
#include "model/map/BookmarkDataType.h"
#include "net/AckHandler.h"

namespace Server {
struct RequestCardSnapshotResult;
struct RequestEquipmentSnapshotResult;
struct RequestRegionSnapshotResult;
struct RequestSquadSnapshotResult;
struct UpdateBookmarkState;
}  // namespace Server

/// For s_dialog_set_bookmark_name.
struct SetBookmarkNameDialogParameters {
  Ref<BookmarkDataType> bookmarkData;
  std::string bookmarkName;  ///< proposed
  bool operator==(const SetBookmarkNameDialogParameters&) const = default;
};

/// The player's bookmarks, which only the server changes, and the snapshots that players make of
/// things to show them to others. What was asked of the server shows once it answers.
class BookmarkState : public ServerStateBase<BookmarkState> {
 public:
  /// By their ids, in the order in which they were made; only this state changes them.
  Dictionary<std::string, BookmarkData> Bookmarks;
  static Global<Event<>> BookmarksUpdated;

  /// Null for an unknown id.
  const BookmarkData* GetBookmark(std::string_view bookmarkId) const {
    return Bookmarks.Find(bookmarkId);
  }
  bool HasBookmark(const BookmarkDataType& target) const;
  /// Until the server has answered, see PlayerOrder::Changed.
  bool IsBeingRemoved(const std::string& bookmarkId) const;

  /// Lets the player name it, and keep or share it.
  void PromptAddBookmark(const Ref<BookmarkDataType>& target, const std::string& proposedName);
  void AddBookmark(const BookmarkDataType& target, const std::string& name);
  void SetBookmarkName(const std::string& bookmarkId, const std::string& name);
  void RemoveBookmark(const std::string& bookmarkId);
  /// In that room of the chat, or in the one that it shows, and says so; false where that can't be
  /// done.
  bool ShareBookmark(const std::string& name, const std::string& jsonData, BookmarkTypes type,
                     const std::string& chatRoomId = "");

  // The answers go to whoever asked, with the hash for a bookmark. Of a refusal the player is told,
  // here and below.
  void SnapshotBattleLog(const std::string& reportId, const std::string& logHash,
                         const AckHandler& acknowledged = {});
  void SnapshotCard(const std::string& cardId, const AckHandler& acknowledged = {});
  void SnapshotSquad(const std::string& squadId);
  void SnapshotRegion(int xMin, int yMin, int xMax, int yMax, const AckHandler& acknowledged = {});
  void SnapshotEquipment(const std::string& equipmentId);

  // What the hash stands for is shown when it comes, by the feature that knows such things.
  void RequestBattleLogSnapshot(const std::string& snapshotHash);
  void RequestCardSnapshot(const std::string& snapshotHash, CardTypes cardType);
  void RequestSquadSnapshot(const std::string& snapshotHash);
  void RequestRegionSnapshot(const std::string& snapshotHash);
  void RequestEquipmentSnapshot(const std::string& snapshotHash);

 protected:
  void OnEnable() override;
  void ResetState() override { Bookmarks.Clear(); }

 private:
  void OnUpdateBookmarkState(const Server::UpdateBookmarkState& update);
  void ShowSquad(const Server::RequestSquadSnapshotResult& snapshot);
  void ShowCard(const Server::RequestCardSnapshotResult& snapshot);
  void ShowRegion(const Server::RequestRegionSnapshotResult& snapshot);
  void ShowEquipment(const Server::RequestEquipmentSnapshotResult& snapshot);
};
