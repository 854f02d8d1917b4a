/*
 * Draws particles without storing any of them. Which ones live, and where, is worked out anew for
 * each Draw from time_, the seed and each particle's number. The controls therefore only set the
 * time and the marks stopped_ and cleared_, for the systems below as well. Draw goes through the
 * rounds that can still have living particles, AddRound picks those, and AddParticle turns each
 * into a textured square.
 */
#include "engine/particles/ParticleSystem.h"

#include <cmath>
#include <limits>
#include <numbers>

#include "engine/animation/Playhead.h"
#include "engine/language/Numbers.h"
#include "engine/language/Random.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"
#include "engine/world/MeshRenderer.h"
#include "engine/world/ScenePainter.h"

MEMBERS(ParticleSystem, emits, playsOnEnable, startDelay, duration, loops, rate, burst,
        startLifetime, speed, spread, fall, spin, size, growth, opacity, colour, endColour, glows,
        sprite, area, shape, simulationSpeed, Play, Stop, Clear)

Global<float> ParticleSystem::density(1);

namespace {

// Infinity needs no special case: std::min and the comparisons below work with it as they are.
constexpr double kNever = std::numeric_limits<double>::infinity();
// Keeps Draw from dividing by a duration of 0.
constexpr float kShortestRound = 0.1f;
constexpr int kMost = 500;  // in a round

template <class Do>
void ForAllBelow(const ParticleSystem& system, const Do& run) {
  for (const auto& one : system.Object().GetAllInChildren<ParticleSystem>()) run(*one);
}

}  // namespace

void ParticleSystem::OnCreate() { seed_ = std::uint32_t(Random::Range(0, INT_MAX)); }

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  // A system that has never begun has stopped_ at 0, so no particle is born until Play.
  if (playsOnEnable) Begin(0);
}

void ParticleSystem::OnLateUpdate() {
  if (!paused_) time_ += Playhead::Valid(Clock::DeltaTime() * simulationSpeed);
}

void ParticleSystem::Begin(double time) {
  time_ = time;
  stopped_ = kNever;
  // Lies before the first birth at 0, which has to be later than cleared_ to show.
  cleared_ = -1;
  paused_ = false;
}

double ParticleSystem::EmissionEnd() const {
  if (!emits) return 0;
  // With a delay of 1 and a duration of 3 this is 4, or 2.5 if Stop came at 2.5. A loop ends only
  // by Stop.
  return std::min(stopped_, loops ? kNever : double(startDelay) + duration);
}

bool ParticleSystem::IsOver() const {
  double end = EmissionEnd();
  // Over when the longest-lived of the last particles is gone, or when Clear came after the last
  // birth.
  return time_ >= end + startLifetime || cleared_ >= end;
}

void ParticleSystem::Play() {
  ForAllBelow(*this, [](ParticleSystem& one) {
    // After Simulate it only goes on from the moment shown. One that still emits is left alone,
    // and one that was stopped starts again from 0.
    if (std::exchange(one.paused_, false)) return;
    if (one.IsOver() || one.stopped_ != kNever) one.Begin(0);
  });
}

void ParticleSystem::Stop() {
  ForAllBelow(*this, [](ParticleSystem& one) {
    // The earlier stop counts, so a second call does not bring back particles from between the
    // two.
    one.stopped_ = std::min(one.stopped_, one.time_);
    one.paused_ = false;
  });
}

void ParticleSystem::Clear() {
  ForAllBelow(*this, [](ParticleSystem& one) { one.cleared_ = one.time_; });
}

void ParticleSystem::Simulate(float seconds) {
  ForAllBelow(*this, [seconds](ParticleSystem& one) {
    one.Begin(Playhead::Valid(seconds));
    // Has to follow Begin, which resets it.
    one.paused_ = true;
  });
}

bool ParticleSystem::HasStopped() const {
  bool stopped = true;
  ForAllBelow(*this, [&](const ParticleSystem& one) { stopped &= one.IsOver(); });
  return stopped;
}

void ParticleSystem::Draw(ScenePainter& painter) {
  double since = time_ - startDelay;
  if (!emits || since < 0) return;
  static Triangles quads;  // kept for its memory
  quads.Clear();
  double length = std::max(duration, kShortestRound);
  auto at = [&](double time) { return loops ? ToInt(std::max(0.0, time / length)) : 0; };
  // Starts with the oldest round that may still have something alive. With a length of 2, a
  // lifetime of 2 and 6 seconds gone, these are rounds 2 to 3.
  for (int round = at(since - startLifetime); round <= at(since); ++round) {
    AddRound(quads, startDelay + round * length, std::uint32_t(round));
  }
  if (quads.vertices.empty()) return;
  Brush brush = Filling(sprite ? &sprite->Pixels() : nullptr);
  if (glows) brush.blend = Brush::Blend::Additive;
  painter.Draw(quads, brush, GetTransform().LocalToWorld());
}

