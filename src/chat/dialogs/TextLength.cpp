/*
 * Measures a text against one of the limits in the chat settings, chosen by a pointer to member.
 */
#include "chat/dialogs/TextLength.h"

#include "engine/language/Utf16.h"

TextLength LengthOf(const std::string& text,
                    OptionalRecord<Chat::InputFilter> Chat::ChatSettings::*limits) {
  if (!ChatState::Settings) return TextLength::Unknown;
  const OptionalRecord<Chat::InputFilter>& limit = *ChatState::Settings.*limits;
  // The length counts UTF-16 units, not bytes: "é" is 1, and most emoji are 2.
  const int length = int(Utf16Length(text));
  if (!limit) return TextLength::Fits;
  // Both bounds belong to the range: with 3 to 20, lengths 3 and 20 fit.
  if (length < limit->min) return TextLength::TooShort;
  return length > limit->max ? TextLength::TooLong : TextLength::Fits;
}
