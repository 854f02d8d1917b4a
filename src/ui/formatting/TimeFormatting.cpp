/*
 * Turns a time span into localised text in one of two forms. LocaliseDuration first raises a
 * negative span to zero, then `dynamic` chooses between a clock and a wording in units. Both forms
 * write days through Unit, which takes its text from the string table.
 */
#include "ui/formatting/TimeFormatting.h"

#include "engine/language/Format.h"
#include "texts/StringTable.h"

namespace {

using TimeFormatting::DurationStyle;

struct Unit {
  Strings brief, one, many;
  int value;

  std::string Text(bool isLong) const {
    const Strings id = !isLong ? brief : value == 1 ? one : many;
    return Format(StringTable::GetString(id), value);
  }
};

Unit DaysOf(TimeSpan duration) {
  return {Strings::TIME_DAYS, Strings::TIME_DAYS_LONG_SINGULAR, Strings::TIME_DAYS_LONG,
          duration.Days()};
}

std::string InUnits(TimeSpan duration, const DurationStyle& style) {
  const Unit units[] = {DaysOf(duration),
                        {Strings::TIME_HOURS, Strings::TIME_HOURS_LONG_SINGULAR,
                         Strings::TIME_HOURS_LONG, duration.Hours()},
                        {Strings::TIME_MINUTES, Strings::TIME_MINUTES_LONG_SINGULAR,
                         Strings::TIME_MINUTES_LONG, duration.Minutes()},
                        {Strings::TIME_SECONDS, Strings::TIME_SECONDS_LONG_SINGULAR,
                         Strings::TIME_SECONDS_LONG, duration.Seconds()}};
  const Unit* largest = std::begin(units);
  // The search stops at the seconds even where they are 0, so an empty span still gives a text,
  // and `largest[1]` is read only after `last` is ruled out.
  const Unit* last = std::end(units) - 1;
  while (largest != last && largest->value < 1) ++largest;

  std::string text = largest->Text(style.useLongStrings);
  // 1 hour and 30 seconds gives only the hour: the minutes are 0, and the seconds don't take their
  // place.
  if (style.largestUnitOnly || largest == last || largest[1].value < 1) return text;
  return text + " " + largest[1].Text(style.useLongStrings);
}

std::string OnClock(TimeSpan duration, const DurationStyle& style) {
  const bool hasDays = duration.Days() > 0;
  std::string text = hasDays ? DaysOf(duration).Text(style.useLongStrings) + " " : "";
  if (style.largestUnitOnly) return text;
  // After days the hours are written even at 0: 1 day and 189 seconds ends in 00:03:09, while 247
  // seconds alone gives 04:07.
  if (hasDays || duration.Hours() > 0 || style.includeLeadingZeros) {
    text += Format("{0:D2}:", duration.Hours());
  }
  return text + Format("{0:D2}:{1:D2}", duration.Minutes(), duration.Seconds());
}

}  // namespace

std::string TimeFormatting::LocaliseDuration(TimeSpan duration, const DurationStyle& style) {
  duration = std::max(duration, TimeSpan());  // a countdown may be over
  return style.dynamic ? OnClock(duration, style) : InUnits(duration, style);
}
