#pragma once

#include <optional>

#include "core/MonoSingleton.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "enums/Languages.h"
#include "saving/PropertyList.h"

namespace Server {
struct UpdateGameDefinitions;
}

enum class LanguagePurpose { UI, Chat };

/// The languages that the player uses: one for the interface, and one into which chat is
/// translated. At first these are the device's own. The server knows them too.
class Language : public MonoSingleton<Language> {
 public:
  Languages defaultLanguage = Languages::EnglishUS;

  static Languages GetLanguage(LanguagePurpose purpose);
  /// Counts at once, and until the server has answered, whatever it had stored before.
  /// OnLanguageChanged follows when it has agreed, or refused: then the former one counts again.
  static void SetLanguage(LanguagePurpose purpose, Languages language);
  static bool IsChatTranslatedByDefault() { return Instance->current_.chatTranslated; }
  static void SetChatTranslatedByDefault(bool translated);

  /// Takes over what the server has stored for the player.
  static void EnsureLanguageSettingsMatchThese(Languages ui, Languages chat, bool translateChat);

  /// For the settings that were saved on the device.
  static Wait WaitOnLanguage();

  static Global<Event<>> OnLanguageChanged;

 protected:
  void OnStart() override;

 private:
  struct Choices {
    Dictionary<LanguagePurpose, Languages> languages;
    bool chatTranslated = false;
  };

  Languages In(const Choices& choices, LanguagePurpose purpose) const;
  void Save(PropertyList& properties);
  void Load(const PropertyList& properties, bool isNewFile);
  void OnUpdateGameDefinitions(const Server::UpdateGameDefinitions& definitions);
  void Choose(Choices choices);
  void TellServer();
  void OnAnswered(const Choices& told, int messageId, int status);
  static void Announce();

  Choices current_;
  std::optional<Choices> stored_;  // what the server has, while it has not answered a choice
  int unanswered_ = 0;
  bool loaded_ = false;
};
