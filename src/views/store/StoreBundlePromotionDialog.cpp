#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "model/store/StoreBundleDefinition.h"
#include "model/store/StoreBundleState.h"
#include "ui/pages/GuiPageContent.h"
#include "views/interstitials/InterstitialButtons.h"
#include "views/store/StoreBundleView.h"

namespace {

/// Presents one offer, which StoreBundlePromotionDialogParameters name.
class StoreBundlePromotionDialog : public GuiPageContent {
 public:
  Bindable<Ref<StoreBundleDefinition>> storeBundleDefinition;
  Bindable<DateTime> ExpirationTime;
  Bindable<bool> ExpirationTimeValid;
  Bindable<bool> ExpiredBeforeTimeout;  ///< it can't be bought any more
  Bindable<bool> IsForSale;             ///< here
  Bindable<bool> IsPack;                ///< of cards, which are sold on a page of their own
  Bindable<bool> IsGift;                ///< is never for sale by itself

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override { ReCheckBundleState(); }

 private:
  void ReCheckBundleState();
};

}  // namespace

MEMBERS(StoreBundlePromotionDialog, storeBundleDefinition, ExpirationTime, ExpirationTimeValid,
        ExpiredBeforeTimeout, IsForSale, IsPack, IsGift)

void StoreBundlePromotionDialog::OnEnable() {
  ListenWhileOpen(StoreBundleState::_onUpdateStoreBundles,
                  &StoreBundlePromotionDialog::ReCheckBundleState);
  Listen(Object().Get<StoreBundleView>()->OnTransactionSuccess,
         [] { InterstitialInteraction::_onInterstitialInteraction(); });
}

void StoreBundlePromotionDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<StoreBundlePromotionDialogParameters>();
  const Ref<StoreBundleDefinition> bundle = shown ? shown->StoreBundle : nullptr;
  storeBundleDefinition = bundle;
  IsGift = bundle && bundle->unavailableForPurchase;
  ExpirationTime = bundle ? bundle->EndTime() : DateTime();
  ReCheckBundleState();
}

/// By its id: it may be a part of the offer, or a pop-up's own copy.
void StoreBundlePromotionDialog::ReCheckBundleState() {
  const Ref<StoreBundleDefinition>& bundle = storeBundleDefinition;
  ExpiredBeforeTimeout =
      !bundle || !StoreBundleState::PurchasableStoreBundleValid(
                     StoreBundleState::Instance->StoreBundles[bundle->storeBundleId]);
  ExpirationTimeValid = !ExpiredBeforeTimeout && bundle->HasEndTime();
  IsForSale = !ExpiredBeforeTimeout && !bundle->isDrawPack;
  IsPack = !ExpiredBeforeTimeout && bundle->isDrawPack && !IsGift;
}
