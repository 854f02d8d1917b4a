// What it costs to draw the map: 2,000 sprites and 500 borders in a frame.
#include <benchmark/benchmark.h>

#include "engine/drawing/PaintTarget.h"
#include "engine/drawing/Painter.h"
#include "engine/frame/FrameLoop.h"
#include "engine/widgets/CanvasRaycaster.h"
#include "engine/world/Camera.h"
#include "engine/world/MeshRenderer.h"
#include "engine/world/Screen.h"
#include "engine/world/SpriteRenderer.h"

namespace {

constexpr int kSprites = 2000, kBorders = 500;

/// Takes everything and draws nothing, so that only the way to the driver counts.
class NoDriver : public PaintTarget {
 public:
  static inline int fills = 0;

 private:
  Vector2 Size() const override { return {1280, 720}; }
  void Begin(Colour8) override {}
  void Fill(const PaintBatch& batch) override {
    ++fills;
    benchmark::DoNotOptimize(batch.vertices.data());
  }
  void End() override {}
  Picture Capture() override { return {1, 1}; }
};

struct Map {
  Texture textures[4]{Texture(Picture(512, 512)), Texture(Picture(512, 512)),
                      Texture(Picture(512, 512)), Texture(Picture(512, 512))};
  Sprite sprites[4]{Sprite(&textures[0]), Sprite(&textures[1]), Sprite(&textures[2]),
                    Sprite(&textures[3])};
  Material border;
  Painter painter{std::make_unique<NoDriver>()};

  Map() {
    ResetProcess();
    Screen::SetPainter(&painter);
    SceneObject& eye = SceneObject::New("camera");
    eye.GetTransform().SetRotation(Quaternion::Euler({31, 45, 0}));
    eye.Add<Camera>().orthographic = true;
    for (int i = 0; i < kSprites; ++i) {
      SpriteRenderer& tile = Place(i).Add<SpriteRenderer>();
      tile.sprite = &sprites[i % 4];
      tile.sortingOrder = i % 4 * 2;
    }
    auto mesh = New<Mesh>();
    for (int i = 0; i < 16; ++i) mesh->vertices.push_back({float(i % 4), 0, float(i / 4)});
    for (int i = 0; i < 24; ++i) mesh->triangles.push_back(i * 7 % 16);
    for (int i = 0; i < kBorders; ++i) {
      MeshRenderer& one = Place(i).Add<MeshRenderer>();
      one.mesh = mesh;
      one.sharedMaterial = &border;
      one.sortingOrder = 40;
    }
    FrameLoop::Step(0.03);
  }
  ~Map() { ResetProcess(); }

  static SceneObject& Place(int i) {
    SceneObject& object = SceneObject::New("tile");
    object.GetTransform().SetPosition({float(i % 45) * 3.62f, 0, float(i / 45) * 3.62f});
    object.GetTransform().SetRotation(Quaternion::Euler({31, 45, 0}));
    return object;
  }
};

/// The measure: the same triangles, handed to the painter by a plain loop.
void HandOverTheTriangles(benchmark::State& state) {
  Picture picture(512, 512);
  Painter painter(std::make_unique<NoDriver>());
  Triangles quad, border;
  quad.AddRect({0, 0, 5, 5}, {0, 0, 1, 1}, {});
  for (int i = 0; i < 4; ++i) border.AddRect({0, 0, 5, 5}, {0, 0, 1, 1}, {});
  Matrix4 placement = Matrix4::Placement({5, 5, 5}, Quaternion::Euler({31, 45, 0}), {3, 3, 3});
  for (auto _ : state) {
    painter.Begin();
    for (int i = 0; i < kSprites; ++i) painter.Draw(quad, {.picture = &picture}, placement);
    for (int i = 0; i < kBorders; ++i) painter.Draw(border, {}, placement);
    painter.End();
  }
}
BENCHMARK(HandOverTheTriangles)->Unit(benchmark::kMicrosecond);

void FrameOfTheMap(benchmark::State& state) {
  Map map;
  NoDriver::fills = 0;
  for (auto _ : state) FrameLoop::Step(0.03);
  state.counters["driver calls"] =
      benchmark::Counter(NoDriver::fills, benchmark::Counter::kAvgIterations);
}
BENCHMARK(FrameOfTheMap)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
