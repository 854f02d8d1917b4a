#include "texts/Language.h"

#include "core/DictionaryExtensions.h"
#include "diagnostics/native/Plugin.h"
#include "engine/objects/Members.h"
#include "engine/platform/Device.h"
#include "net/GameServer4X.h"
#include "protocol/Definitions.h"
#include "protocol/StringTable.h"
#include "saving/PropertyStore.h"

MEMBERS(Language, defaultLanguage)
ENUM_MEMBERS(LanguagePurpose, UI, Chat)

namespace {

constexpr std::string_view kChatTranslate = "language_chattranslate";

std::string KeyOf(LanguagePurpose purpose) { return Format("language_current_{0}", purpose); }

Languages LanguageOfDevice(Languages otherwise) {
  static const Dictionary<std::string, Languages> kLanguages{
      {"en", Languages::EnglishUS},
      {"fr", Languages::French},
      {"it", Languages::Italian},
      {"de", Languages::German},
      {"es", Languages::Spanish},
      {"pt", Languages::PortugueseBrazil},
      {"ru", Languages::Russian},
      {"zh", Languages::SimplifiedChinese},
      {"zh-Hant", Languages::TraditionalChinese},
      {"ja", Languages::Japanese},
      {"ko", Languages::Korean}};
  return TryGetWithDefault(kLanguages, Device::facts.language, otherwise);
}

}  // namespace

Global<Event<>> Language::OnLanguageChanged;

Languages Language::GetLanguage(LanguagePurpose purpose) {
  if (!Instance) return Languages::EnglishUS;
  return TryGetWithDefault(Instance->current_, purpose, Instance->defaultLanguage);
}

void Language::SetLanguage(LanguagePurpose purpose, Languages language) {
  Instance->current_[purpose] = language;
  Instance->TellServer();
}

void Language::SetChatTranslatedByDefault(bool translated) {
  Instance->chatTranslated_ = translated;
  Instance->TellServer();
}

void Language::EnsureLanguageSettingsMatchThese(Languages ui, Languages chat, bool translateChat) {
  bool changed = Instance->unannounced_;
  if (std::exchange(Instance->chatTranslated_, translateChat) != translateChat) changed = true;
  // The default is no choice: whoever has made none still gets the chat language of the country.
  for (auto [purpose, language] :
       {std::pair(LanguagePurpose::UI, ui), {LanguagePurpose::Chat, chat}}) {
    if (language == GetLanguage(purpose)) continue;
    Instance->current_[purpose] = language;
    changed = true;
  }
  if (changed) Announce();
}

Wait Language::WaitOnLanguage() {
  return Until([] { return Instance && Instance->loaded_; });
}

void Language::OnStart() {
  current_[LanguagePurpose::UI] = LanguageOfDevice(defaultLanguage);
  GameServer4X::_onUpdateGameDefinitions += {this, &Language::OnUpdateGameDefinitions};
  PropertyStore::AddSaveHandler({this, &Language::Save});
  PropertyStore::AddLoadHandler({this, &Language::Load});
}

void Language::Save(PropertyList& properties) {
  for (LanguagePurpose purpose : EnumUtils::GetValues<LanguagePurpose>()) {
    if (const Languages* language = current_.Find(purpose)) {
      properties.AddProperty(KeyOf(purpose), *language);
    } else {
      properties.RemoveProperty(KeyOf(purpose));
    }
  }
  properties.AddProperty(kChatTranslate, chatTranslated_);
}

void Language::Load(const PropertyList& properties, bool) {
  for (LanguagePurpose purpose : EnumUtils::GetValues<LanguagePurpose>()) {
    if (properties.AsString(KeyOf(purpose)).empty()) continue;
    current_[purpose] = properties.AsEnum(KeyOf(purpose), defaultLanguage);
  }
  chatTranslated_ = properties.AsBool(kChatTranslate, true);
  loaded_ = true;
}

/// Somebody who never chose a chat language gets that of the country.
void Language::OnUpdateGameDefinitions(const Server::UpdateGameDefinitions& definitions) {
  if (current_.ContainsKey(LanguagePurpose::Chat)) return;
  Languages& chat = current_[LanguagePurpose::Chat] = defaultLanguage;
  std::string country = VNPlugin::Plugin::GetDeviceCountryCode();
  for (const Server::LanguageDefinition& language : definitions.languages) {
    if (language.code == country && language.chatTranslate) chat = language.language;
  }
}

void Language::TellServer() {
  unannounced_ = true;
  Server::ChangeLanguage change{.language = GetLanguage(LanguagePurpose::UI),
                                .languageChat = GetLanguage(LanguagePurpose::Chat),
                                .translateChat = chatTranslated_};
  GameServer4X::Send(change, {this, [](int, int status) {
                                if (IsHandled(status)) Announce();
                              }});
}

void Language::Announce() {
  Instance->unannounced_ = false;
  OnLanguageChanged();
  PropertyStore::Save();
}
