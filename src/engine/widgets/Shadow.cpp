/*
 * Appends recoloured, moved copies of a mesh to itself and reorders the indices so that they are
 * drawn before the original.
 */
#include "engine/widgets/Shadow.h"

#include "engine/drawing/Triangles.h"
#include "engine/objects/Members.h"

MEMBERS(Shadow, effectColour, effectDistance)

void Shadow::AddCopies(Triangles& mesh, const std::vector<Vector2>& distances) const {
  Colour8 shade = *effectColour;
  const std::size_t count = mesh.vertices.size(), indices = mesh.indices.size();
  const std::size_t copies = distances.size();
  mesh.vertices.reserve(count * (copies + 1));
  mesh.indices.reserve(indices * (copies + 1));
  // What is drawn first lies behind: the original's triangles go to the end.
  for (std::size_t copy = 0; copy < copies; ++copy) {
    for (std::size_t i = 0; i < count; ++i) {
      Vertex vertex = mesh.vertices[i];
      vertex.position += distances[copy];
      // The original's transparency counts too: alpha 200 under a shade of 128 gives 100.
      vertex.colour = {shade.r, shade.g, shade.b, uint8_t(vertex.colour.a * shade.a / 255)};
      mesh.vertices.push_back(vertex);
    }
    for (std::size_t i = 0; i < indices; ++i) {
      // Each copy's indices point to its own block of vertices.
      mesh.indices.push_back(mesh.indices[i] + int(count * (copy + 1)));
    }
  }
  // Only indices move: 0 1 2 3 4 5 becomes 3 4 5 0 1 2.
  std::rotate(mesh.indices.begin(), mesh.indices.begin() + std::ptrdiff_t(indices),
              mesh.indices.end());
}
