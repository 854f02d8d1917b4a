// The replay of a long battle: what it costs to build its timeline, to jump along it, and to show a
// frame of it, without a driver's part.
#include <benchmark/benchmark.h>

#include "PlayedGame.h"
#include "battle/replay/BattlePlayback.h"
#include "enums/BattleLogInfoTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "ui/pages/MenuSystem.h"

namespace {

constexpr int kTimes = 100;  // so often as long as the battle of the local world

/// Shows the battle for the frontier base, which goes on for hundreds of rounds.
class Replay : public PlayedGame {
 public:
  Replay() {
    auto record = world_.Read<Server::BattleLog>("battles/watchtower");
    record.id = "watchtower";
    record.report = Server::Report{.battleLogReport = Server::BattleLogReport()};
    std::vector<Server::BattleLogEntry>& steps = record.log->children;
    const auto isRound = [](const auto& step) { return step.type == BattleLogInfoTypes::Round; };
    const auto first = std::ranges::find_if(steps, isRound);
    const std::vector<Server::BattleLogEntry> rounds(first, std::prev(steps.end()));
    for (int i = 1; i < kTimes; ++i) {
      steps.insert(std::prev(steps.end()), rounds.begin(), rounds.end());
    }
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_battle_anamatic,
                            BattleLogDisplayDialogParameters("watchtower")});
    Until([] {
      const auto playback = Scenes::FindFirst<BattlePlayback>();
      return playback && playback->IsPlaying;
    });
    log_ = New<BattleLog>(std::move(record));
    Build();
  }
  void Build() { Playback().Prepare({log_}); }
  static BattlePlayback& Playback() { return *Scenes::FindFirst<BattlePlayback>(); }

 private:
  Ref<BattleLog> log_;
};

Replay& TheReplay() {
  static Replay* replay = new Replay;  // for as long as the program runs
  return *replay;
}

void BuildTheTimeline(benchmark::State& state) {
  Replay& replay = TheReplay();
  for (auto _ : state) {
    const double start = PlayedGame::ProcessorTime();
    replay.Build();
    state.SetIterationTime(PlayedGame::ProcessorTime() - start);
    PlayedGame::Frame();
  }
}

/// To its end and back to the middle.
void JumpAlongIt(benchmark::State& state) {
  BattlePlayback& playback = TheReplay().Playback();
  playback.SetPlaying(false);
  bool isThere = false;
  for (auto _ : state) {
    isThere = !isThere;
    playback.OnTimelineValueChanged(isThere ? 0.95f : 0.5f);
    double longest = 0;
    for (int i = 0; i < 15; ++i) longest = std::max(longest, PlayedGame::Frame());
    state.SetIterationTime(longest);
  }
}

void PlayAFrame(benchmark::State& state) {
  BattlePlayback& playback = TheReplay().Playback();
  playback.OnTimelineValueChanged(0.1f);
  playback.SetPlaying(true);
  for (int i = 0; i < 60; ++i) PlayedGame::Frame();
  for (auto _ : state) state.SetIterationTime(PlayedGame::Frame());
}

}  // namespace

BENCHMARK(BuildTheTimeline)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(JumpAlongIt)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(PlayAFrame)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(2000);

BENCHMARK_MAIN();
