// The members of a large alliance, against the local world: how long their page takes to open, and
// what news of one of them cost.
#include "Allocations.h"
#include "PlayedGame.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"

namespace {

using enum GuiPageIdentifier;

constexpr int kMembers = 100;

/// The player's alliance is full of people whom the client knows.
class Game : public PlayedGame {
 public:
  Game() {
    Server::AllianceMemberUpdate members{.allianceId = "a1"};
    Server::UpdatePlayerData players;
    for (int i = 0; i < kMembers; ++i) {
      const std::string id = "m" + std::to_string(i);
      members.membersUpdated.push_back(
          {.playerId = id, .memberLevel = AllianceMemberLevels::Member, .memberRank = 5});
      Server::Player player{.playerId = id};
      player.name = "Member " + std::to_string(i * 37 % kMembers);
      player.allianceId = "a1";
      players.players.push_back(player);
    }
    world_.game.Tell(players);
    world_.game.Tell(members);
    Until([] { return AllianceState::me->Alliance()->NoOfMembers() >= kMembers; });
  }
};

void Prepare() {
  [[maybe_unused]] static Game* game = new Game;
}  // for as long as the program runs

void Open(GuiPageIdentifier page) {
  MenuSystem::MoveToPage({page});
  Game::Until([=] { return MenuSystem::CurrentlyOpenPage() == page; });
}

/// With its scene, as for the first time.
void OpenTheMembers(benchmark::State& state) {
  Prepare();
  for (auto _ : state) {
    MenuSystem::CloseAllPages();
    GuiPageLoader::UnloadAllPages();
    Game::Frame();
    const double start = Game::ProcessorTime();
    Open(s_menu_alliance_members);
    Game::Frame();
    state.SetIterationTime(Game::ProcessorTime() - start);
  }
}

void ComeBackToTheMembers(benchmark::State& state) {
  Prepare();
  Open(s_menu_alliance_members);
  for (auto _ : state) {
    Open(s_menu_alliance_overview);
    const double start = Game::ProcessorTime();
    Open(s_menu_alliance_members);
    Game::Frame();
    state.SetIterationTime(Game::ProcessorTime() - start);
  }
}

void AMemberChanges(benchmark::State& state) {
  Prepare();
  for (auto _ : state) AllianceState::OnMemberListUpdated(AllianceState::me->Alliance());
}

}  // namespace

BENCHMARK(OpenTheMembers)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(ComeBackToTheMembers)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(AMemberChanges)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
