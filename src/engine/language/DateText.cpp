/*
 * Writes dates and time spans as text and reads dates back. ToText turns a one-letter pattern into
 * a whole one, cuts it into runs of equal letters and has Field write each run, while quoted parts
 * are copied. ParseDate goes its own way: it takes each character of the text by its position in
 * the pattern and leaves the check of the values to DateTime::Of.
 */
#include <algorithm>
#include <cstdlib>

#include "engine/language/DateTime.h"
#include "engine/language/FormatError.h"
#include "engine/language/Notation.h"
#include "engine/language/NumberText.h"

namespace {

constexpr std::string_view kDays[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                      "Thursday", "Friday", "Saturday"};
constexpr std::string_view kMonths[] = {"January",   "February", "March",    "April",
                                        "May",       "June",     "July",     "August",
                                        "September", "October",  "November", "December"};

/// A pattern of a single letter stands for a whole one.
std::string_view Expand(std::string_view pattern) {
  if (pattern.empty()) return "MM/dd/yyyy HH:mm:ss";
  // "d" alone is a whole date, but "dd" is the day in two digits.
  if (pattern.size() > 1) return pattern;
  switch (pattern[0]) {
    case 'd':
      return "MM/dd/yyyy";
    case 'D':
      return "dddd, dd MMMM yyyy";
    case 't':
      return "HH:mm";
    case 'T':
      return "HH:mm:ss";
    case 'g':
      return "MM/dd/yyyy HH:mm";
    case 'G':
      return "MM/dd/yyyy HH:mm:ss";
    case 'o':
    case 'O':
      return "yyyy-MM-ddTHH:mm:ss.fffffffK";
  }
  // Letters that Field knows, such as "H" or "y", also end here when they stand alone.
  throw FormatError("No date pattern: " + std::string(pattern));
}

std::string Padded(std::int64_t number, std::size_t digits) {
  // The digits are a minimum: 7 with two becomes "07", while a longer number keeps all its digits.
  return ToText(number, "D" + std::to_string(std::min<std::size_t>(digits, 9)));
}

/// The difference to UTC: "+1", "+01" or "+01:00".
std::string Offset(DateTime time, std::size_t size) {
  DateTime utc = time.kind == DateTime::Kind::Utc ? time : time.ToUniversalTime();
  TimeSpan offset = time - utc;
  // The sign is taken from the whole difference, since half an hour behind UTC has 0 hours and
  // would lose it: "-00:30".
  std::string text = offset.ticks < 0 ? "-" : "+";
  text += Padded(std::abs(offset.Hours()), std::min<std::size_t>(size, 2));
  return size < 3 ? text : text + ":" + Padded(std::abs(offset.Minutes()), 2);
}

std::string Name(std::string_view name, std::size_t size) {
  return std::string(size == 3 ? name.substr(0, 3) : name);
}

std::string MonthName(int month, std::size_t size) {
  const std::vector<std::string>& ofPlayer = Notation::ofPlayer.months;
  // The player's own names serve only the short form, "MMM"; the full name is English. Here month
  // counts from 0.
  return size == 3 && !ofPlayer.empty() ? ofPlayer.at(std::size_t(month))
                                        : Name(kMonths[month], size);
}

/// What a letter that stands `size` times in a row says of a time.
std::string Field(DateTime time, char letter, std::size_t size) {
  TimeSpan clock = time.TimeOfDay();
  switch (letter) {
    case 'd':
      return size < 3 ? Padded(time.Day(), size) : Name(kDays[time.DayOfWeek()], size);
    case 'M':
      return size < 3 ? Padded(time.Month(), size) : MonthName(time.Month() - 1, size);
    case 'y':
      // 2005 gives "05" for "yy" and "2005" for "yyyy".
      return Padded(size < 3 ? time.Year() % 100 : time.Year(), size);
    case 'H':
      return Padded(clock.Hours(), std::min<std::size_t>(size, 2));
    case 'h':
      // Hour 0 gives 11 % 12 + 1 = 12, hour 12 gives 23 % 12 + 1 = 12 and hour 13 gives 24 % 12 +
      // 1 = 1.
      return Padded((clock.Hours() + 11) % 12 + 1, std::min<std::size_t>(size, 2));
    case 'm':
      return Padded(clock.Minutes(), std::min<std::size_t>(size, 2));
    case 's':
      return Padded(clock.Seconds(), std::min<std::size_t>(size, 2));
    case 'f':
      // Cut off, not rounded: a fraction of 1299999 ticks is "12" for "ff".
      return Padded(clock.ticks % TimeSpan::kSecond, 7).substr(0, size);
    case 't':
      return std::string(clock.Hours() < 12 ? "AM" : "PM").substr(0, size);
    case 'z':
      return Offset(time, size);
    case 'K':
      if (time.kind == DateTime::Kind::Unspecified) return "";
      return time.kind == DateTime::Kind::Utc ? "Z" : Offset(time, 3);
  }
  // Separators and unknown letters are copied as they are.
  return std::string(size, letter);
}

}  // namespace

