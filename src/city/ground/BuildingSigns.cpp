/*
 * Queues the signs of one slot's building as DelayedObjects, keeps them supplied with the building
 * and hides those that would overlap. AddLevel starts a chain: once the level is placed,
 * OnLevelPlaced queues the info below it and the two markers, which are then placed on their own
 * later. Refresh hands the current building to whatever has been placed so far. LeaveOutCovered
 * works over many slots at once: it measures the signs on the screen, gives room to the largest
 * first and fades the rest.
 */
#include "city/ground/BuildingSigns.h"

#include <algorithm>

#include "assets/BundleRegistry.h"
#include "city/alerts/BuildingAlert.h"
#include "city/buildings/panels/AdditionalBuildingInfoView.h"
#include "city/ground/BuildingTileValidator.h"
#include "city/ground/CityCamera.h"
#include "city/ground/CityMarkers.h"
#include "city/ground/CityTile.h"
#include "definitions/EntityDefinitions.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Graphic.h"
#include "ui/widgets/UIOrderCanvasWorldSpace.h"

MEMBERS(BuildingSigns, levelAsset, lockAsset)

namespace {

/// Whatever views of buildings the object has.
void ShowBuilding(const Handle<SceneObject>& object, const Ref<Entity>& building) {
  if (!object) return;
  for (const auto& view : object->GetAllInChildren<ItemView<Ref<Entity>>>()) {
    view->SetItem(building);
  }
}

/// What catches touches everywhere, as while the player waits, is no plate.
bool IsPlate(const SceneObject& widget) {
  // Climbs to the topmost rect above the widget, the measure for its width: on a canvas 1000 wide,
  // a widget of 499 is a plate, one of 500 is not.
  Handle<Transform> canvas = widget.GetTransform();
  while (canvas->Parent() && canvas->Parent()->AsRect()) canvas = canvas->Parent();
  return widget.GetTransform().AsRect()->Size().x < canvas->AsRect()->Size().x / 2;
}

/// What waits to fly to a counter, for example.
bool IsFadedOut(const Graphic& drawn, const SceneObject& sign) {
  // Stops short of the sign itself, whose own group LeaveOutCovered sets to 0. Counting that one
  // would leave a hidden sign without a place, and it could never return.
  for (const Transform* place = &drawn.GetTransform(); place != &sign.GetTransform();
       place = place->Parent().get()) {
    const auto group = place->Object().Get<CanvasGroup>();
    if (group && group->opacity <= 0) return true;
  }
  return false;
}

/// What is drawn of it, on the screen, without a part that is a sign of its own.
Rect PlaceOf(const SceneObject& sign, const Handle<SceneObject>& part, const Camera& camera) {
  std::optional<Rect> place;
  for (const Handle<Graphic>& drawn : sign.GetAllInChildren<Graphic>()) {
    const bool isOther = part && drawn->GetTransform().IsBelow(part->GetTransform());
    if (isOther || !drawn->ActiveAndEnabled() || IsFadedOut(*drawn, sign)) continue;
    for (const Vector3 corner : RectTransform::Of(*drawn).WorldCorners()) {
      const Vector2 at = camera.WorldToScreen(corner).XY();
      const Rect all = place.value_or(Rect::Between(at, at));
      place = Rect::Between({std::min(all.x, at.x), std::min(all.y, at.y)},
                            {std::max(all.Max().x, at.x), std::max(all.Max().y, at.y)});
    }
  }
  // With nothing drawn the area is 0, and LeaveOutCovered passes over the sign.
  return place.value_or(Rect());
}

float AreaOf(Rect place) { return place.width * place.height; }

/// At its middle or towards one of its corners.
bool IsUnderInterface(Rect place, const CityCamera& camera) {
  // The outer points lie 0.4 of the size from the middle: a sign of 100 by 50 around (200, 100) is
  // tested there and at (160, 80), (240, 120), (160, 120) and (240, 80). One hit is enough.
  const Vector2 middle = place.Centre(), up = place.Size() * 0.4f, down{up.x, -up.y};
  return std::ranges::any_of(
      std::array{middle, middle - up, middle + up, middle - down, middle + down},
      [&](Vector2 point) {
        const auto over = camera.InterfaceAt(point);
        return over && IsPlate(*over);
      });
}

/// They may touch at their rims.
bool LieOnEachOther(Rect a, Rect b) {
  constexpr float kRim = 0.15f;
  // Each side gives up 15 percent. Of two signs 100 wide in one row, the first at 0 keeps 15 to
  // 85; a second at 75 keeps 90 to 160 and passes, one at 60 keeps 75 to 145 and collides.
  const auto core = [](Rect place) {
    const Vector2 rim = place.Size() * kRim;
    return Rect::Between(place.Min() + rim, place.Max() - rim);
  };
  return core(a).Meets(core(b));
}

}  // namespace

Handle<RectTransform> BuildingSigns::Root() const {
  const auto nodes = tile_.Object().GetAllInChildren<CityBuildingUIRootNode>();
  // The last node found counts; without one, Queue gets no parent and does nothing.
  return nodes.empty() ? nullptr : Handle(RectTransform::Of(*nodes.back()));
}

