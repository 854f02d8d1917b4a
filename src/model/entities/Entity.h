#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/language/DateTime.h"
#include "engine/values/Ref.h"
#include "model/entities/EntityUpgrade.h"
#include "net/NetworkItem.h"
#include "protocol/Entities.h"

class EntityDefinition;

/// A boost of a building that runs for a while.
struct EntityOversight {
  DateTime EndTime;
  DateTime CooldownEndTime;  // when the next may start
};

/// Something of the player's that has levels: a building of the city or on the map, a research
/// node, a skill of a monster or the slot for one. Its levels are those of its type's definition.
///
/// The server's word is never changed: with every push comes another object, which EntityState puts
/// in the place of this one. Always made by `New<Entity>(...)`.
class Entity : public NetworkItem, public std::enable_shared_from_this<Entity> {
 public:
  using Levels = std::vector<Ref<EntityUpgradeDefinition>>;

  explicit Entity(const Server::Entity& record);
  /// One that the client makes up: a building that is about to be placed, research that has not
  /// begun, a level to look at.
  Entity(Entities type, int level) : Entity(type, CityTiles{}, level) {}
  Entity(Entities type, CityTiles location, int level);

  Entities Type{};
  std::int32_t Level = 0;  // 0: not built or researched
  std::string ID;
  NpcBespokeSquadTypes SquadType{};             // who defends a building on the map
  CityTiles Location{};                         // 0: not in the city
  std::vector<CityTiles> LocationDependencies;  // further tiles that it takes
  Server::InterceptionTimers InterceptionTimers;
  DateTime LastClearTime;  // when it was last emptied
  bool Closed = false;
  std::optional<EntityOversight> Oversight;
  bool IsFake = false;              // made up by the client
  std::int32_t ResearchPoints = 0;  // gathered for the next level

  /// None for a type that is not defined; EntityState never has such an entity.
  Ref<EntityDefinition> Definition() const;
  /// None without a definition.
  EntityCategories Category() const;

  /// By level. Empty while the monster of a skill is not known.
  const Levels& UpgradeDefinitions() const;
  int MaxLevel() const { return int(UpgradeDefinitions().size()) - 1; }
  int NextLevel() const { return std::min(Level + 1, MaxLevel()); }
  bool IsAtMaxLevel() const { return Level == MaxLevel(); }
  // None where there is no such level.
  Ref<EntityUpgradeDefinition> CurrentLevelDefinition() const { return LevelAt(Level); }
  Ref<EntityUpgradeDefinition> NextLevelDefinition() const { return LevelAt(Level + 1); }
  /// The step that removes it; none for what has no other level.
  Ref<EntityUpgradeDefinition> DemolishDefinition() const;
  /// What the player can do with it next: the next level, or at the highest one its removal.
  Ref<EntityUpgradeDefinition> NextStep() const;

  /// The running one and those that wait, by their start.
  std::vector<Ref<EntityUpgrade>> Upgrades() const;
  bool HasUpgrades() const { return !upgrades_.empty(); }
  /// None without any.
  Ref<EntityUpgrade> CurrentUpgrade() const;

  bool IsEmptyPlot() const;
  bool IsLocked() const;
  /// The server knows it by its ID.
  bool HasRealID() const { return !IsFake && !ID.empty(); }
  bool IsHeroResearch() const;
  bool IsAllianceResearch() const;

  /// Both describe the same thing, whichever of them the client has made up.
  bool IsSameEntity(const Entity& other, bool ignoreLevel = false) const;
  /// For lists: another level asks for something else.
  bool IsSameThing(const Entity& other) const {
    return IsSameEntity(other) && Level == other.Level;
  }
  /// It stands on a tile that the other one takes as well.
  bool IsDependencyOf(const Entity& other) const;

  /// Shows it to the player: its place in the city, or its research.
  void JumpTo() const;

  /// Its place in the city, then the others that it takes.
  std::vector<CityTiles> Tiles() const;
  Server::Entity ToMessage() const;

 private:
  Ref<EntityUpgradeDefinition> LevelAt(int level) const;
  Levels FindLevels() const;
  Levels LevelsOfSkill(const EntityDefinition& definition) const;
  Ref<EntityUpgrade> Share(const EntityUpgrade& upgrade) const;

  std::deque<EntityUpgrade> upgrades_;      // by their start
  mutable Levels levels_;                   // as soon as they are known
  mutable Ref<EntityDefinition> levelsOf_;  // until the server changes its definitions
};
