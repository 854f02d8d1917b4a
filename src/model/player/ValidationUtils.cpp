/*
 * Checks names, tag lines and descriptions by passing the text to TextUtils::ValidateString, with
 * limits read from the settings at each call. Player limits come from the global settings.
 * Alliance lengths come from the alliance settings, which have to be parsed into numbers, while
 * the pattern for alliance names is a global setting.
 */
#include "model/player/ValidationUtils.h"

#include "definitions/GameDefinitions.h"
#include "engine/language/NumberText.h"
#include "enums/AllianceSettings.h"
#include "enums/GlobalSettings.h"

namespace {

int Setting(GlobalSettings setting) { return GameDefinitions::GlobalSettingAsInt(setting); }

int Setting(AllianceSettings setting, int otherwise) {
  // A setting that can't be parsed gives way to the caller's fallback, such as 0 for the shortest
  // alliance name.
  return Parse<int>(GameDefinitions::AllianceSettings[setting]).value_or(otherwise);
}

// Without a readable maximum, 100 applies to alliance texts; player texts have no such fallback
// here.
int Longest(AllianceSettings setting) {
  return Setting(setting, ValidationUtils::DefaultMaxLength);
}

}  // namespace

namespace ValidationUtils {

Failure ValidatePlayerName(std::string_view name, const std::string& oldName) {
  return TextUtils::ValidateString(
      name, {.minLength = Setting(GlobalSettings::PlayerNameCharacterMin),
             .maxLength = Setting(GlobalSettings::PlayerNameCharacterLimit),
             .invalidOutput = oldName,
             .regex = GameDefinitions::GlobalSettingAsString(GlobalSettings::DefaultNameRegex)});
}

Failure ValidatePlayerBio(std::string_view text) {
  return TextUtils::ValidateString(text,
                                   {.maxLength = Setting(GlobalSettings::PlayerBioMaxCharacters)});
}

Failure ValidateAllianceName(std::string_view name) {
  return TextUtils::ValidateString(
      name, {.minLength = Setting(AllianceSettings::NameMinSize, 0),
             .maxLength = Longest(AllianceSettings::NameMaxSize),
             .regex = GameDefinitions::GlobalSettingAsString(GlobalSettings::AllianceNameRegex)});
}

Failure ValidateAllianceTagLine(std::string_view tagLine) {
  return TextUtils::ValidateString(tagLine,
                                   {.minLength = Setting(AllianceSettings::TaglineMinSize, 0),
                                    .maxLength = Longest(AllianceSettings::TaglineMaxSize)});
}

Failure ValidateAllianceBio(std::string_view bio) {
  return TextUtils::ValidateString(bio, {.maxLength = Longest(AllianceSettings::BioMaxSize)});
}

}  // namespace ValidationUtils
