#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// The version of a bundle, written as 32 hexadecimal digits.
struct Hash128 {
  std::uint64_t high = 0, low = 0;

  /// All 0 for anything else.
  static Hash128 Parse(std::string_view text);
  std::string ToText() const;

  /// Whether it is the version of anything.
  explicit operator bool() const { return high || low; }
  bool operator==(const Hash128&) const = default;
};
