/*
 * Takes the crafting page through its states with one plan and one material that the tests define
 * themselves. Pushes from the server set what the player owns, `SetCurrentObject` picks a plan,
 * material or catalyst, and `FinaliseChoice` or `GoBack` keeps or drops the pick. `StartCrafting`
 * then sends the order, and the later tests hold, refuse or lose its answer to see which state and
 * which page remain.
 */
#include "heroes/crafting/CraftingPage.h"

#include <numeric>

#include "engine/world/Screen.h"
#include "enums/EquipmentSlots.h"
#include "enums/FlagTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/heroes/CraftingPageParameters.h"
#include "protocol/Crafting.h"
#include "protocol/Definitions.h"
#include "protocol/Equipment.h"
#include "protocol/Resources.h"
#include "support/ComeBackSoon.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

namespace {

constexpr auto One = CraftingMaterialSlot::One, Two = CraftingMaterialSlot::Two;
using enum GuiPageIdentifier;
using State = CraftingPageState;

constexpr auto kHelm = Resources(201), kPlans = Resources(202), kIron = Resources(203);

/// A plan whose materials may be of the levels 2 to 4.
class CraftingPageTest : public StateTest {
 protected:
  CraftingPageTest() {
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
    const Server::Flag isListed{.type = FlagTypes::ShowInInventory, .value = true};
    using enum ResourceClasses;
    // The plan lists the same material twice, which gives two slots that compete for one stock.
    // The kind that it makes serves as catalyst too.
    server.Push(Server::UpdateGameDefinitions{
        .resources =
            {{.type = kHelm, .behaviour = HeroEquippable, .flag = {isListed}},
             {.type = kPlans, .behaviour = CraftingRecipe, .flag = {isListed}, .hasLevels = true},
             {.type = kIron, .behaviour = CraftingMaterial, .flag = {isListed}, .hasLevels = true}},
        .craftingRecipes = {{.resourceType = kPlans,
                             .output = {kHelm},
                             .duration = 100,
                             .material = {kIron, kIron}}},
        .craftingRecipeLevels =
            {{.level = 1, .materialMin = 2, .materialMax = 4, .outputChance = {0, 50, 30, 20}}},
        .heroEquipment = {{.type = kHelm, .slot = EquipmentSlots::Head}}});
    server.Push(Server::UpdatePlayerResources{.resetMissing = true});
    Give(kPlans, {2});
  }
  // Place i of `levels` is the number owned of level i + 1, and the total is their sum: {9, 0, 1}
  // is nine of level 1 and one of level 3, ten in all. Each call replaces the counts that the last
  // one gave for that kind.
  void Give(Resources type, const std::vector<int>& levels) {
    const int amount = std::accumulate(levels.begin(), levels.end(), 0);
    server.Push(Server::UpdatePlayerResources{
        .resources = {{.type = type, .amount = amount, .lastUpdate = In(0), .levels = levels}}});
  }
  CraftingPage& Open() {
    MenuSystem::MoveToPage({s_menu_crafting, CraftingPageParameters{EquipmentSlots::Head}});
    EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_crafting; }));
    return The<CraftingPage>("crafting");
  }
  static int LevelIn(CraftingPage& page, CraftingMaterialSlot slot) {
    const Ref<ResourceInventoryInfo>& material = page.SelectedMaterials[slot];
    return material ? material->Level : 0;
  }
  static Ref<ResourceInventoryInfo> Plan() { return New<ResourceInventoryInfo>(kPlans, 1); }
  static Ref<ResourceInventoryInfo> Iron(int level) {
    return New<ResourceInventoryInfo>(kIron, level);
  }
};

