/*
 * Makes texts for the interface out of locations, values and durations, and deals with what
 * players type. Strip removes the characters that a setting forbids, together with the base set,
 * and InputProblem turns the result of a validation into a message. The functions keep no state;
 * limits and wording come from the definitions and the string table.
 */
#include "ui/formatting/TextFormatting.h"

#include "definitions/GameDefinitions.h"
#include "engine/language/Format.h"
#include "engine/language/Trim.h"
#include "engine/language/Utf16.h"
#include "enums/GlobalSettings.h"
#include "enums/ValueTypes.h"
#include "texts/StringTable.h"
#include "texts/TextUtils.h"
#include "ui/formatting/TimeFormatting.h"

namespace {

std::string Magnitude(float value, ValueTypes type) {
  switch (type) {
    case ValueTypes::Duration:
    case ValueTypes::DurationTotal:
    case ValueTypes::DurationDynamic:
      return TimeFormatting::LocaliseDuration(
          TimeSpan::FromSeconds(std::floor(value)),
          {.dynamic = type == ValueTypes::DurationDynamic, .includeLeadingZeros = true});
    default:
      // Whole numbers show no decimals, others one: 5 gives 5 and 2.5 gives 2.5. A percentage is
      // not multiplied, so 12.5 gives 12.5%.
      return ToText(value, value == std::floor(value) ? "N0" : "N1") +
             (type == ValueTypes::Percent ? "%" : "");
  }
}

}  // namespace

std::string TextFormatting::FormatLocation(Vector2 location) {
  return Format("[{0},{1}]", ToInt(location.x), ToInt(location.y));
}

std::string TextFormatting::FormatValue(float value, ValueTypes type, bool asDelta) {
  if (!asDelta) return Magnitude(value, type);
  // The sign is set apart so that rounding down works on the size alone: -90.5 seconds become a
  // minus and 90 seconds, where the floor of the negative value would be 91. A change of 0 gets a
  // plus.
  return (value < 0 ? "-" : "+") + Magnitude(std::abs(value), type);
}

std::string TextFormatting::GetInvalidCharacters(GlobalSettings setting) {
  std::string all(Trim(GameDefinitions::GlobalSettingAsString(setting)));
  if (setting == GlobalSettings::BaseInvalidCharacters) return all;
  // Calls itself just once more, since the base setting returns above.
  return all + GetInvalidCharacters(GlobalSettings::BaseInvalidCharacters);
}

std::string TextFormatting::Strip(std::string_view text, std::string_view characters) {
  std::string kept;
  if (characters.empty()) return kept;
  // Goes by whole characters rather than bytes, so one of several bytes is kept or dropped as a
  // unit.
  for (const Character& character : Characters(text)) {
    if (characters.find(character.text) == characters.npos) kept += character.text;
  }
  return kept;
}

std::string TextFormatting::Strip(std::string_view text, GlobalSettings setting) {
  return Strip(text, GetInvalidCharacters(setting));
}

// No value means that there is no problem to report. Text that is empty and too short still yields
// a value, but without the formatted message, so a caller has to tell the two apart. Reasons that
// the switch doesn't name count as no problem.
std::optional<std::string> TextFormatting::InputProblem(
    std::string_view text, const std::optional<TextUtils::ValidationFailure>& failure,
    std::string_view fieldName) {
  using enum TextUtils::ValidationFailureReason;
  if (!failure) return std::nullopt;
  auto say = [&](Strings id) {
    return text.empty() ? "" : Format(StringTable::GetString(id), fieldName, failure->IntValue);
  };
  switch (failure->Reason) {
    case MinLength:
      return say(Strings::ERROR_STRING_SIZE_MINIMUM);
    case MaxLength:
      return say(Strings::ERROR_STRING_SIZE_MAXIMUM);
    case InvalidCharacter:
    case InvalidSubstring:
    case Regex:
      // Nothing typed can't contain a wrong character, so unlike the length checks this reports no
      // problem at all.
      if (text.empty()) return std::nullopt;
      return say(Strings::ERROR_STRING_INVALID_CHARACTER);
    default:
      return std::nullopt;
  }
}
