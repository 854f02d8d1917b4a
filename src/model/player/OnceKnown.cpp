/*
 * Runs what was held back until the player was known, in the order of its coming.
 */
#include "model/player/OnceKnown.h"

#include "engine/platform/Log.h"

Global<std::vector<Callback<void()>>> OnceKnown::waiting_;

void OnceKnown::TellWhatWaits() {
  // Moved out first, so that a callback can't change the list under the loop.
  const std::vector<Callback<void()>> told = std::move(waiting_);
  Drop();
  for (const Callback<void()>& hear : told) {
    Guarded([] { return "What came before the player"; }, [&] { hear(); });
  }
}
