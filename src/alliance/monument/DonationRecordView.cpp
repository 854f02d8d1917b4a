#include "alliance/monument/DonationRecordView.h"

MEMBERS(DonationRecordView, PlayerId, Amounts, Total, TimeStamp)
LIST(DonationsListView, DonationRecordView)

void DonationRecordView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  PlayerId = Item()->playerId.value_or("");
  Amounts = std::vector<ResourceAmount>(Item()->resources.begin(), Item()->resources.end());
  Total = Item()->resourceTotal;
  TimeStamp = Item()->time;
}
