/*
 * Builds an entity from a server record, or from a type and level that the client makes up, and
 * answers what can be done with it. Its levels come from the type's definition or, for a real
 * skill, from the monster that has it; they are cached, and the highest level, the next step and
 * the removal are all read from that list. Upgrades live inside the entity in order of their start
 * and are handed out as pointers that keep it alive.
 */
#include "model/entities/Entity.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/Format.h"
#include "engine/language/StableSort.h"
#include "engine/values/EnumInfo.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ResearchCategories.h"
#include "model/StateFacts.h"
#include "model/entities/EntityState.h"
#include "net/GameServer4X.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

Entity::Entity(const Server::Entity& record)
    : Type(record.type),
      Level(record.level),
      ID(record.id),
      SquadType(record.squadType),
      LastClearTime(TimeUtils::FromUnixTime(record.lastClearTime)),
      Closed(record.closed),
      ResearchPoints(record.researchPoints) {
  if (record.interceptionTimers) InterceptionTimers = *record.interceptionTimers;
  if (!record.location.empty()) {
    // The first tile is its own place and the rest are further ones: 5, 6, 7 gives Location 5 and
    // dependencies 6 and 7. Tiles() puts them together in the same order.
    Location = record.location.front();
    LocationDependencies.assign(record.location.begin() + 1, record.location.end());
  }
  if (record.oversight) {
    Oversight = EntityOversight{TimeUtils::FromUnixTime(record.oversight->endTime),
                                TimeUtils::FromUnixTime(record.oversight->cooldownEndTime)};
  }
  std::vector<Server::EntityUpgrade> upgrades = record.upgrades;
  // CurrentUpgrade() takes the front, so the earliest start has to come first. Being stable, the
  // sort leaves upgrades with equal starts in the server's order.
  StableSort(upgrades, [](const auto& a, const auto& b) { return a.startTime < b.startTime; });
  for (const Server::EntityUpgrade& upgrade : upgrades) upgrades_.emplace_back(upgrade, *this);
}

Entity::Entity(Entities type, CityTiles location, int level)
    : Type(type),
      Level(level),
      ID(GameServer4X::GetFakeObjectID()),
      Location(location),
      IsFake(true) {
  // A missing definition is only logged; the entity still comes into being, with no levels and a
  // MaxLevel() of -1.
  if (!Definition()) {
    VNOutput::LogError(Format("Missing entity definition {0}", EnumName(type)));
  }
}

Ref<EntityDefinition> Entity::Definition() const { return GameDefinitions::Entities[Type]; }

EntityCategories Entity::Category() const {
  const Ref<EntityDefinition> definition = Definition();
  return definition ? definition->category : EntityCategories{};
}

const Entity::Levels& Entity::UpgradeDefinitions() const {
  const Ref<EntityDefinition> definition = Definition();
  // The list is looked up again when the definition has become another object, and also while it
  // is empty, so a skill gets its levels once its monster is known. The returned reference is to
  // this cache, and a later call may replace what it holds.
  if (levels_.empty() || definition != levelsOf_) {
    levels_ = FindLevels();
    levelsOf_ = definition;
  }
  return levels_;
}

Entity::Levels Entity::FindLevels() const {
  const Ref<EntityDefinition> definition = Definition();
  if (!definition) return {};
  using enum EntityCategories;
  // A skill that the client made up has no ID that a monster could be found by, so it takes the
  // plain levels of its definition.
  if (!IsFake && (definition->category == MonsterSkill || definition->category == MonsterSkillSlot))
    return LevelsOfSkill(*definition);
  Levels levels;
  // The keys are dropped and the position becomes the level, so LevelAt() relies on the definition
  // listing 0, 1, 2 and so on without a gap.
  for (const auto& [level, upgrade] : definition->Upgrades) levels.push_back(upgrade);
  return levels;
}

/// What they cost depends on the monster; a slot is there or not.
Entity::Levels Entity::LevelsOfSkill(const EntityDefinition& definition) const {
  const std::optional<StateFacts::SkillOwner> owner = StateFacts::OwnerOfSkill(ID);
  if (!owner) return {};
  if (definition.category == EntityCategories::MonsterSkillSlot) {
    auto step = [&](int level) {
      return New<EntityUpgradeDefinition>(
          Server::EntityUpgradeDefinition{.level = level, .type = definition.type});
    };
    // Level 0 is the missing slot and level 1 the present one, which makes MaxLevel() 1.
    return {step(0), step(1)};
  }
  const Ref<TroopProductionCost> costs = GameDefinitions::TroopProductionCosts[owner->race];
  return costs ? costs->GenerateUpgradeDefinitions(definition.type, owner->rarity) : Levels();
}

Ref<EntityUpgradeDefinition> Entity::LevelAt(int level) const {
  const Levels& levels = UpgradeDefinitions();
  return level >= 0 && level < int(levels.size()) ? levels[std::size_t(level)] : nullptr;
}

