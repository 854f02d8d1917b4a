#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/math/Matrix4.h"
#include "engine/values/Handle.h"
#include "engine/world/Bounds.h"
#include "engine/world/Ray.h"

/// How far a ray goes until it enters the placed box; 0 from within it, nothing when it misses. A
/// ray without a direction stays at its origin.
std::optional<float> BoxEntry(const Bounds& box, const Matrix4& placement, const Ray& ray);

/// The colliders for which `entry` gives a distance, the nearest first.
template <class Collider, class Entry>
std::vector<Handle<Collider>> NearestFirst(const std::vector<Collider*>& all, const Entry& entry) {
  std::vector<std::pair<float, Collider*>> met;
  for (Collider* collider : all) {
    if (std::optional<float> distance = entry(*collider)) met.emplace_back(*distance, collider);
  }
  std::stable_sort(met.begin(), met.end(),
                   [](const auto& a, const auto& b) { return a.first < b.first; });
  std::vector<Handle<Collider>> hits;
  for (const auto& [distance, collider] : met) hits.push_back(collider);
  return hits;
}
