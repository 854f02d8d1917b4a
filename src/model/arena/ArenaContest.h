#pragma once

#include "definitions/Definition.h"
#include "definitions/ResourceAmount.h"

enum class ArenaContestTypes : std::int32_t;
namespace Server {
struct ArenaContestDefinition;
}

/// A stage of a campaign: some squads that have to be beaten.
class ArenaContest {
 public:
  ArenaContest(const Server::ArenaContestDefinition& record, bool canEnter);

  const std::string ID;
  const LabelMap Labels;
  const ImageMap Images;
  const int NpcSquads;
  const ArenaContestTypes Type;
  const bool HasAttempted, HasWon, HasClaimedLoot;
  const std::vector<std::string> BattleLogIds;  // of the player's battles here
  const int SortOrder;
  const bool CanEnter;
  std::vector<ResourceAmount> Loot;  // for winning it
};
