/*
 * Fills the dialog from its parameters in two steps. The resources and the money flag are set at
 * once, while the cards follow when DrawnCards has them, until which the list stays empty.
 */
#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "model/cards/Card.h"
#include "model/store/StoreDialogParameters.h"
#include "ui/pages/GuiPageContent.h"
#include "views/rewards/DrawnCards.h"

namespace {

/// Shows what the player has bought, or what he got for his items.
class StorePurchaseResultDialog : public GuiPageContent {
 public:
  Bindable<std::vector<ResourceAmount>> ResourcesGained;
  Bindable<std::vector<Ref<Card>>> CardsGained;
  Bindable<bool> RealMoneyIAP;  // paid with money

 protected:
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  std::vector<std::string> cardIds_;
};

}  // namespace

MEMBERS(StorePurchaseResultDialog, ResourcesGained, CardsGained, RealMoneyIAP)

void StorePurchaseResultDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<StorePurchaseResultDialogParameters>();
  if (!shown) return;
  RealMoneyIAP = shown->Source == StorePurchaseResultDialogParameters::From::RealMoney;
  ResourcesGained = shown->ResourcesGained;
  cardIds_ = shown->CardIds;
  // Otherwise the cards of an earlier showing would stand there until the new ones come.
  CardsGained.SetListValue({});
  DrawnCards::OnceThere(shown->CardIds, {this, [this, ids = shown->CardIds](const auto& cards) {
                                           // The dialog may have been shown again with other ids
                                           // meanwhile; cardIds_ then holds the later ones, and
                                           // the late answer is dropped.
                                           if (ids == cardIds_) CardsGained.SetListValue(cards);
                                         }});
}
