/*
 * Converts between DateTime and the server's milliseconds by adding or subtracting Epoch.
 */
#include "core/TimeUtils.h"

DateTime TimeUtils::FromUnixTime(std::int64_t milliseconds) {
  return Epoch + TimeSpan::FromMilliseconds(double(milliseconds));
}

std::int64_t TimeUtils::ToUnixTime(DateTime time) {
  return RoundToInt<std::int64_t>((time - Epoch).TotalMilliseconds());
}
