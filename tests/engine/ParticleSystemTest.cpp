/*
 * Plays a particle effect with a second one below it and checks its clock, its stopping and its
 * look. Calls on the upper effect, such as Simulate and Play, reach the lower one too. Time passes
 * only through Frames or jumps through Simulate, which also pauses both effects. Look then paints
 * a frame of no duration and turns the canvas into text, so two moments can be compared.
 */
#include "engine/particles/ParticleSystem.h"

#include "engine/drawing/Painter.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/Camera.h"
#include "engine/world/MeshRenderer.h"
#include "engine/world/Screen.h"
#include "support/EngineTest.h"

namespace {

/// An effect with another one below it, seen by a camera of 100 pixels, ten for each unit.
class ParticleSystemTest : public EngineTest {
 protected:
  ParticleSystemTest() {
    Screen::SetPainter(&painter);
    SceneObject::New("camera").Add<Camera>().orthographic = true;
    object = &SceneObject::New("effect");
    effect = &object->Add<ParticleSystem>();
    below = &SceneObject::New("below", object->GetTransform()).Add<ParticleSystem>();
    // Makes the lower effect end later than the upper one, which the test of stopping needs.
    below->startDelay = 0.5f;
  }
  // Runs before the members are destroyed, so the screen lets go of the painter while it still
  // exists.
  ~ParticleSystemTest() override { Screen::SetPainter(nullptr); }

  /// What a frame in which no time passes shows.
  std::string Look() {
    Frames(1, 0);
    std::string lit;
    // Starts with the lowest row, so pixel (x, y) is found at y * 100 + x.
    for (int y = 0; y < 100; ++y) {
      for (int x = 0; x < 100; ++x) lit += canvas.At(x, y).r > 0 ? '*' : ' ';
    }
    return lit;
  }
  bool Shows() { return Look().find('*') != std::string::npos; }

  Picture canvas{100, 100};
  Painter painter{canvas};
  SceneObject* object = nullptr;
  ParticleSystem *effect = nullptr, *below = nullptr;
};

TEST_F(ParticleSystemTest, WeakDevicesShowFewer) {
  effect->rate = 200;
  // Leaves the effect paused, so both counts below are of the same moment and differ just by the
  // density.
  effect->Simulate(0.9f);
  const auto lit = [this] { return std::ranges::count(Look(), '*'); };
  const auto all = lit();
  ParticleSystem::density = 0.1f;
  const auto few = lit();
  EXPECT_GT(few, 0);
  EXPECT_LT(few, all);
}

TEST_F(ParticleSystemTest, ItsTimeGrowsUntilItIsHeld) {
  effect->loops = true;
  Frames(4, 1);
  EXPECT_EQ(effect->Time(), 4) << "beyond its own length";
  effect->simulationSpeed = 0;
  Frames(5, 1);
  EXPECT_EQ(effect->Time(), 4);
  effect->simulationSpeed = 0.5f;
  Frames(1, 1);
  EXPECT_EQ(effect->Time(), 4.5f);
  // Zero stands in for a negative time and for NaN, which fails the comparison with 0 below.
  for (float seconds : {0.25f, -1.f, std::nanf("")}) {
    effect->Simulate(seconds);
    EXPECT_TRUE(effect->Paused() && below->Paused());
    Frames(5, 1);
    EXPECT_EQ(effect->Time(), seconds > 0 ? seconds : 0);
  }
  effect->Simulate(7);
  effect->Play();
  EXPECT_EQ(below->Time(), 7) << "it goes on from there";
  // One second passes for both, but the upper effect runs at half speed: 7.5 against 8.
  Frames(1, 1);
  EXPECT_EQ(below->Time(), 8);
  EXPECT_EQ(effect->Time(), 7.5f);
}

TEST_F(ParticleSystemTest, ItTellsWhenItHasStopped) {
  Frames(2, 1);
  EXPECT_FALSE(effect->HasStopped()) << "there are some below";
  Frames(1, 1);
  EXPECT_TRUE(effect->HasStopped());
  effect->Play();
  EXPECT_EQ(effect->Time(), 0);
  EXPECT_FALSE(effect->HasStopped());

  effect->loops = true;
  Frames(10, 1);
  EXPECT_FALSE(effect->HasStopped());
  // Play starts anew only after the effect has stopped; here the 10 seconds stay.
  effect->Play();
  EXPECT_EQ(effect->Time(), 10) << "it plays already";
  // Stopping ends the supply of particles, not those already in the air, which Clear removes.
  effect->Stop();
  EXPECT_FALSE(effect->HasStopped()) << "the last ones still fly";
  effect->Clear();
  EXPECT_TRUE(effect->HasStopped());
  object->SetActive(false);
  object->SetActive(true);
  EXPECT_FALSE(effect->HasStopped()) << "it begins when it is switched on";
  // Both are switched off, as either one starting would keep the effect from counting as stopped.
  effect->playsOnEnable = below->playsOnEnable = false;
  effect->Clear();
  effect->Stop();
  object->SetActive(false);
  object->SetActive(true);
  EXPECT_TRUE(effect->HasStopped());
}

TEST_F(ParticleSystemTest, EveryMomentLooksTheSameHoweverItIsReached) {
  // Leaves the upper effect as the only source of lit pixels.
  below->emits = false;
  effect->startDelay = 0.25f;
  Frames(1, 0.125);
  EXPECT_FALSE(Shows());
  // Six steps of 0.125 add up to exactly 0.75 in binary, the moment that Simulate jumps back to
  // below.
  Frames(5, 0.125);
  std::string played = Look();
  EXPECT_TRUE(Shows());
  effect->Simulate(5);
  EXPECT_FALSE(Shows());
  effect->Simulate(0.75f);
  EXPECT_EQ(Look(), played);
  effect->Clear();
  EXPECT_FALSE(Shows());
  effect->Play();
  Frames(1, 0.25);
  EXPECT_TRUE(Shows()) << "more have come";
}

TEST_F(ParticleSystemTest, ParticlesBeginOnAMesh) {
  below->emits = false;
  // Without speed the particles stay where they begin, so the lit pixels trace the mesh.
  effect->speed = 0;
  effect->burst = 50;
  effect->area = Vector2{};
  auto mesh = New<Mesh>();
  mesh->vertices = {{0, 0}, {0, 4}, {4, 0}};
  mesh->triangles = {0, 1, 2};
  SceneObject& model = SceneObject::New("model");
  // The model itself must not be painted, or its pixels would count as particles.
  model.Add<MeshRenderer>().SetEnabled(false);
  model.Get<MeshRenderer>()->mesh = mesh;
  effect->shape = model.Get<MeshRenderer>();
  effect->Simulate(0.2f);
  std::string look = Look();
  auto lit = [&](int x, int y) { return look[std::size_t(y * 100 + x)] == '*'; };
  int inside = 0, outside = 0;
  for (int y = 0; y < 100; ++y) {
    for (int x = 0; x < 100; ++x) {
      // The origin lies at pixel 50 and a unit is ten pixels, so the triangle runs from 50 to 90
      // along both axes, with x + y = 140 on its long side. The limits leave about four pixels for
      // the size of a particle.
      bool near = x > 46 && y > 46 && x + y < 144;
      (near ? inside : outside) += lit(x, y);
    }
  }
  EXPECT_GT(inside, 100);
  EXPECT_EQ(outside, 0);
}

}  // namespace
