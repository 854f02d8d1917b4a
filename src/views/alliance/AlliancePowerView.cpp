#include "engine/language/Numbers.h"
#include "engine/values/Ref.h"
#include "enums/Stats.h"
#include "model/alliance/AllianceData.h"
#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"

namespace {

/// How strong an alliance is. It has the server tell it anew.
class AlliancePowerView : public NetworkItemView<ItemView<Ref<AllianceData>>> {
 public:
  Bindable<int> PowerTotal;

  void Refresh() override;
};

}  // namespace

MEMBERS(AlliancePowerView, PowerTotal)

void AlliancePowerView::Refresh() {
  NetworkItemView::Refresh();
  if (Item()) Item()->GetPowerBreakdown();
  PowerTotal = Item() ? ToInt(Item()->GetStat(::Stats::Power)) : 0;
}
