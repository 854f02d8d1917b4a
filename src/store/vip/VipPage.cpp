#include "engine/objects/Members.h"
#include "enums/InterstitialTypes.h"
#include "ui/pages/GuiPageContent.h"
#include "views/interstitials/InterstitialManager.h"

namespace {

/// Where the player sees his VIP level and raises it: what a new one brings shows at once.
class VipPage : public GuiPageContent {
 protected:
  void OnEnable() override;
};

}  // namespace

MEMBERS(VipPage)

void VipPage::OnEnable() {
  ListenWhileOpen(InterstitialManager::_onInterstitialAdded,
                  [](const Ref<Interstitial>& news, bool& shows) {
                    shows |= news->Type() == InterstitialTypes::VIPLevelUp;
                  });
}
