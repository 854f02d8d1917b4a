#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A number or flag together with the type that it came as, which decides how it is written.
struct Number {
  enum class Kind : std::uint8_t { Flag, Signed, Unsigned, Float, Double };

  constexpr Number(bool flag) : kind(Kind::Flag), size(1), whole(flag) {}
  template <std::integral N>
  constexpr Number(N value)
      : kind(std::signed_integral<N> ? Kind::Signed : Kind::Unsigned),
        size(sizeof value),
        whole(static_cast<std::int64_t>(value)) {}
  constexpr Number(float value) : kind(Kind::Float), size(sizeof value), real(value) {}
  constexpr Number(double value) : kind(Kind::Double), size(sizeof value), real(value) {}

  Kind kind;
  std::uint8_t size;
  union {
    std::int64_t whole;
    double real;
  };
};

/// A number as text. Without a pattern it is the same on every device: "1234.5", "1E+15", "True".
///
/// A float counts with 7 significant digits and a double with 15. Patterns: N1 (groups of three
/// digits, 1 decimal), F1 (no groups), D4 (at least 4 digits), X8 (8 hexadecimal digits), or a
/// picture such as 0.00, #,##0.# or 0%. N and pictures go by the player's Notation. Halves are
/// rounded away from zero. Throws FormatError.
std::string ToText(Number number, std::string_view pattern = {});

/// Reads what ToText writes, and for a float or double what people write: "(1,234.50)", "$5", "5-".
/// Nothing when the text is something else, or out of the type's range. For bool, int, long,
/// unsigned, unsigned long, float and double.
template <class N>
std::optional<N> Parse(std::string_view text);
