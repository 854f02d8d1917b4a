#pragma once

#include "definitions/ResourceAmount.h"
#include "model/alliance/DonationRecord.h"
#include "ui/lists/DynamicListView.h"

/// Who gave what for the monument, and when.
class DonationRecordView : public ItemView<Ref<DonationRecord>> {
 public:
  Bindable<std::string> PlayerId;
  Bindable<std::vector<ResourceAmount>> Amounts;
  Bindable<std::int64_t> Total, TimeStamp;

  void Refresh() override;
};
