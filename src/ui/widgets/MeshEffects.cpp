// What scenes do to the look of an image or text.
#include <algorithm>

#include "engine/drawing/Triangles.h"
#include "engine/objects/Members.h"
#include "engine/objects/Property.h"
#include "engine/widgets/MeshEffect.h"

namespace {

/// Colours it from one side to the other.
class Gradient : public MeshEffect {
 public:
  Property<Colour> startColour{this}, endColour{this};
  Property<Vector2> direction{this, {0, 1}};
  /// The middle of the change lies that part of the way further back, and the change takes `scale`
  /// of the way.
  Property<float> offset{this}, scale{this, 1};

  void ModifyMesh(Triangles& mesh) override {
    if (!Enabled() || mesh.vertices.empty()) return;
    const Vector2 way = *direction == Vector2() ? Vector2(0, 1) : *direction;
    auto distance = [&](const Vertex& vertex) {
      return vertex.position.x * way.x + vertex.position.y * way.y;
    };
    const auto [first, last] = std::ranges::minmax_element(mesh.vertices, {}, distance);
    const float from = distance(*first), length = distance(*last) - from;
    for (Vertex& vertex : mesh.vertices) {
      const float along = length > 0 ? (distance(vertex) - from) / length : 0.5f;
      const float middle = along + offset - 0.5f;
      const float part = scale > 0 ? middle / scale + 0.5f : middle < 0 ? 0 : 1;
      vertex.colour = Colour::Lerp(*startColour, *endColour, std::clamp(part, 0.0f, 1.0f));
    }
  }

 protected:
  void OnChanged(const void*) override { MarkVerticesChanged(); }
};
MEMBERS(Gradient, startColour, endColour, direction, offset, scale)

/// Mirrors it in its own middle, also while the effect is disabled.
class Flip : public MeshEffect {
 public:
  Property<bool> flipHorizontal{this}, flipVertical{this};

  void FlipHorizontal() { flipHorizontal = !*flipHorizontal; }
  void FlipVertical() { flipVertical = !*flipVertical; }

  void ModifyMesh(Triangles& mesh) override {
    const Rect bounds = mesh.Bounds();
    const Vector2 sum = bounds.Min() + bounds.Max();
    for (Vertex& vertex : mesh.vertices) {
      if (flipHorizontal) vertex.position.x = sum.x - vertex.position.x;
      if (flipVertical) vertex.position.y = sum.y - vertex.position.y;
    }
  }

 protected:
  void OnChanged(const void*) override { MarkVerticesChanged(); }
};
MEMBERS(Flip, flipHorizontal, flipVertical, FlipHorizontal, FlipVertical)

enum class Rotation { None, Quarter, Half, ThreeQuarter };
ENUM_MEMBERS(Rotation, None, Quarter, Half, ThreeQuarter)

/// Turns the picture of a plain image within its rectangle.
class Rotate : public MeshEffect {
 public:
  Property<Rotation> rotation{this};

  void ModifyMesh(Triangles& mesh) override {
    if (!Enabled() || mesh.vertices.size() != 4) return;
    Vector2 corners[4];
    for (std::size_t i = 0; i < 4; ++i) corners[i] = mesh.vertices[i].position;
    for (std::size_t i = 0; i < 4; ++i) {
      mesh.vertices[i].position = corners[(i + std::size_t(*rotation)) % 4];
    }
  }

 protected:
  void OnChanged(const void*) override { MarkVerticesChanged(); }
};
MEMBERS(Rotate, rotation)

}  // namespace