TEST_F(CraftingPageTest, PutsInTheBestThatServesAsFarAsThereIsEnough) {
  CraftingPage& page = Open();
  EXPECT_EQ(page.State, State::PickingRecipe);
  // The lowest level that reaches the maximum of 4 goes in first, then the levels below it down to
  // 2. With two each of 5 and 6, both slots get 5 and the 6 is spared. With one 5 and one 3, the
  // slots get 5 and 3. The nine of level 1 are below the minimum and serve nowhere; a slot without
  // a material counts as 0 and keeps the page at picking.
  struct {
    std::vector<int> owned;
    int first, second;
    CraftingPageState state;
  } const cases[] = {{{9, 0, 0, 0, 2, 2}, 5, 5, State::ReadyToCraft},
                     {{9, 0, 1, 0, 1}, 5, 3, State::ReadyToCraft},
                     {{9, 1, 1}, 3, 2, State::ReadyToCraft},
                     {{9, 0, 1}, 3, 0, State::PickingMaterials},
                     {{9}, 0, 0, State::PickingMaterials}};
  for (const auto& [owned, first, second, state] : cases) {
    Give(kIron, owned);
    page.SetCurrentObject(Plan());
    EXPECT_EQ(LevelIn(page, One), first);
    EXPECT_EQ(LevelIn(page, Two), second);
    EXPECT_EQ(page.State, state);
  }
  // Two of level 2, the lowest that serves, fill the empty slots by the push alone, without
  // picking the plan again.
  Give(kIron, {9, 2});  // some were fused
  EXPECT_TRUE(page.ReadyToCraft);
  Give(kPlans, {0});
  EXPECT_EQ(page.State, State::NothingToCraft);
}

TEST_F(CraftingPageTest, WhatLiesInAnotherPlaceCanBeTakenFromThere) {
  Give(kIron, {0, 1, 1, 1});
  CraftingPage& page = Open();
  page.SetCurrentObject(Plan());
  EXPECT_EQ(LevelIn(page, Two), 3);
  page.StartPickingMaterials(One);
  // There is one piece each of levels 2, 3 and 4, so the slots begin with 4 and 3. The 3 moves
  // from the second slot to the first, and the second takes the 4 that became free.
  page.SetCurrentObject(Iron(3));
  page.FinaliseChoice();
  EXPECT_EQ(LevelIn(page, One), 3);
  EXPECT_EQ(LevelIn(page, Two), 4);
}

TEST_F(CraftingPageTest, SaysWhereThereIsNothingToTake) {
  CraftingPage& page = Open();
  page.SetCurrentObject(Plan());
  page.StartPickingMaterials(One);
  Frames(2);
  EXPECT_TRUE(Search("no_materials", SceneObject::Inactive::Skipped));
  EXPECT_FALSE(page.CurrentSelectionValid);
}

TEST_F(CraftingPageTest, WhatIsPickedCountsOnceItIsTaken) {
  Give(kIron, {5, 5, 5, 2});
  CraftingPage& page = Open();
  page.SetCurrentObject(Plan());
  page.StartPickingMaterials(Two);
  page.SetCurrentObject(Iron(1));  // too simple
  EXPECT_EQ(LevelIn(page, Two), 4);
  page.SetCurrentObject(Iron(2));
  Give(kIron, {5, 5, 5, 3});  // a push leaves the choice alone
  EXPECT_EQ(LevelIn(page, Two), 2);
  // The 2 was tried but not taken with `FinaliseChoice`, so going back restores the 4 that was put
  // in first.
  page.GoBack();
  EXPECT_EQ(LevelIn(page, Two), 4);

  server.Push(Server::UpdateEquipmentState{
      .equipmentAdded = {{.equipmentId = "old", .level = 1, .type = kHelm},
                         {.equipmentId = "good", .level = 3, .type = kHelm}}});
  page.StartPickingCatalyst();
  page.SetCurrentObject(New<ResourceInventoryInfo>(kHelm, 1, "old"));
  EXPECT_TRUE(page.CatalystUnderLevel);
  // With a catalyst below the level, finishing is refused and the page stays at the picking; level
  // 3 gets through.
  page.FinaliseChoice();
  EXPECT_TRUE(page.PickingCatalyst) << "it is too simple";
  page.SetCurrentObject(New<ResourceInventoryInfo>(kHelm, 3, "good"));
  page.FinaliseChoice();
  EXPECT_TRUE(page.ReadyToCraft);
  page.GoBack();
  EXPECT_EQ(page.State, State::PickingRecipe);
  EXPECT_FALSE(page.HasCatalyst);
}

