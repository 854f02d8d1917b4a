/*
 * Builds and compares effects, and decides who may see a player's statistics. Sorting and pictures
 * depend on the tables in GameDefinitions, so these need to be filled before the results mean
 * anything.
 */
#include "definitions/EffectDefinitions.h"

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/EffectTypes.h"
#include "enums/Privacy.h"

namespace {

// Gives -1, 0 or 1 without a subtraction, which could overflow.
int Sign(int a, int b) { return (a > b) - (a < b); }

int SortOrder(EffectTypes type) {
  Ref<EffectTypeDefinition> definition = GameDefinitions::EffectTypes[type];
  return definition ? definition->sortOrder : 0;
}

}  // namespace

// The record made here has no labels or pictures, so both are put in afterwards; an unknown
// resource leaves the pictures empty.
EffectDefinition::EffectDefinition(LabelMap labels, const ResourceAmount& amount)
    : Definition({.type = EffectTypes::ResourceAmount,
                  .delta = amount.Amount,
                  .resourceType = amount.Type}) {
  Labels = std::move(labels);
  if (auto resource = GameDefinitions::Resources[amount.Type]) Images = resource->Images;
}

bool EffectDefinition::IsTheSameEffectType(const EffectDefinition& other) const {
  // The strength, delta, is left out on purpose: levels of one effect differ in it and must still
  // match.
  auto key = [](const EffectDefinition& e) {
    return std::tie(e.type, e.resourceType, e.entityType, e.monsterType, e.monsterRace,
                    e.settingType, e.marked, e.hiddenOnClient, e.memberLevel, e.valueType);
  };
  return key(*this) == key(other);
}

int EffectDefinition::Compare(const EffectDefinition& a, const EffectDefinition& b) {
  // Two different types with the same sort order compare as equal, whatever their strengths.
  if (a.type != b.type) return Sign(SortOrder(a.type), SortOrder(b.type));
  if (a.type != EffectTypes::ResourceAmount) return Sign(a.delta, b.delta);
  return Sign(ResourceDefinition::Compare(a.resourceType, b.resourceType), 0);
}

// The owner sees all three kinds, alliance members all but Player, others only Tharnum. Any other
// privacy value hides the statistic from everyone.
bool StatDefinition::CanView(Privacy viewer) const {
  if (privacy == Privacy::Tharnum) return true;
  if (privacy == Privacy::Alliance) return viewer == Privacy::Player || viewer == Privacy::Alliance;
  return privacy == Privacy::Player && viewer == Privacy::Player;
}

// A pushed statistic is barred only for its owner; an alliance member who may view it can still
// ask.
bool StatDefinition::CanRequestFor(Privacy viewer) const {
  return !(push && viewer == Privacy::Player) && CanView(viewer);
}
