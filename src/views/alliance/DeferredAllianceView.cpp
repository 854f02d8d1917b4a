/*
 * Resolves an alliance id to its record. Any alliance update, whichever alliance it concerns,
 * makes the view look its id up again, which is how a late answer reaches it.
 */
#include "views/alliance/DeferredAllianceView.h"

#include "model/alliance/AllianceState.h"

MEMBERS(DeferredAllianceView, Alliance, Loading, ShowPowerBreakdown)

void DeferredAllianceView::OnEnable() {
  ItemView::OnEnable();
  Listen(AllianceState::OnAllianceUpdated, &DeferredAllianceView::Refresh);
}

void DeferredAllianceView::Refresh() {
  ItemView::Refresh();
  const Ref<AllianceData> alliance = AllianceState::GetAlliance(Item(), true);
  Alliance = alliance;
  // Stays false while the lookup yields no record at all.
  Loading = alliance && alliance->NetworkBusy;
}

void DeferredAllianceView::ShowPowerBreakdown() {
  AllianceState::Instance->ShowPowerBreakdown(Item());
}
