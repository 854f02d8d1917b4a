/*
 * Counts and cuts UTF-8 text by UTF-16 units, and encodes single characters.
 */
#include "engine/language/Utf16.h"

std::size_t Utf16Length(std::string_view text) {
  std::size_t length = 0;
  for (const Character& character : Characters(text)) length += character.Units();
  return length;
}

std::string_view Utf16Cut(std::string_view text, std::size_t start, std::size_t count) {
  // A plain start + count would wrap round when the count is npos.
  std::size_t end = count > text.npos - start ? text.npos : start + count;
  std::size_t unit = 0, byte = 0, first = text.npos;
  for (const Character& character : Characters(text)) {
    // A character of two units that begins before `start` is left out whole, as is one that
    // reaches past `end`.
    if (first == text.npos && unit >= start) first = byte;
    if (unit + character.Units() > end) break;
    unit += character.Units();
    byte += character.text.size();
  }
  return first < byte ? text.substr(first, byte - first) : std::string_view();
}

std::string ToUtf8(char32_t code) {
  // Surrogates and codes beyond Unicode have no UTF-8 form.
  if (code > 0x10FFFF || (code >= 0xD800 && code <= 0xDFFF)) code = 0xFFFD;
  auto tail = [code](int shift) { return static_cast<char>(0x80 | (code >> shift & 0x3F)); };
  auto lead = [code](int mark, int shift) { return static_cast<char>(mark | code >> shift); };
  // U+00E9 takes two bytes, C3 and A9.
  if (code < 0x80) return {lead(0, 0)};
  if (code < 0x800) return {lead(0xC0, 6), tail(0)};
  if (code < 0x10000) return {lead(0xE0, 12), tail(6), tail(0)};
  return {lead(0xF0, 18), tail(12), tail(6), tail(0)};
}
