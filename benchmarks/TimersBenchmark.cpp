// A second of the game while 500 things take their time: upgrades of entities, as the server has
// told of them, each with a bar and a countdown that follow the clock in every frame.
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "Allocations.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/frame/FrameLoop.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/Entities.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Entities.h"

namespace {

constexpr int kTimers = 500, kFrames = 60;
/// Shows an upgrade as the views of the city do.
class UpgradeBar : public Component {
 public:
  Ref<EntityUpgrade> upgrade;
  Bindable<float> Progress;
  Bindable<TimeSpan> Remaining;

 protected:
  void OnUpdate() override {
    const TimeSpan whole = upgrade->EndTime - upgrade->StartTime;
    Remaining = upgrade->TimeLeft();
    Progress = 1 - float(Remaining->TotalSeconds() / whole.TotalSeconds());
  }
};
MEMBERS(UpgradeBar, Progress, Remaining)

void Prepare() {
  ResetProcess();
  SceneObject& states = SceneObject::New("states");
  states.Add<PlayerState>();
  states.Add<EntityState>();
  GameDefinitions::Entities.Set(
      Entities::Castle, New<EntityDefinition>(Server::EntityDefinition{.type = Entities::Castle}));
  const std::int64_t now = ServerTime::CurrentTimeMS();
  Server::UpdateEntityState push;
  for (int i = 0; i < kTimers; ++i) {
    push.entities.push_back({.id = std::to_string(i), .type = Entities::Castle, .level = 1});
    push.entities.back().upgrades.push_back({.startTime = now, .endTime = now + 3'600'000 + i});
  }
  GameServer4X::_onUpdateEntityState(push);
  for (const Ref<Entity>& entity : EntityState::Instance->Entities) {
    UpgradeBar& bar = SceneObject::New("bar").Add<UpgradeBar>();
    bar.upgrade = entity->CurrentUpgrade();
  }
  FrameLoop::Step(1.0 / kFrames);
}

void ASecondWithRunningTimers(benchmark::State& state) {
  Prepare();
  allocations = 0;
  for (auto _ : state) {
    for (int frame = 0; frame < kFrames; ++frame) FrameLoop::Step(1.0 / kFrames);
  }
  state.counters["allocations"] =
      benchmark::Counter(double(allocations), benchmark::Counter::kAvgIterations);
}
BENCHMARK(ASecondWithRunningTimers)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
