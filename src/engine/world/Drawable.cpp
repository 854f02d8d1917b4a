#include "engine/world/Drawable.h"

#include <algorithm>

#include "engine/objects/Global.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/Camera.h"

MEMBERS(Drawable, sortingLayer, sortingOrder)

namespace {

/// All that are enabled, with gaps where others were.
Global<std::vector<Drawable*>> drawables;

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

}  // namespace

void Drawable::OnEnable() {
  listed_ = drawables.size();
  drawables.push_back(this);
}

void Drawable::OnDisable() { drawables[listed_] = nullptr; }

Vector3 Drawable::SortingPoint() const { return GetTransform().Position(); }

std::vector<Drawable*> Drawable::InOrder(const Camera* camera) {
  std::erase(drawables, nullptr);
  Vector3 eye, forward;
  if (camera) {
    eye = camera->GetTransform().Position();
    forward = camera->GetTransform().Forward();
  }
  std::vector<Place> places;
  places.reserve(drawables.size());
  for (std::size_t i = 0; i < drawables.size(); ++i) {
    Drawable& one = *drawables[i];
    one.listed_ = i;
    bool seen = camera ? !one.OnScreen() && camera->Draws(one.Object()) && one.SeenBy(*camera)
                       : one.OnScreen();
    if (!seen || one.Destroyed()) continue;
    float distance = camera ? Vector3::Dot(one.SortingPoint() - eye, forward) : 0;
    places.push_back({one.sortingLayer, one.sortingOrder, distance, &one});
  }
  std::stable_sort(places.begin(), places.end());
  std::vector<Drawable*> ordered;
  ordered.reserve(places.size());
  for (const Place& place : places) ordered.push_back(place.drawable);
  return ordered;
}
