#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Checks of what players write.
namespace TextUtils {

enum class ValidationFailureReason {
  EmptyInput,
  MinLength,
  MaxLength,
  InvalidCharacter,
  InvalidSubstring,
  InvalidOutput,
  Regex
};

struct ValidationFailure {
  ValidationFailureReason Reason{};
  int IntValue = 0;         // the limit that a length breaks
  std::string StringValue;  // the text that was not to be
};

struct TextRules {
  int minLength = 0, maxLength = 0;          // in 16-bit units
  std::optional<std::string> invalidOutput;  // such as the name so far
  std::string regex;                         // to be found in the text, in any letter case
};

/// The first rule that the text breaks, white space at its ends aside. An empty text breaks one.
std::optional<ValidationFailure> ValidateString(std::string_view text, const TextRules& rules);

bool ValidateEmail(std::string_view address);

std::string RemoveControlCharacters(std::string_view text);

}  // namespace TextUtils
