/*
 * Turns a commander's affinities into rows of a list: IncludeItem decides which races get one, and
 * Refresh fills a row with its flags and with the race's texts and images from the game
 * definitions.
 */
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "enums/Affinity.h"
#include "protocol/MonsterDefinitions.h"
#include "ui/lists/DynamicListView.h"

namespace {

/// How a commander gets on with one race.
class RaceAffinityView : public ItemView<Server::RaceAffinity> {
 public:
  Bindable<bool> IsGood, IsBad;

  void Refresh() override;
};

/// Leaves out races that are not in the game.
class RaceAffinityListView : public DynamicListView<RaceAffinityView> {
 protected:
  bool IncludeItem(const Server::RaceAffinity& affinity) override;
};

}  // namespace

MEMBERS(RaceAffinityView, IsGood, IsBad)
MEMBERS(RaceAffinityListView)

void RaceAffinityView::Refresh() {
  ItemView::Refresh();
  // Any other affinity leaves both flags false.
  IsGood = Item().affinity == Affinity::Positive;
  IsBad = Item().affinity == Affinity::Negative;
  if (const auto race = GameDefinitions::MonsterTypes[Item().race]) {
    PopulateLabels(race->Labels);
    PopulateImages(race->Images);
  }
}

bool RaceAffinityListView::IncludeItem(const Server::RaceAffinity& affinity) {
  // A race without a definition is left out like an inactive one.
  const auto race = GameDefinitions::MonsterTypes[affinity.race];
  return race && race->isActive;
}
