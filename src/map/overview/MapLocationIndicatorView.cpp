#include "map/overview/MapLocationIndicatorView.h"

#include <cmath>
#include <numbers>

#include "core/math/RectExtensions.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Canvas.h"
#include "engine/world/Camera.h"
#include "engine/world/Screen.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "model/bases/BaseState.h"

MEMBERS(MapLocationIndicatorView, arrow, IsActive, IsCity, Distance, MoveToLocation)
MEMBERS(MapLocationIndicatorListView)

void MapLocationIndicatorView::MoveToLocation() {
  if (!Item()) return;
  MapFacts::ViewCoordinates({.DesiredFocusPoint = Item()->LiveLocation(),
                             .TeleportType = *MapFacts::InTeleportType,
                             .SnapTo = false});
}

void MapLocationIndicatorView::OnLateUpdate() {
  const std::optional<Vector2> base = OutOfSight();
  if (base) PointTo(*base);
  IsActive = base.has_value();
}

std::optional<Vector2> MapLocationIndicatorView::OutOfSight() const {
  if (!Item() || !MapView::LastKnownLocation()) return {};
  const Vector2 cell = Item()->LiveLocation();
  const Vector2 seen = MapView::Instance->mapCamera->Camera
                           ->WorldToScreen(Grid::GridReferenceToPosition(cell.x, cell.y))
                           .XY();
  if (Rect::Between({}, Screen::size).Contains(seen)) return {};
  return seen;
}

void MapLocationIndicatorView::PointTo(Vector2 base) {
  const Handle<Transform>& around = GetTransform().Parent();
  const auto corners = around->AsRect()->WorldCorners();
  const Rect area =
      Rect::Between(Canvas::ScreenPoint(*this, corners[0]), Canvas::ScreenPoint(*this, corners[2]));
  const Vector2 middle = Screen::size / 2;
  const Vector2 edge = RectExtensions::ProjectToEdge(area, middle, base);
  GetTransform().SetPosition({edge.x, edge.y, 0});

  const Vector2 way = base - middle;
  const float degrees = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
  arrow->SetLocalRotation(Quaternion::AngleAxis(degrees, {0, 0, 1}));
  IsCity = Item()->IsCity();
  Distance = RoundToInt((Item()->LiveLocation() - *MapView::LastKnownLocation()).Length());
}

void MapLocationIndicatorListView::OnEnable() {
  DynamicListView::OnEnable();
  Listen(BaseState::_onUpdateBaseStates, &MapLocationIndicatorListView::ShowBases);
  ShowBases();
}

void MapLocationIndicatorListView::ShowBases() {
  SetItems(BaseState::Instance->GetBases(
      [](const Base& base) { return base.IsCity() || base.IsAwayFromCity(); }));
}
