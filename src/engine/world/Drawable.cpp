/*
 * Picks what one camera, or the screen itself, shows and sorts it in place from the back to the
 * front. The keys go into places first, so that distances are worked out once and not at each
 * comparison.
 */
#include "engine/world/Drawable.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/Camera.h"

MEMBERS(Drawable, sortingLayer, sortingOrder)

namespace {

struct Place {
  SortingLayer layer;
  int order;
  float distance;
  std::size_t listed;  // equal ones stay as they are
  Drawable* drawable;

  bool operator<(const Place& b) const {
    if (layer != b.layer) return layer < b.layer;
    if (order != b.order) return order < b.order;
    // std::sort may swap equal entries, so the place in the list decides last.
    return distance != b.distance ? distance > b.distance : listed < b.listed;
  }
};

bool Shows(const Drawable& drawable, const Camera* camera) {
  // With a camera this drops those on the screen itself, without one all others.
  if (drawable.Destroyed() || drawable.OnScreen() != !camera) return false;
  return !camera || (camera->Draws(drawable.Object()) && drawable.SeenBy(*camera));
}

}  // namespace

void Drawable::PutInOrder(std::vector<Drawable*>& drawables, const Camera* camera,
                          const ScenePainter* painter) {
  static std::vector<Place> places;  // kept for its memory
  places.clear();
  const Vector3 forward = camera ? camera->GetTransform().Forward() : Vector3{};
  for (Drawable* one : drawables) {
    if (!Shows(*one, camera) || (painter && !one->MayShow(*painter))) continue;
    // The camera's own position is left out, as it would shift all distances alike.
    const float distance = Vector3::Dot(one->GetTransform().Position(), forward);
    places.push_back({one->sortingLayer, one->sortingOrder, distance, places.size(), one});
  }
  std::sort(places.begin(), places.end());
  drawables.clear();
  for (const Place& place : places) drawables.push_back(place.drawable);
}
