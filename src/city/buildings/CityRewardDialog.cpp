#include "definitions/EntityDefinitions.h"
#include "definitions/ResourceAmount.h"
#include "engine/objects/Members.h"
#include "model/arena/ArenaContest.h"
#include "model/arena/CityRewardDialogParameters.h"
#include "model/entities/Entity.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Shows what the player gets: for a contest of the arena, for a building that he can clear away
/// here by the page's BuildingView, or just so.
class CityRewardDialog : public GuiPageContent {
 public:
  Bindable<std::vector<ResourceAmount>> Loot;
  Bindable<Ref<::Entity>> Entity;
  Bindable<bool> HasBuilding;  // it is about one

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};

}  // namespace

MEMBERS(CityRewardDialog, Loot, Entity, HasBuilding)

namespace {

std::vector<ResourceAmount> LootOf(const Entity& building) {
  std::vector<ResourceAmount> all;
  for (const Server::EntityLoot& one : building.Definition()->Loot) {
    if (one.entityLevel != building.Level || !one.loot || !one.loot->resourceAmount) continue;
    all.emplace_back(*one.loot->resourceAmount, one.loot->lootImportance);
  }
  return all;
}

}  // namespace

void CityRewardDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* reward = parameters.As<CityRewardDialogParameters>();
  const bool isContest = reward && reward->Contest;
  Entity = reward && !isContest ? reward->Entity : nullptr;
  HasBuilding = bool(Entity.Value());
  if (isContest) {
    Loot = reward->Contest->Loot;
  } else if (HasBuilding) {
    Loot = LootOf(*Entity.Value());
  } else {
    Loot = reward ? reward->DirectResources : std::vector<ResourceAmount>();
  }
}