void ParticleSystem::AddRound(Triangles& quads, double begins, std::uint32_t round) const {
  auto count = std::uint32_t(std::clamp(burst + ToInt(rate * duration), 0, kMost));
  for (std::uint32_t i = 0; i < count; ++i) {
    // With a burst of 5 and a rate of 20, numbers 0 to 5 come at once, number 6 after 0.05 seconds
    // and number 24 after 0.95. At rate 0 count does not exceed burst, so the division is not
    // reached.
    float wait = int(i) < burst ? 0 : (float(i) - float(burst)) / rate;
    double born = begins + wait;
    // Births only get later with i, so the rest of the round can be skipped.
    if (born > time_ || born >= stopped_) return;
    std::uint32_t number = round * count + i;
    float age = float(time_ - born), life = startLifetime * (1 - Chance(number, 0) / 2);
    // Decided by the particle's number, so the same ones stay hidden for their whole life. The
    // first of each round shows at any density.
    const bool isShown = i == 0 || Chance(number, 7) < density;
    if (isShown && born > cleared_ && age < life) AddParticle(quads, number, age, age / life);
  }
}

void ParticleSystem::AddParticle(Triangles& quads, std::uint32_t number, float age,
                                 float part) const {
  constexpr float kRadians = std::numbers::pi_v<float> / 180;
  // A spread of 60 gives angles from -30 to 30 degrees around straight up.
  float way = (Chance(number, 1) - 0.5f) * spread * kRadians;
  float fast = speed * (1 - Chance(number, 2) / 2);
  Vector2 centre = Origin(number) + Vector2{std::sin(way), std::cos(way)} * fast * age -
                   Vector2{0, fall * age * age / 2};
  float half = size / 2 * (1 - Chance(number, 3) / 2) * growth.At(part);
  float turn = (Chance(number, 4) * 2 - 1) * spin * age * kRadians;
  // up is right turned by 90 degrees and equally long, so the shape stays square as it spins.
  Vector2 right = Vector2{std::cos(turn), std::sin(turn)} * half, up{-right.y, right.x};

  Colour shade = Colour::Lerp(colour, endColour, part);
  shade.a *= std::clamp(opacity.At(part), 0.f, 1.f);
  // Taken before AddRect, whose empty rectangle only brings in the texture and shade. The real
  // corners are written over its four positions below.
  std::size_t first = quads.vertices.size();
  quads.AddRect({}, sprite ? sprite->part.texture : Rect{}, shade);
  Vector2 corners[] = {centre - right - up, centre - right + up, centre + right + up,
                       centre + right - up};
  for (Vector2 corner : corners) quads.vertices[first++].position = corner;
}

Vector2 ParticleSystem::Origin(std::uint32_t number) const {
  if (!area) return {};
  float a = Chance(number, 5), b = Chance(number, 6);
  if (!shape || !shape->mesh || shape->mesh->triangles.size() < 3) {
    return Vector2{a - 0.5f, b - 0.5f} * *area;
  }
  // Anywhere in one of the mesh's triangles.
  const Mesh& mesh = *shape->mesh;
  auto triangles = std::uint32_t(mesh.triangles.size() / 3);
  // Triangles take turns by number, whatever their size: with 4 of them, number 6 gets triangle 2,
  // whose corners start at index 6.
  const int* corners = &mesh.triangles[number % triangles * 3];
  // Folds the half of the square that lies outside the triangle back in: 0.8 and 0.6 become 0.2
  // and 0.4, which leaves 0.4 for the first corner.
  if (a + b > 1) a = 1 - a, b = 1 - b;
  auto corner = [&](int i) { return mesh.vertices.at(std::size_t(corners[i])); };
  Vector3 point = corner(0) * (1 - a - b) + corner(1) * a + corner(2) * b;
  Vector3 inWorld = shape->GetTransform().LocalToWorld().Point(point);
  // The mesh may belong to another object, so the point goes through the world into this one's
  // space, where its depth is dropped.
  return GetTransform().LocalToWorld().Inverse().Point(inWorld).XY();
}

float ParticleSystem::Chance(std::uint32_t number, std::uint32_t aspect) const {
  // Mixes the bits without keeping any state, so the order of calls doesn't matter. Aspects 0 to 7
  // are in use; a new one needs its own number, or it would move in step with an old one.
  std::uint32_t bits = seed_ + number * 0x9E3779B9u + aspect * 0x85EBCA6Bu;
  bits = (bits ^ bits >> 16) * 0x7FEB352Du;
  bits = (bits ^ bits >> 15) * 0x846CA68Bu;
  // The upper 24 bits fit a float exactly, so the result may be 0 but stays below 1.
  return float((bits ^ bits >> 16) >> 8) / (1 << 24);
}
