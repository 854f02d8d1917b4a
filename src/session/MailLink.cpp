/*
 * Builds a mailto address from two texts of the string table and a given body, with each part
 * percent-encoded.
 */
#include "session/MailLink.h"

#include "texts/StringTable.h"

namespace {

/// So that it stays one part of an address whatever it holds.
std::string Escaped(std::string_view text) {
  static constexpr std::string_view kPlain =
      "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
  static constexpr std::string_view kDigits = "0123456789ABCDEF";
  std::string escaped;
  for (const char c : text) {
    if (kPlain.find(c) != kPlain.npos) {
      escaped += c;
    } else {
      // A char may be negative, which would spoil the two indices. A space, 32, becomes %20; a
      // UTF-8 letter of two bytes becomes two such groups.
      const auto byte = static_cast<unsigned char>(c);
      escaped += {'%', kDigits[byte / 16], kDigits[byte % 16]};
    }
  }
  return escaped;
}

}  // namespace

std::string MailLink(Strings to, Strings subject, std::string_view body) {
  return "mailto:" + Escaped(StringTable::GetString(to)) +
         "?subject=" + Escaped(StringTable::GetString(subject)) + "&body=" + Escaped(body);
}
