/*
 * Fills format texts with their arguments. FormatWith copies the plain stretches, hands the inside
 * of a pair of braces to Read, and lets the chosen argument write itself by the pattern before
 * Aligned pads the result. What an argument writes goes straight to the output, so braces in it
 * are not taken for placeholders.
 */
#include "engine/language/Format.h"

#include <charconv>

#include "engine/language/Utf16.h"

namespace {

// Bounds the width both ways, so that a placeholder can't ask for more than 1000 blanks.
constexpr int kWidest = 1000;

/// What stands between two braces: "1,-10:N0".
struct Placeholder {
  int index = 0;
  int width = 0;
  std::string_view pattern;
};

[[noreturn]] void Fail(std::string_view why, std::string_view format) {
  throw FormatError(std::string(why) + " in the text \"" + std::string(format) + '"');
}

void SkipBlanks(std::string_view& text) {
  while (text.starts_with(' ')) text.remove_prefix(1);
}

bool TakeNumber(std::string_view& text, int& number) {
  SkipBlanks(text);
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  text.remove_prefix(end - text.data());
  SkipBlanks(text);
  return error == std::errc();
}

// Returns nothing for an empty inside, a leading blank or leftover signs: "1x" fails because
// neither ',' nor ':' follows the number.
std::optional<Placeholder> Read(std::string_view inner) {
  Placeholder placeholder;
  if (inner.starts_with(' ') || !TakeNumber(inner, placeholder.index)) return {};
  if (inner.starts_with(',')) {
    inner.remove_prefix(1);
    if (!TakeNumber(inner, placeholder.width)) return {};
    if (placeholder.width < -kWidest || placeholder.width > kWidest) return {};
  }
  if (inner.starts_with(':')) {
    placeholder.pattern = inner.substr(1);
  } else if (!inner.empty()) {
    return {};
  }
  return placeholder;
}

std::string Aligned(std::string text, int width) {
  // Utf16Length counts here, not the bytes. "ab" gets three blanks behind it at width -5 and in
  // front at 5; a longer text stays uncut.
  int missing = std::abs(width) - static_cast<int>(Utf16Length(text));
  if (missing > 0) text.insert(width < 0 ? text.size() : 0, missing, ' ');
  return text;
}

}  // namespace

std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments) {
  std::string text;
  for (std::string_view rest = format; !rest.empty();) {
    std::size_t brace = rest.find_first_of("{}");
    text += rest.substr(0, brace);
    if (brace == rest.npos) break;
    rest.remove_prefix(brace);
    if (rest.size() > 1 && rest[1] == rest[0]) {
      text += rest[0];
      rest.remove_prefix(2);
      continue;
    }

    // A lone '}' fails in the same way as a '{' that is never closed.
    std::size_t end = rest[0] == '{' ? rest.find('}') : rest.npos;
    if (end == rest.npos) Fail("A single brace", format);
    std::optional<Placeholder> placeholder = Read(rest.substr(1, end - 1));
    if (!placeholder) Fail("A bad placeholder", format);
    // Read lets a minus sign through, so the index is checked at both ends.
    if (placeholder->index < 0 || std::size_t(placeholder->index) >= arguments.size()) {
      Fail("No argument for a placeholder", format);
    }
    const FormatArgument& argument = arguments[placeholder->index];
    text += Aligned(argument.Write(placeholder->pattern), placeholder->width);
    rest.remove_prefix(end + 1);
  }
  return text;
}
