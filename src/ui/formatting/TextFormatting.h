#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Vector2.h"

enum class GlobalSettings : std::int32_t;
enum class ValueTypes : std::int32_t;
namespace TextUtils {
struct ValidationFailure;
}

namespace TextFormatting {

/// "[12,40]"
std::string FormatLocation(Vector2 location);
/// A figure of an effect: "1,200", "2.5%", "00:10:00". As a delta it has a sign, also 0.
std::string FormatValue(float value, ValueTypes type, bool asDelta = false);

/// The characters that the server forbids in texts of that kind.
std::string GetInvalidCharacters(GlobalSettings setting);
/// The text without these characters; nothing is left of it where there are none to remove.
std::string Strip(std::string_view text, std::string_view characters);
std::string Strip(std::string_view text, GlobalSettings setting);

/// What to write below an input field whose text broke a rule; nothing where that doesn't matter.
/// An empty text is wrong where it is too short, but gets no reproach.
std::optional<std::string> InputProblem(std::string_view text,
                                        const std::optional<TextUtils::ValidationFailure>& failure,
                                        std::string_view fieldName);

}  // namespace TextFormatting
