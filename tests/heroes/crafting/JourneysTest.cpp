// What the player does at his forge, by touches.
#include "engine/language/CRCUtils.h"
#include "engine/widgets/Text.h"
#include "enums/EquipmentSlots.h"
#include "heroes/crafting/CraftingEquipmentPage.h"
#include "heroes/crafting/CraftingPage.h"
#include "model/GivenOnceTest.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/CraftingState.h"
#include "model/heroes/Equipment.h"
#include "model/heroes/EquipmentState.h"
#include "protocol/Crafting.h"
#include "session/SessionTest.h"

namespace {

// Runs a whole session, which `Enter` starts; the helpers read the player's state and are of use
// after it.
class CraftingJourneysTest : public SessionTest {
 protected:
  void Enter() {
    Start();
    // A failed ASSERT leaves only `Enter`; the test that called it goes on.
    ASSERT_TRUE(EntersGame());
  }
  static Resources Kind(const char* name) { return Resources(CRCUtils::GenerateInt(name)); }
  static int Owned(const char* name, int level) {
    return PlayerState::me->GetResourceCurrentAmount(Kind(name), level);
  }
  static EquipmentState& Wardrobe() { return *EquipmentState::Instance; }
  CraftingPage& Forge() { return The<CraftingPage>("crafting"); }
};

TEST_F(CraftingJourneysTest, AMaterialIsSwappedACatalystAddedAndThePieceWorn) {
  Enter();
  MenuSystem::MoveToPage({Page::s_menu_crafting_main_menu});
  TapOnceThere("head/craft");
  TapOnceThere("crafting_plan_row");
  EXPECT_TRUE(Forge().ReadyToCraft);
  // The plan puts in level 3 by itself; the row picked below brings the slot down to 1, which
  // shows that the swap took place.
  EXPECT_EQ(Forge().SelectedMaterials[CraftingMaterialSlot::One].Value()->Level, 3);
  TapOnceThere("first/place");
  TapOnceThere("crafting_material_row");
  TapOnceThere("take");
  EXPECT_EQ(Forge().SelectedMaterials[CraftingMaterialSlot::One].Value()->Level, 1);
  TapOnceThere("catalyst/place");
  TapOnceThere("crafting_piece_row");
  TapOnceThere("take");
  TapOnceThere("question/ok");  // the hero wears it
  EXPECT_EQ(Forge().SelectedCatalyst.Value()->EquipmentObjectId, "helm");

  TapOnceThere("craft");
  ASSERT_TRUE(Reaches(Page::s_menu_crafting_main_menu));
  EXPECT_TRUE(PlayerState::me->CraftingState->IsRunning());
  // The catalyst is used up: the helm that the hero wore is gone once the job runs.
  EXPECT_FALSE(Wardrobe().HeroEquipment["helm"]);
  TapOnceThere("save_time");
  ASSERT_TRUE(Until([] { return bool(UsableWidget("speedup/use")); }));
  // The search finds one button of this path. Renamed, it no longer matches, so the tap below goes
  // to another one.
  Search("speedup/use", SceneObject::Inactive::Skipped)->name = "short";
  TapOnceThere("speedup/use");  // an hour is enough
  TapOnceThere("crafted/equip");
  ASSERT_TRUE(Reaches(Page::s_menu_crafting_equipment));
  TapOnceThere("chosen/put_on");
  EXPECT_TRUE(Until([] {
    const Ref<Equipment> worn = Wardrobe().GetEquipped(EquipmentSlots::Head);
    // The slot may still be empty while the answer is on its way, so the piece is checked for null
    // first.
    return worn && worn->Type == Kind("IronHead");
  }));
}

TEST_F(CraftingJourneysTest, WhatIsPaidForIsMadeBesideTheSmithsWork) {
  Enter();
  // The order matters: the first piece keeps the smith busy, and the second, paid with gold, has
  // to be finished in spite of that.
  for (const char* way : {"craft", "at_once"}) {
    MenuSystem::MoveToPage(
        {Page::s_menu_crafting, CraftingPageParameters{.Slot = EquipmentSlots::Head}});
    TapOnceThere("crafting_plan_row");
    TapOnceThere(std::string("start/") + way);
    // `way` is a pointer, so it is compared as a string; == on two pointers would compare
    // addresses.
    if (way == std::string("at_once")) TapOnceThere("ok");  // gold is spent
    ASSERT_TRUE(Reaches(Page::s_menu_crafting_main_menu));
  }
  EXPECT_TRUE(Shows(Page::s_dialog_crafting_complete));
  EXPECT_TRUE(PlayerState::me->CraftingState->IsRunning());
}

TEST_F(CraftingJourneysTest, WhoHasBegunAPieceIsOutOfTheForgeByOneStepBack) {
  Enter();
  // As its building opens it, which says which one it is.
  MenuSystem::MoveToPage({Page::s_menu_crafting_main_menu, CraftingPageParameters{}});
  TapOnceThere("head/craft");
  TapOnceThere("crafting_plan_row");
  TapOnceThere("craft");
  ASSERT_TRUE(Reaches(Page::s_menu_crafting_main_menu));
  // The page for the order lies behind the player, yet one Back has to lead straight out to the
  // city.
  Hit(Key::Back);
  EXPECT_TRUE(Reaches(Page::s_menu_city_map));
}

TEST_F(CraftingJourneysTest, WhatWasFusedIsSentTogetherWhenThePlayerLeaves) {
  Enter();
  DialogSystem::ShowPage(
      {Page::s_dialog_crafting_material_info,
       CraftingMaterialInfoDialogParameters{.Material = {Kind("BogLeather"), 1, 1}}});
  TapOnceThere("fuse");
  EXPECT_FALSE(UsableWidget("fuse")) << "until the pieces have flown together";
  // This tap waits until the button can be used again. Both fusions are gathered and go out as one
  // request of amount 2 on leaving.
  TapOnceThere("fuse");
  Hit(Key::Back);
  EXPECT_TRUE(Until([] { return Owned("BogLeather", 2) == 6; }));
  EXPECT_EQ(Owned("BogLeather", 1), 0);
  EXPECT_EQ(world.game.Take<Server::CraftingFuseMaterialsRequest>()->amount, 2);
  // A second request would show that the fusions were sent one by one.
  EXPECT_FALSE(world.game.Take<Server::CraftingFuseMaterialsRequest>());
}

TEST_F(CraftingJourneysTest, APieceIsAmongThePlayersItemsAndCanBeShared) {
  Enter();
  MenuSystem::MoveToPage({Page::s_menu_player_inventory});
  TapOnceThere("equipment_tab");
  TapOnceThere("equipment_entry");
  TapOnceThere("piece_info/share");
  EXPECT_TRUE(Shows(Page::s_dialog_set_bookmark_name));
}

TEST_F(CraftingJourneysTest, APieceThatIsWornLeavesItsMaterialsAndAnEmptyPlace) {
  Enter();
  MenuSystem::MoveToPage({Page::s_menu_crafting_equipment,
                          CraftingEquipmentPageParameters{.Slot = EquipmentSlots::Head}});
  TapOnceThere("chosen/dismantle");
  ASSERT_TRUE(Shows(Page::s_dialog_confirmation));
  EXPECT_EQ(*The<Text>("question/title").text, "Your hero wears it");
  TapOnceThere("question/ok");
  ASSERT_TRUE(Shows(Page::s_dialog_loot_chest_reward));
  EXPECT_TRUE(Until([] { return !Wardrobe().GetEquipped(EquipmentSlots::Head); }));
  // With the worn piece gone, the page must not keep it selected.
  EXPECT_FALSE(The<CraftingEquipmentPage>("equipment").HasSelected);
}

TEST_F(GivenOnceTest, APieceIsForgedAtOnceOnce) {
  Get(Item("PlansIronFeet"), 5, 1);
  const auto forge = [this](EquipmentSlots slot) {
    // The steps are returned as a function for the test to run more than once. `slot` is copied
    // into it, since a reference would dangle after `forge` returns.
    return [=, this] {
      MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_crafting, CraftingPageParameters{slot}});
      // ASSERT leaves just this function, so the presses are skipped if the page does not open.
      ASSERT_TRUE(Until(
          [] { return MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_crafting; }));
      PressIfLet("crafting_plan_row");
      PressIfLet("start/at_once");
      PressIfLet("question/ok");
    };
  };
  GiveTwice<Server::StartCrafting>(forge(EquipmentSlots::Feet), forge(EquipmentSlots::Head));
  GiveAgain<Server::StartCrafting>(forge(EquipmentSlots::Feet));
}

TEST_F(GivenOnceTest, MaterialsAreFusedOnce) {
  Get(Item("BogLeather"), 20, 1);
  // Opens the dialog anew each time, as the closing at its end sends the fusion.
  const auto fuse = [this] {
    Open({GuiPageIdentifier::s_dialog_crafting_material_info,
          CraftingMaterialInfoDialogParameters{.Material = {Item("BogLeather"), 1, 1}}});
    PressIfLet("fuse");
    DialogSystem::CloseAllPages(true);  // which sends it
  };
  GiveTwice<Server::CraftingFuseMaterialsRequest>(fuse);
  GiveAgain<Server::CraftingFuseMaterialsRequest>(fuse);
}

}  // namespace
