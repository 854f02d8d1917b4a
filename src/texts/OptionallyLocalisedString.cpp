/*
 * Puts a text together from a table id or literal text and its parameters, which may have
 * parameters of their own. The table is consulted only in ToString, so an object that is kept
 * follows a change of language.
 */
#include "texts/OptionallyLocalisedString.h"

#include "engine/drawing/RichText.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/Format.h"
#include "protocol/Shared.h"
#include "texts/StringTable.h"

OptionallyLocalisedString::OptionallyLocalisedString(Strings id, Parameters parameters)
    : id_(id), parameters_(std::move(parameters)) {}

OptionallyLocalisedString::OptionallyLocalisedString(std::string text, Parameters parameters)
    : text_(std::move(text)), parameters_(std::move(parameters)) {}

OptionallyLocalisedString::OptionallyLocalisedString(
    const Server::OptionallyLocalisedString& record)
    : text_(record.content.value_or("")) {
  // The record's content is then a name and not a text: its checksum becomes the id, and text_ is
  // emptied.
  if (record.inStringTable) id_ = Strings(CRCUtils::GenerateInt(std::exchange(text_, {})));
  for (const Server::OptionallyLocalisedString& parameter : record.parameters) {
    parameters_.emplace_back(parameter);
  }
}

void OptionallyLocalisedString::AddParameter(OptionallyLocalisedString parameter) {
  parameters_.push_back(std::move(parameter));
}

bool OptionallyLocalisedString::HasContent() const {
  return id_ == Strings() ? !text_.empty() : id_ != Strings::NONE;
}

std::string OptionallyLocalisedString::ToString() const {
  std::string format = id_ == Strings() ? text_ : StringTable::GetString(id_);
  // Without parameters nothing is formatted, so braces in a literal text stay as they are.
  if (parameters_.empty()) return format;
  std::vector<std::string> values;
  for (const OptionallyLocalisedString& parameter : parameters_) {
    // Names and what others wrote stand for themselves, whatever tags they have.
    const bool isValue = parameter.id_ == Strings() && parameter.parameters_.empty();
    // Only plain parameters have their tags turned into text; table texts and composed ones keep
    // their markup.
    values.push_back(isValue ? TagsAsText(parameter.text_) : parameter.ToString());
  }
  const std::vector<FormatArgument> arguments(values.begin(), values.end());
  try {
    return FormatWith(format, arguments);
  } catch (const FormatError&) {
    // Reached for instance when "{1}" is asked for and there is only one parameter.
    return format;
  }
}
