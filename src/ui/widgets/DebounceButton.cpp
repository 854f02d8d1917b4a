#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/Button.h"

namespace {

/// A button that is not pressed by a finger that rests on it.
class DebounceButton : public Button {
 public:
  float debounceTime = 1;  ///< seconds

  void OnPointerDown(PointerEventData& data) override {
    Button::OnPointerDown(data);
    pressedAt_ = Clock::TouchTime();
  }
  void OnPointerClick(PointerEventData& data) override {
    if (Clock::TouchTime() - pressedAt_ < debounceTime) return Button::OnPointerClick(data);
    data.eligibleForClick = false;
  }

 private:
  double pressedAt_ = 0;
};
MEMBERS(DebounceButton, debounceTime)

}  // namespace
