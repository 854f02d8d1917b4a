/*
 * Shows one donation to the monument by copying the fields of its DonationRecord into bindable
 * values whenever the row refreshes.
 */
#include "definitions/ResourceAmount.h"
#include "model/alliance/DonationRecord.h"
#include "ui/lists/DynamicListView.h"

namespace {

/// Who gave what for the monument, and when.
class DonationRecordView : public ItemView<Ref<DonationRecord>> {
 public:
  Bindable<std::string> PlayerId;
  Bindable<std::vector<ResourceAmount>> Amounts;
  Bindable<std::int64_t> Total, TimeStamp;

  void Refresh() override;
};

}  // namespace

MEMBERS(DonationRecordView, PlayerId, Amounts, Total, TimeStamp)
LIST(DonationsListView, DonationRecordView)

void DonationRecordView::Refresh() {
  ItemView::Refresh();
  // A row without an item keeps its former values.
  if (!Item()) return;
  PlayerId = Item()->playerId.value_or("");
  // Built from a range of iterators, which gives the row its own vector, separate from the
  // record's resources.
  Amounts = std::vector<ResourceAmount>(Item()->resources.begin(), Item()->resources.end());
  Total = Item()->resourceTotal;
  TimeStamp = Item()->time;
}
