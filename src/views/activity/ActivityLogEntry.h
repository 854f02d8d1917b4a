#pragma once

#include "model/notifications/ToastSystem.h"

namespace Server {
struct ToastRecord;
}

/// News that the player has had, as the log keeps them.
struct ActivityLogEntry {
  std::int64_t timestamp = 0;  // in milliseconds since 1970
  ToastMessage toast;          // only with what he gained

  static Ref<ActivityLogEntry> Of(const Server::ToastRecord& record);
};
