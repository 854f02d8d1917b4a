#include "ui/widgets/EmojiManager.h"

#include <charconv>
#include <map>
#include <sstream>

#include "diagnostics/VNOutput.h"
#include "engine/content/ContentBytes.h"
#include "engine/language/Utf16.h"
#include "engine/values/Global.h"

namespace {

using Emojis = std::map<std::string, Rect, std::less<>>;

Global<std::optional<Emojis>> loaded;

/// "1f1ef-1f1f5" as text; empty where it is something else.
std::string TextOf(std::string_view codes) {
  std::string text;
  while (!codes.empty()) {
    const std::size_t end = std::min(codes.find('-'), codes.size());
    std::uint32_t code = 0;
    auto [stop, error] = std::from_chars(codes.data(), codes.data() + end, code, 16);
    if (error != std::errc() || stop != codes.data() + end) return {};
    text += ToUtf8(code);
    codes.remove_prefix(std::min(end + 1, codes.size()));
  }
  return text;
}

/// As far as the list can be read.
Emojis Read(const std::string& list) {
  Emojis emojis;
  std::istringstream lines(list);
  lines.imbue(std::locale::classic());
  std::string codes;
  for (Rect area; lines >> codes >> area.x >> area.y >> area.width >> area.height;) {
    if (std::string text = TextOf(codes); !text.empty()) emojis.insert_or_assign(text, area);
  }
  if (!lines.eof()) VNOutput::LogError("emojis.txt can't be read after " + codes);
  return emojis;
}

const Emojis& All() {
  if (!loaded) {
    auto file = ContentBytes::Find("emojis.txt");
    loaded = file ? Read(file->bytes) : Emojis();
  }
  return *loaded;
}

/// The longest emoji that the text begins with; null where it begins with another character.
const Emojis::value_type* AtStart(std::string_view text) {
  const Emojis& emojis = All();
  // What the text begins with is never behind the text, and the longer ones come later.
  for (auto next = emojis.upper_bound(text); next != emojis.begin();) {
    --next;
    if (text.starts_with(next->first)) return &*next;
    if (next->first.front() != text.front()) return nullptr;
  }
  return nullptr;
}

template <class Found>
std::string Replace(std::string_view text, const Found& found) {
  std::string kept;
  int units = 0;
  while (!text.empty()) {
    if (const auto* emoji = AtStart(text)) {
      const std::string_view instead = found(units, emoji->second);
      kept += instead;
      units += instead.empty() ? 0 : 1;
      text.remove_prefix(emoji->first.size());
    } else {
      const Character character = FirstCharacter(text);
      kept += character.text;
      units += character.Units();
      text.remove_prefix(character.text.size());
    }
  }
  return kept;
}

}  // namespace

std::vector<EmojiManager::Place> EmojiManager::ProcessEmojiString(std::string& text) {
  std::vector<Place> places;
  text = Replace(text, [&](int unit, const Rect& picture) {
    places.push_back({unit, picture});
    return "\u2001";
  });
  return places;
}

std::string EmojiManager::StripEmojis(std::string_view text) {
  return Replace(text, [](int, const Rect&) { return ""; });
}
