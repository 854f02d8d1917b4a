#pragma once

#include <string>

#include "engine/language/TimeSpan.h"

/// How every screen writes a length of time, in the player's language.
namespace TimeFormatting {

struct DurationStyle {
  bool dynamic = false;              // as a clock that runs: "1d 05:03:09", "04:07"
  bool largestUnitOnly = false;      // of a clock only the days, and nothing below one
  bool includeLeadingZeros = false;  // a clock's hours also where there are none
  bool useLongStrings = false;       // "5 minutes"
};

/// The largest unit, and the next one where it is not 0: "1h 30m".
std::string LocaliseDuration(TimeSpan duration, const DurationStyle& style = {});

}  // namespace TimeFormatting
