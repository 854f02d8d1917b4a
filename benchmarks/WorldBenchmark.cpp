// What it costs to draw the map: a thousand tile views and two hundred marches, of which a part is
// on the screen, while the player drags it.
#include <cstdlib>

#include "Allocations.h"
#include "NoDriver.h"
#include "engine/drawing/Painter.h"
#include "engine/frame/FrameLoop.h"
#include "engine/widgets/CanvasRaycaster.h"
#include "engine/world/Camera.h"
#include "engine/world/MeshRenderer.h"
#include "engine/world/Screen.h"
#include "engine/world/SpriteRenderer.h"

namespace {

// With 40 columns the thousand tiles fill 25 rows, spaced 3.62 units apart along x and z.
constexpr int kColumns = 40, kTiles = 1000, kMarches = 200;
constexpr float kSide = 3.62f;
/// A tile view is its ground, what stands on it and its border; a march is a road of repeated
/// arrows with a squad at its end.
struct Map {
  Texture textures[4]{Texture(Picture(512, 512)), Texture(Picture(512, 512)),
                      Texture(Picture(512, 512)), Texture(Picture(512, 512))};
  // Each sprite is built from the address of a texture, so the textures must be declared, and
  // thereby constructed, before the sprites.
  Sprite sprites[4]{Sprite(&textures[0]), Sprite(&textures[1]), Sprite(&textures[2]),
                    Sprite(&textures[3])};
  Material border, road;
  Ref<Mesh> frame = MakeMesh(4, 1), way = MakeMesh(1, 12);
  Painter painter{std::make_unique<NoDriver>()};
  Transform* eye = nullptr;

  Map() {
    ResetProcess();
    Screen::SetPainter(&painter);
    road.texture = &textures[3];
    road.textureScale = {1, 8};
    SceneObject& camera = SceneObject::New("camera");
    Camera& seeing = camera.Add<Camera>();
    seeing.orthographic = true;
    seeing.orthographicSize = 12;
    eye = &camera.GetTransform();
    eye->SetRotation(Quaternion::Euler({31, 45, 0}));
    for (int i = 0; i < kTiles; ++i) AddTile(i);
    // Marches stand on every fifth cell, from 0 to 995, so each shares its place with a tile.
    for (int i = 0; i < kMarches; ++i) AddMarch(i * 5);
    Drag(0);
    // One frame runs before any timing, so work that falls only to the first frame stays out of
    // the measured loop.
    FrameLoop::Step(0.03);
  }
  // The body of a destructor runs before the members are destroyed, so the process is reset while
  // the painter, materials and sprites that the scene points to still exist.
  ~Map() { ResetProcess(); }

  /// Back and forth over the middle of the map.
  void Drag(int frame) const {
    // The offset falls from 25 at frame 0 to 0 at frame 50 and climbs to 24.5 at frame 99, half a
    // unit a frame, so the drag has no jump where the count wraps.
    float along = float(std::abs(frame % 100 - 50)) * 0.5f;
    eye->SetPosition({kSide * 10 + along, 20, kSide * 5});
  }

 private:
  // Builds a flat strip, width wide and 4 units long whatever the length, which is the number of
  // segments. Each step adds a left and a right vertex, so MakeMesh(1, 12) has 26 vertices and 24
  // triangles.
  static Ref<Mesh> MakeMesh(int width, int length) {
    auto mesh = New<Mesh>();
    for (int i = 0; i <= length; ++i) {
      for (int side : {0, 1}) {
        mesh->vertices.push_back({float(side * width), 0, float(i * 4) / float(length)});
        mesh->texture.push_back({float(side), float(i) / float(length)});
      }
      if (i < length) {
        // Segment i joins its own pair of vertices to the next pair: for i = 1 the triangles are
        // 2, 3, 4 and 3, 4, 5. The last pair has no successor, hence the check above.
        for (int corner : {0, 1, 2, 1, 2, 3}) mesh->triangles.push_back(i * 2 + corner);
      }
    }
    return mesh;
  }
  static SceneObject& Place(int i) {
    SceneObject& object = SceneObject::New("view");
    // The remainder gives the column and the integer division the row: view 45 lands in column 5,
    // row 1, at x = 18.1 and z = 3.62.
    object.GetTransform().SetPosition(
        {float(i % kColumns) * kSide, 0, float(i / kColumns) * kSide});
    return object;
  }
  void AddSprite(SceneObject& view, int kind) {
    SceneObject& object = SceneObject::New("sprite");
    object.GetTransform().SetParent(&view.GetTransform(), Transform::Keep::Local);
    // The same angles as the camera's, so the sprite lies parallel to the view plane; the parent
    // itself is not rotated.
    object.GetTransform().SetLocalRotation(Quaternion::Euler({31, 45, 0}));
    SpriteRenderer& renderer = object.Add<SpriteRenderer>();
    renderer.sprite = &sprites[kind];
    // The kinds 0 to 3 get the orders 0, 2, 4 and 6, below the 40 of the borders and the 50 of the
    // roads.
    renderer.sortingOrder = kind * 2;
  }
  static void AddMesh(SceneObject& view, Ref<Mesh> mesh, Material& material, int order) {
    MeshRenderer& renderer = view.Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.sharedMaterial = &material;
    renderer.sortingOrder = order;
  }
  void AddTile(int i) {
    SceneObject& view = Place(i);
    AddSprite(view, i % 2);
    AddSprite(view, 2);
    AddMesh(view, frame, border, 40);
  }
  void AddMarch(int i) {
    SceneObject& view = Place(i);
    AddSprite(view, 3);
    AddMesh(view, way, road, 50);
  }
};

/// The measure: as many triangles, handed to the painter by a plain loop.
void HandOverTheTriangles(benchmark::State& state) {
  Picture picture(512, 512);
  Painter painter(std::make_unique<NoDriver>());
  Triangles quad, border;
  quad.AddRect({0, 0, 5, 5}, {0, 0, 1, 1}, {});
  for (int i = 0; i < 4; ++i) border.AddRect({0, 0, 5, 5}, {0, 0, 1, 1}, {});
  Matrix4 placement = Matrix4::Placement({5, 5, 5}, Quaternion::Euler({31, 45, 0}), {3, 3, 3});
  for (auto _ : state) {
    painter.Begin();
    // Two sprites a tile and one a march make 2200 draws here, and the next loop adds 1200 for the
    // borders and roads. Together they match the number of renderers in Map.
    for (int i = 0; i < kTiles * 2 + kMarches; ++i)
      painter.Draw(quad, {.picture = &picture}, placement);
    for (int i = 0; i < kTiles + kMarches; ++i) painter.Draw(border, {}, placement);
    painter.End();
  }
}
BENCHMARK(HandOverTheTriangles)->Unit(benchmark::kMicrosecond);

void DragTheMap(benchmark::State& state) {
  Map map;
  int frame = 0;
  // Both counters start again after the map is built, so its construction does not count towards
  // the figures per frame.
  NoDriver::fills = 0;
  allocations = 0;
  for (auto _ : state) {
    map.Drag(++frame);
    FrameLoop::Step(0.03);
  }
  // The library divides a counter with this flag by the number of iterations, which turns the
  // totals into averages for one frame.
  auto perFrame = benchmark::Counter::kAvgIterations;
  state.counters["driver calls"] = benchmark::Counter(NoDriver::fills, perFrame);
  state.counters["allocations"] = benchmark::Counter(double(allocations), perFrame);
}
BENCHMARK(DragTheMap)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
