#pragma once

#include "engine/objects/Bindable.h"
#include "model/cards/Card.h"
#include "ui/pages/GuiPageContent.h"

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
