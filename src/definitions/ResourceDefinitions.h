#pragma once

#include "definitions/EffectDefinitions.h"
#include "protocol/ResourceDefinitions.h"

class TimeSpan;

/// A resource or item. What depends on the player's alliance is worked out in the model.
struct ResourceDefinition : Definition<Server::ResourceDefinition> {
  explicit(false) ResourceDefinition(Server::ResourceDefinition record)
      : Definition(std::move(record)),
        Buffs(definitions::MakeAll<EffectDefinition>(std::move(buffs))) {}

  std::vector<EffectDefinition> Buffs;

  /// How much the player can store, with the bonus for it.
  int MaxAmount() const;
  /// What the city and the map produce in an hour, without the alliance's part.
  float BaseHourlyRate() const;
  static float GetCityProductionBonusPercentage(Resources type);
  /// It pays for cards that are drawn.
  bool IsDrawTicket() const;

  /// 0 for what is not defined.
  static ResourceClasses ClassOf(Resources type);
  /// The places of two resources in lists: negative when the first comes first.
  static int Compare(Resources a, Resources b);
};

struct ResourceClassDefinition : Definition<Server::ResourceClassDefinition> {
  using Definition::Definition;
};
struct ResourceSpeedupDefinition : Definition<Server::ResourceSpeedupDefinition> {
  using Definition::Definition;
};

/// What is in an item: what a pack opens into, how much time a speed-up saves.
class ResourceEffectDefinition {
 public:
  enum class Unboxing {
    Normal,   // as chance has it
    Minimum,  // what is certain, in the least amounts
    Maximum   // all that is possible
  };
  struct ResourceAmountChance {
    Resources Resource{};
    std::int32_t Amount = 0;
    float Chance = 1;
    float BaseFactor = 1;  // the least share of the amount
  };

  explicit(false) ResourceEffectDefinition(Server::ResourceEffectDefinition record);

  std::vector<ResourceAmountChance> Lines;
  std::int32_t CooldownSeconds = 0;

  std::vector<ResourceAmount> Unbox(int count, Unboxing mode) const;
  /// The certain contents of so many items; the item itself, once, where there are none.
  static std::vector<ResourceAmount> Unbox(Resources item, int count);
  /// All that a pack or a chest may hold; nothing for other items.
  static std::vector<ResourceAmount> PossibleLoot(Resources item);
  /// How long so many items work; zero for those that don't hold time.
  static TimeSpan TimeOf(Resources item, int count = 1);
  /// How many full amounts of a line so many items give.
  static float CalculateUnboxFactor(int count, const ResourceAmountChance& line, Unboxing mode);
  /// How many of a speed-up it takes to end what remains; 0 for what is no speed-up.
  static int GetNumberOfSpeedupsRequired(Resources item, TimeSpan remaining);
};
