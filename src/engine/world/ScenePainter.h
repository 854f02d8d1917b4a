#pragma once

#include "engine/drawing/Painter.h"
#include "engine/world/Projection.h"

class Camera;
struct Mesh;

/// Draws what stands in the world, as a camera sees it.
class ScenePainter {
 public:
  /// Without a camera it draws on the screen itself: a unit of the world is a pixel, and the origin
  /// lies in the lower left corner.
  explicit ScenePainter(Painter& painter, const Camera* camera = nullptr);

  Colour tint;  ///< multiplies the colours of all that is drawn

  /// The placement takes the vertices to the world.
  void Draw(const Triangles& triangles, const Brush& brush, const Matrix4& toWorld);
  void Draw(const Mesh& mesh, const Brush& brush, const Matrix4& toWorld,
            Vector2 textureScale = {1, 1});

  /// Until the matching PopClip, only what lies inside the area is drawn. An area that is tilted on
  /// the screen counts as the upright rectangle around it.
  void PushClip(Rect area, const Matrix4& toWorld);
  void PopClip();
  /// Whether drawing there may show anything.
  bool Sees(Rect area, const Matrix4& toWorld) const;
  bool Sees(const Mesh& mesh, const Matrix4& toWorld) const;

  /// Where a point of the world lies on the screen; z is its distance from the camera.
  Vector3 ToScreen(Vector3 world) const;

 private:
  Rect OnScreen(Rect area, const Matrix4& toWorld) const;
  /// What drawing may show, with a pixel around it, by which snapping may still move things.
  Rect Reach() const;
  void Begin();
  void Add(Vector3 world, Vertex vertex);
  void DrawAdded(const std::vector<int>& indices, const Brush& brush);
  void Paint(const Triangles& triangles, Brush brush, const Matrix4& toScreen);

  Painter& painter_;
  Projection projection_;
  Matrix4 toScreen_;  ///< where there is no perspective
  Triangles added_;
  std::vector<float> distances_;  ///< of the added vertices
};
