/*
 * Ties one toggle to one language and purpose: turning it on sets the language, and each language
 * change sets the toggle anew, so a refused choice jumps back by itself.
 */
#include "texts/LanguageSettingEntryView.h"

#include "engine/objects/Members.h"
#include "protocol/CatalogueDefinitions.h"

MEMBERS(LanguageSettingEntryView, LanguageToggle, TitleText)

void LanguageSettingEntryView::OnEnable() {
  Listen(Language::OnLanguageChanged, &LanguageSettingEntryView::ShowChoice);
}

void LanguageSettingEntryView::SetupSetting(const Server::LanguageDefinition& language,
                                            LanguagePurpose purpose, Handle<ToggleGroup> group) {
  languageOption_ = language.language;
  togglePurpose_ = purpose;
  TitleText->text = language.name;
  ShowChoice();
  LanguageToggle->group = group;
}

void LanguageSettingEntryView::ShowChoice() {
  if (!LanguageToggle) return;
  // Only the player's clicks count as a choice.
  LanguageToggle->onValueChanged -= {this, &LanguageSettingEntryView::ChangeSetting};
  // The handler is off during this assignment; otherwise showing the current language would send
  // it to the server as a new choice.
  LanguageToggle->on = languageOption_ == Language::GetLanguage(togglePurpose_);
  LanguageToggle->onValueChanged += {this, &LanguageSettingEntryView::ChangeSetting};
}

void LanguageSettingEntryView::ChangeSetting(bool on) {
  // A toggle that goes off is ignored, since the one that goes on carries the choice.
  if (on) Language::SetLanguage(togglePurpose_, languageOption_);
}
