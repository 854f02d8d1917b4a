/*
 * Ties two toggles to the language setting for chat translation, in both directions: a toggle that
 * goes on writes the setting, and a language change sets both toggles from it again.
 */
#include "engine/objects/Members.h"
#include "engine/widgets/Toggle.h"
#include "texts/Language.h"

namespace {

/// Whether the player reads the chat translated or as it was written. The two toggles are a group.
class ChatSettingView : public Component {
 public:
  Handle<Toggle> ChatToggle_ShowTranslated, ChatToggle_ShowOriginal;

 protected:
  void OnStart() override {
    const auto choose = [](bool translated) {
      return [translated](bool on) {
        // The toggle that goes off is skipped, and so is a value that is stored already. So
        // nothing is written back when ShowChoice sets the toggles from the stored value.
        const bool isNew = translated != Language::IsChatTranslatedByDefault();
        if (on && isNew) Language::SetChatTranslatedByDefault(translated);
      };
    };
    ShowChoice();
    ChatToggle_ShowTranslated->onValueChanged += {this, choose(true)};
    ChatToggle_ShowOriginal->onValueChanged += {this, choose(false)};
    Language::OnLanguageChanged += {this, &ChatSettingView::ShowChoice};
  }

 private:
  void ShowChoice() {
    const bool isTranslated = Language::IsChatTranslatedByDefault();
    ChatToggle_ShowTranslated->on = isTranslated;
    ChatToggle_ShowOriginal->on = !isTranslated;
  }
};
MEMBERS(ChatSettingView, ChatToggle_ShowTranslated, ChatToggle_ShowOriginal)

}  // namespace
