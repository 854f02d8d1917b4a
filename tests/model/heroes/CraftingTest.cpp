// Recipes, their materials, and how likely each outcome is.
#include <numeric>

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "enums/EquipmentSlots.h"
#include "enums/GlobalSettings.h"
#include "enums/HeroStates.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/heroes/CraftingChances.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/heroes/CraftingState.h"
#include "model/heroes/Equipment.h"
#include "model/heroes/EquipmentState.h"
#include "model/heroes/HeroInfo.h"
#include "protocol/Crafting.h"
#include "protocol/Definitions.h"
#include "protocol/Equipment.h"
#include "protocol/Heroes.h"
#include "protocol/Resources.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// These ids are plain numbers given a meaning by the definitions that the fixture pushes.
constexpr auto kHelm = Resources(201), kHelmPlans = Resources(202), kIron = Resources(203),
               kSilk = Resources(204), kOddPlans = Resources(205);

// Works on a small set of definitions and an empty stock, so that a test owns exactly what it
// hands out through Set(). The helm plans turn iron, silk and iron into a helm. The odd plans
// yield a material instead of equipment, which makes them the counterexample in the lookups.
class CraftingTest : public StateTest {
 protected:
  CraftingTest() {
    using enum ResourceClasses;
    // Level 1 of a recipe takes materials of levels 1 to 3, level 2 those of 3 to 5. Iron fills
    // two slots of the helm recipe, so one piece of it is not enough.
    server.Push(Server::UpdateGameDefinitions{
        .globalSettings = {{.type = GlobalSettings::CraftingSpeedBonus, .value = "25"}},
        .resources = {{.type = kHelm, .behaviour = HeroEquippable},
                      {.type = kHelmPlans, .behaviour = CraftingRecipe, .hasLevels = true},
                      {.type = kOddPlans, .behaviour = CraftingRecipe, .hasLevels = true},
                      {.type = kIron, .behaviour = CraftingMaterial, .hasLevels = true},
                      {.type = kSilk, .behaviour = CraftingMaterial, .hasLevels = true}},
        .craftingRecipes = {{.resourceType = kOddPlans, .output = {kIron}},
                            {.resourceType = kHelmPlans,
                             .output = {kHelm},
                             .duration = 100,
                             .material = {kIron, kSilk, kIron}}},
        .craftingRecipeLevels = {{.level = 1, .materialMin = 1, .materialMax = 3},
                                 {.level = 2, .materialMin = 3, .materialMax = 5}},
        .heroEquipment = {{.type = kHelm, .slot = EquipmentSlots::Head}}});
    // With resetMissing and no resources listed, the push clears what the login put in stock.
    server.Push(Server::UpdatePlayerResources{.resetMissing = true});
  }
  // The position in levels gives the level, counted from 1: {0, 1} means none of level 1 and one
  // of level 2. The total amount is their sum.
  void Set(Resources type, const std::vector<int>& levels) {
    const int amount = std::accumulate(levels.begin(), levels.end(), 0);
    server.Push(Server::UpdatePlayerResources{
        .resources = {{.type = type, .amount = amount, .lastUpdate = In(0), .levels = levels}}});
  }
  // The true asks for a recipe whose materials are in stock as well, not just for an owned recipe.
  static bool CanCraftForHead() {
    return CraftingRecipes::PlayerOwnsRecipesForEquipmentSlot(EquipmentSlots::Head, true);
  }
};

TEST_F(CraftingTest, EachSlotTakesAMaterialOfItsOwn) {
  Set(kIron, {0, 1});
  std::vector<ResourceAmount> missing;
  EXPECT_FALSE(CraftingRecipes::PlayerHasRequiredMaterials(kHelmPlans, 1, &missing));
  // The single iron of level 2 fills the first slot. That leaves the silk and the second iron,
  // listed in slot order and at level 1, the lowest this recipe level takes.
  EXPECT_THAT(missing, ElementsAre(ResourceAmount(kSilk, 1, 1), ResourceAmount(kIron, 1, 1)));
  Set(kSilk, {1});
  // Silk is there now, but the one iron cannot serve two slots.
  EXPECT_FALSE(CraftingRecipes::PlayerHasRequiredMaterials(kHelmPlans, 1));
  // Two irons of different levels may fill the two slots, as both levels lie within 1 to 3.
  Set(kIron, {1, 1});
  EXPECT_TRUE(CraftingRecipes::PlayerHasRequiredMaterials(kHelmPlans, 1));
  missing.clear();
  EXPECT_FALSE(CraftingRecipes::PlayerHasRequiredMaterials(kHelmPlans, 2, &missing));
  // Level 2 asks for materials of level 3 or more, while the stock holds levels 1 and 2.
  EXPECT_EQ(missing.size(), 3u);  // all too poor
  missing.clear();
  // A level without a definition gives false and yet lists nothing, so an empty list does not mean
  // that the materials are there.
  EXPECT_FALSE(CraftingRecipes::PlayerHasRequiredMaterials(kHelmPlans, 9, &missing));
  EXPECT_THAT(missing, IsEmpty());
  // The helm is a product and not a recipe, so it has no materials.
  EXPECT_THAT(CraftingRecipes::GetRequiredMaterials(kHelm, 1), IsEmpty());
}

