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
    const bool isTranslated = Language::IsChatTranslatedByDefault();
    ChatToggle_ShowTranslated->on = isTranslated;
    ChatToggle_ShowOriginal->on = !isTranslated;
    const auto choose = [](bool translated) {
      return [translated](bool on) {
        if (on) Language::SetChatTranslatedByDefault(translated);
      };
    };
    ChatToggle_ShowTranslated->onValueChanged += {this, choose(true)};
    ChatToggle_ShowOriginal->onValueChanged += {this, choose(false)};
  }
};
MEMBERS(ChatSettingView, ChatToggle_ShowTranslated, ChatToggle_ShowOriginal)

}  // namespace
