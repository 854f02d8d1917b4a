#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "map/land/MapView.h"
#include "model/map/MapData.h"

namespace {

/// For the button that shows and hides which land the player could take.
class LinkedLandToggle : public Component {
 public:
  Bindable<bool> IsOn;

  void Toggle() {
    if (MapView::Instance) MapView::Instance->ToggleCapturableTileView();
    IsOn = MapData::ShowLinkedLand();
  }

 protected:
  void OnEnable() override { IsOn = MapData::ShowLinkedLand(); }
};
MEMBERS(LinkedLandToggle, IsOn, Toggle)

}  // namespace