TEST_F(CraftingTest, RecipesAndEquipmentLeadToEachOther) {
  EXPECT_EQ(CraftingRecipes::GetEquipmentRecipe(kHelm)->type, kHelmPlans);
  // Iron does come out of the odd plans, but it is not equipment, so no equipment recipe is found
  // for it.
  EXPECT_FALSE(CraftingRecipes::GetEquipmentRecipe(kIron));
  EXPECT_EQ(CraftingRecipes::GetOutputItemEquipment(kHelmPlans)->slot, EquipmentSlots::Head);
  EXPECT_FALSE(CraftingRecipes::GetOutputItemEquipment(kOddPlans));
  EXPECT_FALSE(CraftingRecipes::GetOutputItemResource(kHelm));
  // The speed bonus of 25 percent takes 25 off the 100 seconds.
  EXPECT_EQ(CraftingRecipes::Duration(*GameDefinitions::CraftingRecipes[kHelmPlans]),
            TimeSpan::FromSeconds(75));

  Set(kOddPlans, {1});
  Set(kHelmPlans, {0, 1});
  // The helm plans of level 2 are enough here, as materials do not count without the last
  // argument. The odd plans add nothing, since iron belongs to no slot.
  EXPECT_TRUE(CraftingRecipes::PlayerOwnsRecipesForEquipmentSlot(EquipmentSlots::Head, false));
  EXPECT_FALSE(CraftingRecipes::PlayerOwnsRecipesForEquipmentSlot(EquipmentSlots::Feet, false));
  Set(kIron, {5});
  Set(kSilk, {5});
  EXPECT_FALSE(CanCraftForHead());  // these materials are for the first level
  // Adding plans of level 1 makes the difference: they accept the level 1 iron and silk already in
  // stock, and five of each cover the three slots.
  Set(kHelmPlans, {1, 1});
  EXPECT_TRUE(CanCraftForHead());
}

TEST_F(CraftingTest, TheForgeWorksUntilItsJobEnds) {
  const Ref<CraftingState> forge = Me().CraftingState;
  EXPECT_FALSE(forge->IsRunning());
  server.Push(Server::CraftingState{
      .currentJob = Server::ResourceAmount{.type = kHelmPlans, .amount = 1, .level = 2},
      .startDate = In(0),
      .endDate = In(60),
      .duration = 60});
  EXPECT_TRUE(forge->IsRunning());
  EXPECT_TRUE(Me().IsCrafting);
  // No message ends the job. IsRunning() turns false once the clock has passed the end date, 60
  // seconds after the start.
  Skip(61);
  EXPECT_FALSE(forge->IsRunning());
  // A message without a job must not wipe the last one, so CurrentJob still names the plans of
  // level 2.
  server.Push(Server::CraftingState{.endDate = In(5)});
  EXPECT_EQ(forge->CurrentJob, ResourceAmount(kHelmPlans, 1, 2));
}

