#include <algorithm>

#include "city/buildings/BuildingErrand.h"
#include "city/buildings/BuildingPageParameters.h"
#include "city/ground/CityMapView.h"
#include "core/scenes/TransformUtils.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"
#include "engine/values/Ref.h"
#include "enums/GuiPageIdentifier.h"
#include "model/entities/Entity.h"
#include "ui/cameras/GameCamera.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"
#include "views/context/ContextUIManager.h"

namespace {

/// The menu of the slot that the player has selected in the city: it stays around it, and follows
/// what stands there.
class CityBuildingMenu : public GuiPageContent {
 public:
  Handle<RectTransform> above, below;  ///< the building's name, and the buttons
  Handle<RectTransform> room;          ///< in which they stay

  Bindable<Ref<Entity>> Building;  // none on an empty plot
  Bindable<bool> IsEmpty;          // something can be built there

  /// Lists what can be built there.
  void ClickBuildButton();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
  void OnLateUpdate() override;
  int Order() const override { return 1; }  // the camera has moved

 private:
  void Follow();
  void PlaceAround(const CityTile& slot);

  CityTiles slot_{};
  Entities selection_{};
};

}  // namespace

MEMBERS(CityBuildingMenu, above, below, room, Building, IsEmpty, ClickBuildButton)

namespace {

/// Of a widget on the screen's own canvas.
Rect OnScreen(const RectTransform& widget) {
  const auto corners = widget.WorldCorners();
  return Rect::Between(corners[0].XY(), corners[2].XY());
}

/// How far it has to go to lie between these.
float Into(float from, float to, float least, float most) {
  return std::max(least - from, 0.0f) + std::min(most - to, 0.0f);
}

/// As near to the place as there is room.
void Place(RectTransform& widget, Vector2 place, const RectTransform& room) {
  const Vector2 now = widget.Position().XY();
  const Rect area = OnScreen(widget), free = OnScreen(room);
  const Vector2 from = area.Min() + place - now, to = area.Max() + place - now;
  place += {Into(from.x, to.x, free.Min().x, free.Max().x),
            Into(from.y, to.y, free.Min().y, free.Max().y)};
  if ((place - now).Length() > 0.1f) widget.SetPosition(place);
}

}  // namespace

void CityBuildingMenu::OnShow(const GuiPageParameters& parameters) {
  const auto* chosen = parameters.As<CityBuildingInfoDialogParameters>();
  if (!chosen) return;
  slot_ = chosen->Tile;
  selection_ = chosen->Selection;
  Follow();
}

void CityBuildingMenu::OnLateUpdate() {
  if (slot_ != CityTiles{}) Follow();
}

void CityBuildingMenu::Follow() {
  const Handle<CityTile> slot = CityMapView::TileAt(slot_);
  if (!slot) return;
  // What covered several plots was its only content.
  if (!slot->ActiveAndEnabled())
    return ContextUIManager::Instance->OnSelected(false, slot->Object());
  if (slot->Building() != *Building) {
    Building = slot->Building();
    for (const auto& errand : Object().GetAllInChildren<BuildingErrand>()) {
      errand->ShowFor(Building->get());
    }
  }
  IsEmpty = slot->CanHaveEmptyPlot() && (!*Building || Building->get()->IsEmptyPlot());
  PlaceAround(*slot);
}

void CityBuildingMenu::PlaceAround(const CityTile& slot) {
  const Handle<GameCamera>& camera = GameCamera::current;
  if (!camera || !camera->Camera) return;
  const Rect plot = TransformUtils::CalculateScreenRect(slot.GetTransform(), *camera->Camera);
  const Handle<RectTransform> top = slot.Signs.Root();  // the name takes the place of the level
  const Vector3 head = top ? top->Position() : slot.GetTransform().Position();
  Place(*above, camera->Camera->WorldToScreen(head).XY(), *room);
  Place(*below, {plot.Centre().x, plot.Min().y}, *room);
}

void CityBuildingMenu::ClickBuildButton() {
  // The plot and what would stand there can be seen beside the list.
  if (const Handle<CityTile> slot = CityMapView::TileAt(slot_)) slot->SetCameraPosition(true);
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_city_building_list,
                          CityBuildingListDialogParameters{slot_, selection_}},
                         {.applyBackgroundProcess = false});
}
