#include "ui/pages/GlobalSpinnerView.h"

#include "engine/objects/Members.h"
#include "ui/pages/GlobalSpinner.h"

MEMBERS(GlobalSpinnerView, SpinnerIsActive)

void GlobalSpinnerView::OnEnable() {
  GlobalSpinner::_onGlobalSpinnerStateChange += {this, &GlobalSpinnerView::Refresh};
  Refresh(GlobalSpinner::IsActive());
}

void GlobalSpinnerView::OnDisable() {
  GlobalSpinner::_onGlobalSpinnerStateChange -= {this, &GlobalSpinnerView::Refresh};
}
