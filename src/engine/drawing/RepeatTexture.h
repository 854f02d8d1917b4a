#pragma once

#include <array>

#include "engine/drawing/Triangles.h"
#include "engine/math/Matrix4.h"

/// Cuts a mesh into pieces whose texture coordinates stay within 0..1, for drivers that cannot
/// repeat a texture by themselves. The cuts depend on the texture coordinates alone: where the mesh
/// only moves or changes its colours, they stay as they are.
class RepeatTexture {
 public:
  explicit RepeatTexture(const Triangles& mesh);

  /// Whether these cuts are also those of the mesh.
  bool Fits(const Triangles& mesh) const;
  /// Adds what may be seen in the area when the mesh is placed like that.
  void AddPieces(const Triangles& mesh, const Matrix4& placement, Rect area,
                 Triangles& pieces) const;

 private:
  struct Corner {
    std::array<float, 3> shares;  ///< of the triangle's corners
    Vector2 texture;
  };
  struct Polygon;
  struct Piece {
    size_t triangle, first, end;  ///< in indices_ and corners_
  };
  static Polygon Cut(const Polygon& polygon, float Vector2::*axis, float edge, float sign);
  void CutTriangle(size_t triangle);
  void Keep(size_t triangle, const Polygon& polygon, Vector2 cell);

  std::vector<Vector2> texture_;
  std::vector<int> indices_;
  std::vector<Corner> corners_;
  std::vector<Piece> pieces_;
};
