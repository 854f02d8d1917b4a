#pragma once

#include "engine/values/Ref.h"
#include "model/alliance/AllianceData.h"
#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"

/// How strong an alliance is. It has the server tell it anew.
class AlliancePowerView : public NetworkItemView<ItemView<Ref<AllianceData>>> {
 public:
  Bindable<int> PowerTotal;

  void Refresh() override;
};
