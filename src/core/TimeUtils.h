#pragma once

#include "engine/language/DateTime.h"

/// The server counts time in milliseconds since the start of 1970, UTC.
namespace TimeUtils {

inline constexpr DateTime Epoch{719'162 * TimeSpan::kDay, DateTime::Kind::Utc};

DateTime FromUnixTime(std::int64_t milliseconds);
std::int64_t ToUnixTime(DateTime time);

/// Whether the server's clock is at `start` or later, and before `end`.
bool IsActiveOnServer(DateTime start, DateTime end);
bool IsActiveOnServer(std::int64_t start, std::int64_t end);

}  // namespace TimeUtils
