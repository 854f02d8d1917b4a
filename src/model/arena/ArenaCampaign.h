#pragma once

#include "definitions/Definition.h"
#include "definitions/Prerequisite.h"
#include "net/NetworkItem.h"

namespace Server {
struct ArenaCampaignDefinition;
}

/// A row of contests that the player's squads fight one after the other.
class ArenaCampaign : public NetworkItem {
 public:
  explicit ArenaCampaign(const Server::ArenaCampaignDefinition& record);

  const std::string ID;
  const LabelMap Label;
  const ImageMap Image;
  const std::vector<Prerequisite> Prerequisites;
  const std::vector<std::string> StageIds;  // of its contests, the first stage first
  const bool CanEnter, HasAttempted;
  bool HasWon;
  const int SortOrder;
};
