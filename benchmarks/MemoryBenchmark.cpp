// What the client takes of the device's memory at most: in the city, and on a walk through all
// pages and examples, which the gallery makes. That writes pictures, which takes some of it, too.
#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <cstdlib>
#include <filesystem>

namespace {

void Measure(benchmark::State& state, const std::string& arguments) {
  const std::string folder = std::filesystem::temp_directory_path() / "MemoryBenchmark";
  const std::string command = LOCAL_WORLD " " CLIENT " --content " CONTENT_FOLDER " --data " +
                              folder + " " + arguments + " " + folder + "/pictures >/dev/null 2>&1";
  for (auto _ : state) {
    if (std::system(command.c_str()) != 0) state.SkipWithError("the client fails");
  }
  std::filesystem::remove_all(folder);
  rusage used{};
  getrusage(RUSAGE_CHILDREN, &used);  // the largest of all so far, so the smallest is run first
  state.counters["MB"] = double(used.ru_maxrss) / 1024;
}

void InTheCity(benchmark::State& state) { Measure(state, "--after 10 --screenshot"); }
void ThroughAllPages(benchmark::State& state) { Measure(state, "--gallery"); }

}  // namespace

BENCHMARK(InTheCity)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);
BENCHMARK(ThroughAllPages)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);

BENCHMARK_MAIN();
