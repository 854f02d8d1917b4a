// What a page costs each frame when nothing on it changes, and when its texts do.
#include <benchmark/benchmark.h>

#include "NoDriver.h"
#include "engine/drawing/ImageMesh.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/TextLayout.h"

namespace {

// Builds a page of ready triangles and sends it through a Painter whose driver is a NoDriver, so
// that only the work on the processor is timed. Copying the same vertices by hand gives a measure
// to hold the drawing against. The two other benchmarks look at single costs: laying out one
// label, and painting a whole screen into a Picture.
constexpr int kWidgets = 1000;

struct Widget {
  Triangles triangles;
  // Not owned: it points into the Page, at its button or its label's picture, so a Page must not
  // be copied or moved once it is built.
  const Picture* picture;
  Matrix4 placement;
};

/// Buttons and labels in turn, so that no two neighbours show the same picture.
struct Page {
  Picture button{20, 20};
  TextLayout label{"Upgrade the castle 12", {}, {150, 30}};
  std::vector<Widget> widgets;

  Page() {
    button.border = {8, 8, 8, 8};
    Triangles image;
    AddSlicedImage(image, {0, 0, 150, 30}, ImagePart::Whole(button), {});
    for (int i = 0; i < kWidgets; ++i) {
      // From 0.6 for the first widget to 600 for the last; even ones are buttons, odd ones labels.
      float y = 0.6f * static_cast<float>(i + 1);
      bool isText = i % 2 == 1;
      widgets.push_back({isText ? label.triangles : image, isText ? label.picture.get() : &button,
                         Matrix4::Placement({10, y, 0}, {}, {1, 1, 1})});
    }
  }
};

void CopyTheVertices(benchmark::State& state) {
  Page page;
  std::vector<Vertex> copy;
  for (auto _ : state) {
    // Keeps the capacity, so from the second round on the copying takes no memory.
    copy.clear();
    for (auto& widget : page.widgets) {
      for (const Vertex& vertex : widget.triangles.vertices) copy.push_back(vertex);
    }
    benchmark::DoNotOptimize(copy.data());
  }
}
BENCHMARK(CopyTheVertices)->Unit(benchmark::kMicrosecond);

void DrawAnUnchangedPage(benchmark::State& state) {
  Page page;
  Painter painter(std::make_unique<NoDriver>());
  for (auto _ : state) {
    painter.Begin();
    for (auto& widget : page.widgets) {
      painter.Draw(widget.triangles, {.picture = widget.picture}, widget.placement);
    }
    painter.End();
  }
}
BENCHMARK(DrawAnUnchangedPage)->Unit(benchmark::kMicrosecond);

void LayOutALabel(benchmark::State& state) {
  for (auto _ : state) {
    benchmark::DoNotOptimize(TextLayout("Upgrade the castle 12", {}, {150, 30}));
  }
}
BENCHMARK(LayOutALabel)->Unit(benchmark::kMicrosecond);

void FillAScreen(benchmark::State& state) {
  Picture canvas(1280, 720), picture(256, 256, {200, 180, 160});
  Painter painter(canvas);
  Triangles triangles;
  triangles.AddRect({0, 0, 1280, 720}, {0, 0, 1, 1}, {255, 255, 255, 200});
  for (auto _ : state) {
    // Switches red between 255 and 254, a change too small to alter the work.
    triangles.vertices[0].colour.r ^= 1;  // or it would not be painted again
    painter.Begin();
    painter.Draw(triangles, {.picture = &picture});
    painter.End();
  }
}
BENCHMARK(FillAScreen)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
