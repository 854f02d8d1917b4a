#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/language/TextCase.h"
#include "engine/language/Utf16.h"

/// The id hash by which client and server name assets, texts, definitions and pages, and the digest
/// of files.
namespace CRCUtils {

enum class Case { Upper, Lower, AsIs };

inline constexpr std::uint32_t kSeed = 0xFFFFFFFF;

inline constexpr auto kTable = [] {
  std::array<std::uint32_t, 256> table{};
  for (std::uint32_t i = 0; i < table.size(); ++i) {
    table[i] = i;
    for (int bit = 0; bit < 8; ++bit) table[i] = table[i] >> 1 ^ (table[i] & 1 ? 0xEDB88320 : 0);
  }
  return table;
}();

constexpr std::uint32_t Step(std::uint32_t hash, std::uint32_t unit) {
  return kTable[(hash ^ unit) & 0xFF] ^ hash >> 8;
}

/// The hash of an empty text is 0, whatever the seed. With the hash of one text as its seed, that
/// of another is the hash of both joined.
constexpr std::uint32_t Generate(std::string_view text, Case folding = Case::Upper,
                                 std::uint32_t seed = kSeed) {
  if (text.empty()) return 0;
  std::uint32_t hash = seed;
  for (const Character& character : Characters(text)) {
    char32_t code = character.code;
    if (code > 0xFFFF) {
      hash = Step(hash, (code - 0x10000) >> 10);
    } else if (code < 0x80 && folding != Case::AsIs) {
      auto letter = static_cast<char>(code);
      code = folding == Case::Upper ? AsciiUpper(letter) : AsciiLower(letter);
    }
    hash = Step(hash, code);
  }
  return hash;
}

/// The form that ids have in messages and enumerations.
constexpr std::int32_t GenerateInt(std::string_view text, Case folding = Case::Upper,
                                   std::uint32_t seed = kSeed) {
  return static_cast<std::int32_t>(Generate(text, folding, seed));
}

/// The hash of bytes that are no text.
constexpr std::uint32_t GenerateFromBytes(std::string_view bytes) {
  std::uint32_t hash = bytes.empty() ? 0 : kSeed;
  for (char byte : bytes) hash = Step(hash, static_cast<unsigned char>(byte));
  return hash;
}

/// The picture that stands in where an item has none.
inline constexpr std::int32_t DefaultSprite = GenerateInt("default_sprite");

/// MD5 in hexadecimal.
std::string GenerateHashFromData(std::string_view bytes);
/// The same of a text file, with "?" for everything outside ASCII.
std::string GenerateHashFromFile(const std::string& path);

}  // namespace CRCUtils
