#pragma once

#include "engine/platform/Device.h"
#include "engine/values/Task.h"

namespace NetworkUtils {

inline bool NetworkAvailable() { return Device::Network() != Reachability::None; }

/// Waits until there is a network. Looks once a second, for the first time after a second.
inline Task PollForConnection() {
  do {
    co_await Seconds(1);
  } while (!NetworkAvailable());
}

}  // namespace NetworkUtils
