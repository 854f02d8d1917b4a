#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/sound/AudioManager.h"

namespace {

/// Lets the player hear that pages come and go. One dialog after the other sounds once.
class PageSounds : public Component {
 public:
  std::string pageOpens, dialogOpens, dialogCloses;
  std::string messageOpens;  ///< which mostly tells that something can't be

 protected:
  void OnEnable() override {
    Listen(MenuSystem::OnPageChanged, [this](GuiPageIdentifier page) {
      if (page != GuiPageIdentifier::None) AudioManager::PlayFX(pageOpens);
    });
    Listen(DialogSystem::OnPagesUpdated, [this](GuiPageIdentifier now, GuiPageIdentifier before) {
      if (now == GuiPageIdentifier::s_dialog_general_info) {
        AudioManager::PlayFX(messageOpens);
      } else if (now == GuiPageIdentifier::None || before == GuiPageIdentifier::None) {
        AudioManager::PlayFX(now == GuiPageIdentifier::None ? dialogCloses : dialogOpens);
      }
    });
  }
};
MEMBERS(PageSounds, pageOpens, dialogOpens, dialogCloses, messageOpens)

}  // namespace
