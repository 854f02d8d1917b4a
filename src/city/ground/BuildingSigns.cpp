#include "city/ground/BuildingSigns.h"

#include "assets/BundleRegistry.h"
#include "city/alerts/BuildingAlert.h"
#include "city/buildings/panels/AdditionalBuildingInfoView.h"
#include "city/ground/BuildingTileValidator.h"
#include "city/ground/CityCamera.h"
#include "city/ground/CityMarkers.h"
#include "city/ground/CityTile.h"
#include "definitions/EntityDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/widgets/CanvasGroup.h"
#include "ui/widgets/UIOrderCanvasWorldSpace.h"
#include "views/entities/EntityUpgradeView.h"

MEMBERS(BuildingSigns, levelAsset, lockAsset)

namespace {

/// Whatever views of buildings and upgrades the object has.
void ShowBuilding(const Handle<SceneObject>& object, const Ref<Entity>& building) {
  if (!object) return;
  for (const auto& view : object->GetAllInChildren<ItemView<Ref<Entity>>>()) {
    view->SetItem(building);
  }
  for (const auto& view : object->GetAllInChildren<EntityUpgradeView>()) {
    view->SetItem(building ? building->CurrentUpgrade() : nullptr);
  }
}

/// What catches touches everywhere, as while the player waits, is no plate.
bool IsPlate(const SceneObject& widget) {
  Handle<Transform> canvas = widget.GetTransform();
  while (canvas->Parent() && canvas->Parent()->AsRect()) canvas = canvas->Parent();
  return widget.GetTransform().AsRect()->Size().x < canvas->AsRect()->Size().x / 2;
}

/// At its middle or at either end.
bool IsCovered(const SceneObject& sign, const CityCamera& camera) {
  const auto corners = sign.GetTransform().AsRect()->WorldCorners();
  const Vector3 left = (corners[0] + corners[1]) / 2, right = (corners[2] + corners[3]) / 2;
  return std::ranges::any_of(std::array{left, (left + right) / 2, right}, [&](Vector3 point) {
    const auto over = camera.InterfaceAt(camera.Camera->WorldToScreen(point).XY());
    return over && IsPlate(*over);
  });
}

}  // namespace

Handle<RectTransform> BuildingSigns::Root() const {
  const auto nodes = tile_.Object().GetAllInChildren<CityBuildingUIRootNode>();
  return nodes.empty() ? nullptr : Handle(RectTransform::Of(*nodes.back()));
}

/// Among what floats over the city, in the slot's own layer.
void BuildingSigns::Arrange(SceneObject& placed) const {
  const auto order = placed.Get<UIOrderWorldSpaceComponent>();
  if (order) order->MoveToCanvasWorldSpace(tile_.Name(), *Root());
  placed.SetActive(tile_.ActiveAndEnabled());
}

void BuildingSigns::AddLevel(bool activateCooldown) {
  if (level_ || !tile_.Building()) return;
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

void BuildingSigns::LeaveOutCovered(const CityCamera& camera) {
  for (const DelayedObject* sign : {&level_, &info_, &alert_, &notification_, &lock_}) {
    const Handle<SceneObject> object = sign->Object();
    if (!object || !object->ActiveInHierarchy()) continue;
    Handle<CanvasGroup> group = object->Get<CanvasGroup>();
    if (!group) group = object->Add<CanvasGroup>();
    group->opacity = IsCovered(*object, camera) ? 0 : 1;
  }
}

void BuildingSigns::ShowNotification(bool show, bool activateCooldown) {
  const Handle<SceneObject> notification = notification_.Object();
  if (!notification) return;
  notification->SetActive(show && tile_.ActiveAndEnabled());
  if (activateCooldown) notification->Get<CityMarker>()->ActivateCooldown();
}

Handle<BuildingAlert> BuildingSigns::Alert() const {
  return alert_.Object() ? alert_.Object()->Get<BuildingAlert>() : nullptr;
}
