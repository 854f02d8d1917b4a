// What a page costs in each frame for the animators that stand on it.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "engine/animation/Animator.h"
#include "engine/content/Assets.h"
#include "engine/frame/FrameLoop.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Folders.h"

namespace {

// Times FrameLoop::Step alone, on pages that differ in how many animators they hold and in the
// state these play. Frames starts from a fresh process, writes these states into a temporary
// content folder and builds the objects, whose animators find that file through Assets, so folder
// and file must be there before the first Find. What the larger runs cost beyond NoAnimator is the
// part of the objects and their animators.
constexpr const char* kStates = R"({"states": {
  "rest": {"tracks": {"position": [[0, [0, 0, 0]], [0.1, [1, 0, 0]]]}},
  "sway": {"loops": true, "length": 2, "tracks": {
    "position": [[0, [0, 0, 0], "Smooth"], [1, [1, 0, 0], "Smooth"], [2, [0, 0, 0], "Smooth"]],
    "leaf:rotation": [[0, [0, 0, 0]], [1, [0, 0, 9]], [2, [0, 0, 0]]],
    "leaf:active": [[0, true]]}}}})";

/// So many objects with another one below, and an animator on each that is in that state.
void Frames(benchmark::State& state, int count, const char* playing) {
  ResetProcess();
  Folders::content = std::filesystem::temp_directory_path() / "animation_benchmark";
  std::filesystem::create_directories(Folders::content / "animations");
  // The stream is a temporary: the file is flushed and closed when this statement ends, before
  // Find asks for it.
  std::ofstream(Folders::content / "animations/leaf.json") << kStates;
  for (int i = 0; i < count; ++i) {
    SceneObject& object = SceneObject::New("object");
    SceneObject::New("leaf", object.GetTransform());
    Animator& animator = object.Add<Animator>();
    animator.controller = Assets::Find<AnimatorController>("leaf");
    animator.Play(playing);
  }
  // Ten steps of 0.03 make 0.3, past the last key of "rest" at 0.1, so its movement is over before
  // the timing starts; "sway" loops and goes on.
  for (int i = 0; i < 10; ++i) FrameLoop::Step(0.03);
  for (auto _ : state) FrameLoop::Step(0.03);
  ResetProcess();
}

void NoAnimator(benchmark::State& state) { Frames(state, 0, ""); }
BENCHMARK(NoAnimator)->Unit(benchmark::kMicrosecond);

void TwoHundredAtRest(benchmark::State& state) { Frames(state, 200, "rest"); }
BENCHMARK(TwoHundredAtRest)->Unit(benchmark::kMicrosecond);

void TwoHundredSwaying(benchmark::State& state) { Frames(state, 200, "sway"); }
BENCHMARK(TwoHundredSwaying)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
