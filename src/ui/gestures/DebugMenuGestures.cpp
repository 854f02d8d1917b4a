#include "diagnostics/VNBuildConfiguration.h"
#include "diagnostics/debug/DebugMenu.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "ui/gestures/Gestures.h"

namespace {

/// In development builds, gives the developers their menu: six fingers pull it out of the left
/// edge, and one pushes it back.
class DebugMenuGestures : public Component {
 public:
  Handle<SceneObject> menu;  // a template

 protected:
  void OnStart() override {
    if (VNBuildConfiguration::Current != VNBuildConfiguration::Build::Development) return;
    const Handle<DebugMenu> shown = SceneObject::Clone(*menu, GetTransform()).Get<DebugMenu>();
    if (!shown) return;  // there is one already
    Gestures::Swipes += {shown.get(), [shown](const SwipeGesture& swipe) {
                           if (swipe.direction == SwipeDirection::Right) {
                             shown->OnSwipeRight(swipe.start);
                           }
                         }};
    Gestures::Releases += {shown.get(), [shown](const ReleaseGesture& release) {
                             shown->OnRelease(release.position);
                           }};
  }
};
MEMBERS(DebugMenuGestures, menu)

}  // namespace
