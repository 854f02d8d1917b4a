// The largest window of map tiles on its way into the tile store, beside reading its message.
#include <benchmark/benchmark.h>

#include "definitions/GameDefinitions.h"
#include "engine/objects/SceneObject.h"
#include "enums/Entities.h"
#include "enums/Privacy.h"
#include "enums/Terrains.h"
#include "model/map/MapData.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "protocol/Body.h"
#include "protocol/Map.h"
#include "protocol/Player.h"

namespace {

// Makes one region message of 48 by 48 tiles and times two ways of handling it: reading it from
// its bytes, and passing it to the handler that stores it. Storing needs the states and players
// that Prepare sets up once. StoreWindow writes over tiles that are there after its first round,
// while StoreNewWindow empties the store before each one. PerTile makes the three comparable.
constexpr int kWindow = 48;

/// Every eighth tile has an owner, every thirtieth is told in full.
Server::RegionResponse Window() {
  Server::MapDataRegion region{.xMax = kWindow - 1, .yMax = kWindow - 1};
  for (int i = 0; i < 40; ++i) region.playerIdTable.push_back("player-" + std::to_string(i));
  for (int i = 0; i < kWindow * kWindow; ++i) {
    // 0 stands for no owner, others count from 1 into the table of 40 names; as i is a multiple of
    // 8, just 1, 9, 17, 25 and 33 occur.
    const int owner = i % 8 == 0 ? i % 40 + 1 : 0;
    if (i % 30 != 0) {
      // Three values in one number, which do not overlap: i is below 2304 (48 * 48), and 92160 is
      // 40 times that. Tile 8 gives 8 + 2304 * 2 + 92160 * 9 = 834056.
      region.packedTiles.push_back(i + 2304 * (i % 3) + 92160 * owner);
      continue;
    }
    // Told by its place instead: tile 240 is at x 0, y 5 and has owner 1.
    region.fullTiles.push_back(
        {.position = Server::Coord{.x = i % kWindow, .y = i / kWindow},
         .terrainType = Terrains::None,
         .playerIdIndex = owner,
         .bases = {
             {.baseId = "base", .baseType = Entities::Ruin, .privacyType = Privacy::Tharnum}}});
  }
  return {.mapRegion = std::move(region), .lastUpdate = 1};
}

void Prepare() {
  static bool isDone = false;
  // Gives back the old value, so the set-up is done by the first call alone, however often the
  // benchmarks are run.
  if (std::exchange(isDone, true)) return;
  SceneObject& states = SceneObject::New("states");
  states.Add<PlayerState>();
  states.Add<MapData>();
  // Three entries, as many as i % 3 has values in the packed tiles.
  GameDefinitions::terrainRemap = std::vector{Terrains::None, Terrains::NoneB, Terrains::Water};
  Server::UpdatePlayerData players{.players = {{.playerId = "me"}}};
  for (int i = 0; i < 40; ++i)
    players.players.push_back({.playerId = "player-" + std::to_string(i)});
  // Has to come before GetPlayer, so that "me" is known; the other ids are those of the region's
  // table.
  GameServer4X::_onPlayerDataUpdated(players);
  PlayerState::me = PlayerState::GetPlayer("me", false);
}

void PerTile(benchmark::State& state) {
  // The rate counts 2.304 thousand tiles per round and is then inverted into time: a round of
  // 2.304 ms shows as 1 ms.
  state.counters["per 1000 tiles"] =
      benchmark::Counter(kWindow * kWindow / 1e3, benchmark::Counter::kIsIterationInvariantRate |
                                                      benchmark::Counter::kInvert);
}

void ReadWindow(benchmark::State& state) {
  ByteBuffer body;
  WriteBody(Window(), body);
  for (auto _ : state) benchmark::DoNotOptimize(ReadBody<Server::RegionResponse>(body));
  PerTile(state);
}

void StoreWindow(benchmark::State& state) {
  Prepare();
  const Server::RegionResponse window = Window();
  for (auto _ : state) GameServer4X::_regionResponse(window);
  PerTile(state);
}

/// The first time, when the store knows none of them.
void StoreNewWindow(benchmark::State& state) {
  Prepare();
  const Server::RegionResponse window = Window();
  for (auto _ : state) {
    state.PauseTiming();
    // Emptied while the clock stands, so only the storing is timed.
    MapData::MainTileContainer().Clear();
    state.ResumeTiming();
    GameServer4X::_regionResponse(window);
  }
  PerTile(state);
}

}  // namespace

BENCHMARK(ReadWindow);
BENCHMARK(StoreWindow);
BENCHMARK(StoreNewWindow);
BENCHMARK_MAIN();
