/*
 * Keeps the player's bookmarks as the server reports them, and sends it what the player wants
 * done. Adding, renaming and removing change nothing here at once: the list follows when
 * OnUpdateBookmarkState gets the server's update, and BookmarksUpdated is raised after that. For
 * snapshots, Ask sends the request and passes the acknowledgement on, while the content of squads,
 * cards, regions and equipment comes as a message of its own, which one of the Show methods opens.
 * These methods don't compare it with what was requested.
 */
#include "model/map/BookmarkState.h"

#include "engine/objects/Members.h"
#include "enums/BookmarkTypes.h"
#include "enums/CardTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/NotificationTypes.h"
#include "enums/Strings.h"
#include "model/cards/CardDetailDialogParameters.h"
#include "model/cards/Commander.h"
#include "model/cards/Monster.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/Equipment.h"
#include "model/map/ChatFacts.h"
#include "model/map/MapFacts.h"
#include "model/notifications/ToastSystem.h"
#include "model/squads/Squad.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/Bookmarks.h"
#include "protocol/Chat.h"
#include "protocol/Snapshots.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(BookmarkState)

Global<Event<>> BookmarkState::BookmarksUpdated;

namespace {

// Compares whole texts, not what they mean, so the same place written with other spacing counts as
// another target. The type has to match too, because a battle log and a squad with equal hashes
// have equal texts.
bool LeadsThere(const Dictionary<std::string, BookmarkData>& bookmarks, BookmarkTypes type,
                const std::string& data) {
  return std::ranges::any_of(bookmarks, [&](const auto& entry) {
    return entry.value.type == type && entry.value.data == data;
  });
}

// Names a removal by its request and bookmark id. RemoveBookmark and IsBeingRemoved both build it
// here, so they mean the same order.
PlayerOrder Removal(const std::string& bookmarkId) {
  return PlayerOrder::Of<Server::RequestRemoveBookmark>(bookmarkId);
}

/// The player has pressed a button, and sees nothing until the answer.
void Ask(Packet request, const AckHandler& acknowledged = {}) {
  // The handler is captured by value because the caller's may be gone when the answer comes. It
  // runs before the refusal message.
  GameServer4X::Send(std::move(request), {kNoOwner, [acknowledged](int messageId, int status) {
                                            acknowledged(messageId, status);
                                            RefusalMessage::ShowIfRefused(status);
                                          }});
}

}  // namespace

void BookmarkState::OnEnable() {
  Listen(GameServer4X::_onUpdateBookmarkState, &BookmarkState::OnUpdateBookmarkState);
  // The contents of four kinds of snapshot arrive here. Battle logs aren't among them, so
  // RequestBattleLogSnapshot has no matching Show method in this class.
  Listen(GameServer4X::_onRequestSquadSnapshotResult, &BookmarkState::ShowSquad);
  Listen(GameServer4X::_onRequestCardSnapshotResult, &BookmarkState::ShowCard);
  Listen(GameServer4X::_onRequestRegionSnapshotResult, &BookmarkState::ShowRegion);
  Listen(GameServer4X::_onRequestEquipmentSnapshotResult, &BookmarkState::ShowEquipment);
}

void BookmarkState::OnUpdateBookmarkState(const Server::UpdateBookmarkState& update) {
  // An update holds just the changes: a bookmark that it doesn't mention stays. Removals come
  // second, so an id in both lists ends up removed.
  for (const Server::Bookmark& record : update.bookmarks) {
    Bookmarks[record.bookmarkId.value_or("")] = BookmarkData::Of(record);
  }
  for (const std::string& id : update.removedBookmarks) Bookmarks.Remove(id);
  // A copy has no gaps, which the next new one would fill: it belongs at the end.
  if (!update.removedBookmarks.empty()) Bookmarks = Dictionary(Bookmarks);
  // Raised once, after the whole update, so listeners find the finished list.
  BookmarksUpdated();
}

bool BookmarkState::IsBeingRemoved(const std::string& bookmarkId) const {
  return Removal(bookmarkId).IsOpen();
}

bool BookmarkState::HasBookmark(const BookmarkDataType& target) const {
  return LeadsThere(Bookmarks, target.type, target.jsonData);
}

void BookmarkState::PromptAddBookmark(const Ref<BookmarkDataType>& target,
                                      const std::string& proposedName) {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_set_bookmark_name,
                          SetBookmarkNameDialogParameters{target, proposedName}});
}

