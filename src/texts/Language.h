#pragma once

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
  /// Counts at once; OnLanguageChanged follows when the server has agreed.
  static void SetLanguage(LanguagePurpose purpose, Languages language);
  static bool IsChatTranslatedByDefault() { return Instance->chatTranslated_; }
  static void SetChatTranslatedByDefault(bool translated);

  /// Takes over what the server has stored for the player.
  static void EnsureLanguageSettingsMatchThese(Languages ui, Languages chat, bool translateChat);

  /// For the settings that were saved on the device.
  static Wait WaitOnLanguage();

  static Global<Event<>> OnLanguageChanged;

 protected:
  void OnStart() override;

 private:
  void Save(PropertyList& properties);
  void Load(const PropertyList& properties, bool isNewFile);
  void OnUpdateGameDefinitions(const Server::UpdateGameDefinitions& definitions);
  void TellServer();
  static void Announce();

  Dictionary<LanguagePurpose, Languages> current_;
  bool chatTranslated_ = false;
  bool loaded_ = false;
  bool unannounced_ = false;  // the player's last choice: the server has not answered yet, or never
};
