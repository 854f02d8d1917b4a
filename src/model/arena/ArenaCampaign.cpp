/*
 * Copies a server record of a campaign into an object whose fields are fixed from then on, except
 * HasWon, which ArenaState may raise later.
 */
#include "model/arena/ArenaCampaign.h"

#include "protocol/Arena.h"

ArenaCampaign::ArenaCampaign(const Server::ArenaCampaignDefinition& record)
    : ID(record.id),
      Label(record.label),
      Image(record.image),
      Prerequisites(record.prerequisites.begin(), record.prerequisites.end()),
      StageIds(record.stageIds),
      CanEnter(record.canEnter),
      HasAttempted(record.haveAttempted),
      HasWon(record.haveWon),
      SortOrder(record.sortOrder) {}
