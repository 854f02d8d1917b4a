// What the central types cost beside the plainest C++ that does the same.
#include <benchmark/benchmark.h>

#include <functional>
#include <memory>

#include "engine/frame/FrameLoop.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "engine/world/BoxCollider.h"

namespace {

// Its updates do next to nothing, so that the time measured is that of the calls around them.
class Counter : public Component {
 public:
  int count = 0;
  float speed = 1;
  std::string label;
  Handle<Counter> neighbour;

  void Listen() { ++count; }
  // Has the same body as OnUpdate, so that the two benchmarks below differ by what the engine's
  // frame adds to a virtual call.
  virtual void PlainUpdate() { ++count; }

 protected:
  void OnUpdate() override { ++count; }
};
MEMBERS(Counter, count, speed, label, neighbour)

/// A second class, so that the compiler can't turn the virtual calls into plain ones.
class Doubler : public Counter {
 public:
  void PlainUpdate() override { count += 2; }

 protected:
  void OnUpdate() override { count += 2; }
};

// The first 5,000 are Counters and the rest Doublers. One frame runs before the return, so that
// what a first frame has to do falls outside the timed loops.
std::vector<Counter*> MakeComponents() {
  ResetProcess();
  std::vector<Counter*> all;
  for (int i = 0; i < 10'000; ++i) {
    SceneObject& object = SceneObject::New("object");
    all.push_back(i < 5'000 ? &object.Add<Counter>() : &object.Add<Doubler>());
  }
  FrameLoop::Step(0.03);
  return all;
}

void PlainVirtualCalls(benchmark::State& state) {
  std::vector<Counter*> all = MakeComponents();
  for (auto _ : state) {
    for (Counter* one : all) one->PlainUpdate();
    // Makes the compiler assume that the counts are read here, so it can't drop the calls or merge
    // those of several iterations.
    benchmark::ClobberMemory();
  }
}
BENCHMARK(PlainVirtualCalls);

void FrameOfComponents(benchmark::State& state) {
  MakeComponents();
  for (auto _ : state) FrameLoop::Step(0.03);
}
BENCHMARK(FrameOfComponents);

/// What the map makes at its start: a small tree with a few components each.
void CloneTheMapsStart(benchmark::State& state) {
  ResetProcess();
  SceneObject& tile = SceneObject::New("tile");
  tile.Add<Counter>().label = "ground";
  SceneObject& top = SceneObject::New("top", tile.GetTransform());
  // The neighbours point at each other across the two objects, so the tree that is cloned holds
  // references to its own parts, both up and down.
  top.Add<Counter>().neighbour = tile.Get<Counter>();
  tile.Get<Counter>()->neighbour = top.Get<Counter>();
  for (auto _ : state) {
    SceneObject& holder = SceneObject::New("holder");
    for (int i = 0; i < 2500; ++i) SceneObject::Clone(tile, holder.GetTransform());
    // Clearing away isn't timed. Without it, each iteration would leave another 2,500 tiles of two
    // objects behind, and the later ones would run in a fuller scene.
    state.PauseTiming();
    holder.Destroy();
    Scenes::RemoveDestroyed();
    state.ResumeTiming();
  }
}
BENCHMARK(CloneTheMapsStart)->Unit(benchmark::kMillisecond);

/// Waits in a task for as long as it is active.
class Waiting : public Component {
 protected:
  void OnEnable() override { StartTask(Wait()); }

 private:
  // A billion seconds are over 31 years, so the wait doesn't end during a run.
  static Task Wait() { co_await Seconds(1e9f); }
};

/// Marches on a map, each of which the engine lists and runs a task for. What happens to one in a
/// frame must not cost more the more of them there are.
struct Crowd {
  // In the initialisers `state` is the parameter, which hides the member of the same name. The
  // pool is switched off before the marches are made, and they start out under the map.
  explicit Crowd(benchmark::State& state) : count(int(state.range(0))), state(state) {
    ResetProcess();
    map = SceneObject::New("map");
    pool = SceneObject::New("pool");
    pool->SetActive(false);
    Fill();
  }
  ~Crowd() {
    // Gives the time for one march in one iteration: the count is multiplied by the iterations,
    // divided by the time and inverted. With 5,000 marches and 10 ms an iteration it shows 2 µs.
    // If the cost per march doesn't depend on the crowd, 500 and 5,000 show about the same.
    state.counters["each"] = benchmark::Counter(
        count, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
    ResetProcess();
  }

  void Fill() {
    // Drops the old handles first, as ManyAreDestroyed calls this again when their objects are
    // destroyed.
    all.clear();
    for (int i = 0; i < count; ++i) {
      all.push_back(SceneObject::New("march", map->GetTransform()));
      all.back()->Add<BoxCollider>();
      all.back()->Add<Waiting>();
    }
    FrameLoop::Step(0.03);
  }
  void MoveTo(const Handle<SceneObject>& parent) {
    for (const auto& one : all) one->GetTransform().SetParent(parent->GetTransform());
    // The frame belongs to the move, so that work the engine puts off until then is counted, too.
    FrameLoop::Step(0.03);
  }

  int count;
  benchmark::State& state;
  Handle<SceneObject> map, pool;
  std::vector<Handle<SceneObject>> all;
};

void ManyAreSwitchedOffAndOn(benchmark::State& state) {
  Crowd crowd(state);
  for (auto _ : state) {
    // Each iteration takes two frames and ends with all of them active again, so that the next one
    // starts from the same state.
    for (bool active : {false, true}) {
      for (const auto& one : crowd.all) one->SetActive(active);
      FrameLoop::Step(0.03);
    }
  }
}
BENCHMARK(ManyAreSwitchedOffAndOn)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);

void ManyGoToAPoolAndComeBack(benchmark::State& state) {
  Crowd crowd(state);
  for (auto _ : state) {
    crowd.MoveTo(crowd.pool);
    crowd.MoveTo(crowd.map);
  }
}
BENCHMARK(ManyGoToAPoolAndComeBack)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);

void ManyAreDestroyed(benchmark::State& state) {
  Crowd crowd(state);
  for (auto _ : state) {
    for (const auto& one : crowd.all) one->Destroy();
    FrameLoop::Step(0.03);
    state.PauseTiming();
    // The next iteration needs a full crowd. Making it, with the frame that Fill runs, is kept out
    // of the time.
    crowd.Fill();
    state.ResumeTiming();
  }
}
BENCHMARK(ManyAreDestroyed)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);

