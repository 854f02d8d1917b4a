#pragma once

#include "model/player/Benefit.h"
#include "ui/lists/DynamicListView.h"

/// One line of what something gives: so much of a resource, or anything else with an icon and
/// words.
class BenefitView : public ItemView<Ref<Benefit>> {
 public:
  Bindable<bool> IsResource;
  Bindable<int> BenefitAmount;  // of a resource
  Bindable<bool> HasDescription;

  void Refresh() override;

 private:
  void Show(const Benefit& benefit);
};

class BenefitListView : public DynamicListView<BenefitView> {
 public:
  bool IncludeResources = true;  // the scene sets it

 protected:
  bool IncludeItem(const Ref<Benefit>& benefit) override {
    return IncludeResources || !benefit->Resource;
  }
};
