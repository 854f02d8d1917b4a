#include "store/vip/VipPage.h"

#include "engine/objects/Members.h"
#include "enums/InterstitialTypes.h"
#include "ui/pages/GuiPage.h"
#include "views/interstitials/InterstitialManager.h"

MEMBERS(VipPage)

void VipPage::OnEnable() {
  Listen(InterstitialManager::_onInterstitialAdded,
         [this](const Ref<Interstitial>& news, bool& shows) {
           shows |= news->Type() == InterstitialTypes::VIPLevelUp && ParentPage().IsOpen();
         });
}