std::string ToText(DateTime time, std::string_view pattern) {
  pattern = Expand(pattern);
  std::string text;
  while (!pattern.empty()) {
    char letter = pattern[0];
    // When the rest of the pattern is one run, the search finds nothing and the size of the rest
    // is taken.
    std::size_t size = std::min(pattern.find_first_not_of(letter), pattern.size());
    if (letter == '\'' || letter == '"') {  // between quotes every letter stands for itself
      std::size_t end = pattern.find(letter, 1);
      if (end == pattern.npos) throw FormatError("A date pattern with an open quote");
      text += pattern.substr(1, end - 1);
      // Both quotes are skipped: for 'at' the closing one is at 3, so 4 characters go.
      size = end + 1;
    } else {
      text += Field(time, letter, size);
    }
    pattern.remove_prefix(size);
  }
  return text;
}

std::string ToText(TimeSpan span) {
  std::string text = span.ticks < 0 ? "-" : "";
  // One sign leads the text and the parts follow without theirs: minus 90 minutes is "-01:30:00",
  // and a day and two hours are "1.02:00:00".
  if (span.Days()) text += std::to_string(std::abs(span.Days())) + ".";
  text += Padded(std::abs(span.Hours()), 2) + ":" + Padded(std::abs(span.Minutes()), 2) + ":" +
          Padded(std::abs(span.Seconds()), 2);
  std::int64_t fraction = std::abs(span.ticks % TimeSpan::kSecond);
  // A fraction has seven digits, so half a second is ".5000000".
  return fraction ? text + "." + Padded(fraction, 7) : text;
}

std::optional<DateTime> ParseDate(std::string_view text, std::string_view pattern) {
  if (text.size() != pattern.size()) return {};
  // What the pattern doesn't mention keeps these values: "HH:mm" gives a time on the first day of
  // year 1.
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    int* field = pattern[i] == 'y'   ? &year
                 : pattern[i] == 'M' ? &month
                 : pattern[i] == 'd' ? &day
                 : pattern[i] == 'H' ? &hour
                 : pattern[i] == 'm' ? &minute
                 : pattern[i] == 's' ? &second
                                     : nullptr;
    bool digit = text[i] >= '0' && text[i] <= '9';
    // A field takes digits only, so signs and spaces fail; other characters must equal those of
    // the pattern.
    if (field ? !digit : text[i] != pattern[i]) return {};
    if (!field) continue;
    // The first letter of a run clears the default; then "12" builds up as 1 and 1 * 10 + 2.
    if (i == 0 || pattern[i - 1] != pattern[i]) *field = 0;
    *field = *field * 10 + (text[i] - '0');
  }
  try {
    // Digits in the right places can still name no date, such as February 30; the answer is then
    // empty.
    return DateTime::Of(year, month, day, hour, minute, second);
  } catch (const std::out_of_range&) {
    return {};
  }
}
