#include "ui/pages/GlobalSpinnerView.h"

#include "engine/objects/Members.h"
#include "ui/pages/GlobalSpinner.h"

MEMBERS(GlobalSpinnerView, SpinnerIsActive)

void GlobalSpinnerView::OnEnable() {
  Listen(GlobalSpinner::_onGlobalSpinnerStateChange, &GlobalSpinnerView::Refresh);
  Refresh(GlobalSpinner::IsActive());
}
