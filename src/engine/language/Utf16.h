#pragma once

#include <cstdint>
#include <iterator>
#include <string>
#include <string_view>

/// A character of a UTF-8 text. A byte that belongs to no character stands for itself and reads as
/// U+FFFD.
struct Character {
  char32_t code = 0;
  std::string_view text;

  constexpr int Units() const { return code > 0xFFFF ? 2 : 1; }
};

/// The first character of a text that is not empty.
constexpr Character FirstCharacter(std::string_view text) {
  auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  unsigned char lead = byte(0);
  if (lead < 0x80) return {lead, text.substr(0, 1)};

  std::size_t size = lead < 0xC0 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF8 ? 4 : 0;
  char32_t code = lead & (0x7F >> size);
  std::size_t i = 1;
  while (i < size && i < text.size() && (byte(i) & 0xC0) == 0x80)
    code = code << 6 | (byte(i++) & 0x3F);
  constexpr char32_t kLeast[] = {0, 0, 0x80, 0x800, 0x10000};
  bool valid = size > 0 && i == size && code >= kLeast[size] && code <= 0x10FFFF &&
               (code < 0xD800 || code > 0xDFFF);
  return valid ? Character{code, text.substr(0, size)} : Character{0xFFFD, text.substr(0, 1)};
}

/// Walks the characters: `for (auto [code, text] : Characters(name))`.
class Characters {
 public:
  class iterator {
   public:
    constexpr explicit iterator(std::string_view rest) : rest_(rest) { Read(); }
    constexpr const Character& operator*() const { return now_; }
    constexpr iterator& operator++() {
      rest_.remove_prefix(now_.text.size());
      Read();
      return *this;
    }
    constexpr bool operator==(std::default_sentinel_t) const { return rest_.empty(); }

   private:
    constexpr void Read() {
      if (!rest_.empty()) now_ = FirstCharacter(rest_);
    }
    std::string_view rest_;
    Character now_;
  };

  constexpr explicit Characters(std::string_view text) : text_(text) {}
  constexpr iterator begin() const { return iterator(text_); }
  constexpr std::default_sentinel_t end() const { return {}; }

 private:
  std::string_view text_;
};

/// Lengths and positions as players and the server count them, in 16-bit units: characters above
/// U+FFFF, most emojis among them, count 2.
std::size_t Utf16Length(std::string_view text);

/// The characters that lie wholly in the `count` units from `start` on.
std::string_view Utf16Cut(std::string_view text, std::size_t start,
                          std::size_t count = std::string_view::npos);

std::string ToUtf8(char32_t code);
