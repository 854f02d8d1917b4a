/*
 * Works out how loud a place sounds in each ear of the latest listener, or fully in both without
 * one.
 */
#include "engine/audio/AudioListener.h"

#include "engine/objects/Members.h"
#include "engine/objects/Transform.h"

MEMBERS(AudioListener)

Vector2 AudioListener::Hear(Vector3 place, float reach) {
  if (All().empty()) return {1, 1};
  const Transform& ears = All().back()->GetTransform();
  Vector3 away = ears.Rotation().Inverse() * (place - ears.Position());
  float loudness = std::max(0.f, 1 - away.Length() / reach);
  float side = away.Normalised().x;
  // Straight to the right at half the reach gives 0 and about 0.71; straight ahead, 0.5 and 0.5.
  return Vector2{std::sqrt(1 - side), std::sqrt(1 + side)} * loudness;
}
