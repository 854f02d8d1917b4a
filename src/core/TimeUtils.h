#pragma once

#include "engine/language/DateTime.h"

/// The server counts time in milliseconds since the start of 1970, UTC.
namespace TimeUtils {

inline constexpr DateTime Epoch{719'162 * TimeSpan::kDay, DateTime::Kind::Utc};

DateTime FromUnixTime(std::int64_t milliseconds);
std::int64_t ToUnixTime(DateTime time);

}  // namespace TimeUtils
