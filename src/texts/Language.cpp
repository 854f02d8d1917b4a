/*
 * Keeps which languages the player uses for the interface and for chat, and brings them in line
 * with the server. A new choice counts in current_ at once, while stored_ remembers what the
 * server last had. When the last outstanding answer arrives, the choice stands or stored_ comes
 * back, and then listeners are told and the settings saved. OnStart puts the device's language in
 * place and registers the handlers that load saved settings and pick a chat language by country.
 */
#include "texts/Language.h"

#include "core/DictionaryExtensions.h"
#include "diagnostics/native/Plugin.h"
#include "engine/objects/Members.h"
#include "engine/platform/Device.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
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
  // Codes are looked up whole: "zh-Hant" has its own entry beside "zh", and one that isn't listed,
  // such as "nl", gives the fallback.
  return TryGetWithDefault(kLanguages, Device::facts.language, otherwise);
}

}  // namespace

Global<Event<>> Language::OnLanguageChanged;

Languages Language::In(const Choices& choices, LanguagePurpose purpose) const {
  return TryGetWithDefault(choices.languages, purpose, defaultLanguage);
}

Languages Language::GetLanguage(LanguagePurpose purpose) {
  // English also answers callers that ask before the component exists. The setters have no such
  // fallback and need Instance.
  return Instance ? Instance->In(Instance->current_, purpose) : Languages::EnglishUS;
}

void Language::SetLanguage(LanguagePurpose purpose, Languages language) {
  Choices choices = Instance->current_;
  choices.languages[purpose] = language;
  Instance->Choose(std::move(choices));
}

void Language::SetChatTranslatedByDefault(bool translated) {
  Choices choices = Instance->current_;
  choices.chatTranslated = translated;
  Instance->Choose(std::move(choices));
}

void Language::EnsureLanguageSettingsMatchThese(Languages ui, Languages chat, bool translateChat) {
  // What was on its way when the player chose does not undo his choice.
  const bool isChoosing = Instance->stored_.has_value();
  // While a choice is open, the server's report goes into stored_, so that a refusal falls back to
  // the newest state and not to an outdated one.
  Choices& choices = isChoosing ? *Instance->stored_ : Instance->current_;
  bool changed = std::exchange(choices.chatTranslated, translateChat) != translateChat;
  // The default is no choice: whoever has made none still gets the chat language of the country.
  for (auto [purpose, language] :
       {std::pair(LanguagePurpose::UI, ui), {LanguagePurpose::Chat, chat}}) {
    if (language == Instance->In(choices, purpose)) continue;
    choices.languages[purpose] = language;
    changed = true;
  }
  // During an open choice OnAnswered makes the announcement, so none is needed here.
  if (changed && !isChoosing) Announce();
}

Wait Language::WaitOnLanguage() {
  return Until([] { return Instance && Instance->loaded_; });
}

void Language::OnStart() {
  current_.languages[LanguagePurpose::UI] = LanguageOfDevice(defaultLanguage);
  GameServer4X::_onUpdateGameDefinitions += {this, &Language::OnUpdateGameDefinitions};
  PropertyStore::AddSaveHandler({this, &Language::Save});
  PropertyStore::AddLoadHandler({this, &Language::Load});
}

void Language::Save(PropertyList& properties) {
  for (LanguagePurpose purpose : EnumUtils::GetValues<LanguagePurpose>()) {
    // A purpose without an entry is removed from the file too, so that after the next start it
    // still counts as not chosen.
    if (const Languages* language = current_.languages.Find(purpose)) {
      properties.AddProperty(KeyOf(purpose), *language);
    } else {
      properties.RemoveProperty(KeyOf(purpose));
    }
  }
  properties.AddProperty(kChatTranslate, current_.chatTranslated);
}

void Language::Load(const PropertyList& properties, bool) {
  for (LanguagePurpose purpose : EnumUtils::GetValues<LanguagePurpose>()) {
    // An empty value leaves the entry alone, so the device's language set in OnStart survives when
    // nothing was saved.
    if (properties.AsString(KeyOf(purpose)).empty()) continue;
    current_.languages[purpose] = properties.AsEnum(KeyOf(purpose), defaultLanguage);
  }
  // Without a saved value chat is translated, although the field is false until loading.
  current_.chatTranslated = properties.AsBool(kChatTranslate, true);
  loaded_ = true;
}

/// Somebody who never chose a chat language gets that of the country.
void Language::OnUpdateGameDefinitions(const Server::UpdateGameDefinitions& definitions) {
  if (current_.languages.ContainsKey(LanguagePurpose::Chat)) return;
  // The entry is made even if no country matches, and from then on later definitions leave it
  // alone.
  Languages& chat = current_.languages[LanguagePurpose::Chat] = defaultLanguage;
  std::string country = VNPlugin::Plugin::GetDeviceCountryCode();
  for (const Server::LanguageDefinition& language : definitions.languages) {
    if (language.code == country && language.chatTranslate) chat = language.language;
  }
}

void Language::Choose(Choices choices) {
  // Only the first of several quick choices fills this. Going from A to B to C keeps A, unless the
  // server accepts B in the meantime.
  if (!stored_) stored_ = current_;
  current_ = std::move(choices);
  TellServer();
}

void Language::TellServer() {
  ++unanswered_;
  const Server::ChangeLanguage change{.language = GetLanguage(LanguagePurpose::UI),
                                      .languageChat = GetLanguage(LanguagePurpose::Chat),
                                      .translateChat = current_.chatTranslated};
  // The copy in told is what this message carries; current_ may have moved on by the time the
  // answer comes.
  GameServer4X::Send(change, {this, [this, told = current_](int messageId, int status) {
                                OnAnswered(told, messageId, status);
                              }});
}

void Language::OnAnswered(const Choices& told, int messageId, int status) {
  if (IsHandled(status)) stored_ = told;
  // With two messages under way the first answer only lowers the count to 1; the last one decides.
  if (--unanswered_ > 0) return;
  // No verdict came, so the present choice is sent again, with stored_ kept for a later refusal.
  if (IsCutOff(messageId, status)) return TellServer();
  // Choose fills stored_ before anything is sent and only the next line clears it, so it has a
  // value here. If B was accepted and C refused, this returns to B.
  if (IsRefused(status)) current_ = *stored_;
  stored_.reset();
  Announce();
}

void Language::Announce() {
  OnLanguageChanged();
  PropertyStore::Save();
}
