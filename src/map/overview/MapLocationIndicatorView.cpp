/*
 * Points from the edge of the map's area towards those of the player's bases that lie off the
 * screen. In each late update an indicator projects its base through the map camera and hides
 * itself if that falls on the screen. Otherwise it takes the way from the middle to the base,
 * finds where that meets the edge of its parent's area, slides along the edge to a free place and
 * turns its arrow. Siblings share that edge, and a later child gives way to the active ones before
 * it. The list is filled anew whenever the bases change, with cities first.
 */
#include "map/overview/MapLocationIndicatorView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/math/RectExtensions.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Canvas.h"
#include "engine/world/Camera.h"
#include "engine/world/Screen.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "model/bases/BaseState.h"

MEMBERS(MapLocationIndicatorView, arrow, IsActive, IsCity, Distance, MoveToLocation)
MEMBERS(MapLocationIndicatorListView)

namespace {

/// As the player sees it, with the corners of its mark.
std::optional<Rect> ChosenTile() {
  const Ref<Tile>& tile = MapView::Instance->selection->Selected();
  if (!tile) return {};
  // A large building at 10, 10 reaches from 8.3 to 11.7 on both axes, another tile from 9.3 to
  // 10.7.
  const float reach = tile->IsLargeBuilding ? 1.7f : 0.7f;
  const auto corner = [&](float x, float y) {
    const Vector2 cell = tile->Location + Vector2{x, y} * reach;
    const Vector3 place = Grid::GridReferenceToPosition(cell.x, cell.y);
    return MapView::Instance->mapCamera->Camera->WorldToScreen(place).XY();
  };
  // One pair of opposite corners gives the width on the screen and the other the height; minmax
  // puts the lower value first whichever way the camera shows them.
  const auto [left, right] = std::minmax({corner(-1, 1).x, corner(1, -1).x});
  const auto [bottom, top] = std::minmax({corner(-1, -1).y, corner(1, 1).y});
  return Rect::Between({left, bottom}, {right, top});
}

/// The middle of the screen, or what is nearest to it in the inner half of the area.
Vector2 MiddleWithin(const Rect& area) {
  // With a screen 1000 wide and an area from 0 to 600 the margin is 150, so the middle at 500 is
  // brought back to 450. The way to the edge thus starts well inside the area.
  const Vector2 middle = Screen::size / 2, margin = area.Size() / 4;
  const Vector2 least = area.Min() + margin, most = area.Max() - margin;
  return {std::max(least.x, std::min(middle.x, most.x)),
          std::max(least.y, std::min(middle.y, most.y))};
}

/// Of what takes so much to each side of its middle; the other one where there is no room.
float NearerSide(float place, float middle, float reach, std::pair<float, float> room) {
  // For a place at 90, a middle at 100 and a reach of 30 the side is -1, as 70 lies in a room from
  // 0 to 200. In a room from 80 on it would be 1.
  const float side = place < middle ? -1 : 1, beside = middle + side * reach;
  return room.first <= beside && beside <= room.second ? side : -side;
}

}  // namespace

void MapLocationIndicatorView::MoveToLocation() {
  if (!Item()) return;
  MapFacts::ViewCoordinates({.DesiredFocusPoint = Item()->LiveLocation(),
                             .TeleportType = *MapFacts::InTeleportType,
                             .SnapTo = false});
}

void MapLocationIndicatorView::OnLateUpdate() {
  const std::optional<Vector2> base = OutOfSight();
  if (base) PointTo(*base);
  // Siblings read this in FreePlace, so one that is hidden takes up no room there.
  IsActive = base.has_value();
}

std::optional<Vector2> MapLocationIndicatorView::OutOfSight() const {
  // PointTo reads the last known location without asking, so nothing may pass here while there is
  // none.
  if (!Item() || !MapView::LastKnownLocation()) return {};
  const Vector2 cell = Item()->LiveLocation();
  const Vector2 seen = MapView::Instance->mapCamera->Camera
                           ->WorldToScreen(Grid::GridReferenceToPosition(cell.x, cell.y))
                           .XY();
  // The whole screen counts, not the parent's area: a base on the screen but outside that area
  // gets no arrow.
  if (Rect::Between({}, Screen::size).Contains(seen)) return {};
  return seen;
}

