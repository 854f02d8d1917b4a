#pragma once

#include "definitions/EffectDefinitions.h"
#include "engine/language/TimeSpan.h"
#include "protocol/HeroDefinitions.h"

struct HeroLevelDefinition : Definition<Server::HeroLevelDefinition> {
  explicit(false) HeroLevelDefinition(Server::HeroLevelDefinition record)
      : Definition(std::move(record)),
        Effects(definitions::MakeAll<EffectDefinition>(std::move(effects))) {}
  std::vector<EffectDefinition> Effects;
};
struct HeroStateDefinition : Definition<Server::HeroStateDefinition> {
  using Definition::Definition;
};

/// A portrait, with asset ids for each state of the hero.
struct HeroAvatarDefinition : Definition<Server::HeroAvatarDefinition> {
  explicit(false) HeroAvatarDefinition(Server::HeroAvatarDefinition record);
  using Assets = DictionaryWithDefault<HeroStates, std::int32_t>;
  Assets Avatars, AvatarThumbs, AvatarBackgrounds;
};

struct HeroEquipmentDefinition : Definition<Server::HeroEquipmentDefinition> {
  explicit(false) HeroEquipmentDefinition(Server::HeroEquipmentDefinition record)
      : Definition(std::move(record)), DismantleResources(PairAmounts(dismantleResource, amount)) {}
  std::vector<ResourceAmount> DismantleResources;
};
struct EquipmentSlotDefinition : Definition<Server::EquipmentSlotDefinition> {
  using Definition::Definition;
};

struct CraftingRecipeDefinition : Definition<Server::CraftingRecipeDefinition> {
  explicit(false) CraftingRecipeDefinition(Server::CraftingRecipeDefinition record)
      : Definition(std::move(record)), Outputs(PairAmounts(output, amount)) {}
  std::vector<ResourceAmount> Outputs;  // the first is what it is for
  TimeSpan BaseDuration() const { return TimeSpan::FromSeconds(duration); }
};
struct CraftingRecipeLevelDefinition : Definition<Server::CraftingRecipeLevelDefinition> {
  explicit(false) CraftingRecipeLevelDefinition(Server::CraftingRecipeLevelDefinition record);
  std::vector<float> outputChances;  // 0 to 1, by the level of what is made, from 1

  /// The lowest and highest level that may come out; both 0 where none may.
  struct LevelRange {
    int lowest = 0, highest = 0;
    bool operator==(const LevelRange&) const = default;
  };
  LevelRange GetDefinedOutputLevelRange() const;
  /// 0 for a level that can't come out.
  float GetChanceOfLevelOutput(int level) const;
};