// Checks the calculation alone, with choices built by hand and neither stock nor server involved.
// Entry 0 of percents and expected stands for level 1. Materials add to the percentages of their
// level, the sum is scaled back to 1, and a catalyst then shifts the shares between levels.
TEST_F(CraftingTest, ChancesFollowWhatIsPutIn) {
  using enum GlobalSettings;
  // A material adds 10 points. For {2, 3, 3, 5} the base 50, 30, 20 becomes 60, 50, 30, where the
  // level 5 piece counts for level 4. Divided by the total of 140 this gives 0.428571, 0.357143
  // and 0.214286. A material of level 1, below the range, adds nothing.
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = CraftingOutputLevelGainPerMaterial, .value = "10"},
                         {.type = CraftingOutputCatalystChanceModifierLow, .value = "-5"},
                         {.type = CraftingOutputCatalystChanceModifierMed, .value = "5"},
                         {.type = CraftingOutputCatalystChanceModifierHigh, .value = "10"}}});
  struct Case {
    const char* what;
    std::vector<float> percents;
    int min, max;
    std::vector<int> materials;
    int catalyst;
    std::vector<float> expected;
  };
  const std::vector<float> usual = {0, 50, 30, 20, 0};
  // With those materials a catalyst of level 3 takes 0.05 from level 2 and gives 0.05 to level 3.
  // One of level 9 without materials turns 50, 30, 20 into 45, 35, 30, divided by 110. A share
  // cannot fall below zero: 2 less 5 counts as 0, which leaves 54 and 49 of 103. When no level has
  // a chance, the result stays at zero.
  for (const Case& c : {
           Case{"nothing yet", usual, 2, 4, {}, 0, {0, 0.5f, 0.3f, 0.2f, 0}},
           Case{"better materials than count",
                usual,
                2,
                4,
                {2, 3, 3, 5},
                0,
                {0, 0.428571f, 0.357143f, 0.214286f, 0}},
           Case{
               "a catalyst", usual, 2, 4, {2, 3, 3, 5}, 3, {0, 0.378571f, 0.407143f, 0.214286f, 0}},
           Case{
               "one below all levels", usual, 2, 4, {}, 1, {0, 0.523810f, 0.285714f, 0.190476f, 0}},
           Case{
               "one above all levels", usual, 2, 4, {}, 9, {0, 0.409091f, 0.318182f, 0.272727f, 0}},
           Case{"materials of no level that comes out",
                usual,
                2,
                4,
                {1},
                0,
                {0, 0.5f, 0.3f, 0.2f, 0}},
           Case{"thirds", {100, 100, 100}, 1, 3, {}, 0, {0.333333f, 0.343333f, 0.333333f}},
           Case{"two levels", {50, 50}, 1, 3, {}, 3, {0.478261f, 0.521739f}},
           Case{"never less than nothing", {2, 49, 49}, 1, 3, {}, 2, {0, 0.524272f, 0.475728f}},
           Case{"no chance of anything", {0, 0}, 1, 3, {1}, 2, {0, 0}},
           Case{"levels far apart", {50, 50}, 1, 9, {}, 9, {0.5f, 0.5f}},
       }) {
    const CraftingChoice choice{
        .recipeLevel = New<CraftingRecipeLevelDefinition>(Server::CraftingRecipeLevelDefinition{
            .level = 1, .materialMin = c.min, .materialMax = c.max, .outputChance = c.percents}),
        .materialLevels = c.materials,
        .catalystLevel = c.catalyst};
    // The expected values are rounded to six decimals, hence the tolerance.
    EXPECT_THAT(CalculateCraftingChances(choice),
                testing::Pointwise(testing::FloatNear(1e-5f), c.expected))
        << c.what;
  }
  // Without a recipe level there are no outcomes to list, so the result is empty and not a row of
  // zeros.
  EXPECT_THAT(CalculateCraftingChances({}), IsEmpty());
}

TEST_F(CraftingTest, RecipeLevelsTellWhatMayComeOut) {
  using Level = CraftingRecipeLevelDefinition;
  // Level 1 has a negative chance and level 5 has none, so the range runs from 2 to 4. The 150
  // percent of level 3 is capped at 1, and levels outside the table, such as 0 and 6, have no
  // chance.
  const Level level(Server::CraftingRecipeLevelDefinition{.outputChance = {-20, 20, 150, 30, 0}});
  EXPECT_EQ(level.GetDefinedOutputLevelRange(), (Level::LevelRange{2, 4}));
  EXPECT_EQ(level.GetChanceOfLevelOutput(3), 1);
  EXPECT_EQ(level.GetChanceOfLevelOutput(0) + level.GetChanceOfLevelOutput(6), 0);
  const Level none(Server::CraftingRecipeLevelDefinition{.outputChance = {0, 0}});
  EXPECT_EQ(none.GetDefinedOutputLevelRange(), Level::LevelRange());
}

/// In the local world as players find it.
class ForgeTest : public StateTest {
 protected:
  // Resource ids in the local world are checksums of their names, so the tests can use readable
  // names.
  static Resources Named(const std::string& name) { return Resources(CRCUtils::GenerateInt(name)); }
  static int Stock(const std::string& name, int level) {
    return Me().GetResourceCurrentAmount(Named(name), level);
  }
  static std::vector<Ref<Equipment>> Gloves() {
    return EquipmentState::Instance->GetEquipmentByResourceType(Named("LeatherHands"));
  }
  // Waits for the answer, so the lines after a call see its outcome. Zero means accepted. Without
  // an answer the expectation fails and -1 is returned, which no caller can mistake for success.
  int Send(Packet request) {
    std::optional<int> answer;
    GameServer4X::Send(std::move(request), {kNoOwner, [&](int, int status) { answer = status; }});
    EXPECT_TRUE(Until([&] { return answer.has_value(); }));
    return answer.value_or(-1);
  }

