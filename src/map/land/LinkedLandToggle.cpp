#include "engine/objects/Members.h"
#include "map/land/MapView.h"

namespace {

/// For the button that shows and hides which land the player could take.
class LinkedLandToggle : public Component {
 public:
  void Toggle() {
    if (MapView::Instance) MapView::Instance->ToggleCapturableTileView();
  }
};
MEMBERS(LinkedLandToggle, Toggle)

}  // namespace
