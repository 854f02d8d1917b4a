/*
 * Lets the general camera be used in map cells, keeps it within bounds and publishes its zoom
 * after each late update. The bounds come from a constraint box while there is one, otherwise from
 * the player's map; RefreshBounds makes that choice for both sources.
 */
#include "map/camera/MapCamera.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/BoxCollider.h"
#include "model/map/Grid.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"

MEMBERS(MapCamera, ZoomAmount)

namespace {

IntVector2 CellOf(Vector3 place) { return Grid::PositionToGridReference(place.x, place.z); }
Vector3 PlaceOf(Vector2 cell) { return Grid::GridReferenceToPosition(cell.x, cell.y); }

/// From the middle of the first of the cells to that of the last.
GroundArea AreaOf(const Grid::Region& cells) {
  // Positions are the middles of cells, hence one spacing less than there are cells: columns 3 to
  // 7 are five wide but span four spacings.
  return {.corner = PlaceOf({float(cells.xMin), float(cells.yMin)}),
          .across = {float(cells.Width() - 1) * Grid::SquareSpacing, 0, 0},
          .along = {0, 0, float(cells.Height() - 1) * Grid::SquareSpacing}};
}

GroundArea AreaOf(const BoxCollider& box) {
  const Matrix4& toWorld = box.GetTransform().LocalToWorld();
  return {.corner = toWorld.Point(box.centre - box.size / 2),
          .across = toWorld.Direction({box.size.x, 0, 0}),
          .along = toWorld.Direction({0, 0, box.size.z})};
}

}  // namespace

void MapCamera::OnCreate() {
  GameCamera::OnCreate();
  // Kept before a constraint can replace the curve, since LiftConstraints restores the zoom from
  // it.
  ownZoom_ = zoom.curve;
  PlayerState::_onPlayerMapBoundsUpdated += {this, &MapCamera::RefreshBounds};
  RefreshBounds();
}

void MapCamera::RefreshBounds() {
  if (constraint_) return movement.SetBounds(constraint_);
  const Ref<Player>& me = PlayerState::me;
  // A map at most one cell wide is not taken, and the bounds set before stay in force.
  if (me && me->MapBounds.Width() > 1) movement.SetBounds(AreaOf(me->MapBounds));
}

void MapCamera::ConstrainMovement(const Handle<BoxCollider>& box, const Curve* zoomCurve,
                                  bool lockCameraInPlace) {
  constraint_ = box ? std::optional(AreaOf(*box)) : std::nullopt;
  RefreshBounds();
  // Comes before the early return, so that a call without a curve also frees a camera that was
  // locked.
  movement.Lock(lockCameraInPlace);
  if (!zoomCurve) return;
  zoom.curve = *zoomCurve;
  zoom.Reset();
}

void MapCamera::OnLateUpdate() {
  GameCamera::OnLateUpdate();
  ZoomAmount = zoom.GetZoom();
}

IntVector2 MapCamera::Cell() const { return CellOf(movement.Place().value_or(Vector3())); }

IntVector2 MapCamera::CellAt(Vector2 screen) const {
  const Ray ray = Camera->ScreenRay(screen);
  // Follows the ray down to height 0: from 50 up with a slope of -0.5 that is 100 along it. The
  // ray must not run level.
  return CellOf(ray.At(-ray.origin.y / ray.direction.y));
}

int MapCamera::Reach() const {
  const float height = SizeAt(zoom.GreatestZoom());
  const Quaternion turn = Camera->GetTransform().Rotation();
  const Vector3 corner = turn * Vector3{height * Camera->Aspect(), height, 0};
  const Vector3 forward = turn * Vector3{0, 0, 1};
  // Slides the corner of the widest view along the line of sight until it is level with the
  // middle, which gives its distance on the ground. The 1 added below counts the cell that is cut
  // by the edge: 7.3 becomes 8.
  const Vector3 seen = corner - forward * (corner.y / forward.y);
  return FloorToInt(std::max(std::abs(seen.x), std::abs(seen.z)) / Grid::SquareSpacing + 1);
}

void MapCamera::SnapToCell(Vector2 cell) { SnapTo(PlaceOf(cell)); }
void MapCamera::MoveToCell(Vector2 cell) { MoveTo(PlaceOf(cell)); }

void MapCamera::ForceToFullZoom() {
  zoom.SetCurveToMax();
  ShowZoom();
}
