#pragma once

#include "events/auction/AuctionLot.h"
#include "ui/pages/GuiPageContent.h"

class InputField;

struct AuctionPriceDialogParameters {
  Ref<AuctionLot> Lot;
  Callback<void(int price)> OnConfirmPressed;

  bool operator==(const AuctionPriceDialogParameters&) const = default;
};

/// The player names a price, which has to be within limits.
class AuctionPriceDialog : public GuiPageContent {
 public:
  Handle<InputField> inputField;

  Bindable<Ref<::Card>> Card;
  Bindable<int> Minimum, Maximum;
  Bindable<int> Price;
  Bindable<bool> PriceIsValid;

  void OnConfirm();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override { ShowLimits(); }

  struct Limits {
    int least, most;
  };
  virtual Limits LimitsFor(const AuctionLot& lot) const = 0;

 private:
  void ShowLimits();
  void SetPrice(const std::string& text);
};

/// What he bids.
class AuctionSetBidDialog : public AuctionPriceDialog {
 protected:
  Limits LimitsFor(const AuctionLot& lot) const override;
};

/// The least that he wants for his own card.
class AuctionSetReserveDialog : public AuctionPriceDialog {
 protected:
  Limits LimitsFor(const AuctionLot& lot) const override;
};
