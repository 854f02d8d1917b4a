#pragma once

#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "texts/Language.h"

namespace Server {
struct LanguageDefinition;
}

/// A row of the settings page, with which the player chooses one language for one purpose.
class LanguageSettingEntryView : public Component {
 public:
  Handle<Toggle> LanguageToggle;
  Handle<Text> TitleText;

  void SetupSetting(const Server::LanguageDefinition& language, LanguagePurpose purpose,
                    Handle<ToggleGroup> group);

 protected:
  void OnEnable() override;

 private:
  void ShowChoice();
  void ChangeSetting(bool on);

  Languages languageOption_{};
  LanguagePurpose togglePurpose_{};
};
