/*
 * Holds how late news come and which messages are exempt from that; PacketServer asks for both as
 * it sends.
 */
#include "world/News.h"

#include <algorithm>
#include <cstdlib>

namespace {

int DelayOfEnvironment() {
  const char* delay = std::getenv("NEWS_DELAY");
  // Text that is no number gives 0, which means no delay.
  return delay ? std::atoi(delay) : 0;
}

constexpr std::string_view kFirst[] = {"AssetList",
                                       "BattleLog",
                                       "CalculateSquadMoveSpeedResponse",
                                       "CalculateStartingStatsResponse",
                                       "ConsumeResourcesResult",
                                       "MapOverviewResponse",
                                       "StringTable",
                                       "SynthesisResult",
                                       "TileListResponse",
                                       "UpdateGameDefinitions"};

}  // namespace

// Read once as the program starts: changing the variable later has no effect, but setting delay
// has.
std::atomic<int> News::delay = DelayOfEnvironment();

bool News::ComesFirst(std::string_view message) { return std::ranges::count(kFirst, message) > 0; }
