/*
 * Moves a squad along its march by the server's time and draws its people, with a waving banner
 * where there is one. Show takes the march and sets up the line; from then on FollowTime derives
 * both the walked part of the line and the squad's place from one fraction, so the dashes turn
 * pale just where the squad is.
 */
#include "map/marches/SquadMovementView.h"

#include <cmath>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"
#include "engine/world/ScenePainter.h"
#include "map/marches/DeploymentLine.h"
#include "map/marches/MobileSquadView.h"
#include "model/map/Grid.h"
#include "net/ServerTime.h"

MEMBERS(SquadMovementView, people, banners, heightOfMiddle, line, squad)

namespace {

// All views share it, so each picture is filled in after a Clear and painted before the next one
// begins.
Triangles drawn;  // kept for its memory

/// Of the pictures: the columns of the map run to the upper right, its rows to the upper left.
std::size_t SideOf(Vector2 way) {
  // The longer axis decides, and x wins a tie: {3, -5} gives 1, {-4, 4} gives 2. No way at all
  // gives 0.
  if (std::abs(way.x) >= std::abs(way.y)) return way.x >= 0 ? 0 : 2;
  return way.y < 0 ? 1 : 3;
}

/// The whole way where it takes no time.
float PartDone(const March& march) {
  const double whole = (march.EndTime - march.StartTime).TotalSeconds();
  const double done = (ServerTime::CurrentTime() - march.StartTime).TotalSeconds();
  // After 150 of 600 seconds it is 0.25. The clamp holds a squad at its start before the time and
  // at its end afterwards.
  return whole > 0 ? float(std::clamp(done / whole, 0.0, 1.0)) : 1;
}

}  // namespace

void SquadMovementView::Show(const March& march) {
  march_ = march;
  side_ = SideOf(march.EndLocation - march.StartLocation);
  line->Init(march.StartLocation, march.EndLocation, march.Colour);
  FollowTime();
}

void SquadMovementView::OnLateUpdate() { FollowTime(); }

void SquadMovementView::FollowTime() {
  line->walked = PartDone(march_);
  const Vector2 cell = Vector2::Lerp(march_.StartLocation, march_.EndLocation, line->walked);
  GetTransform().SetLocalPosition(Grid::GridReferenceToPosition(cell.x, cell.y));
}

Rect SquadMovementView::AreaOf(const Sprite& sprite) const {
  const Vector2 size = sprite.part.size / Sprite::kUnits;
  return {-size.x / 2, heightOfMiddle - size.y / 2, size.x, size.y};
}

bool SquadMovementView::MayShow(const ScenePainter& painter) const {
  // Only the people are asked for, as Draw needs them but can do without a banner.
  const Handle<Sprite>& shown = people.at(side_);
  return shown && painter.Sees(AreaOf(*shown), GetTransform().LocalToWorld());
}

/// The people bob in step, each squad in its own, and the cloth of the banner waves.
void SquadMovementView::Draw(ScenePainter& painter) {
  constexpr float kSteps = 7, kBob = 0.05f, kWave = 0.04f;
  // The remainder is taken before narrowing to float, which would lose the fine steps of a large
  // time. The start's column shifts the rhythm.
  const auto time = float(std::fmod(Clock::Time(), 3600)) + march_.StartLocation.x;
  const auto paint = [&](const Sprite& sprite) {
    painter.Draw(drawn, {.picture = &sprite.Pixels()}, GetTransform().LocalToWorld());
  };
  const Sprite& squad = *people.at(side_);
  Rect area = AreaOf(squad);
  // The absolute value keeps the bob upwards, between 0 and 0.05. The banner uses the same area
  // and rises along.
  area.y += std::abs(std::sin(time * kSteps)) * kBob;
  drawn.Clear();
  drawn.AddRect(area, squad.part.texture, {});
  paint(squad);

  const Handle<Sprite>& banner = banners.at(side_);
  if (!banner) return;
  constexpr int kFolds = 4;
  const Rect& whole = banner->part.texture;
  drawn.Clear();
  // Four folds need five pairs of vertices, so the last pair begins no fold. For i = 1 the indices
  // are 2, 3, 5 and 2, 5, 4.
  for (int i = 0; i <= kFolds; ++i) {
    const float part = float(i) / kFolds, x = area.x + part * area.width;
    const float y = area.y + std::sin(time * kSteps - x * 4) * kWave;
    const float at = whole.x + part * whole.width;
    drawn.vertices.push_back({{x, y}, march_.Colour, {at, whole.y}});
    drawn.vertices.push_back({{x, y + area.height}, march_.Colour, {at, whole.y + whole.height}});
    if (i == kFolds) break;
    for (const int corner : {0, 1, 3, 0, 3, 2}) drawn.indices.push_back(2 * i + corner);
  }
  paint(*banner);
}
