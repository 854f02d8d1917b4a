// The world map as players use it, against the local world: what its frames cost without a driver's
// part. Of what takes several frames, the time is that of the longest one.
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "NoDriver.h"
#include "diagnostics/native/StandIns.h"
#include "engine/drawing/Painter.h"
#include "engine/frame/FrameLoop.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Folders.h"
#include "engine/world/Screen.h"
#include "enums/GuiPageIdentifier.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "model/map/MapData.h"
#include "net/GameServer4X.h"
#include "protocol/Map.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "ui/pages/MenuSystem.h"
#include "world/LocalWorld.h"

namespace {

using enum GuiPageIdentifier;

thread_local long allocations = 0;

/// Of this thread alone, in seconds.
double ProcessorTime() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

double Frame() {
  const double start = ProcessorTime();
  FrameLoop::Step(1.0 / 60);
  return ProcessorTime() - start;
}

void Until(const std::function<bool()>& condition) {
  while (!condition()) {
    Frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

/// The player is logged in and looks at his city on the map.
class Game {
 public:
  Game() {
    Folders::content = CONTENT_FOLDER;
    Folders::persistentData = Folders::temporaryCache = folder_;
    std::filesystem::create_directories(folder_);
    Screen::size = Vector2{1280, 720};
    Screen::SetPainter(&painter_);
    StandIns::Provide();
    for (const char* scene : {"services", "states", "s_gui"}) {
      Scenes::Load(scene);
      Frame();
    }
    LogIn();
    MenuSystem::MoveToPage({s_menu_main_map});
    Until([] { return MapFacts::IsOpen() && IsComplete(); });
  }

  static bool IsComplete() {
    const MapView& map = *MapView::Instance;
    const IntVector2 cell = map.mapCamera->Cell();
    return map.tiles->IsComplete() && map.ground->IsComplete() && MapFacts::GetTile(cell.x, cell.y);
  }
  /// The longest frame until everything is shown.
  static double LongestFrame() {
    double longest = Frame();
    for (int i = 0; i < 5 || !IsComplete(); ++i) longest = std::max(longest, Frame());
    return longest;
  }

 private:
  void LogIn() {
    bool hasState = false;
    GameServer4X::Connection()->_onSocketOpen +=
        {kNoOwner, [this] {
           GameServer4X::Send(
               Server::AuthRequest{.AccessToken = world_.authentication.NewAccessToken(),
                                   .ProtoHash = std::string(Server::ProtoHash)},
               {}, GameServer4X::Login::NotNeeded);
         }};
    GameServer4X::_onAuthorised +=
        {kNoOwner, [](const auto&) {
           GameServer4X::Send(
               Server::RequestInitialData(),
               {kNoOwner, [](int, int) { GameServer4X::Connection()->LoginComplete = true; }},
               GameServer4X::Login::NotNeeded);
         }};
    GameServer4X::_onInitialDataRequestResponse +=
        {kNoOwner, [&](const auto&) { hasState = true; }};
    GameServer4X::Instance->Connect(world_.game.Url(), "Local world");
    Until([&] { return hasState && GameServer4X::Connection()->LoginComplete; });
  }

  const std::filesystem::path folder_ = std::filesystem::temp_directory_path() / "map_benchmark";
  Painter painter_{std::make_unique<NoDriver>()};
  LocalWorld world_{{.content = CONTENT_FOLDER, .isSecure = false}};
};

Game& TheGame() {
  static Game* game = new Game;  // for as long as the program runs
  return *game;
}

void LookAt(Vector2 cell) { MapView::Instance->mapCamera->SnapToCell(cell); }

void DragTheMap(benchmark::State& state) {
  TheGame();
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

void OpenThePage(benchmark::State& state) {
  TheGame();
  for (auto _ : state) {
    MenuSystem::CloseAllPages();
    Frame();
    const double start = ProcessorTime();
    MenuSystem::MoveToPage({s_menu_main_map});
    state.SetIterationTime(ProcessorTime() - start + Frame());
  }
}

}  // namespace

BENCHMARK(DragTheMap)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(StandStill)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(ARegionArrives)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(50);
BENCHMARK(JumpAcrossTheMap)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(50);
BENCHMARK(OpenThePage)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(20);

// Not inlined, or the compiler would see new and free together and take it for a mistake.
[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

BENCHMARK_MAIN();
