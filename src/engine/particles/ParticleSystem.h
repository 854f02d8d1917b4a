#pragma once

#include "engine/animation/Curve.h"
#include "engine/assets/Sprite.h"
#include "engine/values/Global.h"
#include "engine/world/Renderer.h"

class MeshRenderer;

/// An effect of many small sprites that come out of an object, fly and vanish: dust, sparks, smoke.
/// All that shows follows from its time alone, so that any moment can be shown at once. What it is
/// told to do, the systems below its object do as well.
class ParticleSystem : public Renderer {
 public:
  bool emits = true;
  bool playsOnEnable = true;
  float startDelay = 0;
  float duration = 1;  ///< seconds in which particles come; those that loop begin again
  bool loops = false;
  float rate = 20;  ///< how many come in a second
  int burst = 0;    ///< and how many at once, when it begins

  float startLifetime = 1;  ///< seconds of the longest-lived
  float speed = 1;          ///< units of the object a second, like the next ones
  float spread = 60;        ///< degrees around straight up
  float fall = 0;           ///< by how much they get faster downwards each second
  float spin = 0;           ///< degrees a second at the most
  float size = 0.3f;
  /// Factors for size and opacity, from a particle's beginning (0) to its end (1).
  Curve growth = Curve::Linear({0, 0.6f}, {1, 1});
  Curve opacity{{{0, 0}, {0.15f, 1, Curve::Bend::Smooth}, {1, 0}}};
  Colour colour, endColour;
  bool glows = false;
  Handle<Sprite> sprite;

  /// Particles begin somewhere in this area, or at one point without it.
  std::optional<Vector2> area;
  /// With an area: they begin on this mesh instead, and so show its outline.
  Handle<MeshRenderer> shape;

  /// The share of all particles that is shown: less on devices that would not keep pace.
  static Global<float> density;

  /// 0 stands still.
  float simulationSpeed = 1;

  /// Goes on after Simulate, and begins again where no more particles come.
  void Play();
  /// No more particles come.
  void Stop();
  /// All that there are vanish.
  void Clear();
  /// Shows it as it is so long after its beginning, and holds it there.
  void Simulate(float seconds);

  bool Paused() const { return paused_; }
  /// Seconds since it began. They count on when nothing shows any more.
  float Time() const { return float(time_); }
  /// Nothing shows any more, and nothing will.
  bool HasStopped() const;

  void Draw(ScenePainter& painter) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  void Begin(double time);
  double EmissionEnd() const;
  bool IsOver() const;
  /// Those that come from `begins` on, until the next round if there is one.
  void AddRound(Triangles& quads, double begins, std::uint32_t round) const;
  void AddParticle(Triangles& quads, std::uint32_t number, float age, float part) const;
  Vector2 Origin(std::uint32_t number) const;
  /// From 0 to 1, always the same for one aspect of a particle.
  float Chance(std::uint32_t number, std::uint32_t aspect) const;

  double time_ = 0;
  double stopped_ = 0;  // since then no more have come
  double cleared_ = 0;  // those that came before are gone
  bool paused_ = false;
  std::uint32_t seed_ = 0;
};
