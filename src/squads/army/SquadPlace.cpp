/*
 * Lists a base's squads by their index and fills up to its maximum with locked places.
 */
#include "squads/army/SquadPlace.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/language/StableSort.h"
#include "model/squads/SquadState.h"

namespace {

int LevelThatOpens(const Base& base, int index) {
  // The index counts from 0, so in a base that is no ark the place at index 2 opens at level 3.
  if (!base.IsArk()) return index + 1;
  int level = 1;
  while (const Ref<ArkLevelDefinition> ark = GameDefinitions::ArkLevelDefinitions[level]) {
    if (ark->maxUnits >= index) break;
    ++level;
  }
  return level;
}

}  // namespace

std::vector<Ref<SquadPlace>> SquadPlace::Of(const Ref<::Base>& base) {
  std::vector<Ref<::Squad>> squads = SquadState::Instance->GetSquadsInBase(base->ServerId);
  std::erase_if(squads, [](const Ref<::Squad>& squad) { return squad->IsSpecialArenaSquad; });
  StableSort(squads, [](const Ref<::Squad>& a, const Ref<::Squad>& b) -> bool {
    return a->SquadIndex < b->SquadIndex;
  });
  std::vector<Ref<SquadPlace>> places;
  for (const Ref<::Squad>& squad : squads) places.push_back(New<SquadPlace>(base, squad));
  // With two squads and a maximum of four, indices 2 and 3 become locked places. Squads beyond the
  // maximum are still listed.
  for (int i = int(places.size()); i < base->MaximumAllowableSquads; ++i) {
    places.push_back(New<SquadPlace>(base, nullptr, LevelThatOpens(*base, i)));
  }
  return places;
}
