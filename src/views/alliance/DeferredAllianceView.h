#pragma once

#include "ui/lists/ItemView.h"

class AllianceData;

/// An alliance of which only the id is at hand. One that the client does not know yet is asked for,
/// and shows as soon as it is there.
class DeferredAllianceView : public ItemView<std::string> {
 public:
  Bindable<Ref<AllianceData>> Alliance;
  Bindable<bool> Loading;

  void Refresh() override;
  void ShowPowerBreakdown();

 protected:
  void OnEnable() override;
};
