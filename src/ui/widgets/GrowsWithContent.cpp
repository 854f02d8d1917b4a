#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/widgets/LayoutElement.h"
#include "engine/widgets/ScrollView.h"

namespace {

/// Beside a scroll view in a layout: it is as high as what it holds, and scrolls only where that is
/// higher than it may be.
class GrowsWithContent : public Component {
 public:
  float greatestHeight = 400;

 protected:
  void OnLateUpdate() override {
    const float height = Object().Get<ScrollView>()->content->Size().y;
    Object().Get<LayoutElement>()->preferredHeight = std::min(height, greatestHeight);
  }
};
MEMBERS(GrowsWithContent, greatestHeight)

}  // namespace
