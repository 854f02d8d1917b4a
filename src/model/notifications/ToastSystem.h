#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "definitions/ResourceAmount.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"
#include "model/map/BookmarkData.h"
#include "texts/OptionallyLocalisedString.h"

enum class NotificationTypes : std::int32_t;
namespace Server {
struct Toast;
}

/// News for the player, which come and go by themselves.
struct ToastMessage {
  NotificationTypes Type{};
  OptionallyLocalisedString Title, Message;
  std::vector<ResourceAmount> Resources;  // that he got
  std::optional<BookmarkData> LinkedBookmark;
  /// As long as this is set, or until it is cancelled. Others wait.
  bool StayOnscreen = false;
  /// It is on its way out: a block doesn't bring it back.
  bool WasSeen = false;

  static ToastMessage Of(const Server::Toast& record);

  /// As its type says; large without a definition.
  bool IsSmall() const;
  std::vector<ResourceAmount> ResourcesWithoutPower() const;
  int PowerAmount() const;
};

/// The news that wait to be shown, one after the other in the order of their coming.
class ToastSystem {
 public:
  /// Answers with the toast for those who let it stay and have it go later.
  static Ref<ToastMessage> QueueToast(ToastMessage toast);
  /// Also takes away the one that shows.
  static void ClearToastQueue();
  /// While they are blocked, news wait. The one that shows goes and comes back later.
  static void BlockToastTriggering(bool block);
  static bool CanToastsBeShown();

  /// For what shows them: the next one, or nothing. It counts as shown until Finished().
  static Ref<ToastMessage> ProcessToastQueue();
  static void Finished();
  /// The one that shows has to go; whether it comes back.
  static Global<Event<bool>> Cancelled;
};
