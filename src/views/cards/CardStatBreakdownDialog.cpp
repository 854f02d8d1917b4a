#include "views/cards/CardStatBreakdownDialog.h"

#include "engine/objects/Members.h"
#include "enums/Stats.h"
#include "views/cards/CardDetailStatView.h"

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
