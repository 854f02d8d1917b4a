/*
 * Turns text with tags into 16-bit units that each know their style and their place in the given
 * text. FindTags first picks the tags that count, those with a partner; ReadRichText then appends
 * the text between them and changes the style at each one. Append keeps styleOf and source as long
 * as units, and any other tag passes through it as ordinary text.
 */
#include "engine/drawing/RichText.h"

#include <charconv>

#include "engine/language/Utf16.h"

namespace {

struct Tag {
  size_t at = 0, size = 0;  // bytes of the text
  std::string_view name, value;
  bool closes = false, paired = false;
};

const std::unordered_map<std::string_view, Colour8> kColours{
    {"aqua", {0, 255, 255}},        {"black", {0, 0, 0}},      {"blue", {0, 0, 255}},
    {"brown", {165, 42, 42}},       {"cyan", {0, 255, 255}},   {"darkblue", {0, 0, 160}},
    {"fuchsia", {255, 0, 255}},     {"green", {0, 128, 0}},    {"grey", {128, 128, 128}},
    {"lightblue", {173, 216, 230}}, {"lime", {0, 255, 0}},     {"magenta", {255, 0, 255}},
    {"maroon", {128, 0, 0}},        {"navy", {0, 0, 128}},     {"olive", {128, 128, 0}},
    {"orange", {255, 165, 0}},      {"purple", {128, 0, 128}}, {"red", {255, 0, 0}},
    {"silver", {192, 192, 192}},    {"teal", {0, 128, 128}},   {"white", {255, 255, 255}},
    {"yellow", {255, 255, 0}}};

constexpr float kLargest = 1000;

template <class T, class... Base>
std::optional<T> ReadNumber(std::string_view text, Base... base) {
  T number{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base...);
  // from_chars stops quietly at the first character that does not fit, so the end is checked as
  // well: 20px is no number.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

std::optional<Colour8> ReadColour(std::string_view text) {
  if (auto named = kColours.find(text); named != kColours.end()) return named->second;
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  auto digits = ReadNumber<uint32_t>(text.substr(1), 16);
  if (!digits) return std::nullopt;
  uint32_t c = text.size() == 9 ? *digits : *digits << 8 | 0xff;
  return Colour8(c >> 24 & 0xff, c >> 16 & 0xff, c >> 8 & 0xff, c & 0xff);
}

/// False when the tag says nothing that can be done.
bool Apply(const Tag& tag, LetterStyle& style) {
  if (tag.name == "b" && tag.value.empty()) return style.bold = true;
  if (tag.name == "i" && tag.value.empty()) return style.italic = true;
  if (tag.name == "size") {
    auto size = ReadNumber<float>(tag.value);
    // A size out of range is written too before false is returned, so the style is of use only
    // after true.
    if (size) style.size = *size;
    return size && *size > 0 && *size <= kLargest;
  }
  if (tag.name == "color") {
    auto colour = ReadColour(tag.value);
    if (colour) style.colour = *colour;
    return colour.has_value();
  }
  return false;
}

std::optional<Tag> TagAt(std::string_view text, size_t at) {
  // The nearest closing bracket ends the tag, even when another one opens in between; such an
  // opening tag is refused, and FindTags goes on to the inner bracket.
  size_t end = text.find('>', at);
  if (end == text.npos) return std::nullopt;
  std::string_view inside = text.substr(at + 1, end - at - 1);
  Tag tag{at, end + 1 - at, {}, {}, inside.starts_with('/'), false};
  if (tag.closes) inside.remove_prefix(1);
  tag.name = inside.substr(0, inside.find('='));
  if (tag.name.size() < inside.size()) tag.value = inside.substr(tag.name.size() + 1);
  // A trial on a style that is thrown away: an opening tag that passes here can be applied by
  // ReadRichText without looking at the result.
  LetterStyle ignored;
  if (!tag.closes && !Apply(tag, ignored)) return std::nullopt;
  return tag;
}

/// The tags that count: pairs, one within the other.
std::vector<Tag> FindTags(std::string_view text) {
  std::vector<Tag> tags;
  std::vector<size_t> open;
  for (size_t at = text.find('<'); at != text.npos; at = text.find('<', at + 1)) {
    auto tag = TagAt(text, at);
    if (!tag) continue;
    if (tag->closes) {
      auto opened = std::find_if(open.rbegin(), open.rend(),
                                 [&](size_t i) { return tags[i].name == tag->name; });
      if (opened == open.rend()) continue;
      tags[*opened].paired = tag->paired = true;
      // Goes together with all that was opened inside and not closed. If i is opened within b and
      // b closes first, i stays unpaired and is shown as text.
      open.erase(std::prev(opened.base()), open.end());
    } else {
      open.push_back(tags.size());
    }
    tags.push_back(*tag);
  }
  std::erase_if(tags, [](const Tag& tag) { return !tag.paired; });
  return tags;
}

void Append(StyledText& to, std::string_view text) {
  int style = static_cast<int>(to.styles.size()) - 1;
  for (auto [code, bytes] : Characters(text)) {
    bool pair = code > 0xffff;
    // U+1F600 becomes d83d and de00: 0xd7c0 is 0xd800 less the 0x40 that 0x10000 leaves when
    // shifted by ten.
    if (pair) to.units += static_cast<char16_t>(0xd7c0 + (code >> 10));
    to.units += static_cast<char16_t>(pair ? 0xdc00 | (code & 0x3ff) : code);
    for (int i = 0; i <= pair; ++i) {
      to.styleOf.push_back(style);
      to.source.push_back(to.sourceLength++);
    }
  }
}

}  // namespace

std::string TagsAsText(std::string_view text) {
  constexpr std::string_view kWordJoiner = "\u2060";  // takes no room
  std::string shown;
  for (char c : text) {
    shown += c;
    // The joiner becomes part of the name, so that neither an opening nor a closing tag is
    // recognised.
    if (c == '<') shown += kWordJoiner;
  }
  return shown;
}

StyledText ReadPlainText(std::string_view text, const LetterStyle& style) {
  StyledText styled{.styles = {style}};
  Append(styled, text);
  return styled;
}

StyledText ReadRichText(std::string_view text, const LetterStyle& style) {
  StyledText styled{.styles = {style}};
  std::vector<LetterStyle> around{style};
  size_t at = 0;
  for (const Tag& tag : FindTags(text)) {
    Append(styled, text.substr(at, tag.at - at));
    if (tag.closes) {
      around.pop_back();
    } else {
      around.push_back(around.back());
      Apply(tag, around.back());
      Colour8& colour = around.back().colour;  // a faded text fades its coloured words too
      // Only the opacity of the whole text counts here, not that of a colour tag further out: 128
      // of 255 brings 128 down to 64.
      if (tag.name == "color") colour.a = static_cast<uint8_t>(colour.a * style.colour.a / 255);
    }
    styled.styles.push_back(around.back());
    // The tag adds no units but takes up its place: with a three-byte tag in front, the first unit
    // has source 3.
    styled.sourceLength += static_cast<int>(tag.size);
    at = tag.at + tag.size;
  }
  Append(styled, text.substr(at));
  return styled;
}
