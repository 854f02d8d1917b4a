/*
 * Logs the whole milliseconds since the timer was made, with any fraction cut off, not rounded.
 */
#include "diagnostics/debug/PerfTimer.h"

#include "engine/language/Format.h"
#include "engine/platform/Log.h"

void PerfTimer::Checkpoint(std::string_view name) const {
  auto passed = std::int64_t((DateTime::UtcNow() - startTime_).TotalMilliseconds());
  Log::Info(Format("{0}: {1} ms - {2}", timerName_, passed, name));
}
