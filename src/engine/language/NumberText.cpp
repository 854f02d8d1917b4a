/*
 * Writes numbers as text and reads them back. ToText settles flags, NaN and infinities first, then
 * goes to General without a pattern or to WithPattern with one. Apart from hexadecimal, the
 * figures pass through Decimal, a string of digits with a movable point, so rounding and grouping
 * work on digits instead of binary fractions. Only numbers written with a pattern can take on the
 * player's separators; Parse goes by fixed signs, whatever the language.
 */
#include "engine/language/NumberText.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/language/FormatError.h"
#include "engine/language/Notation.h"
#include "engine/language/Trim.h"

Global<Notation> Notation::ofPlayer;

namespace {

struct Separators {
  std::string_view group, decimal;
};
// For texts that must not change with the player's language: those without a pattern and those by
// F.
constexpr Separators kPlain{"", "."};

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

/// 0.ddd... times ten to the power of `point`; no digits for 0, and none of them a closing 0.
struct Decimal {
  bool negative = false;
  std::string digits;
  // Counts from the front of the digits: 1234.5 is "12345" with 4, and 0.05 is "5" with -1.
  int point = 0;

  explicit Decimal(const Number& number);
  void Tidy();
  void Round(int decimals);
  std::string Whole() const;
  char DecimalAt(int place) const;
};

Decimal::Decimal(const Number& number) {
  char text[32];
  if (number.kind == Number::Kind::Float || number.kind == Number::Kind::Double) {
    negative = std::signbit(number.real);
    // As many digits as the type holds reliably, so that 0.1 comes out as 0.1 and not with the
    // binary remainder behind it.
    int precision = number.kind == Number::Kind::Float ? 7 : 15;
    char* end = std::to_chars(text, std::end(text), std::abs(number.real),
                              std::chars_format::scientific, precision - 1)
                    .ptr;
    char* exponent = std::find(text, end, 'e');
    digits.assign(text, exponent);
    // Takes out the point after the first digit: "1.2345e+03" leaves "12345".
    digits.erase(1, 1);
    // from_chars takes a minus but no plus, so a plus is skipped. The power then goes up by one,
    // as the digits here start behind the point: 1.2345e+03 is 0.12345 times ten to the 4.
    std::from_chars(exponent + (exponent[1] == '+' ? 2 : 1), end, point);
    ++point;
  } else {
    negative = number.kind != Number::Kind::Unsigned && number.whole < 0;
    auto magnitude = static_cast<std::uint64_t>(negative ? -number.whole : number.whole);
    digits.assign(text, std::to_chars(text, std::end(text), magnitude).ptr);
    point = static_cast<int>(digits.size());
  }
  Tidy();
}

// Restores the rule that no 0 closes the digits. Zero loses its sign here, so -0.001 rounded to
// two places is written 0.00 without a minus.
void Decimal::Tidy() {
  while (!digits.empty() && digits.back() == '0') digits.pop_back();
  if (digits.empty()) {
    negative = false;
    point = 0;
  }
}

// Rounds halves away from zero. 0.995 to two places keeps "99" and sees a 5; both nines fall away,
// and "1" with the point moved up by one gives 1.00.
void Decimal::Round(int decimals) {
  // How many digits stay. At 0 the first digit may still round up, as 0.05 does to 0.1; below 0 a
  // zero stands before it, so 0.04 to no places simply becomes 0.
  int kept = std::max(point + decimals, -1);
  if (kept >= static_cast<int>(digits.size())) return;
  bool up = kept >= 0 && digits[kept] >= '5';
  digits.resize(std::max(kept, 0));
  if (up) {
    while (!digits.empty() && digits.back() == '9') digits.pop_back();
    if (digits.empty()) {
      digits = "1";
      ++point;
    } else {
      ++digits.back();
    }
  }
  Tidy();
}

/// The digits before the decimal point; empty below 1.
std::string Decimal::Whole() const {
  std::string whole = digits.substr(0, std::max(point, 0));
  // Puts back the closing zeros that Tidy took: 1200 is kept as "12" with the point at 4.
  if (point > 0) whole.resize(point, '0');
  return whole;
}

// Places outside the digits are 0, both those before the first one, as in 0.05, and those behind
// the last.
char Decimal::DecimalAt(int place) const {
  int i = point + place;
  return i >= 0 && i < static_cast<int>(digits.size()) ? digits[i] : '0';
}

std::string Fixed(Decimal value, int decimals, const Separators& separators) {
  value.Round(decimals);
  std::string text = value.Whole();
  if (text.empty()) text = "0";
  // Goes from the back, so the places still to come don't shift: 1234567 gets a separator at 4,
  // then at 1. The minus comes later, or it would count as a digit.
  for (std::size_t i = text.size(); i > 3;) text.insert(i -= 3, separators.group);
  if (value.negative) text.insert(0, "-");
  if (decimals > 0) text += separators.decimal;
  for (int i = 0; i < decimals; ++i) text += value.DecimalAt(i);
  return text;
}

std::string General(const Number& number, const Separators& separators) {
  Decimal value(number);
  int size = static_cast<int>(value.digits.size());
  bool whole = number.kind == Number::Kind::Signed || number.kind == Number::Kind::Unsigned;
  // Whole numbers of 64 bits have at most 20 digits, so they never get an exponent.
  int limit = whole ? 20 : number.kind == Number::Kind::Float ? 7 : 15;
  // 0.0001 has its point at -3 and is written out; 0.00001 has it at -4 and becomes 1E-05.
  if (value.point >= -3 && value.point <= limit) {
    return Fixed(value, std::max(size - value.point, 0), {"", separators.decimal});
  }
  int exponent = value.point - 1;
  // Leaves one digit before the point; the power written behind it makes up for the shift.
  value.point = 1;
  std::string power = std::to_string(std::abs(exponent));
  return Fixed(value, size - 1, {"", separators.decimal}) + (exponent < 0 ? "E-" : "E+") +
         (power.size() < 2 ? "0" : "") + power;
}

std::string Padded(std::string digits, std::size_t least) {
  if (digits.size() < least) digits.insert(0, least - digits.size(), '0');
  return digits;
}

std::string Hexadecimal(const Number& number, std::size_t least, bool upper) {
  auto bits = static_cast<std::uint64_t>(number.whole);
  // Cuts a negative number to the bytes of its own type, so -1 in four bytes gives eight f's.
  // Eight bytes are left out, as a shift by 64 is undefined.
  if (number.size < 8) bits &= (std::uint64_t{1} << 8 * number.size) - 1;
  char text[16];
  std::string digits(text, std::to_chars(text, std::end(text), bits, 16).ptr);
  if (upper) std::transform(digits.begin(), digits.end(), digits.begin(), ::toupper);
  return Padded(digits, least);
}

/// Patterns like 0.00 and #,##0: 0 is a digit, # a digit that is left out where it says nothing.
std::string Picture(const Number& number, std::string_view pattern,
                    const Separators& separators) {
  Decimal value(number);
  // Moving the point by two is a multiplication by 100 without any rounding. Zero has no digits
  // and must keep its point at 0.
  if (pattern.find('%') != pattern.npos && !value.digits.empty()) value.point += 2;

  auto isPlace = [](char c) { return c == '0' || c == '#'; };
  auto point = std::find(pattern.begin(), pattern.end(), '.');
  int places = static_cast<int>(std::count_if(pattern.begin(), point, isPlace));
  int decimals = static_cast<int>(std::count_if(point, pattern.end(), isPlace));
  bool grouped = std::find(pattern.begin(), point, ',') != point;
  value.Round(decimals);

  auto firstZero = std::find(pattern.begin(), point, '0');
  // Fills up with zeros from the first 0 of the pattern on: 5 by "#00" becomes "05".
  std::string whole = Padded(value.Whole(), std::count_if(firstZero, point, isPlace));
  int left = static_cast<int>(whole.size());  // digits still to be written before the point
  int decimal = 0;
  std::string text = value.negative ? "-" : "";
  for (auto c = pattern.begin(); c != pattern.end(); ++c) {
    if (isPlace(*c) && c < point) {
      // Writes the digits that have no place further right, so the first place also takes the
      // surplus: 1234 by "#,##0" has four places and one digit for each, while 12345 writes 12 at
      // the first.
      for (--places; left > places; --left) {
        text += whole[whole.size() - left];
        if (grouped && left > 1 && left % 3 == 1) text += separators.group;
      }
    } else if (isPlace(*c)) {
      // A # is written only while digits remain or a 0 follows in the pattern. Thus 1.5 by "0.##"
      // is 1.5, and 2 is written without a point.
      bool needed = std::find(c, pattern.end(), '0') != pattern.end() ||
                    value.point + decimal < static_cast<int>(value.digits.size());
      if (needed && decimal == 0) text += separators.decimal;
      if (needed) text += value.DecimalAt(decimal);
      ++decimal;
    } else if (*c != ',' && c != point) {
      text += *c;
    }
  }
  return text;
}

std::string WithPattern(const Number& number, std::string_view pattern,
                        const Separators& separators) {
  // One letter with up to two digits, such as N or N12. Reading pattern[0] relies on ToText having
  // dealt with the empty pattern.
  bool isStandard = std::isalpha(static_cast<unsigned char>(pattern[0])) && pattern.size() <= 3 &&
                    std::all_of(pattern.begin() + 1, pattern.end(), IsDigit);
  if (!isStandard) return Picture(number, pattern, separators);

  // Stays at -1 when no digits follow the letter, and each case then chooses its own default.
  int size = -1;
  std::from_chars(pattern.data() + 1, pattern.data() + pattern.size(), size);
  bool isWhole = number.kind == Number::Kind::Signed || number.kind == Number::Kind::Unsigned;
  switch (char letter = pattern[0]; letter) {
    case 'n':
    case 'N':
      return Fixed(Decimal(number), size < 0 ? 2 : size, separators);
    case 'f':
    case 'F':
      return Fixed(Decimal(number), size < 0 ? 2 : size, kPlain);
    case 'd':
    case 'D':
      // As many zeros as digits are asked for: D5 writes 42 as 00042.
      if (isWhole) return Picture(number, std::string(std::max(size, 1), '0'), separators);
      break;
    case 'x':
    case 'X':
      if (isWhole) return Hexadecimal(number, std::max(size, 1), letter == 'X');
      break;
    case 'g':
    case 'G':
      return General(number, separators);
  }
  throw FormatError("No number pattern for this number: " + std::string(pattern));
}

bool TakeFront(std::string_view& text, char c) {
  if (!text.starts_with(c)) return false;
  text.remove_prefix(1);
  return true;
}

bool TakeBack(std::string_view& text, char c) {
  if (!text.ends_with(c)) return false;
  text.remove_suffix(1);
  return true;
}

/// Reads the whole text or nothing.
template <class N>
std::optional<N> Read(std::string_view text) {
  N value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

/// Takes away what may stand around the digits, and returns whether it says "negative".
bool TakeSign(std::string_view& text) {
  bool negative = false;
  if (text.starts_with('(') && text.ends_with(')') && text.size() > 1) {
    negative = true;
    text = text.substr(1, text.size() - 2);
  }
  TakeFront(text, '$');
  if (TakeFront(text, '-') || TakeBack(text, '-')) {
    negative = true;
  } else if (!TakeFront(text, '+')) {
    TakeBack(text, '+');
  }
  TakeFront(text, '$');
  TakeBack(text, '$');
  text = Trim(text);
  return negative;
}

}  // namespace

std::string ToText(Number number, std::string_view pattern) {
  if (number.kind == Number::Kind::Flag) return number.whole ? "True" : "False";
  if (number.kind == Number::Kind::Float || number.kind == Number::Kind::Double) {
    if (std::isnan(number.real)) return "NaN";
    if (std::isinf(number.real)) return number.real < 0 ? "-Infinity" : "Infinity";
  }
  if (pattern.empty()) return General(number, kPlain);
  const Notation& ofPlayer = Notation::ofPlayer;
  return WithPattern(number, pattern, {ofPlayer.group, ofPlayer.decimal});
}

template <class N>
std::optional<N> Parse(std::string_view text) {
  text = Trim(text);
  if constexpr (std::is_integral_v<N>) {
    // from_chars takes no plus, so it is dropped here. "+-5" keeps it and fails; otherwise it
    // would be read as -5.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    return Read<N>(text);
  } else {
    if (text == "NaN") return std::numeric_limits<N>::quiet_NaN();
    bool negative = TakeSign(text);
    if (text == "Infinity") return std::copysign(INFINITY, negative ? -1 : 1);
    // Keeps out what from_chars would accept by itself, such as a second minus or "inf".
    if (text.empty() || !(IsDigit(text[0]) || text[0] == '.')) return {};
    std::string digits(text);
    // Commas are dropped wherever they stand, so "1,234.5" is read as 1234.5.
    std::erase(digits, ',');
    std::optional<N> value = Read<N>(digits);
    return value && negative ? -*value : value;
  }
}

template <>
std::optional<bool> Parse(std::string_view text) {
  text = Trim(text);
  auto is = [&](std::string_view word) {
    return std::equal(text.begin(), text.end(), word.begin(), word.end(),
                      [](char a, char b) { return (a | 0x20) == b; });
  };
  if (is("true")) return true;
  if (is("false")) return false;
  return {};
}

// The template's body is in this file, so a further number type needs its own line here before
// other files can link to it.
template std::optional<int> Parse(std::string_view);
template std::optional<long> Parse(std::string_view);
template std::optional<unsigned> Parse(std::string_view);
template std::optional<unsigned long> Parse(std::string_view);
template std::optional<float> Parse(std::string_view);
template std::optional<double> Parse(std::string_view);
