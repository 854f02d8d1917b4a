/*
 * Mirrors the spinner's state into a bindable, from the moment the component is enabled.
 */
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "ui/pages/GlobalSpinner.h"

namespace {

/// Lets a page react to the spinner.
class GlobalSpinnerView : public Component {
 public:
  Bindable<bool> SpinnerIsActive;

 protected:
  void OnEnable() override;

 private:
  void Refresh(bool active) { SpinnerIsActive = active; }
};

}  // namespace

MEMBERS(GlobalSpinnerView, SpinnerIsActive)

void GlobalSpinnerView::OnEnable() {
  Listen(GlobalSpinner::_onGlobalSpinnerStateChange, &GlobalSpinnerView::Refresh);
  // The event tells only of changes. Without this first look, a page enabled while the spinner is
  // up would not know of it.
  Refresh(GlobalSpinner::IsActive());
}
