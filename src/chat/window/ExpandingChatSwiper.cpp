#include "engine/objects/SceneEvent.h"
#include "engine/widgets/ScreenRay.h"
#include "ui/gestures/Gestures.h"
#include "ui/pages/DialogSystem.h"

namespace {

/// Tells of swipes across the widget that it stands on.
class ExpandingChatSwiper : public Component {
 public:
  SceneEvent<> OnSwipeRight, OnSwipeLeft;

 protected:
  void OnEnable() override { Listen(Gestures::Swipes, &ExpandingChatSwiper::OnSwipe); }

 private:
  void OnSwipe(const SwipeGesture& swipe) const {
    if (!DialogSystem::Empty()) return;  // it is meant for what lies over this
    const auto& area = static_cast<const RectTransform&>(GetTransform());
    if (!ScreenRay(swipe.start, *this).Hits(area)) return;
    if (swipe.direction == SwipeDirection::Right) OnSwipeRight();
    if (swipe.direction == SwipeDirection::Left) OnSwipeLeft();
  }
};
MEMBERS(ExpandingChatSwiper, OnSwipeRight, OnSwipeLeft)

}  // namespace
