#pragma once

#include "texts/TextUtils.h"

/// What names and descriptions must be like, by the server's settings. Each tells the first rule
/// that the text breaks, if there is one; TextFormatting::InputProblem puts it into words.
namespace ValidationUtils {

using Failure = std::optional<TextUtils::ValidationFailure>;

constexpr int DefaultMaxLength = 100;  // of what belongs to an alliance

/// Of a player or his hero. The name so far is no new one.
Failure ValidatePlayerName(std::string_view name, const std::string& oldName);
Failure ValidatePlayerBio(std::string_view text);
Failure ValidateAllianceName(std::string_view name);
Failure ValidateAllianceTagLine(std::string_view tagLine);
Failure ValidateAllianceBio(std::string_view bio);

}  // namespace ValidationUtils
