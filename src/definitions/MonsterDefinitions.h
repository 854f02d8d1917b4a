#pragma once

#include "definitions/EntityDefinitions.h"
#include "protocol/MonsterDefinitions.h"

/// What monster cards and commander cards have in common.
struct CardDefinition {
  virtual ~CardDefinition() = default;

  /// The rarest is the highest.
  static int GetRarityIndex(Rarities rarity);

  Rarities CardRarity{};
  LabelMap Labels;
  ImageMap Images;
  StatMap Stats;
};

struct MonsterDefinition : CardDefinition {
  explicit(false) MonsterDefinition(Server::MonsterDefinition record);

  Monsters CardId{};
  MonsterTypes MonsterType{};                  // its race
  std::vector<Entities> Skills;                // by skill slot
  std::vector<std::int32_t> SkillUnlockLevel;  // by skill slot
  bool NonAuctionable = false;
  MonsterVariantTypes Variant{};
  Monsters VariantBase{};  // the monster that all its variants share

  bool IsVariant() const;
};

struct CommanderDefinition : CardDefinition {
  explicit(false) CommanderDefinition(Server::CommanderDefinition record);

  Commanders CardId{};
  Entities Skill{};
  DictionaryWithDefault<SquadGridTypes, bool> ValidSlots;
  DictionaryWithDefault<MonsterTypes, ::Affinity> Affinity;
  std::vector<Prerequisite> Prerequisites;
  bool ShowIfLocked = false;
};

/// A race or family of monsters. Its stats are the player's bonuses in percent.
struct MonsterTypeDefinition : Definition<Server::MonsterTypeDefinition> {
  explicit(false) MonsterTypeDefinition(Server::MonsterTypeDefinition record)
      : Definition(std::move(record)),
        Prerequisites(definitions::MakeAll<Prerequisite>(std::move(prerequisites))) {}

  std::vector<Prerequisite> Prerequisites;
};

struct MonsterVariantTypeDefinition : Definition<Server::MonsterVariantTypeDefinition> {
  using Definition::Definition;
  /// What a card of this variant becomes by a sacrifice of that one; itself where nothing changes.
  MonsterVariantTypes GetPromotionFromSacrifice(MonsterVariantTypes sacrifice) const;
};

struct MonsterSortTypeDefinition : Definition<Server::MonsterSortTypeDefinition> {
  using Definition::Definition;
};

struct RarityDefinition : Definition<Server::Rarity> {
  explicit(false) RarityDefinition(Server::Rarity record) : Definition(std::move(record)) {
    retryBoost = std::min(1.0f, retryBoost);
  }
};

/// What a race's troops cost: one troop, with Duration as its time in seconds.
struct TroopProductionCost {
  explicit(false) TroopProductionCost(Server::TroopProductionCost record);

  DictionaryWithDefault<Resources, std::int32_t> Costs;
  std::int32_t maxTroops = 0;  // on one card

  /// The levels of a monster's skill, which cost more for rarer monsters.
  std::vector<Ref<EntityUpgradeDefinition>> GenerateUpgradeDefinitions(Entities type,
                                                                       Rarities rarity) const;
};
