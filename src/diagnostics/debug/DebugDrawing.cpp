/*
 * Collects lines during a frame and draws them as thin rectangles in one mesh. DrawLine fills
 * next_, OnLateUpdate moves it to shown_, and BuildMesh reads that.
 */
#include "diagnostics/debug/DebugDrawing.h"

#include "engine/objects/Members.h"
#include "engine/world/Screen.h"

MEMBERS(DebugDrawing)

void DebugDrawing::DrawLine(Vector2 a, Vector2 b, Colour colour, float width) {
  if (Instance) Instance->next_.push_back({a, b, colour, width});
}

void DebugDrawing::DrawLine(Rect rect, Colour colour, float width) {
  Vector2 corners[] = {rect.Min(), {rect.Max().x, rect.y}, rect.Max(), {rect.x, rect.Max().y}};
  for (int i = 0; i < 4; ++i) DrawLine(corners[i], corners[(i + 1) % 4], colour, width);
}

void DebugDrawing::OnEnable() {
  Graphic::OnEnable();
  Instance = this;
}

void DebugDrawing::OnLateUpdate() {
  // With no new lines but some still shown, it goes on once more, to clear them.
  if (next_.empty() && shown_.empty()) return;
  shown_ = std::exchange(next_, {});
  MarkVerticesChanged();
}

void DebugDrawing::BuildMesh(Triangles& mesh, Rect area) {
  Vector2 unitsPerPixel{area.width / Screen::size.x, area.height / Screen::size.y};
  for (const Line& line : shown_) {
    Vector2 along = (line.b - line.a).Normalised();
    // From (0,0) to (10,0) with width 2, aside is (0,1) and the corners are (0,-1), (0,1), (10,1)
    // and (10,-1).
    Vector2 aside = Vector2{-along.y, along.x} * (line.width / 2);
    // Indices count from the line's own first corner.
    int first = int(mesh.vertices.size());
    for (Vector2 corner : {line.a - aside, line.a + aside, line.b + aside, line.b - aside}) {
      mesh.vertices.push_back({area.Min() + corner * unitsPerPixel, line.colour, {}});
    }
    for (int i : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + i);
  }
}