/// Among what floats over the city, in the slot's own layer.
void BuildingSigns::Arrange(SceneObject& placed) const {
  const auto order = placed.Get<UIOrderWorldSpaceComponent>();
  if (order) order->MoveToCanvasWorldSpace(tile_.Name(), *Root());
  // SetVisible reaches only signs already placed, so a late one takes the slot's state here.
  placed.SetActive(tile_.ActiveAndEnabled());
}

void BuildingSigns::AddLevel(bool activateCooldown) {
  // A level still in the queue counts as well, so a repeated call changes nothing, not even
  // isNew_.
  if (level_ || !tile_.Building()) return;
  // Kept for the markers, which are placed later and read it then.
  isNew_ = activateCooldown;
  level_.Queue(levelAsset, Root(),
               {&tile_, [this](SceneObject& placed) { OnLevelPlaced(placed); }});
}

void BuildingSigns::OnLevelPlaced(SceneObject& placed) {
  Arrange(placed);
  AddInfo(placed);
  const Ref<EntityDefinition> definition = tile_.Building()->Definition();
  AddMarker(alert_, definition->prefabAlert);
  AddMarker(notification_, definition->prefabNotification);
  Refresh();
}

void BuildingSigns::AddInfo(const SceneObject& level) {
  const auto own = tile_.BuildingObject()->Object().Get<AdditionalCityBuildingInfo>();
  if (!own) return;
  // Hangs below the level, so it is shown and hidden with it, and Refresh reaches its views
  // through level_.
  info_.Queue(own->AdditionalCityBuildingInfoPrefab, level.GetTransform(),
              {&tile_, [this](SceneObject&) { Refresh(); }});
}

void BuildingSigns::AddMarker(DelayedObject& marker, std::int32_t asset) {
  const auto placed = [this](SceneObject& object) {
    Arrange(object);
    const Handle<CityMarker> placed = object.Get<CityMarker>();
    placed->Building = tile_.Building();
    if (isNew_) placed->ActivateCooldown();
  };
  const auto found = BundleRegistry::LoadComponent<CityMarker>(asset);
  if (found) marker.Queue(found->Object(), Root(), {&tile_, placed});
}

void BuildingSigns::RemoveLevel() {
  // Also cancels what still waits in the queue. The lock stays.
  for (DelayedObject* sign : {&level_, &info_, &alert_, &notification_}) sign->Remove();
}

void BuildingSigns::AddLock() {
  const auto placed = [this](SceneObject& object) {
    Arrange(object);
    ShowBuilding(object, tile_.Building());
  };
  lock_.Queue(lockAsset, Root(), {&tile_, placed});
}

void BuildingSigns::Refresh() {
  const Ref<Entity> building = tile_.Building();
  ShowBuilding(level_.Object(), building);
  ShowBuilding(lock_.Object(), building);
  for (const DelayedObject* marker : {&alert_, &notification_}) {
    if (marker->Object()) marker->Object()->Get<CityMarker>()->Building = building;
  }
}

void BuildingSigns::SetVisible(bool visible) {
  for (const DelayedObject* sign : {&level_, &alert_, &notification_, &lock_}) {
    if (sign->Object()) sign->Object()->SetActive(visible);
  }
}

void BuildingSigns::LeaveOutCovered(const std::vector<Handle<CityTile>>& slots,
                                    const CityCamera& camera) {
  struct Sign {
    Handle<SceneObject> object;
    Rect place;
  };
  std::vector<Sign> all;
  for (const Handle<CityTile>& slot : slots) {
    const BuildingSigns& own = slot->Signs;
    for (const DelayedObject* sign :
         {&own.level_, &own.info_, &own.alert_, &own.notification_, &own.lock_}) {
      const Handle<SceneObject> object = sign->Object();
      if (!object || !object->ActiveInHierarchy()) continue;
      const bool isLevel = sign == &own.level_;  // the building's business hangs below it
      const Rect place = PlaceOf(*object, isLevel ? own.info_.Object() : nullptr, *camera.Camera);
      if (AreaOf(place) > 0) all.push_back({object, place});
    }
  }
  // Equal areas keep the order of the slots, so for the same list a tie falls the same way each
  // time.
  StableSort(all, [](const Sign& a, const Sign& b) { return AreaOf(a.place) > AreaOf(b.place); });
  std::vector<Rect> taken;
  for (const Sign& sign : all) {
    const auto isOn = [&](Rect other) { return LieOnEachOther(sign.place, other); };
    const bool hasRoom = !IsUnderInterface(sign.place, camera) && std::ranges::none_of(taken, isOn);
    // Only signs that stay take up room: one hidden by the interface blocks no smaller one.
    if (hasRoom) taken.push_back(sign.place);
    Handle<CanvasGroup> group = sign.object->Get<CanvasGroup>();
    if (!group) group = sign.object->Add<CanvasGroup>();
    // Faded and not deactivated: an inactive sign would be skipped above and never measured again.
    group->opacity = hasRoom ? 1 : 0;
    group->catchesTouches = hasRoom;
  }
}

void BuildingSigns::ShowNotification(bool show, bool activateCooldown) {
  const Handle<SceneObject> notification = notification_.Object();
  if (!notification) return;
  notification->SetActive(show && tile_.ActiveAndEnabled());
  // The quiet time starts even if the marker is being hidden.
  if (activateCooldown) notification->Get<CityMarker>()->ActivateCooldown();
}

Handle<BuildingAlert> BuildingSigns::Alert() const {
  return alert_.Object() ? alert_.Object()->Get<BuildingAlert>() : nullptr;
}
