#pragma once

#include <string_view>

/// The text up to its first malformed character.
std::string_view WellFormedStart(std::string_view text);

inline bool IsUtf8(std::string_view text) { return WellFormedStart(text).size() == text.size(); }
