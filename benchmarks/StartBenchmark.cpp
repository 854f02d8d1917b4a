// How long a player waits for the client, by stages: until the program runs, and until the first
// picture of the first scenes; with the content as it lies in the sources, and as it is installed.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

namespace {

void Run(benchmark::State& state, const std::string& arguments) {
  std::string data = std::filesystem::temp_directory_path() / "StartBenchmark";
  std::string command = CLIENT " --data " + data + " " + arguments + " >/dev/null";
  for (auto _ : state) {
    if (std::system(command.c_str()) != 0) state.SkipWithError("the client fails");
  }
  std::filesystem::remove_all(data);
}

void StartTheProgram(benchmark::State& state) { Run(state, "--help"); }
BENCHMARK(StartTheProgram)->Unit(benchmark::kMillisecond)->UseRealTime();

/// Small, because the picture is written to a file.
void ShowTheFirstPicture(benchmark::State& state, const char* content) {
  Run(state, std::string("--size 320x180 --after 0 --screenshot /dev/null --content ") + content);
}
BENCHMARK_CAPTURE(ShowTheFirstPicture, FromSources, CONTENT_FOLDER)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK_CAPTURE(ShowTheFirstPicture, AsInstalled, PACKED_CONTENT)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

}  // namespace

BENCHMARK_MAIN();
