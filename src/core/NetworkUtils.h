#pragma once

#include "engine/values/Task.h"

namespace NetworkUtils {

/// Whether the game's servers can be reached as far as the device goes. Those that run on it need
/// no network.
bool NetworkAvailable();

/// Waits until there is a network. Looks once a second, for the first time after a second.
inline Task PollForConnection() {
  do {
    co_await Seconds(1);
  } while (!NetworkAvailable());
}

}  // namespace NetworkUtils
