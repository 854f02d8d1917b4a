/*
 * Builds a log entry from a server record, whose toast may be missing.
 */
#include "views/activity/ActivityLogEntry.h"

#include "protocol/Toasts.h"

Ref<ActivityLogEntry> ActivityLogEntry::Of(const Server::ToastRecord& record) {
  const Ref<ActivityLogEntry> entry = New<ActivityLogEntry>();
  entry->timestamp = record.timestamp;
  if (record.toast) entry->toast = ToastMessage::Of(*record.toast);
  // Keeps gains only: amounts of -5, 0 and 10 leave just the 10.
  std::erase_if(entry->toast.Resources, [](const ResourceAmount& one) { return one.Amount < 1; });
  return entry;
}
