// What a page of 1,000 widgets costs in each frame, and when it changes.
#include <benchmark/benchmark.h>

#include "NoDriver.h"
#include "engine/frame/FrameLoop.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/HorizontalLayout.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/VerticalLayout.h"
#include "engine/world/Screen.h"

namespace {

/// 100 rows in a column, each with an icon and eight numbers: 1,000 widgets and 101 layouts.
struct Page {
  Page() {
    ResetProcess();
    Screen::SetPainter(&painter);
    SceneObject& canvas = SceneObject::NewRect("canvas");
    canvas.Add<Canvas>();
    column = &SceneObject::NewRect("column", canvas.GetTransform());
    column->Add<VerticalLayout>().fitHeight = true;
    for (int i = 0; i < 100; ++i) AddRow(i);
    // The first layout of the page happens in these frames, before a benchmark reads the counters.
    FrameLoop::Step(0.03);
    FrameLoop::Step(0.03);
  }

  // Makes ten widgets: the row's own image, the icon and eight texts. The numbers run on from row
  // to row, so row 3 shows 24 to 31.
  void AddRow(int number) {
    SceneObject& row = SceneObject::NewRect("row", column->GetTransform());
    row.Add<HorizontalLayout>();
    row.Add<Image>();
    SceneObject::NewRect("icon", row.GetTransform()).Add<Image>();
    for (int i = 0; i < 8; ++i) {
      Text& text = SceneObject::NewRect("text", row.GetTransform()).Add<Text>();
      text.text = std::to_string(number * 8 + i);
      texts.push_back(&text);
    }
  }

  // The painter is a member and goes with the page, so the screen has to let go of it first.
  ~Page() { Screen::SetPainter(nullptr); }

  Painter painter{std::make_unique<NoDriver>()};
  SceneObject* column;
  std::vector<Text*> texts;
};

// The counters run on through the whole process. What they showed at the start is subtracted, and
// the rest is given per frame.
void Report(benchmark::State& state, int texts, int layouts) {
  state.counters["texts"] = double(Text::layouts - texts) / double(state.iterations());
  state.counters["layouts"] = double(LayoutGroup::updates - layouts) / double(state.iterations());
}

template <class Change>
void Frames(benchmark::State& state, const Change& change) {
  // Made before the counters are read, so that building the page isn't part of the result.
  Page page;
  int texts = Text::layouts, layouts = LayoutGroup::updates;
  int frame = 0;
  for (auto _ : state) {
    change(page, ++frame);
    FrameLoop::Step(0.03);
  }
  Report(state, texts, layouts);
}

void NothingChanges(benchmark::State& state) {
  Frames(state, [](Page&, int) {});
}
BENCHMARK(NothingChanges)->Unit(benchmark::kMicrosecond);

void OneTextChanges(benchmark::State& state) {
  // The first number of row 50, as each row has eight. The frame's number makes the text a new one
  // each time.
  Frames(state, [](Page& page, int frame) { page.texts[400]->text = std::to_string(frame); });
}
BENCHMARK(OneTextChanges)->Unit(benchmark::kMicrosecond);

void TheColumnScrolls(benchmark::State& state) {
  Frames(state, [](Page& page, int frame) {
    // Moves by one in each frame and goes back to 0 after 999; the texts stay as they are.
    page.column->GetTransform().SetLocalPosition({0, float(frame % 1000)});
  });
}
BENCHMARK(TheColumnScrolls)->Unit(benchmark::kMicrosecond);

void EveryTextChanges(benchmark::State& state) {
  Frames(state, [](Page& page, int frame) {
    // All 800 texts get the same number, which is new in each frame: 801 in the first, 802 in the
    // second.
    for (Text* text : page.texts) text->text = std::to_string(frame + page.texts.size());
  });
}
BENCHMARK(EveryTextChanges)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
