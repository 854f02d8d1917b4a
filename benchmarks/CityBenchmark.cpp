// The player's city, against the local world: what its frames cost without a driver's part, what a
// push about its buildings does, and how long the page takes to open.
#include <cstdlib>

#include "Allocations.h"
#include "PlayedGame.h"
#include "city/ground/CityCamera.h"
#include "city/ground/CityMapView.h"
#include "enums/GuiPageIdentifier.h"
#include "model/entities/EntityState.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"

namespace {

using enum GuiPageIdentifier;

/// The player looks at his city, with all that floats over it.
class Game : public PlayedGame {
 public:
  Game() {
    Open();
    for (int i = 0; i < 600; ++i) Frame();
  }
  static void Open() {
    MenuSystem::MoveToPage({s_menu_city_map});
    while (!CityCamera::Current() || !CityMapView::Instance) Frame();
  }
};

void Prepare() {
  [[maybe_unused]] static Game* game = new Game;
}  // for as long as the program runs

void Measure(benchmark::State& state, bool drags) {
  Prepare();
  int frame = 0;
  long inFrames = 0;
  NoDriver::fills = 0;
  for (auto _ : state) {
    const float along = float(std::abs(++frame % 100 - 50)) * 0.1f;  // back and forth
    if (drags) CityCamera::Current()->SnapTo({along - 2.5f, 0, 0});
    const long before = allocations;
    state.SetIterationTime(Game::Frame());
    inFrames += allocations - before;
  }
  const auto perFrame = benchmark::Counter::kAvgIterations;
  state.counters["driver calls"] = benchmark::Counter(NoDriver::fills, perFrame);
  state.counters["allocations"] = benchmark::Counter(double(inFrames), perFrame);
}
void StandStill(benchmark::State& state) { Measure(state, false); }
void DragTheCity(benchmark::State& state) { Measure(state, true); }

void ABuildingChanges(benchmark::State& state) {
  Prepare();
  const EntityState::List castle{EntityState::Instance->EntitiesById["c1"]};
  for (auto _ : state) EntityState::EntitiesUpdated(castle);
}

void OpenThePage(benchmark::State& state) {
  Prepare();
  for (auto _ : state) {
    MenuSystem::CloseAllPages();
    GuiPageLoader::UnloadAllPages();
    Game::Frame();
    if (CityMapView::Instance) return state.SkipWithError("the page is still there");
    const auto start = std::chrono::steady_clock::now();  // others help to load it
    Game::Open();
    state.SetIterationTime(
        std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  }
}

}  // namespace

BENCHMARK(StandStill)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(DragTheCity)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(ABuildingChanges)->Unit(benchmark::kMicrosecond);
BENCHMARK(OpenThePage)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(10);

BENCHMARK_MAIN();
