/*
 * Queues events under a mutex and counts their bytes; Push and Take test the same count, so both
 * sides agree on whether the reader pauses.
 */
#include "net/websocket/SocketEvents.h"

#include <utility>

bool SocketEvents::Push(SocketEvent event) {
  std::lock_guard lock(mutex_);
  waiting_ += sizeof event + event.payload.size();
  events_.push_back(std::move(event));
  return waiting_ < kMostWaiting;
}

bool SocketEvents::Take(std::vector<SocketEvent>& taken) {
  taken.clear();
  std::lock_guard lock(mutex_);
  taken.swap(events_);
  return std::exchange(waiting_, 0) >= kMostWaiting;
}