TEST_F(CraftingPageTest, ARefusalKeepsTheChoice) {
  Give(kIron, {0, 0, 0, 2});
  CraftingPage& page = Open();
  world.game.Refuse<Server::StartCrafting>();
  page.SetCurrentObject(Plan());
  page.StartCrafting();
  EXPECT_EQ(page.State, State::SendingCraftingRequest);
  EXPECT_EQ(server.Next<Server::StartCrafting>().materials.size(), 2u);
  EXPECT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_general_info; }));
  EXPECT_TRUE(page.ReadyToCraft);
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), s_menu_crafting);
}

// The smith has taken its plan, or not.
TEST_F(CraftingPageTest, OnlyAJobThatALostLineLeftUndoneIsMissed) {
  for (const bool isDone : {true, false}) {
    Give(kIron, {0, 0, 0, 2});
    CraftingPage& page = Open();
    ComeBackSoon(world);
    // The empty handler takes the order without changing what is owned. With the answer held, the
    // loss of the line leaves the page unsure whether the job was begun.
    world.game.On<Server::StartCrafting>([](auto&, auto&) {});
    world.game.Hold<Server::StartCrafting>();
    page.SetCurrentObject(Plan());
    page.StartCrafting();
    ASSERT_TRUE(Until([this] { return world.game.IsHolding(); }));
    // One plan fewer than the 2 from the start is how the page can tell that the order got
    // through; then no message is due.
    if (isDone) Give(kPlans, {1});
    LoseLine();
    EXPECT_TRUE(Until([&] { return page.State != State::SendingCraftingRequest; }));
    // Half a second of frames gives a message the time to appear, without which its absence would
    // prove nothing.
    Frames(10, 0.05);
    EXPECT_EQ(DialogSystem::PageIsOpen(s_dialog_general_info), !isDone);
  }
}

TEST_F(CraftingPageTest, WhoGoesBackBeforeTheAnswerStaysThere) {
  Give(kIron, {0, 0, 0, 2});
  CraftingPage& page = Open();
  world.game.On<Server::StartCrafting>([](auto&, auto&) {});
  world.game.Hold<Server::StartCrafting>();
  page.SetCurrentObject(Plan());
  page.StartCrafting();
  page.GoBack();
  world.game.Release();
  server.Next<Server::StartCrafting>();
  server.Push(Server::UpdatePlayerResources());  // comes after the answer
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), s_menu_crafting);
  EXPECT_EQ(page.State, State::PickingRecipe);
  page.SetCurrentObject(Plan());
  EXPECT_TRUE(Until([&] { return *page.ReadyToCraft; }));
}

TEST_F(CraftingPageTest, FromTheForgeTheWayBackLeadsOverNoneOfTheOrders) {
  world.game.On<Server::StartCrafting>([](auto&, auto&) {});
  Give(kIron, {0, 0, 0, 8});
  MenuSystem::MoveToPage({s_menu_crafting_main_menu});
  // The page is entered twice, once without a plan and once with one, so both ways in are tried.
  for (const Ref<ResourceInventoryInfo>& plan : {Ref<ResourceInventoryInfo>(), Plan()}) {
    MenuSystem::MoveToPage({s_menu_crafting, CraftingPageParameters{EquipmentSlots::Head, plan}});
    ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_crafting; }));
    auto& page = The<CraftingPage>("crafting");
    ASSERT_TRUE(Until([&] {
      page.SetCurrentObject(Plan());
      return *page.ReadyToCraft;
    }));
    page.StartCrafting();
    ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_crafting_main_menu; }));
  }
  EXPECT_FALSE(MenuSystem::CanMoveBack());
}

}  // namespace
