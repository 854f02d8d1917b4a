/*
 * Walks the text once and stretches a view from its first to its last character that is not blank,
 * copying nothing.
 */
#include "engine/language/Trim.h"

#include "engine/language/Utf16.h"

namespace {

bool IsBlank(char32_t c) {
  return (c >= 9 && c <= 13) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 ||
         (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
         c == 0x3000;
}

}  // namespace

std::string_view Trim(std::string_view text) {
  std::string_view trimmed = text.substr(0, 0);
  for (const Character& character : Characters(text)) {
    if (IsBlank(character.code)) continue;
    const char* start = trimmed.empty() ? character.text.data() : trimmed.data();
    // Blanks in the middle come in when a later character stretches the view over them.
    trimmed = {start, static_cast<std::size_t>(character.text.end() - start)};
  }
  return trimmed;
}
