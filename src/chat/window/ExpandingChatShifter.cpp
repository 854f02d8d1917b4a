#include "diagnostics/native/Plugin.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/LayoutElement.h"
#include "engine/world/Screen.h"

namespace {

/// Keeps the line that the player writes above the device's keyboard.
class ExpandingChatShifter : public Component {
 public:
  Handle<LayoutElement> TargetElement;  ///< the room below the line
  Handle<RectTransform> OffsetWindow;   ///< what lies below it anyway

 protected:
  void OnUpdate() override {
    const int height = KeyboardHeight();
    if (std::exchange(previousKeyHeight_, height) == height) return;
    const float covered = float(height) / Canvas::RootOf(*this)->PixelsPerUnit();
    TargetElement->preferredHeight = std::max(0.0f, covered - OffsetWindow->LocalRect().height);
  }

 private:
  static constexpr int kAboveIt = 50;

  /// In pixels, with some room above it.
  static int KeyboardHeight() {
    if (!VNPlugin::Plugin::IsKeyboardVisible()) return 0;
    return int(Screen::size.y) - VNPlugin::Plugin::GetVisibleFrameHeight() + kAboveIt;
  }

  int previousKeyHeight_ = 0;
};
MEMBERS(ExpandingChatShifter, TargetElement, OffsetWindow)

}  // namespace
