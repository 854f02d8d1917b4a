#pragma once

#include "engine/widgets/Graphic.h"

/// Draws lines over the screen for developers. A line shows for one frame; its points are pixels
/// from the lower left of the screen, which the widget has to span. Without one, nothing is drawn.
class DebugDrawing : public Graphic {
 public:
  static void DrawLine(Vector2 a, Vector2 b, Colour colour = {}, float width = 1);
  /// The outline.
  static void DrawLine(Rect rect, Colour colour = {}, float width = 1);

 protected:
  void OnEnable() override;
  void OnLateUpdate() override;
  void BuildMesh(Triangles& mesh, Rect area) override;

 private:
  struct Line {
    Vector2 a, b;
    Colour colour;
    float width;
  };
  static inline Handle<DebugDrawing> Instance;

  std::vector<Line> next_, shown_;
};
