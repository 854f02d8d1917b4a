// What the city costs while the player drags it, and what a push about one of its buildings does.
// The local world is at the other end of the line, but nothing goes over that in the meantime.
#include <cstdlib>
#include <thread>

#include "NoDriver.h"
#include "city/ground/CityCamera.h"
#include "city/ground/CityMapView.h"
#include "diagnostics/native/StandIns.h"
#include "engine/drawing/Painter.h"
#include "engine/frame/FrameLoop.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Folders.h"
#include "engine/world/Screen.h"
#include "enums/GuiPageIdentifier.h"
#include "model/entities/EntityState.h"
#include "net/GameServer4X.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "ui/pages/MenuSystem.h"
#include "world/LocalWorld.h"

namespace {

long allocations = 0;

void LogIn(LocalWorld& world) {
  GameServer4X::Send(Server::AuthRequest{.AccessToken = world.authentication.NewAccessToken(),
                                         .ProtoHash = std::string(Server::ProtoHash)},
                     {}, GameServer4X::Login::NotNeeded);
}

void AskForState() {
  const AckHandler complete{kNoOwner, [](int, int status) {
                              GameServer4X::Connection()->LoginComplete = IsHandled(status);
                            }};
  GameServer4X::Send(Server::RequestInitialData(), complete, GameServer4X::Login::NotNeeded);
}

/// The player's city with all that floats over it, and no interface.
class City {
 public:
  City() {
    Folders::content = CONTENT_FOLDER;
    Folders::persistentData = Folders::temporaryCache = std::filesystem::temp_directory_path();
    StandIns::Provide();
    Screen::size = Vector2{1280, 720};
    Screen::SetPainter(&painter_);
    for (const char* scene : {"services", "states", "s_gui"}) Load(scene);
    GameServer4X::Connection()->_onSocketOpen += {kNoOwner, [this] { LogIn(world_); }};
    GameServer4X::_onAuthorised += {kNoOwner, [](const auto&) { AskForState(); }};
    GameServer4X::Instance->Connect(world_.game.Url(), "Local world");
    Until([] { return GameServer4X::Connection()->LoginComplete; });
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_city_map});
    Until([] { return bool(CityCamera::Current()); });
    for (int i = 0; i < 300; ++i) FrameLoop::Step(0.03);  // until all floats there
  }
  ~City() { ResetProcess(); }

  /// Back and forth.
  void Drag(int frame) const {
    const float along = float(std::abs(frame % 100 - 50)) * 0.1f;
    CityCamera::Current()->SnapTo({along - 2.5f, 0, 0});
  }

 private:
  static void Load(const char* scene) {
    const auto change = Scenes::Load(scene);
    Until([&] { return change->done; });
  }
  template <class Condition>
  static void Until(const Condition& condition) {
    while (!condition()) {
      FrameLoop::Step(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  Painter painter_{std::make_unique<NoDriver>()};
  LocalWorld world_{{.content = CONTENT_FOLDER, .isSecure = false}};
};

City& TheCity() {
  static City city;
  return city;
}

void Frames(benchmark::State& state, bool drags) {
  const City& city = TheCity();
  int frame = 0;
  FrameLoop::Step(0.01);
  NoDriver::fills = 0;
  allocations = 0;
  for (auto _ : state) {
    if (drags) city.Drag(++frame);
    FrameLoop::Step(0.01);
  }
  const auto perFrame = benchmark::Counter::kAvgIterations;
  state.counters["driver calls"] = benchmark::Counter(NoDriver::fills, perFrame);
  state.counters["allocations"] = benchmark::Counter(double(allocations), perFrame);
}
BENCHMARK_CAPTURE(Frames, AtRest, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Frames, Dragged, true)->Unit(benchmark::kMicrosecond);

void TellOfBuildings(benchmark::State& state, bool all) {
  TheCity();
  const EntityState::List everything = EntityState::Instance->Entities;
  const EntityState::List one{everything.front()};
  for (auto _ : state) CityMapView::Instance->PopulateCity(all ? everything : one);
}
BENCHMARK_CAPTURE(TellOfBuildings, One, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(TellOfBuildings, All, true)->Unit(benchmark::kMicrosecond);

}  // namespace

// Not inlined, or the compiler would see new and free together and take it for a mistake.
[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

BENCHMARK_MAIN();