Ref<EntityUpgradeDefinition> Entity::DemolishDefinition() const {
  // Level 0 serves as the removal step. With one level or none, MaxLevel() is 0 or -1 and there is
  // nothing to go back to.
  return MaxLevel() < 1 ? nullptr : LevelAt(0);
}

Ref<EntityUpgradeDefinition> Entity::NextStep() const {
  // With levels 0 to 3, an entity at 2 gets level 3 and one at 3 gets level 0, its removal.
  return Level < MaxLevel() ? NextLevelDefinition() : DemolishDefinition();
}

/// Whoever holds the upgrade holds the entity as well.
Ref<EntityUpgrade> Entity::Share(const EntityUpgrade& upgrade) const {
  // The pointer shares the entity's reference count but points at the upgrade inside it. This
  // needs an entity that a Ref already owns; otherwise shared_from_this() throws.
  return std::shared_ptr<EntityUpgrade>(std::const_pointer_cast<Entity>(shared_from_this()),
                                        const_cast<EntityUpgrade*>(&upgrade));
}

std::vector<Ref<EntityUpgrade>> Entity::Upgrades() const {
  std::vector<Ref<EntityUpgrade>> all;
  for (const EntityUpgrade& upgrade : upgrades_) all.push_back(Share(upgrade));
  return all;
}

Ref<EntityUpgrade> Entity::CurrentUpgrade() const {
  return HasUpgrades() ? Share(upgrades_.front()) : nullptr;
}

bool Entity::IsEmptyPlot() const {
  return (Type == Entities::EmptyOuter || Type == Entities::EmptyInner) && !HasUpgrades();
}

/// What can be cleared away is locked while it stands; all else until it is built.
bool Entity::IsLocked() const {
  const Ref<EntityDefinition> definition = Definition();
  if (!definition || !definition->startLocked) return false;
  // Something clearable with levels 0 and 1 is locked at 1 and free at 0; a building that starts
  // locked is the reverse, locked at 0 and free from 1 on.
  return definition->canDelete ? Level == 1 && MaxLevel() == 1 : Level == 0;
}

bool Entity::IsHeroResearch() const {
  const Ref<EntityDefinition> definition = Definition();
  if (!definition) return false;
  const auto category = GameDefinitions::ResearchCategories[definition->researchCategory];
  return category && category->heroResearch;
}

bool Entity::IsAllianceResearch() const { return Category() == EntityCategories::AllianceResearch; }

bool Entity::IsSameEntity(const Entity& other, bool ignoreLevel) const {
  // IDs decide only when both are real. A made-up entity has an ID of its own, so it is matched by
  // category and type, and in the city by place too.
  if (HasRealID() && other.HasRealID()) return ID == other.ID;
  const EntityCategories category = Category();
  if (category != other.Category() || Type != other.Type) return false;
  using enum EntityCategories;
  if (category == ResearchTree || category == AllianceResearch) return true;
  // In the remaining categories a made-up entity matches nothing.
  return category == City && Location == other.Location && (ignoreLevel || Level == other.Level);
}

bool Entity::IsDependencyOf(const Entity& other) const {
  // Location 0 means no tile, so it must not count as a match. Only the other's further tiles are
  // searched, not its own place.
  return Location != CityTiles{} && std::ranges::count(other.LocationDependencies, Location) > 0;
}

void Entity::JumpTo() const {
  using enum GuiPageIdentifier;
  const EntityCategories category = Category();
  if (category == EntityCategories::City) {
    // The city has to be the open page before its camera can be sent to the place; if it is open
    // already, the pages stay as they are.
    if (MenuSystem::CurrentlyOpenPage() != s_menu_city_map) {
      DialogSystem::CloseAllPages();
      MenuSystem::MoveToPage({s_menu_city_map}, {.flattenStack = true});
    }
    EntityState::Instance->FocusOnCityLocation(Location);
  }
  if (category == EntityCategories::ResearchTree || IsAllianceResearch()) {
    const auto self = std::const_pointer_cast<Entity>(shared_from_this());
    const auto page =
        IsAllianceResearch() ? s_dialog_alliance_research_detail : s_dialog_research_detail;
    DialogSystem::ShowPage({page, ResearchDetailParameters{self, Type}});
  }
}

Server::Entity Entity::ToMessage() const {
  // Only these fields and the upgrades are filled in; the others keep the defaults of the record.
  Server::Entity record{.id = ID, .type = Type, .level = Level, .location = Tiles()};
  for (const EntityUpgrade& upgrade : upgrades_) record.upgrades.push_back(upgrade.ToMessage());
  return record;
}

std::vector<CityTiles> Entity::Tiles() const {
  std::vector<CityTiles> tiles = LocationDependencies;
  if (Location != CityTiles{}) tiles.insert(tiles.begin(), Location);
  return tiles;
}
