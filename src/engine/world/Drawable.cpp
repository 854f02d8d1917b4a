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
  Drawable* drawable;

  bool operator<(const Place& b) const {
    if (layer != b.layer) return layer < b.layer;
    if (order != b.order) return order < b.order;
    return distance > b.distance;
  }
};

bool Shows(const Drawable& drawable, const Camera* camera) {
  if (drawable.Destroyed() || drawable.OnScreen() != !camera) return false;
  return !camera || (camera->Draws(drawable.Object()) && drawable.SeenBy(*camera));
}

}  // namespace

std::vector<Drawable*> Drawable::InOrder(const std::vector<Drawable*>& drawables,
                                         const Camera* camera, const ScenePainter* painter) {
  Vector3 forward = camera ? camera->GetTransform().Forward() : Vector3{};
  std::vector<Place> places;
  places.reserve(drawables.size());
  for (Drawable* one : drawables) {
    if (!Shows(*one, camera) || (painter && !one->MayShow(*painter))) continue;
    float distance = Vector3::Dot(one->GetTransform().Position(), forward);
    places.push_back({one->sortingLayer, one->sortingOrder, distance, one});
  }
  std::stable_sort(places.begin(), places.end());
  std::vector<Drawable*> ordered;
  ordered.reserve(places.size());
  for (const Place& place : places) ordered.push_back(place.drawable);
  return ordered;
}