void MapLocationIndicatorView::PointTo(Vector2 base) {
  const Handle<Transform>& around = GetTransform().Parent();
  const auto corners = around->AsRect()->WorldCorners();
  const Rect area =
      Rect::Between(Canvas::ScreenPoint(*this, corners[0]), Canvas::ScreenPoint(*this, corners[2]));
  const Vector2 middle = MiddleWithin(area);
  Vector2 edge = RectExtensions::ProjectToEdge(area, middle, base);
  // Above the panel of a chosen tile lies the middle of the map.
  const bool isOverPanel = edge.y < area.Min().y + 1 && MapView::Instance->selection->Selected();
  // In an area from 100 to 900 with its middle at 500, an edge point at 450 goes to 100. FreePlace
  // then takes the corner for a side and moves up from it.
  if (isOverPanel) edge.x = edge.x < middle.x ? area.Min().x : area.Max().x;
  const Vector2 place = FreePlace(edge, area);
  GetTransform().SetPosition({place.x, place.y, 0});

  const Vector2 way = base - middle;
  // The arrow is drawn to the right, which is 0 degrees; a base straight above the middle gives
  // 90.
  const float degrees = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
  arrow->SetLocalRotation(Quaternion::AngleAxis(degrees, {0, 0, 1}));
  IsCity = Item()->IsCity();
  Distance = RoundToInt((Item()->LiveLocation() - *MapView::LastKnownLocation()).Length());
}

/// Beside the chosen tile and those that point in the same direction, towards the middle of the
/// edge. From a tile it goes to the nearer side.
Vector2 MapLocationIndicatorView::FreePlace(Vector2 edge, const Rect& area) const {
  // Within a pixel of the left or right edge the indicator slides up or down, elsewhere to the
  // left or right.
  const bool isAtSide = std::min(edge.x - area.Min().x, area.Max().x - edge.x) < 1;
  float Vector2::*const along = isAtSide ? &Vector2::y : &Vector2::x;
  float direction = edge.*along > area.Centre().*along ? -1 : 1;
  const float size = RectTransform::Of(*this).Size().x * Canvas::RootOf(*this)->PixelsPerUnit();
  // What stands at a place takes so much of it to each side.
  const auto isOn = [&](Vector2 place, Vector2 reach) {
    const Vector2 away = edge - place;
    // After a step the distance is exactly the reach. The pixel less keeps rounding from counting
    // that as overlap again, which would keep the loop below going.
    return std::abs(away.x) < reach.x - 1 && std::abs(away.y) < reach.y - 1;
  };
  const auto leave = [&](Vector2 place, Vector2 reach) {
    if (!isOn(place, reach)) return false;
    edge.*along = place.*along + direction * reach.*along;
    return true;
  };
  const Transform& all = *GetTransform().Parent();
  const std::optional<Rect> tile = ChosenTile();
  // Two things overlap when their middles are nearer than half of both sizes: a tile 200 wide and
  // an indicator of 80 give 140. Between two indicators that is one whole size.
  const Vector2 tileReach = tile ? (tile->Size() + Vector2{size, size}) / 2 : Vector2();
  if (tile && isOn(tile->Centre(), tileReach)) {
    direction = NearerSide(edge.*along, tile->Centre().*along, tileReach.*along,
                           {area.Min().*along, area.Max().*along});
  }
  // A step may lead onto something already passed, so all are tried again until none is in the
  // way. The direction stays fixed, so each step goes on by more than a pixel and the loop ends.
  for (bool moves = true; moves;) {
    moves = tile && leave(tile->Centre(), tileReach);
    // Stopping at itself keeps two indicators from pushing each other to and fro.
    for (int i = 0; &all.Child(i) != &GetTransform(); ++i) {
      const auto other = all.Child(i).Object().Get<MapLocationIndicatorView>();
      const bool isThere = other && other->IsActive;
      moves |= isThere && leave(all.Child(i).Position().XY(), {size, size});
    }
  }
  return edge;
}

void MapLocationIndicatorListView::OnEnable() {
  DynamicListView::OnEnable();
  Listen(BaseState::_onUpdateBaseStates, &MapLocationIndicatorListView::ShowBases);
  // The event tells only of later changes, so the list is filled once at the start.
  ShowBases();
}

void MapLocationIndicatorListView::ShowBases() {
  std::vector<Ref<Base>> bases = BaseState::Instance->GetBases(
      [](const Base& base) { return base.IsCity() || base.IsAwayFromCity(); });
  // An ark, the city and another ark become the city and the two arks in their old order.
  std::ranges::stable_partition(bases, [](const auto& base) { return base->IsCity(); });
  SetItems(std::move(bases));
}
