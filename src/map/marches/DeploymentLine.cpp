/*
 * Turns a way between two cells into triangles on the ground and draws them with the pictures of
 * the dashes and the head. Init fixes the ends and directions and must come before drawing;
 * afterwards only walked and isHinted change the look. Draw keeps the triangles from frame to
 * frame and has them built anew when IsBuilt finds them too old.
 */
#include "map/marches/DeploymentLine.h"

#include <cmath>

#include "engine/objects/Members.h"
#include "engine/world/ScenePainter.h"
#include "map/land/LandSheet.h"
#include "model/map/Grid.h"

MEMBERS(DeploymentLine, dashes, head, isHinted)

namespace {

/// Whatever the server says, no road is endless.
constexpr Grid::Region kAnywhere{-Grid::safeOffset, 2 * Grid::safeOffset, -Grid::safeOffset,
                                 2 * Grid::safeOffset};

Vector2 OnGround(Vector2 cell) {
  const Vector3 place = Grid::GridReferenceToPosition(cell.x, cell.y);
  return {place.x, place.z};
}

}  // namespace

// Lengths and directions are measured as the player sees them, not on the ground, so that dashes
// keep their size whichever way the road runs.
void DeploymentLine::Init(Vector2 start, Vector2 destination, Colour colour) {
  start_ = OnGround(kAnywhere.Clamp(start));
  end_ = OnGround(kAnywhere.Clamp(destination));
  colour_ = colour;
  const Vector2 way = LandPiece::AsSeen(end_ - start_);
  length_ = way.Length();
  // Where start and destination coincide, this avoids a division by zero, and MayShow then hides
  // the line.
  along_ = length_ > 0 ? way / length_ : Vector2{1, 0};
  aside_ = {-along_.y, along_.x};
  // A way to the left, along_ {-1, 0}, gives {0, -1} and is turned to {0, 1}, as for a way to the
  // right.
  if (aside_.y < 0) aside_ = aside_ * -1;  // the shadows of the dashes lie below them
  builtWalked_ = -1;
}

bool DeploymentLine::MayShow(const ScenePainter& painter) const {
  const Vector2 least{std::min(start_.x, end_.x), std::min(start_.y, end_.y)};
  const Vector2 most{std::max(start_.x, end_.x), std::max(start_.y, end_.y)};
  return length_ > 0 && dashes && painter.Sees(Rect::Between(least, most), LandPiece::kToWorld);
}

void DeploymentLine::AddPiece(Triangles& mesh, const Sprite& sprite, float from, float to,
                              Rect texture, Colour8 first, Colour8 last) const {
  const Vector2 half = aside_ * (sprite.part.size.y / (2 * Sprite::kUnits));
  const int corner = int(mesh.vertices.size());
  const auto add = [&](float place, Vector2 side, Colour8 colour, Vector2 at) {
    mesh.vertices.push_back({start_ + LandPiece::OnGround(along_ * place + side), colour,
                             texture.Min() + at * texture.Size()});
  };
  // The corners go round the piece, so the two triangles share the diagonal from the first to the
  // third. The indices count from corner because many pieces lie in one mesh.
  add(from, half * -1, first, {0, 0});
  add(from, half, first, {0, 1});
  add(to, half, last, {1, 1});
  add(to, half * -1, last, {1, 0});
  for (const int i : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(corner + i);
}

/// The picture is laid again and again from the start on, so that no dash moves with the squad.
void DeploymentLine::Add(const Stretch& stretch) {
  const float size = dashes->part.size.x / Sprite::kUnits;
  const float begin = stretch.begin * length_, end = stretch.end * length_;
  const Rect& whole = dashes->part.texture;
  const auto colour = [&](float at) {
    return Colour8(Colour::Lerp(stretch.first, stretch.last, (at - begin) / (end - begin)));
  };
  // With dashes 2 long and a stretch from 3 on, i starts at 1 and left at 2; the first piece runs
  // from 3 to 4 and takes the right half of the picture.
  for (int i = int(begin / size); float(i) * size < end; ++i) {
    const float left = float(i) * size;
    const float from = std::max(begin, left), to = std::min(end, left + size);
    // An empty stretch, as when walked is 1, ends here before colour could divide by its length of
    // 0.
    if (from >= to) continue;
    const Rect texture{whole.x + whole.width * (from - left) / size, whole.y,
                       whole.width * (to - from) / size, whole.height};
    AddPiece(road_, *dashes, from, to, texture, colour(from), colour(to));
  }
}

void DeploymentLine::AddHead() {
  const float size = head->part.size.x / Sprite::kUnits;
  AddPiece(point_, *head, length_ - size / 2, length_ + size / 2, head->part.texture, colour_,
           colour_);
}

/// A step that nobody sees is none.
bool DeploymentLine::IsBuilt() const {
  constexpr float kStep = 0.03f;
  // The step is measured from the last build, so small ones add up. On a way 10 long, 0.002 more
  // of walked makes 0.02 and is passed over; 0.004 makes 0.04 and counts.
  return builtHinted_ == isHinted && builtWalked_ >= 0 &&
         (isHinted || std::abs(walked - builtWalked_) * length_ < kStep);
}

void DeploymentLine::Build() {
  builtWalked_ = walked;
  builtHinted_ = isHinted;
  road_.Clear();
  point_.Clear();
  if (isHinted) {
    constexpr float kShown = 0.2f;
    Colour half = colour_, nothing = colour_;
    half.a = 0.5f;
    nothing.a = 0;
    // The first fifth fades out and the last fades in, both without a head. The alpha of colour_
    // is replaced here.
    Add({0, kShown, half, nothing});
    return Add({1 - kShown, 1, nothing, half});
  }
  constexpr float kPaler = 0.6f;
  const Colour paler = Colour::Lerp(colour_, {1, 1, 1, colour_.a}, kPaler);
  Add({0, walked, paler, paler});
  Add({walked, 1, colour_, colour_});
  if (head) AddHead();
}

void DeploymentLine::Draw(ScenePainter& painter) {
  if (!IsBuilt()) Build();
  painter.Draw(road_, {.picture = &dashes->Pixels()}, LandPiece::kToWorld);
  if (!point_.vertices.empty()) {
    painter.Draw(point_, {.picture = &head->Pixels()}, LandPiece::kToWorld);
  }
}