  // Two leathers of different levels serve the two leather slots, so a start takes one piece of
  // level 1 from the stock.
  const Server::StartCrafting makeGloves{
      .recipe = Server::ResourceAmount{.type = Named("PlansLeatherHands"), .amount = 1, .level = 1},
      .materials = {{.type = Named("BogLeather"), .amount = 1, .level = 1},
                    {.type = Named("BogLeather"), .amount = 1, .level = 2},
                    {.type = Named("MothSilk"), .amount = 1, .level = 1}}};
};

TEST_F(ForgeTest, MakesAPieceAndUsesUpWhatItIsMadeOf) {
  const std::size_t before = Gloves().size();
  const int leather = Stock("BogLeather", 1);
  EXPECT_EQ(Send(makeGloves), 0);
  EXPECT_TRUE(Me().CraftingState->IsRunning());
  EXPECT_EQ(Stock("BogLeather", 1), leather - 1);
  EXPECT_NE(Send(makeGloves), 0);  // one at a time
  EXPECT_EQ(Gloves().size(), before);
  // Cancelling gives the leather back, and the stock is again what it was before the start.
  EXPECT_EQ(Send(Server::CancelCrafting()), 0);
  EXPECT_FALSE(Me().CraftingState->IsRunning());
  EXPECT_EQ(Stock("BogLeather", 1), leather);

  Server::StartCrafting atOnce = makeGloves;
  atOnce.instant = true;
  EXPECT_EQ(Send(atOnce), 0);
  // The new piece may arrive after the answer to the request, so the test waits for it.
  EXPECT_TRUE(Until([&] { return Gloves().size() == before + 1; }));
  EXPECT_TRUE(Gloves().back()->IsNew);
  EXPECT_NE(Send(makeGloves), 0);  // the plans are gone
}

TEST_F(ForgeTest, WearsFusesAndTakesApart) {
  EquipmentState& state = *EquipmentState::Instance;
  EXPECT_TRUE(state.IsEquipped("helm"));
  state.RequestEquip(state.HeroEquipment["gloves"]);
  EXPECT_TRUE(Until([&] { return state.IsEquipped("gloves"); }));
  const int leather = Stock("BogLeather", 1);
  // The true asks for materials in return, which shows below as two leathers of level 1.
  state.RequestDestroy(state.HeroEquipment["gloves"], true);
  EXPECT_TRUE(Until([&] { return !state.HeroEquipment["gloves"]; }));
  EXPECT_FALSE(state.IsEquipped("gloves"));
  EXPECT_EQ(Stock("BogLeather", 1), leather + 2);
  EXPECT_EQ(Send(Server::CraftingFuseMaterialsRequest{
                .type = Named("BogLeather"), .level = 3, .amount = 1}),
            0);
  // This is an absolute number, so it also depends on how much level 3 leather the local world
  // starts with.
  EXPECT_EQ(Stock("BogLeather", 3), 3);
}

TEST_F(ForgeTest, HoldsTheHeroesOfSubjectsOnly) {
  auto state = [](const std::string& id) {
    return PlayerState::GetPlayer(id, false)->HeroInfo->HeroState;
  };
  // Player 2 is refused and player 7 accepted, as the server and not the client decides who may be
  // captured.
  EXPECT_NE(Send(Server::RequestCaptureHero{.playerId = "2"}), 0);
  EXPECT_EQ(Send(Server::RequestCaptureHero{.playerId = "7"}), 0);
  EXPECT_EQ(state("7"), HeroStates::Captured);
  // Player 8 was a captive from the start, and a new captive is added at the end.
  EXPECT_THAT(Me().HeroInfo->Captives, ElementsAre("8", "7"));
  EXPECT_EQ(Send(Server::RequestSacrificeHero{.playerId = "8"}), 0);
  EXPECT_EQ(Send(Server::RequestReleaseHero{.playerId = "7"}), 0);
  EXPECT_EQ(state("8"), HeroStates::Sacrificed);
  EXPECT_EQ(state("7"), HeroStates::Free);
  EXPECT_THAT(Me().HeroInfo->Captives, IsEmpty());
}

}  // namespace
