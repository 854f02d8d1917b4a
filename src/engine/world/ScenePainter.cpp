/*
 * Takes shapes from the world to the screen and hands them to a Painter. Without perspective a
 * single matrix does this, so plain triangles go on unchanged with the combined matrix. With
 * perspective, and for meshes in both cases, each vertex is placed here first and gathered in
 * added_ and distances_, which Begin empties for the next shape. The clip and the Sees tests place
 * their points by the same ToScreen, so they agree with what is drawn.
 */
#include "engine/world/ScenePainter.h"

#include <algorithm>

#include "engine/world/Camera.h"
#include "engine/world/Mesh.h"

ScenePainter::ScenePainter(Painter& painter, const Camera* camera) : painter_(painter) {
  if (!camera) return;
  projection_ = camera->Onto(painter.Size());
  toScreen_ = projection_.Placement();
}

Vector3 ScenePainter::ToScreen(Vector3 world) const {
  return projection_.perspective ? projection_.Point(world) : toScreen_.Point(world);
}

void ScenePainter::Draw(const Triangles& triangles, const Brush& brush, const Matrix4& toWorld) {
  // The right-hand matrix works first: vertex to world, then world to screen.
  if (!projection_.perspective) return Paint(triangles, brush, toScreen_ * toWorld);
  Begin();
  for (const Vertex& vertex : triangles.vertices) Add(toWorld.Point(vertex.position), vertex);
  DrawAdded(triangles.indices, brush);
}

void ScenePainter::Draw(const Mesh& mesh, const Brush& brush, const Matrix4& toWorld,
                        Vector2 textureScale) {
  Begin();
  for (std::size_t i = 0; i < mesh.vertices.size(); ++i) {
    // A mesh may have fewer colours or texture points than vertices; the vertices beyond them get
    // default values.
    Add(toWorld.Point(mesh.vertices[i]),
        {.colour = i < mesh.colours.size() ? Colour8(mesh.colours[i]) : Colour8{},
         .texture = i < mesh.texture.size() ? mesh.texture[i] * textureScale : Vector2{}});
  }
  DrawAdded(mesh.triangles, brush);
}

void ScenePainter::Begin() {
  added_.Clear();
  distances_.clear();
}

// Both lists grow together, so one index finds a vertex and its distance. DrawAdded relies on
// that.
void ScenePainter::Add(Vector3 world, Vertex vertex) {
  Vector3 seen = ToScreen(world);
  vertex.position = seen.XY();
  added_.vertices.push_back(vertex);
  distances_.push_back(seen.z);
}

void ScenePainter::DrawAdded(const std::vector<int>& indices, const Brush& brush) {
  constexpr float kNearest = 0.01f;  // in perspective; a point in the camera's plane has no place
  // One or two indices left over at the end are ignored: of seven, the loop takes 0 to 2 and 3 to
  // 5. Written as a sum, the test also holds for an empty list, where size() - 2 would wrap
  // around.
  for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
    const int* corners = &indices[i];
    float nearest =
        std::min({distances_.at(corners[0]), distances_.at(corners[1]), distances_.at(corners[2])});
    // A triangle is left out whole, not cut: with corners at distances 5, 3 and 0.005 nothing of
    // it is drawn.
    if (projection_.perspective && nearest < kNearest) continue;
    added_.indices.insert(added_.indices.end(), corners, corners + 3);
  }
  Paint(added_, brush, {});
}

void ScenePainter::Paint(const Triangles& triangles, Brush brush, const Matrix4& toScreen) {
  brush.tint = brush.tint * tint;
  painter_.Draw(triangles, brush, toScreen);
}

/// The upright rectangle around an area as it is seen.
Rect ScenePainter::OnScreen(Rect area, const Matrix4& toWorld) const {
  // All four corners count, since the placement may turn the area. A square from (-1, -1) to (1,
  // 1) turned by 45 degrees has these two corners at x = 0, and they alone would give a rectangle
  // without width.
  Vector2 least = ToScreen(toWorld.Point(area.Min())).XY(), most = least;
  for (Vector2 corner :
       {area.Max(), Vector2{area.x, area.Max().y}, Vector2{area.Max().x, area.y}}) {
    Vector2 seen = ToScreen(toWorld.Point(corner)).XY();
    least = {std::min(least.x, seen.x), std::min(least.y, seen.y)};
    most = {std::max(most.x, seen.x), std::max(most.y, seen.y)};
  }
  return Rect::Between(least, most);
}

void ScenePainter::PushClip(Rect area, const Matrix4& toWorld) {
  painter_.PushClip(OnScreen(area, toWorld));
}

Rect ScenePainter::Reach() const {
  Rect clip = painter_.Clip();
  return {clip.x - 1, clip.y - 1, clip.width + 2, clip.height + 2};
}

bool ScenePainter::Sees(Rect area, const Matrix4& toWorld) const {
  return Reach().Meets(OnScreen(area, toWorld));
}

/// Ends with the first vertices that show it: most of what stands near the screen lies on it.
bool ScenePainter::Sees(const Mesh& mesh, const Matrix4& toWorld) const {
  if (mesh.vertices.empty()) return false;
  Rect reach = Reach();
  Vector2 least = ToScreen(toWorld.Point(mesh.vertices[0])).XY(), most = least;
  // The rectangle around the vertices seen so far can only grow, so once it meets the reach, later
  // vertices can't change the answer.
  for (Vector3 vertex : mesh.vertices) {
    Vector2 seen = ToScreen(toWorld.Point(vertex)).XY();
    least = {std::min(least.x, seen.x), std::min(least.y, seen.y)};
    most = {std::max(most.x, seen.x), std::max(most.y, seen.y)};
    if (reach.Meets(Rect::Between(least, most))) return true;
  }
  return false;
}

void ScenePainter::PopClip() { painter_.PopClip(); }
