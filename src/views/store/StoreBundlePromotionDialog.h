#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "model/store/StoreBundleDefinition.h"
#include "ui/pages/GuiPageContent.h"

/// Presents one offer, which StoreBundlePromotionDialogParameters name.
class StoreBundlePromotionDialog : public GuiPageContent {
 public:
  Bindable<Ref<StoreBundleDefinition>> storeBundleDefinition;
  Bindable<DateTime> ExpirationTime;
  Bindable<bool> ExpirationTimeValid;
  Bindable<bool> ExpiredBeforeTimeout;  ///< it can't be bought any more
  Bindable<bool> IsForSale;             ///< here
  Bindable<bool> IsPack;                ///< of cards, which are sold on a page of their own
  Bindable<bool> IsGift;                ///< was never for sale

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  void ReCheckBundleState();
};
