/*
 * Checks what the player types, against rules for length and pattern or as an e-mail address, and
 * strips control characters.
 */
#include "texts/TextUtils.h"

#include <unicode/idna.h>

#include "diagnostics/VNOutput.h"
#include "engine/language/Regex.h"
#include "engine/language/Trim.h"
#include "engine/language/Utf16.h"

namespace {

// Either quoted text, or a name that starts and ends with a letter or digit and has no two dots in
// a row: "a.b" fits, "a..b" and "a." do not.
constexpr const char* kMailbox =
    R"-((?:".+?(?<!\\)"|[0-9a-z](?:\.(?!\.)|[-!#$%&'*+/=?^`{}|~\w])*(?<=[0-9a-z])))-";
// Four groups of digits in brackets, or labels joined by dots, the last of which has 2 to 24
// characters.
constexpr const char* kDomain =
    R"-((?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[0-9a-z][-\w]*\.)+[0-9a-z][-0-9a-z]{0,22}[0-9a-z]))-";

/// Hyphens in places where registries want none: such domains exist all the same.
constexpr std::uint32_t kHarmless =
    UIDNA_ERROR_LEADING_HYPHEN | UIDNA_ERROR_TRAILING_HYPHEN | UIDNA_ERROR_HYPHEN_3_4;

/// As the domain name system knows it, "xn--mnchen-3ya.de"; nothing for what is no domain.
std::optional<std::string> AsciiDomain(std::string_view domain) {
  UErrorCode error = U_ZERO_ERROR;
  // Created once and kept for all later calls.
  static const icu::IDNA* idna = icu::IDNA::createUTS46Instance(UIDNA_DEFAULT, error);
  if (!idna) return {};
  std::string ascii;
  icu::StringByteSink<std::string> sink(&ascii);
  icu::IDNAInfo info;
  idna->nameToASCII_UTF8(domain, sink, info, error);
  // Faults in the name itself are reported in info and not in error, so both have to be looked at.
  if (U_FAILURE(error) || (info.getErrors() & ~kHarmless) != 0) return {};
  return ascii;
}

/// Patterns are settings of the server. A malformed one leaves the check to the server, too.
bool HasPattern(std::string_view text, const std::string& pattern) try {
  return pattern.empty() || Regex(pattern, Regex::Case::Ignored).IsFoundIn(text);
} catch (const RegexError& error) {
  VNOutput::LogError("Unusable pattern " + pattern + ": " + error.what());
  return true;
}

}  // namespace

std::optional<TextUtils::ValidationFailure> TextUtils::ValidateString(std::string_view text,
                                                                      const TextRules& rules) {
  using Reason = ValidationFailureReason;
  text = Trim(text);
  // Counted after trimming and in UTF-16 units, so a character beyond U+FFFF takes two.
  int length = int(Utf16Length(text));
  if (length == 0) return {{Reason::EmptyInput}};
  if (length < rules.minLength) return {{Reason::MinLength, rules.minLength}};
  if (length > rules.maxLength) return {{Reason::MaxLength, rules.maxLength}};
  // The first rule broken is the one reported. As the text isn't empty by now, an empty
  // invalidOutput matches nothing.
  if (text == rules.invalidOutput) return {{Reason::InvalidOutput, 0, std::string(text)}};
  if (!HasPattern(text, rules.regex)) return {{Reason::Regex}};
  return {};
}

bool TextUtils::ValidateEmail(std::string_view address) {
  static const Regex pattern(std::string(kMailbox) + "@" + kDomain, Regex::Case::Ignored);
  std::size_t at = address.find('@');
  if (at == address.npos) return false;
  std::optional<std::string> domain = AsciiDomain(address.substr(at + 1));
  return domain && pattern.MatchesAllOf(std::string(address.substr(0, at + 1)) + *domain);
}

std::string TextUtils::RemoveControlCharacters(std::string_view text) {
  std::string kept;
  for (const Character& character : Characters(text)) {
    // Tabs and line breaks go too, as does the range 0x7F to 0x9F. Whole characters are tested,
    // not bytes, because bytes from 0x80 to 0x9F also occur inside ordinary UTF-8 letters.
    if (character.code >= 0x20 && (character.code < 0x7F || character.code > 0x9F)) {
      kept += character.text;
    }
  }
  return kept;
}
