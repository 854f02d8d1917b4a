#include "views/cards/RaceAffinityView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "enums/Affinity.h"

MEMBERS(RaceAffinityView, IsGood, IsBad)
MEMBERS(RaceAffinityListView)

void RaceAffinityView::Refresh() {
  ItemView::Refresh();
  IsGood = Item().affinity == Affinity::Positive;
  IsBad = Item().affinity == Affinity::Negative;
  if (const auto race = GameDefinitions::MonsterTypes[Item().race]) {
    PopulateLabels(race->Labels);
    PopulateImages(race->Images);
  }
}

bool RaceAffinityListView::IncludeItem(const Server::RaceAffinity& affinity) {
  const auto race = GameDefinitions::MonsterTypes[affinity.race];
  return race && race->isActive;
}
