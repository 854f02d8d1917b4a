#pragma once

#include <span>
#include <vector>

#include "engine/assets/Sprite.h"
#include "engine/drawing/Triangles.h"
#include "engine/math/Matrix4.h"
#include "engine/world/Drawable.h"
#include "engine/world/Material.h"
#include "model/map/IntVector2.h"

/// A picture that lies flat on the land.
struct LandPiece {
  const Sprite* sprite;
  const Material* material;  ///< none: nothing changes its colours
  Vector2 place;             ///< of its middle, in the world's x and z
  Vector2 scale{1, 1};
  Colour8 colour;

  static Vector2 PlaceOf(IntVector2 cell);
  /// Pictures show the ground half as high as it is, with a corner of each tile at the top.
  static Vector2 OnGround(Vector2 seen);
  static Vector2 AsSeen(Vector2 onGround);
  /// Takes what lies flat to the world: x along the map's columns, y along its rows.
  static constexpr Matrix4 kToWorld{{1, 0, 0}, {0, 0, 1}, {0, 1, 0}, {}};
};

/// What lies at one height over the ground, grass for example: a mesh for each chunk of the map and
/// each picture. Those of one picture go to the driver together.
class LandSheet : public Drawable {
 public:
  /// Takes the place of what the chunk had. The pieces are sorted.
  void Replace(std::int32_t chunk, std::vector<LandPiece>& pieces);
  void RemoveAll() { patches_.clear(); }

  void Draw(ScenePainter& painter) override;

 private:
  struct Patch {
    std::int32_t chunk;
    Handle<const Texture> texture;
    Handle<const Material> material;
    Triangles triangles;
    Rect bounds;
  };
  static Patch PatchOf(std::int32_t chunk, std::span<const LandPiece> pieces);

  std::vector<Patch> patches_;
};
