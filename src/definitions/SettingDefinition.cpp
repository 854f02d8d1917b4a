/*
 * Reads a setting's text as a number and as true or false.
 */
#include "definitions/SettingDefinition.h"

#include "engine/language/NumberText.h"
#include "engine/language/Numbers.h"
#include "engine/language/TextCase.h"
#include "engine/language/Trim.h"

void SettingDefinition::SetValue(const std::optional<std::string>& text) {
  value = text;
  const std::string trimmed(Trim(text.value_or("")));
  if (std::optional<float> number = Parse<float>(trimmed)) {
    // "2.7" gives 2.7, 2 and true; "-0.5" gives -0.5, -1 and false.
    asFloat = *number;
    asInt = FloorToInt(asFloat);
    asBool = asFloat > 0;
  }
  const std::string lower = ToLower(trimmed);
  // The words change asBool alone.
  if (lower == "true" || lower == "false") asBool = lower == "true";
}
