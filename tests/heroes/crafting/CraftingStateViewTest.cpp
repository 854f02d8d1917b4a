/*
 * Feeds jobs of the smith to a `CraftingStateView` and checks what it makes of them: progress,
 * main output, events at start and end, and the requests to cancel. The last two tests load the
 * dialogs as well, since cancelling asks the player first, and let time pass between question,
 * request and answer.
 */
#include "heroes/crafting/CraftingStateView.h"

#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/heroes/Equipment.h"
#include "protocol/Crafting.h"
#include "protocol/Definitions.h"
#include "ui/pages/DialogSystem.h"

namespace {

constexpr auto kHelm = Resources(201), kHelmPlans = Resources(202);

class CraftingStateViewTest : public StateTest {
 protected:
  CraftingStateViewTest() {
    server.Push(Server::UpdateGameDefinitions{
        .resources = {{.type = kHelm, .behaviour = ResourceClasses::HeroEquippable},
                      {.type = kHelmPlans, .behaviour = ResourceClasses::CraftingRecipe}},
        .craftingRecipes = {{.resourceType = kHelmPlans, .output = {kHelm}}},
        .craftingRecipeLevels = {{.level = 2, .outputChance = {0, 0, 60, 40}}}});
    view.OnStartCrafting += {kNoOwner, [this] { heard += "starts "; }};
    view.OnEndCrafting += {kNoOwner, [this] { heard += "ends "; }};
  }
  void Craft(double start, double end, int duration) {
    server.Push(Server::CraftingState{
        .currentJob = Server::ResourceAmount{.type = kHelmPlans, .amount = 1, .level = 2},
        .startDate = In(start),
        .endDate = In(end),
        .duration = duration});
  }

  // Made before the constructor's body runs, so it is there when the definitions arrive and the
  // listeners are added.
  CraftingStateView& view = SceneObject::New("forge").Add<CraftingStateView>();
};

TEST_F(CraftingStateViewTest, FollowsTheJobUntilItEnds) {
  view.SpeedupCrafting();
  view.CancelCrafting();  // nothing is being made
  EXPECT_TRUE(DialogSystem::Empty());

  Craft(10, 3610, 3600);  // the server's clock is ahead
  // 3610 seconds left of 3600 would be less than no progress, so it stays at 0.
  EXPECT_EQ(view.JobProgress, 0);
  EXPECT_EQ(view.CurrentJobMainOutput.Value()->Type, kHelm);
  EXPECT_EQ(view.CurrentJobMainOutput.Value()->Level, 3);
  Craft(0, 900, 3600);  // most of it was saved
  // Progress follows from the time left and the full duration: 1 - 900 / 3600 = 0.75, although
  // this job starts just now.
  EXPECT_NEAR(view.JobProgress, 0.75f, 1e-5f);
  EXPECT_NEAR(view.RemainingTime->TotalSeconds(), 900, 0.01);
  Skip(901);
  Frames(2, 1);
  EXPECT_FALSE(view.IsCrafting);
  EXPECT_EQ(view.JobProgress, 0);
  EXPECT_EQ(heard, "starts ends ");
}

TEST_F(CraftingStateViewTest, StopsTheJobThatThePlayerWasAskedAbout) {
  EXPECT_EQ(Load("s_gui"), "");
  world.game.Hold<Server::CancelCrafting>();
  Craft(-10, 20, 30);
  view.CancelCrafting();
  Skip(25);
  Craft(0, 60, 60);
  // The question was about a job that has ended since, so the answer must not stop the new one.
  Press("ok");
  EXPECT_FALSE(view.NetworkBusy) << "that one had ended";
  view.CancelCrafting();
  Press("ok");
  EXPECT_TRUE(view.NetworkBusy);
  world.game.Release();
  EXPECT_TRUE(Until([this] { return !view.NetworkBusy; }));
}

TEST_F(CraftingStateViewTest, WhatIsDoneBeforeItCouldBeStoppedIsNoRefusal) {
  EXPECT_EQ(Load("s_gui"), "");
  world.game.Refuse<Server::CancelCrafting>();
  for (const bool isDone : {true, false}) {
    world.game.Hold<Server::CancelCrafting>();
    Craft(-10, 20, 30);
    view.CancelCrafting();
    Press("ok");
    // The job passes its end at 20 while the request is held, so the refusal that follows is no
    // news and shows no message.
    if (isDone) Skip(25);
    world.game.Release();
    EXPECT_TRUE(Until([this] { return !view.NetworkBusy; }));
    Frames(5, 0.05);
    EXPECT_EQ(DialogSystem::Empty(), isDone);
  }
}

}  // namespace