void EightStdFunctions(benchmark::State& state) {
  Counter counter;
  // Eight copies of one lambda, all on the same counter: the plain counterpart of the two
  // benchmarks below.
  std::vector<std::function<void()>> listeners(8, [&counter] { counter.Listen(); });
  for (auto _ : state) {
    for (auto& listener : listeners) listener();
    benchmark::DoNotOptimize(counter.count);
  }
}
BENCHMARK(EightStdFunctions);

void EventWithEightListeners(benchmark::State& state) {
  Counter counter;
  Event<> event;
  for (int i = 0; i < 8; ++i) event += {&counter, &Counter::Listen};
  for (auto _ : state) {
    event();
    benchmark::DoNotOptimize(counter.count);
  }
}
BENCHMARK(EventWithEightListeners);

void BindableWithEightListeners(benchmark::State& state) {
  Counter counter;
  Bindable<int> cell;
  for (int i = 0; i < 8; ++i) cell.Changed += {&counter, &Counter::Listen};
  for (auto _ : state) {
    // Adds one so that the value differs each time, since a write of an equal value might not
    // count as a change.
    cell = *cell + 1;
    benchmark::DoNotOptimize(counter.count);
  }
}
BENCHMARK(BindableWithEightListeners);

}  // namespace

BENCHMARK_MAIN();
