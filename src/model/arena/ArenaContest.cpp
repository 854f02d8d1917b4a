/*
 * Turns a server record of a contest into a fixed object. Whether it can be entered is not in the
 * record: the caller works it out from the contest before.
 */
#include "model/arena/ArenaContest.h"

#include "protocol/Arena.h"

ArenaContest::ArenaContest(const Server::ArenaContestDefinition& record, bool canEnter)
    : ID(record.id),
      Labels(record.label),
      Images(record.image),
      NpcSquads(record.npcSquads),
      Type(record.type),
      HasAttempted(record.haveAttempted),
      HasWon(record.haveWon),
      HasClaimedLoot(record.haveClaimedLoot),
      BattleLogIds(record.battleLogIds),
      SortOrder(record.sortOrder),
      CanEnter(canEnter) {
  for (const Server::ArenaContestLoot& loot : record.loot) {
    Loot.emplace_back(loot.resourceType, loot.maxAmount);
  }
}
