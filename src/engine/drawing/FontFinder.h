#pragma once

#include <filesystem>
#include <string>

/// The fonts that are installed on the machine.
namespace FontFinder {

/// By the name of its file, whatever its folder, letter case and hyphens. Empty when there is none.
std::filesystem::path Named(const std::string& name);

/// The one that the machine prefers for texts with this character. Empty when none has it.
std::filesystem::path With(char32_t character);

}  // namespace FontFinder
