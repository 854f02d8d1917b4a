/*
 * Turns bundle versions into text and back.
 */
#include "engine/content/Hash128.h"

#include <charconv>

#include "engine/language/NumberText.h"

Hash128 Hash128::Parse(std::string_view text) {
  // Checked beforehand, as from_chars stops at a wrong character and its result is not looked at.
  if (text.size() != 32 || text.find_first_not_of("0123456789abcdefABCDEF") != text.npos) return {};
  Hash128 hash;
  std::from_chars(text.data(), text.data() + 16, hash.high, 16);
  std::from_chars(text.data() + 16, text.data() + 32, hash.low, 16);
  return hash;
}

std::string Hash128::ToText() const { return ::ToText(high, "x16") + ::ToText(low, "x16"); }
