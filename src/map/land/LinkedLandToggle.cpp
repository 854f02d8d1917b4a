#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "enums/Teleports.h"
#include "map/land/MapView.h"
#include "model/map/MapData.h"

namespace {

/// For the button that shows and hides which land the player could take, unless he chooses a place
/// for his city.
class LinkedLandToggle : public Component {
 public:
  Bindable<bool> IsOn;

  void Toggle() {
    if (MapView::Instance) MapView::Instance->ToggleCapturableTileView();
    Refresh();
  }

 protected:
  void OnEnable() override { Listen(MapFacts::InTeleportType, &LinkedLandToggle::Refresh); }

 private:
  void Refresh() { IsOn = MapData::ShowLinkedLand() && *MapFacts::InTeleportType == Teleports(); }
};
MEMBERS(LinkedLandToggle, IsOn, Toggle)

}  // namespace
