/*
 * Reads figures from their files and turns moments of their animations into the corners of a mesh.
 * The constructor links the parts to their parents by index and completes the animations, so that
 * Pose has no parents to search for. Cut builds what stays the same, the texture points and
 * triangles, and Pose fills in vertices and colours. Both go through `parts` in order with four
 * corners each, so their lists match by index: a change to one of them needs the same in the
 * other.
 */
#include "engine/animation/Skeleton.h"

#include <array>

#include "engine/animation/Playhead.h"
#include "engine/assets/Sprite.h"
#include "engine/content/Assets.h"
#include "engine/content/ContentFile.h"
#include "engine/math/Matrix4.h"
#include "engine/objects/Members.h"
#include "engine/world/Mesh.h"

MEMBERS(Skeleton, picture, parts, animations)
MEMBERS(Skeleton::Part, name, parent, area, pivot, position, rotation)
MEMBERS(Skeleton::Motion, x, y, rotation, scaleX, scaleY, opacity)
MEMBERS(Skeleton::Event, at, name)
MEMBERS(Skeleton::Animation, length, parts, events)

namespace {

const Assets::Kind kSkeletons(typeid(Skeleton), "skeletons", {".json"},
                              [](const ContentBytes& file) {
                                return std::make_unique<Skeleton>(ContentFile(file).Value());
                              });

// Lower left, upper left, upper right, lower right. The triangles in Cut count on this order.
std::array<Vector2, 4> Corners(Rect area) {
  return {area.Min(), {area.x, area.Max().y}, area.Max(), {area.Max().x, area.y}};
}

// Scales and opacity multiply, so a curve without keys has to count as 1 to leave the part as it
// is.
float Factor(const Curve& curve, float time) { return curve.keys.empty() ? 1 : curve.At(time); }

Matrix4 PlaceInParent(const Skeleton::Part& part, const Skeleton::Motion& motion, float moment) {
  Vector2 position = part.position + Vector2{motion.x.At(moment), motion.y.At(moment)};
  float turn = part.rotation + motion.rotation.At(moment);
  return Matrix4::Placement(position / Sprite::kUnits, Quaternion::Euler({0, 0, turn}),
                            {Factor(motion.scaleX, moment), Factor(motion.scaleY, moment), 1});
}

float WholeLength(const Skeleton::Animation& animation) {
  float length = Playhead::kShortest;
  for (const auto& [name, motion] : animation.parts) {
    for (const Curve* curve : {&motion.x, &motion.y, &motion.rotation, &motion.scaleX,
                               &motion.scaleY, &motion.opacity}) {
      length = std::max(length, curve->Duration());
    }
  }
  // The last event is the latest one only because the constructor sorts them before it calls this.
  return animation.events.empty() ? length : std::max(length, animation.events.back().at);
}

}  // namespace

Skeleton::Skeleton(const ContentValue& value) {
  Content<Skeleton>::Load(*this, value);
  if (!picture) value.Fail("expected a picture");
  FindParents(value["parts"]);
  for (auto& [name, animation] : animations) {
    // Stable, so that events of the same time keep the order they have in the file.
    std::stable_sort(animation.events.begin(), animation.events.end(),
                     [](const Event& a, const Event& b) { return a.at < b.at; });
    if (animation.length <= 0) animation.length = WholeLength(animation);
  }
}

void Skeleton::FindParents(const ContentValue& value) {
  for (std::size_t i = 0; i < parts.size(); ++i) {
    auto parent = std::find_if(parts.begin(), parts.end(),
                               [&](const Part& part) { return part.name == parts[i].parent; });
    if (parent == parts.end() && !parts[i].parent.empty()) {
      value.At(i)["parent"].Fail("there is no such part");
    }
    parents_.push_back(parent == parts.end() ? -1 : int(parent - parts.begin()));
  }
  for (std::size_t i = 0; i < parts.size(); ++i) {
    std::size_t above = 0;
    for (int at = parents_[i]; at >= 0; at = parents_[std::size_t(at)]) {
      // Of 3 parts, one can have at most 2 above it, so a third step means that the chain runs in
      // a circle. Pose climbs the same chain without a check and would never come to an end there.
      if (++above == parts.size()) value.At(i).Fail("a part can't hang below itself");
    }
  }
}

const Skeleton::Animation* Skeleton::Find(const std::string& name) const {
  auto found = animations.find(name);
  return found == animations.end() ? nullptr : &found->second;
}

void Skeleton::Pose(const Animation* animation, float moment, Mesh& mesh) const {
  static const Motion still;
  std::vector<Matrix4> places;
  mesh.colours.clear();
  for (const Part& part : parts) {
    const Motion* motion = &still;
    if (animation) {
      auto found = animation->parts.find(part.name);
      if (found != animation->parts.end()) motion = &found->second;
    }
    places.push_back(PlaceInParent(part, *motion, moment));
    // One colour for each corner. The opacity is the part's own: unlike places, it is not handed
    // down from the parent.
    mesh.colours.insert(mesh.colours.end(), 4, {1, 1, 1, Factor(motion->opacity, moment)});
  }
  mesh.vertices.clear();
  for (std::size_t i = 0; i < parts.size(); ++i) {
    // A parent may stand later in the list than its child, which is why all places are worked out
    // before this loop. Each ancestor is multiplied from the left, so a corner is moved by its own
    // part first and by the outermost one last.
    Matrix4 place = places[i];
    for (int at = parents_[i]; at >= 0; at = parents_[std::size_t(at)]) {
      place = places[std::size_t(at)] * place;
    }
    for (Vector2 corner : Corners(parts[i].area)) {
      mesh.vertices.push_back(place.Point((corner - parts[i].pivot) / Sprite::kUnits));
    }
  }
}

Ref<Mesh> Skeleton::Cut() const {
  auto mesh = New<Mesh>();
  Vector2 whole = picture->picture.Size();
  for (const Part& part : parts) {
    int first = int(mesh->texture.size());
    for (Vector2 corner : Corners(part.area)) {
      mesh->texture.push_back({corner.x / whole.x, corner.y / whole.y});
    }
    // Two triangles that share the diagonal from corner 0 to 2. The second part has `first` = 4
    // and gets 4, 5, 6 and 4, 6, 7.
    for (int corner : {0, 1, 2, 0, 2, 3}) mesh->triangles.push_back(first + corner);
  }
  return mesh;
}
