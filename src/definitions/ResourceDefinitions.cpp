/*
 * Answers questions about resources, such as storage limits, production rates and sort order, and
 * works out what items contain when opened. The figures combine a definition's own fields with
 * global settings, looked up through GameDefinitions at each call. An effect record's parallel
 * lists become Lines once, in the constructor. CalculateUnboxFactor then scales a line for a mode,
 * Unbox collects the scaled lines, and the static helpers build on that for possible loot,
 * durations and speedup counts.
 */
#include "definitions/ResourceDefinitions.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "engine/language/Numbers.h"
#include "engine/language/Random.h"
#include "engine/language/TimeSpan.h"
#include "enums/GlobalSettings.h"
#include "enums/LootCategories.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"

namespace {

struct Bonuses {
  GlobalSettings storage, production;
};

// Three resources have such bonuses; others get nullopt, which the callers treat as a bonus of 0.
std::optional<Bonuses> BonusesOf(Resources type) {
  using enum GlobalSettings;
  switch (type) {
    case Resources::Wood:
      return Bonuses{ResourceStorageWoodBonus, CityWoodProductionBonus};
    case Resources::Stone:
      return Bonuses{ResourceStorageStoneBonus, CityStoneProductionBonus};
    case Resources::Iron:
      return Bonuses{ResourceStorageIronBonus, CityIronProductionBonus};
    default:
      return std::nullopt;
  }
}

int SortOrder(Resources type) {
  Ref<ResourceDefinition> definition = GameDefinitions::Resources[type];
  return definition ? definition->sortOrder : 0;
}

template <class T>
T At(const std::vector<T>& list, std::size_t index, T otherwise) {
  return index < list.size() ? list[index] : otherwise;
}

/// Each item cuts a share of what is left.
int SpeedupsByPercent(float percent, float seconds) {
  int cap =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::ProductionSpeedupPercentMultiUseCap);
  int items = 1;
  // Starts with one item and adds one per cut while more than a second remains: 50 percent on 4
  // seconds goes 4, 2, 1 and gives 3. The cap also ends the loop when percent is 0 and nothing
  // shrinks.
  while (items < cap && seconds > 1) {
    ++items;
    seconds *= 1 - percent / 100;
  }
  return items;
}

}  // namespace

int ResourceDefinition::MaxAmount() const {
  std::optional<Bonuses> bonuses = BonusesOf(type);
  float bonus = bonuses ? GameDefinitions::GlobalSettingAsFloat(bonuses->storage) : 0;
  // The bonus is in percent: 1000 with a bonus of 25 gives 1250.
  return ToInt(float(maxAmount) * (bonus * 0.01f + 1));
}

float ResourceDefinition::GetCityProductionBonusPercentage(Resources type) {
  std::optional<Bonuses> bonuses = BonusesOf(type);
  return bonuses ? GameDefinitions::GlobalSettingAsFloat(bonuses->production) : 0;
}

float ResourceDefinition::BaseHourlyRate() const {
  // The bonus raises resourceRate but not mapResourceRate: 20 percent on 100, plus 50, gives 170.
  return (GetCityProductionBonusPercentage(type) / 100 + 1) * float(resourceRate) +
         float(mapResourceRate);
}

bool ResourceDefinition::IsDrawTicket() const {
  return category == LootCategories::DrawTickets || category == LootCategories::PremiumDrawTickets;
}

ResourceClasses ResourceDefinition::ClassOf(Resources type) {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[type];
  return definition ? definition->behaviour : ResourceClasses();
}

int ResourceDefinition::Compare(Resources a, Resources b) { return SortOrder(a) - SortOrder(b); }

ResourceEffectDefinition::ResourceEffectDefinition(Server::ResourceEffectDefinition record) {
  for (std::size_t i = 0; i < record.resourceType.size(); ++i) {
    // Where a list is shorter than resourceType, the amount becomes 0, and chance and base factor
    // become 1, meaning a certain and full yield.
    Lines.push_back({record.resourceType[i], At(record.amount, i, 0), At(record.chance, i, 1.0f),
                     At(record.baseFactor, i, 1.0f)});
    if (Lines.back().Resource == Resources::Cooldown) CooldownSeconds += Lines.back().Amount;
  }
}

float ResourceEffectDefinition::CalculateUnboxFactor(int count, const ResourceAmountChance& line,
                                                     Unboxing mode) {
  if (count < 1) return 0;
  // The minimum counts certain lines alone, at their base factor; the maximum takes any possible
  // line at full factor.
  if (mode == Unboxing::Minimum) return line.Chance >= 1 ? float(count) * line.BaseFactor : 0;
  if (mode == Unboxing::Maximum) return line.Chance > 0 ? float(count) : 0;
  float factor = 0;
  for (int i = 0; i < count; ++i) {
    // The second test keeps a certain line from failing should the random value reach 1.
    if (Random::Value() >= line.Chance && line.Chance != 1) continue;
    // A base factor of 0.5 and a random value of 0.4 add 0.5 + 0.4 * 0.5 = 0.7.
    factor += line.BaseFactor + Random::Value() * (1 - line.BaseFactor);
  }
  return factor;
}

std::vector<ResourceAmount> ResourceEffectDefinition::Unbox(int count, Unboxing mode) const {
  std::vector<ResourceAmount> contents;
  for (const ResourceAmountChance& line : Lines) {
    float factor = CalculateUnboxFactor(count, line, mode);
    if (factor > 0) contents.emplace_back(line.Resource, RoundToInt(factor * float(line.Amount)));
  }
  return contents;
}

std::vector<ResourceAmount> ResourceEffectDefinition::Unbox(Resources item, int count) {
  std::vector<ResourceAmount> contents;
  if (auto effect = GameDefinitions::ResourceEffects[item]) {
    contents = effect->Unbox(count, Unboxing::Minimum);
  }
  // TimeOf and GetNumberOfSpeedupsRequired call front() on the result, so it must not be empty; an
  // item without contents stands for itself.
  if (contents.empty()) contents.emplace_back(item, 1);
  return contents;
}

std::vector<ResourceAmount> ResourceEffectDefinition::PossibleLoot(Resources item) {
  const ResourceClasses kind = ResourceDefinition::ClassOf(item);
  const auto effect = GameDefinitions::ResourceEffects[item];
  const bool isOpened = kind == ResourceClasses::Pack || kind == ResourceClasses::LootPack;
  return effect && isOpened ? effect->Unbox(1, Unboxing::Maximum) : std::vector<ResourceAmount>();
}

TimeSpan ResourceEffectDefinition::TimeOf(Resources item, int count) {
  const ResourceAmount content = Unbox(item, count).front();
  return TimeSpan::FromSeconds(content.Type == Resources::Duration ? content.Amount : 0);
}

int ResourceEffectDefinition::GetNumberOfSpeedupsRequired(Resources item, TimeSpan remaining) {
  const ResourceAmount content = Unbox(item, 1).front();
  // Also keeps a zero amount out of the division below.
  if (content.Type != Resources::Duration || content.Amount <= 0) return 0;
  float seconds = float(remaining.TotalSeconds());
  Ref<ResourceDefinition> definition = GameDefinitions::Resources[item];
  if (definition && definition->behaviour == ResourceClasses::ProductionSpeedUpPercent) {
    return SpeedupsByPercent(float(content.Amount), seconds);
  }
  // Rounds up, so 100 seconds with items of 30 seconds need 4.
  return ToInt(std::ceil(seconds / float(content.Amount)));
}
