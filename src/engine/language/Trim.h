#pragma once

#include <string_view>

/// The text without the white space at its ends, that of every script.
std::string_view Trim(std::string_view text);
