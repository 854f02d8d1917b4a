#pragma once

#include <string>
#include <string_view>

constexpr char AsciiLower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }
constexpr char AsciiUpper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; }

/// For ids, keys and addresses: letters outside ASCII stay as they are.
std::string AsciiLower(std::string_view text);
std::string AsciiUpper(std::string_view text);

/// For what people write in any language, to search in it.
std::string ToLower(std::string_view text);
