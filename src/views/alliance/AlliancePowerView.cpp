#include "views/alliance/AlliancePowerView.h"

#include "engine/language/Numbers.h"
#include "enums/Stats.h"

MEMBERS(AlliancePowerView, PowerTotal)

void AlliancePowerView::Refresh() {
  NetworkItemView::Refresh();
  if (Item()) Item()->GetPowerBreakdown();
  PowerTotal = Item() ? ToInt(Item()->GetStat(::Stats::Power)) : 0;
}
