#pragma once

#include "definitions/EffectDefinitions.h"
#include "definitions/Prerequisite.h"
#include "engine/values/Ref.h"
#include "protocol/EntityDefinitions.h"

struct ResearchCategoryDefinition;
struct Colour;

/// The step to one level of an entity: 0 removes it, 1 builds it, the others upgrade it.
class EntityUpgradeDefinition : public Definition<Server::EntityUpgradeDefinition> {
 public:
  EntityUpgradeDefinition() : Definition({}) {}
  explicit(false) EntityUpgradeDefinition(Server::EntityUpgradeDefinition record);

  std::vector<Prerequisite> Prerequisites;             // the costs first
  std::vector<Prerequisite> NonResourcePrerequisites;  // of the step itself
  std::vector<EffectDefinition> Effects;               // what the level adds
  bool WillUnlock = false;                             // of a monster's skill: its next slot opens
  /// The same effects with the strength that earlier levels gave them.
  const std::vector<EffectDefinition>& AccumulatedEffects() const;

  const EffectDefinition* FindMatchingEffect(const EffectDefinition& effect) const;
  /// What it costs of each resource.
  DictionaryWithDefault<Resources, std::int32_t> GetResourceCosts() const;

  void SetPrevious(Ref<EntityUpgradeDefinition> level) { previous_ = std::move(level); }
  /// The first step of a research node waits for its category where it waits for no other node.
  void WaitForCategory(const ResearchCategoryDefinition* category);

 private:
  std::size_t ownPrerequisites_ = 0;
  Ref<EntityUpgradeDefinition> previous_;
  mutable std::vector<EffectDefinition> accumulated_;  // when it was asked for
};

/// The looks of a base on the world map at one level.
struct MapBuildingDefinition : Definition<Server::MapBuildingDefinition> {
  using Definition::Definition;
  /// With the pictures and texts of a base in that sub-state.
  MapBuildingDefinition InSubState(int level, int subType) const;
};

/// A kind of building, base, research node or skill.
class EntityDefinition : public Definition<Server::EntityDefinition> {
 public:
  explicit(false) EntityDefinition(Server::EntityDefinition record);

  /// By level; in the order in which the server lists them.
  DictionaryWithDefault<int, Ref<EntityUpgradeDefinition>> Upgrades;
  DictionaryWithDefault<int, Ref<MapBuildingDefinition>> MapBuildings;
  std::vector<Server::EntityLoot> Loot;  // the most important last

  bool IsMonsterNest() const { return monsterNestLevel > 0; }
  /// White for one that it does not have.
  Colour GetColour(ColourTypes type) const;
  /// The step to level 1; none for what has no further level.
  Ref<EntityUpgradeDefinition> Build() const;
  Ref<EntityUpgradeDefinition> Demolish() const { return Upgrades[0]; }
  /// That of the level, or of the highest one below where that is wanted.
  Ref<MapBuildingDefinition> GetMapBuildingAtLevel(int level, bool fallbackIfNotFound) const;

  bool CanCraft() const;
  bool CanMonsterResearch() const;
  bool CanAuction() const;
  bool CanHireCommanders() const;
};

struct EntityClassDefinition : Definition<Server::EntityClassDefinition> {
  using Definition::Definition;
};
struct EntityTagDefinition : Definition<Server::EntityTagDefinition> {
  using Definition::Definition;
};

/// An entity that stands in every new city: on the first tile of its list, keeping the others shut.
struct EntityPreExistingDefinition : Definition<Server::EntityPreExistingDefinition> {
  using Definition::Definition;
};

struct ResearchCategoryDefinition : Definition<Server::ResearchCategoryDefinition> {
  explicit(false) ResearchCategoryDefinition(Server::ResearchCategoryDefinition record)
      : Definition(std::move(record)),
        ResearchAvailablePrerequisites(
            definitions::MakeAll<Prerequisite>(std::move(prerequisites))) {}

  std::vector<Prerequisite> ResearchAvailablePrerequisites;
};
