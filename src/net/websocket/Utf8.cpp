/*
 * Adds up character sizes until a malformed byte, which shows as U+FFFD of one byte; a genuine
 * U+FFFD takes three.
 */
#include "net/websocket/Utf8.h"

#include "engine/language/Utf16.h"

std::string_view WellFormedStart(std::string_view text) {
  std::size_t end = 0;
  for (const Character& character : Characters(text)) {
    if (character.code == 0xFFFD && character.text.size() == 1) break;  // a byte of no character
    end += character.text.size();
  }
  return text.substr(0, end);
}
