#include "ui/widgets/EmojiManager.h"

#include <algorithm>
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

/// None until their bundle is there.
const Emojis& All() {
  static const Emojis kNone;
  if (!loaded) {
    auto file = ContentBytes::Find("emojis.txt");
    if (!file) return kNone;
    loaded = Read(file->bytes);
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

/// Without what only varies the emoji before it: the colour of its skin, the sign of a man or a
/// woman, the wish for a picture.
std::string_view WithoutVariations(std::string_view text) {
  constexpr std::string_view kVariations[] = {"\uFE0F",       "\U0001F3FB",  "\U0001F3FC",
                                              "\U0001F3FD",   "\U0001F3FE",  "\U0001F3FF",
                                              "\u200D\u2640", "\u200D\u2642"};
  for (bool isChanged = true; isChanged;) {
    isChanged = false;
    for (std::string_view variation : kVariations) {
      if (!text.starts_with(variation)) continue;
      text.remove_prefix(variation.size());
      isChanged = true;
    }
  }
  return text;
}

/// What stays as it stands: a character, or both letters of a flag that has no picture, since the
/// second and the next one's first may be another flag.
std::string_view WithoutPicture(std::string_view text) {
  std::size_t size = 0;
  for (int letters = 0; letters < 2 && size < text.size(); ++letters) {
    const Character character = FirstCharacter(text.substr(size));
    const bool isOfFlag = character.code >= 0x1F1E6 && character.code <= 0x1F1FF;
    if (letters == 0 || isOfFlag) size += character.text.size();
    if (!isOfFlag) break;
  }
  return text.substr(0, size);
}

}  // namespace

std::vector<EmojiManager::Place> EmojiManager::ProcessEmojiString(std::string& text,
                                                                  bool keepsLength) {
  std::vector<Place> places;
  std::string kept;
  int units = 0;
  for (std::string_view rest = text; !rest.empty();) {
    if (const auto* emoji = AtStart(rest)) {
      const std::string_view behind = WithoutVariations(rest.substr(emoji->first.size()));
      const int length = int(Utf16Length(rest.substr(0, rest.size() - behind.size())));
      places.push_back({units, emoji->second});
      kept += "\u2001";
      for (int i = 1; keepsLength && i < length; ++i) kept += "\u2060";
      units += keepsLength ? length : 1;
      rest = behind;
    } else {
      const std::string_view plain = WithoutPicture(rest);
      kept += plain;
      units += int(Utf16Length(plain));
      rest.remove_prefix(plain.size());
    }
  }
  text = std::move(kept);
  return places;
}

std::string EmojiManager::StripEmojis(std::string_view text) {
  // For ever these: passwords were made without them, and with all others.
  constexpr std::string_view kStripped[] = {"😀", "😄", "😂", "😊",      "😉", "😍", "😎",      "😐", "😟",
                                            "😢", "😠", "😮", "❤️", "❤", "👍", "⭐️", "⭐", "🔥"};
  std::string kept;
  while (!text.empty()) {
    const auto* emoji = std::find_if(std::begin(kStripped), std::end(kStripped),
                                     [&](std::string_view one) { return text.starts_with(one); });
    const bool isStripped = emoji != std::end(kStripped);
    const std::size_t size = isStripped ? emoji->size() : FirstCharacter(text).text.size();
    if (!isStripped) kept += text.substr(0, size);
    text.remove_prefix(size);
  }
  return kept;
}
