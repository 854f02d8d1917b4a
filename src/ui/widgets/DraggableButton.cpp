#include "engine/objects/Members.h"
#include "engine/widgets/Button.h"
#include "ui/gestures/GestureMonitor.h"

namespace {

/// A button on something that can be dragged: a finger that moved or held still does not press it.
class DraggableButton : public Button {
 public:
  void OnPointerClick(PointerEventData& data) override {
    if (GestureMonitor::TapValid()) return Button::OnPointerClick(data);
    data.eligibleForClick = false;
  }
  void OnSubmit() override {
    if (GestureMonitor::TapValid()) Button::OnSubmit();
  }
};
MEMBERS(DraggableButton)

}  // namespace
