#include "engine/objects/Members.h"
#include "engine/widgets/ScrollView.h"
#include "engine/world/BoxCollider2D.h"

namespace {

/// Beside what takes dragged things in a scroll view. Scrolled out of sight it lies under other
/// widgets, and must not take what is meant for those.
class DropsInSight : public Component {
 protected:
  void OnUpdate() override {
    const Handle<ScrollView> list = Object().GetInParents<ScrollView>();
    if (!list) return;  // it has left its list, and is removed by the end of the frame
    const RectTransform& own = RectTransform::Of(*this);
    const RectTransform& view = RectTransform::Of(*list);
    const Vector3 centre = own.LocalToWorld().Point(own.LocalRect().Centre());
    const Vector2 place = view.LocalToWorld().Inverse().Point(centre).XY();
    Object().Get<BoxCollider2D>()->SetEnabled(view.LocalRect().Contains(place));
  }
};
MEMBERS(DropsInSight)

}  // namespace
