// The world map as players use it, against the local world: what its frames cost without a driver's
// part. Of what takes several frames, the time is that of the longest one.
#include <cstdlib>

#include "Allocations.h"
#include "PlayedGame.h"
#include "enums/GuiPageIdentifier.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "model/map/MapData.h"
#include "net/ServerTime.h"
#include "protocol/Squads.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"

namespace {

using enum GuiPageIdentifier;

double ProcessorTime() { return PlayedGame::ProcessorTime(); }
double Frame() { return PlayedGame::Frame(); }

/// The player is logged in and looks at his city on the map.
class Game : public PlayedGame {
 public:
  Game() {
    MenuSystem::MoveToPage({s_menu_main_map});
    Until([] { return MapFacts::IsOpen() && IsComplete(); });
  }

  static bool IsComplete() {
    const MapView& map = *MapView::Instance;
    const IntVector2 cell = map.mapCamera->Cell();
    return map.tiles->Count() > 0 && map.tiles->IsComplete() && map.ground->IsComplete() &&
           MapFacts::GetTile(cell.x, cell.y);
  }
  /// The longest frame until everything is shown.
  static double LongestFrame() {
    double longest = Frame();
    for (int i = 0; i < 5 || !IsComplete(); ++i) longest = std::max(longest, Frame());
    return longest;
  }
};

Game& TheGame() {
  static Game* game = new Game;  // for as long as the program runs
  return *game;
}

void LookAt(Vector2 cell) { MapView::Instance->mapCamera->SnapToCell(cell); }

void Drag(benchmark::State& state) {
  NoDriver::fills = 0;
  int frame = 0;
  long inFrames = 0;
  const auto drag = [&] {
    LookAt({36 + 0.1f * float(std::abs(++frame % 160 - 80)), 25});
    const long before = allocations;
    const double time = Frame();
    inFrames += allocations - before;
    return time;
  };
  for (int i = 0; i < 400; ++i) drag();
  NoDriver::fills = 0;
  inFrames = 0;
  for (auto _ : state) state.SetIterationTime(drag());
  const auto perFrame = benchmark::Counter::kAvgIterations;
  state.counters["driver calls"] = benchmark::Counter(NoDriver::fills, perFrame);
  state.counters["allocations"] = benchmark::Counter(double(inFrames), perFrame);
}

void DragTheMap(benchmark::State& state) {
  TheGame();
  Drag(state);
}

/// All of them in the land around the player's city, where the map is dragged.
void DragAmong200Marches(benchmark::State& state) {
  TheGame();
  Server::SquadMovements marches;
  const std::int64_t now = ServerTime::CurrentTimeMS();
  for (int i = 0; i < 200; ++i) {
    const float x = float(30 + i % 20), y = float(16 + i / 10);
    marches.movements.push_back(
        {.id = "march" + std::to_string(i),
         .playerId = "5",
         .defenderId = "6",
         .task = Server::Task{.startLocation = Server::FloatCoord{x, y},
                              .endLocation = Server::Coord{50 - i % 20, 35 - i / 10},
                              .startTime = now - 600'000,
                              .endTime = now + 600'000 + i,
                              .taskId = "task"}});
  }
  GameServer4X::_onSquadMovements(marches);
  for (int i = 0; i < 600; ++i) Frame();  // the signs come a few in each frame
  Drag(state);
  for (Server::SquadMovement& march : marches.movements) march.playerId.clear();
  GameServer4X::_onSquadMovements(marches);
}

void StandStill(benchmark::State& state) {
  TheGame();
  LookAt({40, 25});
  Game::LongestFrame();
  for (auto _ : state) state.SetIterationTime(Frame());
}

/// All tiles in sight have changed.
void ARegionArrives(benchmark::State& state) {
  TheGame();
  LookAt({40, 25});
  Game::LongestFrame();
  for (auto _ : state) {
    const Grid::Region area = MapView::Instance->VisibleArea();
    MapData::MainTileContainer().SetTilesForceRefresh(area);
    const double start = ProcessorTime();
    MapData::onTilesChanged(area);
    const double told = ProcessorTime() - start;
    state.SetIterationTime(std::max(told + Frame(), Game::LongestFrame()));
  }
}

void JumpAcrossTheMap(benchmark::State& state) {
  TheGame();
  bool there = false;
  for (auto _ : state) {
    there = !there;
    LookAt(there ? Vector2{80, 70} : Vector2{20, 25});
    state.SetIterationTime(Game::LongestFrame());
  }
}

/// From its file on, until everything is shown.
void OpenThePage(benchmark::State& state) {
  TheGame();
  for (auto _ : state) {
    MenuSystem::CloseAllPages();
    Frame();
    GuiPageLoader::UnloadPage(s_menu_main_map);
    for (int i = 0; i < 5; ++i) Frame();
    const double start = ProcessorTime();
    MenuSystem::MoveToPage({s_menu_main_map});
    while (!MapFacts::IsOpen() || !Game::IsComplete()) Frame();
    state.SetIterationTime(ProcessorTime() - start);
  }
}

}  // namespace

BENCHMARK(DragTheMap)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(DragAmong200Marches)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(StandStill)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(ARegionArrives)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(50);
BENCHMARK(JumpAcrossTheMap)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(50);
BENCHMARK(OpenThePage)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(20);

BENCHMARK_MAIN();
