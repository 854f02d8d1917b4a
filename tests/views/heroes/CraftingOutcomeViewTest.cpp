/*
 * Shows one crafting choice after another and checks the chances and the skip cost that the view
 * derives from the recipe and the materials. A choice that is only tried is compared with the last
 * confirmed one, so the order of the calls to Show matters.
 */
#include "views/heroes/CraftingOutcomeView.h"

#include "definitions/HeroDefinitions.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "model/heroes/CraftingChances.h"
#include "protocol/Definitions.h"
#include "support/GameTest.h"

namespace {

TEST_F(GameTest, ACraftsOutcomeTellsWhatThePickedMaterialChanges) {
  using enum CraftingOutcomeView::Quality;
  using enum GlobalSettings;
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = CraftingOutputLevelGainPerMaterial, .value = "10"},
                         {.type = CraftingSpeedBonus, .value = "50"}},
      .resources = {
          {.type = Resources::Duration, .premiumCostMultiplier = 0.1f, .premiumCostExponent = 1}}});
  auto& view = SceneObject::New("outcome").Add<CraftingOutcomeView>();
  CraftingChoice choice{
      .recipe = New<CraftingRecipeDefinition>(Server::CraftingRecipeDefinition{.duration = 100}),
      .recipeLevel = New<CraftingRecipeLevelDefinition>(Server::CraftingRecipeLevelDefinition{
          .materialMin = 2, .materialMax = 4, .outputChance = {0, 50, 30, 20}})};
  view.Show(choice, false);
  EXPECT_FLOAT_EQ(view.ChanceOfValidOutputLevels[Worst], 0.5f);
  // Duration 100 less the bonus of 50 percent is 50, and 50 times 0.1 makes 5 gold.
  EXPECT_EQ(view.SelectedSkipCost.Value(), ResourceAmount::Gold(5));

  choice.materialLevels = {4};
  view.Show(choice, true);
  // The material adds 10 to the best outcome and so to the sum: 30 of 110 is 0.2727, up from 0.2.
  // The worst falls from 0.5 to 50 of 110.
  EXPECT_NEAR(view.ChanceOfValidOutputLevels[Best], 0.272727f, 1e-5f);
  EXPECT_NEAR(view.OutcomeChanceDeltas[Best], 0.072727f, 1e-5f);
  EXPECT_NEAR(view.OutcomeChanceDeltas[Worst], -0.045454f, 1e-5f);
  EXPECT_FLOAT_EQ(view.ConfirmedChanceOfValidOutputLevels[Best], 0.2f);
  // Once confirmed, the choice is its own base, and no difference is left.
  view.Show(choice, false);
  EXPECT_EQ(view.OutcomeChanceDeltas[Best], 0);

  view.Show({}, false);  // the recipe is taken out
  EXPECT_NEAR(view.ChanceOfValidOutputLevels[Best], 0.272727f, 1e-5f);
  EXPECT_EQ(view.SelectedSkipCost.Value(), ResourceAmount::Gold(0));
}

}  // namespace
