// What definitions work out of their records: figures that players compare with the server's.
#include <gmock/gmock.h>

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/SkillDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "engine/language/TimeSpan.h"
#include "enums/EffectTypes.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/Languages.h"
#include "enums/MonsterTypes.h"
#include "enums/MonsterVariantTypes.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Rarities.h"
#include "enums/ResearchCategories.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "protocol/Definitions.h"
#include "protocol/StringTable.h"
#include "support/GameTest.h"

namespace {

using enum GlobalSettings;
using testing::ElementsAre;
using Message = Server::UpdateGameDefinitions;

class DefinitionRulesTest : public GameTest {
 protected:
  // Settings pile up over the calls in one test, and each Push sends all gathered so far. A test
  // that needs a setting to change must clear the list first.
  void Set(GlobalSettings setting, std::string value) {
    settings.push_back({.type = setting, .value = std::move(value)});
  }
  // Settings written in the message itself are overwritten by the gathered ones.
  void Push(Message message) {
    message.globalSettings = settings;
    server.Push(message);
  }
  std::vector<Server::Settings> settings;
};

TEST_F(DefinitionRulesTest, StorageAndProductionHaveTheirBonuses) {
  Set(ResourceStorageIronBonus, "12.5");
  Set(ResourceStorageWoodBonus, "10");
  Set(CityStoneProductionBonus, "10");
  Push({.resources = {{.type = Resources::Iron, .maxAmount = 1000},
                      {.type = Resources::Wood, .maxAmount = 999},
                      {.type = Resources::Gold, .maxAmount = 1000},
                      {.type = Resources::Stone, .resourceRate = 100, .mapResourceRate = 5}}});
  // Bonuses are percentages: 1000 * 1.125 = 1125 for iron. For wood 999 * 1.1 = 1098.9 is cut to
  // 1098, not rounded. Gold has no bonus set and keeps its 1000.
  EXPECT_EQ(GameDefinitions::Resources[Resources::Iron]->MaxAmount(), 1125);
  EXPECT_EQ(GameDefinitions::Resources[Resources::Wood]->MaxAmount(), 1098);
  EXPECT_EQ(GameDefinitions::Resources[Resources::Gold]->MaxAmount(), 1000);
  // The bonus applies to the resource rate alone: 100 * 1.1 + 5 = 115. Applied to the sum of both
  // rates it would give 115.5.
  EXPECT_FLOAT_EQ(GameDefinitions::Resources[Resources::Stone]->BaseHourlyRate(), 115);
}

TEST_F(DefinitionRulesTest, AGuideSaysTextsThatCameAfterHisCommands) {
  // The command is built before its text arrives, so the text must be looked up when it is asked
  // for and not stored at construction.
  const FTUECommandDefinition command(
      Server::FTUECommandDefinition{.label = {{LabelTypes::Name, Strings::MENU_CITY}}});
  server.Push(Server::StringTable{.language = Languages::EnglishUS,
                                  .strings = {{.id = "MENU_CITY", .content = "Your stronghold"}}});
  EXPECT_EQ(command.LocalisedString(), "Your stronghold");
}

TEST_F(DefinitionRulesTest, ItemsOpenIntoTheirContents) {
  using Unboxing = ResourceEffectDefinition::Unboxing;
  // The four lists run in parallel: the entries at one position together describe one content.
  const ResourceEffectDefinition pack(Server::ResourceEffectDefinition{
      .resourceType = {Resources::Wood, Resources::Iron, Resources::Cooldown, Resources::Stone},
      .amount = {100, 100, 60, 5},
      .chance = {0.5f, 1, 1, 1},
      .baseFactor = {0.2f, 0.25f, 1, 0.5f}});
  // The amount of the Cooldown entry is also offered as a field of its own.
  EXPECT_EQ(pack.CooldownSeconds, 60);
  // The minimum leaves out wood, whose chance is below 1, and scales the rest by its base factor:
  // iron 3 * 100 * 0.25 = 75, cooldown 3 * 60 = 180, and stone 3 * 5 * 0.5 = 7.5, which becomes 8.
  // Rounding comes after the multiplication by 3, for rounding each pack first could not give 8.
  EXPECT_THAT(
      pack.Unbox(3, Unboxing::Minimum),
      ElementsAre(ResourceAmount(Resources::Iron, 75), ResourceAmount(Resources::Cooldown, 180),
                  ResourceAmount(Resources::Stone, 8)));
  // The maximum takes in the uncertain wood as well, at its full amount without the base factor.
  EXPECT_EQ(pack.Unbox(3, Unboxing::Maximum).front(), ResourceAmount(Resources::Wood, 300));
  // A normal opening is held just to the upper bound, 3 * 100, and not to exact contents.
  for (const ResourceAmount& content : pack.Unbox(3, Unboxing::Normal)) {
    EXPECT_LE(content.Amount, 300);
  }
  EXPECT_TRUE(pack.Unbox(0, Unboxing::Maximum).empty());
  // The static form gives gold back as itself, with the amount 1 and not the 5 that was passed.
  EXPECT_THAT(ResourceEffectDefinition::Unbox(Resources::Gold, 5),
              ElementsAre(ResourceAmount(Resources::Gold, 1)));
}

TEST_F(DefinitionRulesTest, CountsTheSpeedupsThatItTakes) {
  struct Case {
    int seconds, cap;
    double remaining;
    int needed;
  };
  const Resources item = Resources(77);
  auto needed = [&](const Case& c, ResourceClasses itemClass) {
    // Without this, the caps of earlier cases would be sent along with the new one.
    settings.clear();
    Set(ProductionSpeedupPercentMultiUseCap, std::to_string(c.cap));
    Push({.resources = {{.type = item, .behaviour = itemClass}},
          .resourceEffects = {
              {.type = item, .resourceType = {Resources::Duration}, .amount = {c.seconds}}}});
    return ResourceEffectDefinition::GetNumberOfSpeedupsRequired(
        item, TimeSpan::FromSeconds(c.remaining));
  };
  // Speedups of fixed length are rounded up: 301 seconds need two of 300, 300 need one and 0 need
  // none. The cap of 0 does not limit them.
  for (const Case& c : {Case{300, 0, 301, 2}, Case{300, 0, 300, 1}, Case{300, 0, 0, 0}}) {
    EXPECT_EQ(needed(c, ResourceClasses::SpeedUp), c.needed) << c.remaining;
  }
  // Each use takes 50 percent of what is left. From 10 seconds four uses leave 0.625 and five
  // leave 0.3125, so five are needed, while 1 second needs one. From 1000 seconds even ten uses
  // leave almost a second, so the cap decides, be it 10 or 1.
  for (const Case& c :
       {Case{50, 10, 10, 5}, Case{50, 10, 1000, 10}, Case{50, 1, 1000, 1}, Case{50, 10, 1, 1}}) {
    EXPECT_EQ(needed(c, ResourceClasses::ProductionSpeedUpPercent), c.needed) << c.remaining;
  }
  EXPECT_EQ(ResourceEffectDefinition::GetNumberOfSpeedupsRequired(Resources::Gold, {}), 0);
}

Server::EffectDefinition Effect(EffectTypes type, int delta) {
  return {.type = type, .delta = delta};
}

TEST_F(DefinitionRulesTest, LevelsAddUpTheirEffects) {
  using enum EffectTypes;
  // Level 3 is left out on purpose. Upgrades are found by their level and not by position, as
  // level 4 is the fourth entry here.
  const EntityDefinition castle(Server::EntityDefinition{
      .upgrades = {{.level = 0},
                   {.level = 1, .effects = {Effect(TroopCount, 5), Effect(GlobalSetting, 1)}},
                   {.level = 2, .effects = {Effect(TroopCount, 7)}},
                   {.level = 4, .effects = {Effect(TroopCount, 1)}}}});
  auto total = [&](int level) { return castle.Upgrades[level]->AccumulatedEffects(); };
  EXPECT_EQ(total(1).size(), 2u);
  // The troop counts of levels 1 and 2 become one effect, 5 + 7 = 12. The GlobalSetting effect of
  // level 1 is not carried upwards, though level 1 itself still lists it.
  ASSERT_EQ(total(2).size(), 1u);
  EXPECT_EQ(total(2)[0].delta, 12);
  // The sum needs an unbroken row of levels. With a gap just below, level 4 has its own 1 and not
  // 13.
  EXPECT_EQ(total(4)[0].delta, 1);  // level 3 is missing
  // Build is the step to level 1 and Demolish the record of level 0. An entity without a level 1
  // has a null Build, which callers must check.
  EXPECT_EQ(castle.Build()->level, 1);
  EXPECT_EQ(castle.Demolish()->level, 0);
  EXPECT_FALSE(EntityDefinition(Server::EntityDefinition{.upgrades = {{.level = 0}}}).Build());
}

TEST_F(DefinitionRulesTest, LevelsCostWhatIsAboveZero) {
  const EntityUpgradeDefinition upgrade(
      Server::EntityUpgradeDefinition{.cost = {{.type = Resources::Wood, .amount = 0},
                                               {.type = Resources::Iron, .amount = 3},
                                               {.type = Resources::Iron, .amount = 4}}});
  // The cost of zero makes no prerequisite, while both iron entries do.
  EXPECT_EQ(upgrade.Prerequisites.size(), 2u);
  auto costs = upgrade.GetResourceCosts();
  EXPECT_EQ(costs.size(), 1u);
  // Costs are keyed by resource and a later entry replaces an earlier one, so iron costs 4 and not
  // 3 + 4 = 7.
  EXPECT_EQ(costs[Resources::Iron], 4);
}

TEST_F(DefinitionRulesTest, ResearchWaitsForItsCategoryUnlessItWaitsForOtherResearch) {
  const Entities root = Entities(101), next = Entities(102);
  const Server::Prerequisite castle{.prerequisiteType = PrerequisiteTypes::EntityLevel,
                                    .entityType = Entities::Castle};
  // Makes a research entity of category 55 whose level 1 has the given prerequisites.
  auto node = [&](Entities type, std::vector<Server::Prerequisite> needs) {
    return Server::EntityDefinition{
        .type = type,
        .upgrades = {{.level = 0}, {.level = 1, .type = type, .prerequisites = needs}},
        .category = EntityCategories::ResearchTree,
        .researchCategory = ResearchCategories(55)};
  };
  const Entities building = Entities(103);
  const Message message{
      .researchCategories = {{.type = ResearchCategories(55), .prerequisites = {castle}},
                             {.type = ResearchCategories::None, .prerequisites = {castle}}},
      .entities = {
          node(root, {}),
          node(next, {{.prerequisiteType = PrerequisiteTypes::EntityLevel, .entityType = root}}),
          {.type = building, .upgrades = {{.level = 0}, {.level = 1}}}}};
  // The same message is sent twice to show that a category's prerequisites are not added a second
  // time.
  for (int time = 0; time < 2; ++time) {
    Push(message);
    // The root has no prerequisite of its own and takes over the castle from its category. The
    // next one waits for the root, which is research in that category, so it gets nothing more.
    EXPECT_THAT(GameDefinitions::Entities[root]->Upgrades[1]->Prerequisites,
                ElementsAre(Prerequisite(castle)));
    EXPECT_EQ(GameDefinitions::Entities[next]->Upgrades[1]->Prerequisites.size(), 1u);
    // A building without a research category stays free, even though the category None has a
    // prerequisite in this message.
    EXPECT_TRUE(GameDefinitions::Entities[building]->Upgrades[1]->Prerequisites.empty());
  }
}

TEST_F(DefinitionRulesTest, MapBuildingsShowTheirLevelOrTheOneBelow) {
  const Strings own = Strings(1), other = Strings(2);
  const EntityDefinition nest(Server::EntityDefinition{
      .mapBuildings = {
          {.level = 1},
          {.level = 3,
           .label = {{.type = LabelTypes(5), .id = own}},
           .squads = {
               {.level = 3, .subType = BaseSubTypes(9), .label = {{LabelTypes(5), other}}}}}}});
  // With true, the nearest level at or below the asked one is taken: 5 finds 3, and 2 finds 1.
  // With false the level must match exactly. Level 0 has nothing at or below it, so both kinds of
  // miss give null.
  EXPECT_EQ(nest.GetMapBuildingAtLevel(5, true)->level, 3);
  EXPECT_EQ(nest.GetMapBuildingAtLevel(2, true)->level, 1);
  EXPECT_FALSE(nest.GetMapBuildingAtLevel(5, false));
  EXPECT_FALSE(nest.GetMapBuildingAtLevel(0, true));

  // The squad names its sub type by the id 9, and this table turns it into the state value 4. The
  // table arrives after the nest was built, so the id cannot be resolved at construction.
  Push({.baseSubTypes = {{.uniqueId = BaseSubTypes(9), .value = 4}}});
  Ref<MapBuildingDefinition> shared = nest.GetMapBuildingAtLevel(3, false);
  // The label of the squad with the same level and state covers the building's own. State 1 has no
  // squad, so the own label stays.
  EXPECT_EQ(shared->InSubState(3, 4).Labels[LabelTypes(5)], other);
  EXPECT_EQ(shared->InSubState(3, 1).Labels[LabelTypes(5)], own);
  // InSubState must not write into the record it is called on, since other holders share it.
  EXPECT_EQ(shared->Labels[LabelTypes(5)], own);
}

TEST_F(DefinitionRulesTest, SkillsCostMoreWithEachLevelAndForRarerMonsters) {
  Set(SkillUpgradeLevels, "3");
  Set(SkillResearchCostBase, "0.5");
  Set(SkillResearchCostExponent, "2");
  Set(SkillResearchDurationBase, "2");
  Set(SkillResearchDurationExponent, "1");
  // Settings and multiplier have to arrive before the levels are generated below, because the
  // costs are worked out from them.
  Push({.rarities = {{.rarity = Rarities::Rare, .skillUpgradeMultiplier = 1.5f}}});
  const TroopProductionCost cost(
      Server::TroopProductionCost{.cost = {{.type = Resources::Duration, .amount = 10},
                                           {.type = Resources::Iron, .amount = 0},
                                           {.type = Resources::Wood, .amount = 5}}});
  auto levels = cost.GenerateUpgradeDefinitions(Entities(7), Rarities::Rare);
  // Three upgrade levels and level 0.
  ASSERT_EQ(levels.size(), 4u);
  // Each figure is amount * base * level ^ exponent * rarity multiplier. Level 2 takes 10 * 2 * 2
  // * 1.5 = 60 seconds and 5 * 0.5 * 4 * 1.5 = 15 wood. Wood at level 1 is 3.75 and at level 3 is
  // 33.75, and both are cut down.
  const int seconds[] = {0, 30, 60, 90}, wood[] = {0, 3, 15, 33};
  for (int level = 0; level < 4; ++level) {
    EXPECT_EQ(levels[level]->duration, seconds[level]);
    // Duration goes into its own field and iron at zero is dropped, which leaves wood as the one
    // prerequisite. Level 0 keeps it too, with a count of 0.
    ASSERT_EQ(levels[level]->Prerequisites.size(), 1u);
    EXPECT_EQ(levels[level]->Prerequisites[0].count, wood[level]);
  }
}

TEST_F(DefinitionRulesTest, SkillsDoMoreWithEachLevelOfTheirSlot) {
  // Gives the amounts in their stored order, or an empty list where GetEffects returns null.
  const auto amounts = [](Rarities rarity, int slot, int level) {
    std::vector<int> found;
    const auto* effects = GameDefinitions::SkillLevelEffects[rarity].GetEffects(slot, level);
    if (effects) {
      for (const EffectDefinition& one : *effects) found.push_back(one.delta);
    }
    return found;
  };
  const auto effect = [](Rarities rarity, int slot, int level, int amount) {
    return Server::SkillLevelEffectDefinition{
        .rarity = rarity, .slot = slot, .level = level, .type = Resources::Iron, .amount = amount};
  };
  using enum Rarities;
  Push({.skillLevelEffects = {effect(Rare, 0, 2, 7), effect(Rare, 1, 2, 5), effect(Rare, 0, 2, 3),
                              effect(Rare, 0, 3, 9), effect(Common, 0, 2, 1)}});
  Push({});  // says nothing about skills
  // Two entries for the same rarity, slot and level are both kept, in the order sent. The message
  // in between had no skill effects and so changed nothing.
  EXPECT_THAT(amounts(Rare, 0, 2), ElementsAre(7, 3));
  EXPECT_THAT(amounts(Rare, 1, 2), ElementsAre(5));
  EXPECT_THAT(amounts(Rare, 1, 3), ElementsAre());
  EXPECT_THAT(amounts(Uncommon, 0, 2), ElementsAre());
  // A message that does have skill effects replaces the whole table. Entries it does not repeat,
  // such as the common one, are gone.
  Push({.skillLevelEffects = {effect(Rare, 0, 2, 4)}});
  EXPECT_THAT(amounts(Rare, 0, 2), ElementsAre(4));
  EXPECT_THAT(amounts(Common, 0, 2), ElementsAre());
}

TEST_F(DefinitionRulesTest, MonstersWithoutVariantAreTheirOwnBase) {
  using enum MonsterVariantTypes;
  const MonsterDefinition monster(Server::MonsterDefinition{.uniqueId = Monsters(3)});
  EXPECT_FALSE(monster.IsVariant());
  EXPECT_EQ(monster.VariantBase, Monsters(3));
  const MonsterVariantTypeDefinition variant(
      Server::MonsterVariantTypeDefinition{.uniqueId = VariantA, .variantC = VariantB});
  // The record turns a sacrifice of VariantC into VariantB. For VariantB it names no result, so
  // the monster stays the VariantA it is.
  EXPECT_EQ(variant.GetPromotionFromSacrifice(VariantC), VariantB);
  EXPECT_EQ(variant.GetPromotionFromSacrifice(VariantB), VariantA);
}

TEST_F(DefinitionRulesTest, AmountsAreCalculatedAndSorted) {
  const ResourceAmount wood(Resources::Wood, 7, 3, 5);
  // Products are rounded down, not towards zero: 3.5 becomes 3 and -3.5 becomes -4.
  EXPECT_EQ(wood * 0.5f, ResourceAmount(Resources::Wood, 3));
  EXPECT_EQ(wood * -1 * 0.5f, ResourceAmount(Resources::Wood, -4));
  // The wire amount has 64 bits and just the low 32 are kept, so 2^32 + 1 becomes 1.
  EXPECT_EQ(ResourceAmount(Server::ResourceAmount{.amount = (1ll << 32) + 1}).Amount, 1);
  Push({.resources = {{.type = Resources::Wood, .sortOrder = 10},
                      {.type = Resources::Iron, .sortOrder = 3}}});
  // The resource's sort order decides first, so wood at 10 comes after iron at 3 whatever the
  // amounts. Next comes the third constructor argument, which puts 9 wood with a 1 before 1 wood
  // with a 2. The amount decides last.
  auto compare = &ResourceAmount::Compare;
  EXPECT_GT(compare(wood, {Resources::Wood, 9}), 0);
  EXPECT_GT(compare({Resources::Wood, 1}, {Resources::Iron, 9}), 0);
  EXPECT_LT(compare({Resources::Wood, 9, 1}, {Resources::Wood, 1, 2}), 0);
  EXPECT_LT(compare({Resources::Wood, 1}, {Resources::Wood, 2}), 0);
}

}  // namespace
