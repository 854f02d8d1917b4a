#pragma once

#include "engine/language/DateTime.h"
#include "engine/values/Event.h"
#include "protocol/Chat.h"

/// Something that was said in the chat: by a player, in his language and perhaps in the reader's,
/// or by the server. Some messages only bring a bookmark.
class ChatMessage {
 public:
  explicit ChatMessage(Chat::Message record) : message_(std::move(record)) {}

  const Chat::Message& Message() const { return message_; }
  std::string_view Id() const { return IdOf(message_); }
  DateTime Time() const;

  // Empty for a bookmark; the translation also while there is none in the player's chat language.
  std::string GetOriginalMessage() const;
  std::string GetTranslatedMessage() const;

  /// What the server says itself, in the player's language.
  std::string GetSystemMessage() const;

  void SetPlayerName(const std::string& name);
  /// Its author has another name.
  Event<> _onChanged;

  /// Empty for a message without one.
  static std::string_view IdOf(const Chat::Message& record) {
    return record.messageId ? std::string_view(*record.messageId) : std::string_view();
  }
  /// Of the language into which the player wants the chat translated, as the server calls it.
  static std::string LanguageCode();

 private:
  const Chat::Translation* In(std::string_view language) const;

  Chat::Message message_;
};