void BookmarkState::AddBookmark(const BookmarkDataType& target, const std::string& name) {
  // The list is left alone until the server's update. Type and data are copied into the condition,
  // as target is a reference that may not last until the answer; the condition asks whether the
  // bookmark is in the list by then.
  GameServer4X::Send(
      Server::RequestAddBookmark{
          .type = target.type, .bookmarkName = name, .data = target.jsonData},
      RefusalMessage::Unless({this, [this, type = target.type, data = target.jsonData] {
                                return LeadsThere(Bookmarks, type, data);
                              }}));
}
void BookmarkState::SetBookmarkName(const std::string& bookmarkId, const std::string& name) {
  GameServer4X::Send(Server::SetBookmarkName{.bookmarkId = bookmarkId, .bookmarkName = name},
                     RefusalMessage::Unless({this, [this, bookmarkId, name] {
                                               // Looked up when the condition runs, because the
                                               // bookmark may have been removed in the meantime and
                                               // a pointer kept from before could be stale.
                                               const BookmarkData* bookmark =
                                                   GetBookmark(bookmarkId);
                                               return bookmark && bookmark->bookmarkName == name;
                                             }}));
}
void BookmarkState::RemoveBookmark(const std::string& bookmarkId) {
  // A second call while the first removal is unanswered sends nothing. It relies on the order that
  // UntilAnswered ties to the request below.
  if (IsBeingRemoved(bookmarkId)) return;
  GameServer4X::Send(
      Server::RequestRemoveBookmark{.bookmarkId = bookmarkId},
      Removal(bookmarkId).UntilAnswered(RefusalMessage::Unless({this, [this, bookmarkId] {
                                                                  return !GetBookmark(bookmarkId);
                                                                }})));
}
bool BookmarkState::ShareBookmark(const std::string& name, const std::string& jsonData,
                                  BookmarkTypes type, const std::string& chatRoomId) {
  // The bookmark needn't be in the list, as name, type and text are enough. The toast is queued
  // after the chat has accepted it, so a failure doesn't announce a success.
  if (!ChatFacts::Share({.name = name, .data = jsonData, .dataType = type}, chatRoomId)) {
    return false;
  }
  ToastSystem::QueueToast({.Type = NotificationTypes::BookmarkShared,
                           .Title = Strings::TOAST_BOOKMARK_SHARED,
                           .Message = Strings::TOAST_BOOKMARK_SHARED_MESSAGE});
  return true;
}

void BookmarkState::SnapshotBattleLog(const std::string& reportId, const std::string& logHash,
                                      const AckHandler& acknowledged) {
  // Without a report no request is sent and acknowledged isn't called either, so a caller must not
  // wait for it in that case.
  if (reportId.empty()) return;
  Ask(Server::SnapshotBattleLog{.reportId = reportId, .battleLogHash = logHash}, acknowledged);
}
void BookmarkState::SnapshotCard(const std::string& cardId, const AckHandler& acknowledged) {
  Ask(Server::SnapshotCard{.cardId = cardId}, acknowledged);
}
void BookmarkState::SnapshotSquad(const std::string& squadId) {
  Ask(Server::SnapshotSquad{.squadId = squadId});
}
void BookmarkState::SnapshotRegion(int xMin, int yMin, int xMax, int yMax,
                                   const AckHandler& acknowledged) {
  Ask(Server::SnapshotRegion{.xMin = xMin, .yMin = yMin, .xMax = xMax, .yMax = yMax}, acknowledged);
}
void BookmarkState::SnapshotEquipment(const std::string& equipmentId) {
  Ask(Server::SnapshotEquipment{.equipmentId = equipmentId});
}

void BookmarkState::RequestBattleLogSnapshot(const std::string& snapshotHash) {
  Ask(Server::RequestBattleLogSnapshot{.snapshotHash = snapshotHash});
}
void BookmarkState::RequestCardSnapshot(const std::string& snapshotHash, CardTypes cardType) {
  Ask(Server::RequestCardSnapshot{.snapshotHash = snapshotHash, .cardType = cardType});
}
void BookmarkState::RequestSquadSnapshot(const std::string& snapshotHash) {
  Ask(Server::RequestSquadSnapshot{.snapshotHash = snapshotHash});
}
void BookmarkState::RequestRegionSnapshot(const std::string& snapshotHash) {
  Ask(Server::RequestRegionSnapshot{.snapshotHash = snapshotHash});
}
void BookmarkState::RequestEquipmentSnapshot(const std::string& snapshotHash) {
  Ask(Server::RequestEquipmentSnapshot{.snapshotHash = snapshotHash});
}

void BookmarkState::ShowSquad(const Server::RequestSquadSnapshotResult& snapshot) {
  if (snapshot.battleSquad) Squad::ShowSquadOverview(New<Squad>(*snapshot.battleSquad));
}

void BookmarkState::ShowCard(const Server::RequestCardSnapshotResult& snapshot) {
  if (!snapshot.battleCard) return;
  Ref<Card> card;
  // The type is taken from the answer. Whatever is no commander is shown as a Monster.
  if (snapshot.cardType == CardTypes::Commander) {
    card = New<Commander>(*snapshot.battleCard, "");
  } else {
    card = New<Monster>(*snapshot.battleCard, "", true);
  }
  CardDetailDialogParameters{.Card = card, .IsEditable = false}.Show();
}

void BookmarkState::ShowEquipment(const Server::RequestEquipmentSnapshotResult& snapshot) {
  if (!snapshot.heroEquipment) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_crafting_equipment_recipe_info,
                          CraftingEquipmentRecipeInfoDialogParameters{
                              .Bookmark = New<Equipment>(*snapshot.heroEquipment)}});
}

void BookmarkState::ShowRegion(const Server::RequestRegionSnapshotResult& snapshot) {
  if (!snapshot.mapRegion) return;
  // Closing has to come before the move: afterwards it would close the page with the snapshot as
  // well.
  if (MapFacts::IsOpen()) MenuSystem::CloseAllPages();
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_main_map, MapViewPageParameters::OfSnapshot(*snapshot.mapRegion)});
}
