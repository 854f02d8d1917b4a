#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "enums/Stats.h"
#include "model/cards/Card.h"
#include "ui/pages/GuiPageContent.h"
#include "views/cards/CardDetailStatView.h"

namespace {

/// What the dialogs about a monster's stats show: the views beside it are bound to its card.
class CardStatBreakdownDialog : public GuiPageContent {
 public:
  Bindable<Ref<::Card>> Card;
  Bindable<::Stats> Stat;
  // Why it has less than it could.
  Bindable<bool> NotInUnit, DeadTroops, LowStamina;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};

}  // namespace

MEMBERS(CardStatBreakdownDialog, Card, Stat, NotInUnit, DeadTroops, LowStamina)

void CardStatBreakdownDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<CardStatBreakdownDialogParameters>();
  if (!given || !given->Card) return;
  Stat = given->Stat;
  Card = Ref<::Card>();  // the views forget what was begun the last time
  Card = given->Card;
  NotInUnit = !given->Card->IsInSquad();
  DeadTroops = given->Card->TroopCount() < 1;
  LowStamina = given->Card->Stats[::Stats::Stamina] <= 0;
}
