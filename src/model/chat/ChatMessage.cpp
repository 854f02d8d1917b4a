/*
 * Picks the text of a message that the reader is to see. Original and translation are both looked
 * up by language through In, which finds nothing for a bookmark. A system message is converted to
 * the game's own text type and localised there.
 */
#include "model/chat/ChatMessage.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "protocol/Shared.h"
#include "texts/Language.h"
#include "texts/OptionallyLocalisedString.h"

namespace {

/// Both servers speak of such texts in the same way.
Server::OptionallyLocalisedString AsOfGame(const Chat::OptionallyLocalisedString& text) {
  Server::OptionallyLocalisedString same{.content = text.content,
                                         .inStringTable = text.inStringTable};
  // Parameters are texts of the same type and may have parameters themselves, hence the recursion.
  for (const auto& parameter : text.parameters) same.parameters.push_back(AsOfGame(parameter));
  return same;
}

}  // namespace

std::string ChatMessage::LanguageCode() {
  const auto language =
      GameDefinitions::LanguageDefinitions[Language::GetLanguage(LanguagePurpose::Chat)];
  return language ? language->code.value_or("") : "";
}

DateTime ChatMessage::Time() const { return TimeUtils::FromUnixTime(message_.time); }

// The pointer leads into message_, so it must not outlive this object.
const Chat::Translation* ChatMessage::In(std::string_view language) const {
  if (message_.bookmark) return nullptr;
  const auto found = std::ranges::find_if(
      message_.translations, [&](const auto& text) { return text.language == language; });
  return found == message_.translations.end() ? nullptr : &*found;
}

std::string ChatMessage::GetOriginalMessage() const {
  // Also makes sure that front() below has an element to return.
  if (message_.bookmark || message_.translations.empty()) return "";
  const Chat::Translation* original = In(message_.originalLanguage);
  // Some text is better than an empty line.
  return (original ? *original : message_.translations.front()).content.value_or("");
}

std::string ChatMessage::GetTranslatedMessage() const {
  const Chat::Translation* translation = In(LanguageCode());
  return translation ? translation->content.value_or("") : "";
}

std::string ChatMessage::GetSystemMessage() const {
  if (!message_.systemMessage) return "";
  return OptionallyLocalisedString(AsOfGame(*message_.systemMessage)).ToString();
}

void ChatMessage::SetPlayerName(const std::string& name) {
  // An unchanged name raises no event, so listeners don't redraw for nothing.
  if (message_.playerName == name) return;
  message_.playerName = name;
  _onChanged();
}
