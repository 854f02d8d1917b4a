// The forge's menu and its dialogs, in the local world as players find it.
#include "engine/language/CRCUtils.h"
#include "engine/world/Screen.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/InterstitialTypes.h"
#include "heroes/crafting/CraftingEquipmentRecipeInfoDialog.h"
#include "heroes/crafting/CraftingMaterialInfoDialog.h"
#include "model/StateTest.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/Equipment.h"
#include "model/heroes/EquipmentState.h"
#include "model/map/BookmarkState.h"
#include "protocol/Crafting.h"
#include "protocol/Equipment.h"
#include "protocol/Interstitials.h"
#include "protocol/Snapshots.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

namespace {

using enum GuiPageIdentifier;
using Entries = std::vector<Ref<ResourceInventoryInfo>>;

class CraftingDialogsTest : public StateTest {
 protected:
  CraftingDialogsTest() {
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
  }
  bool Opens(GuiPageIdentifier page) {
    // A page may be a dialog or a menu, so both systems are asked, until one of them shows it.
    return Until([=] {
      return DialogSystem::CurrentlyOpenPage() == page || MenuSystem::CurrentlyOpenPage() == page;
    });
  }
  static Resources Kind(const char* name) { return Resources(CRCUtils::GenerateInt(name)); }
  // Dereferences what it finds, so the id must already be in the wardrobe; a piece that a test
  // adds has to be pushed first.
  static Ref<ResourceInventoryInfo> Piece(const std::string& id) {
    const Ref<Equipment> piece = EquipmentState::Instance->HeroEquipment[id];
    return New<ResourceInventoryInfo>(piece->Type, piece->Level, piece->Id);
  }
};

TEST_F(CraftingDialogsTest, ThePlayerStepsBetweenWhatIsThere) {
  Entries all{Piece("helm"), Piece("jerkin"), Piece("gloves")};
  // The dialog gets a function for the list instead of the list. It captures by reference, so the
  // changes to `all` further down reach the open dialog.
  DialogSystem::ShowPage({s_dialog_crafting_equipment_recipe_info,
                          CraftingEquipmentRecipeInfoDialogParameters{
                              .ItemInfo = all[1], .AllItems = {kNoOwner, [&] { return all; }}}});
  ASSERT_TRUE(Opens(s_dialog_crafting_equipment_recipe_info));
  auto& dialog = The<CraftingEquipmentRecipeInfoDialog>("piece_info");
  const auto shown = [&] { return dialog.ShownPiece.Value()->Id; };
  EXPECT_EQ(shown(), "jerkin");
  // The steps go round: from jerkin at place 1 to gloves at 2, then past the end to helm at 0. The
  // step back from 0 leads to gloves at the end.
  dialog.NextItem();
  dialog.NextItem();
  EXPECT_EQ(shown(), "helm");
  dialog.PrevItem();
  EXPECT_EQ(shown(), "gloves");
  all = {Piece("boots")};  // a push has changed the list
  // Gloves, the piece shown, is no longer listed, and the step lands on what there is. With an
  // empty list it leaves the piece as it is.
  dialog.NextItem();
  EXPECT_EQ(shown(), "boots");
  all.clear();
  dialog.NextItem();
  EXPECT_EQ(shown(), "boots");
}

TEST_F(CraftingDialogsTest, WhatIsNewHasBeenSeenAfterASecond) {
  for (const char* id : {"new", "newer"}) {
    server.Push(Server::UpdateEquipmentState{
        .equipmentAdded = {{.equipmentId = id, .level = 1, .type = Kind("IronHead")}}});
  }
  const Entries all{Piece("new"), Piece("newer")};
  DialogSystem::ShowPage({s_dialog_crafting_equipment_recipe_info,
                          CraftingEquipmentRecipeInfoDialogParameters{
                              .ItemInfo = all[0], .AllItems = {kNoOwner, [=] { return all; }}}});
  ASSERT_TRUE(Opens(s_dialog_crafting_equipment_recipe_info));
  The<CraftingEquipmentRecipeInfoDialog>("piece_info").NextItem();
  // Two frames of 0.6 seconds make 1.2, which is past the second for the piece shown now. "new"
  // was left as soon as the dialog was open.
  Frames(2, 0.6);
  EXPECT_TRUE(EquipmentState::Instance->HeroEquipment["new"]->IsNew) << "it went by too fast";
  EXPECT_FALSE(EquipmentState::Instance->HeroEquipment["newer"]->IsNew);
}

TEST_F(CraftingDialogsTest, APieceIsSharedAsACopy) {
  DialogSystem::ShowPage({s_dialog_crafting_equipment_recipe_info,
                          CraftingEquipmentRecipeInfoDialogParameters{Piece("gauntlets")}});
  Press("share");
  ASSERT_TRUE(Opens(s_dialog_set_bookmark_name));
  DialogSystem::CloseAllPages();
  BookmarkState::Instance->RequestEquipmentSnapshot("equipment0");
  ASSERT_TRUE(Opens(s_dialog_crafting_equipment_recipe_info));
  const auto& dialog = The<CraftingEquipmentRecipeInfoDialog>("piece_info");
  EXPECT_EQ(dialog.ShownPiece.Value()->Shiny, 1);
  EXPECT_EQ(dialog.ShownPiece.Value()->Id, "equipment0");
  EXPECT_FALSE(Usable("put_on")) << "it is somebody's";
}

TEST_F(CraftingDialogsTest, ARefusedFusionChangesNothing) {
  const GuiPageData page{
      s_dialog_crafting_material_info,
      CraftingMaterialInfoDialogParameters{.Material = {Kind("IronIngot"), 1, 1}}};
  world.game.Refuse<Server::CraftingFuseMaterialsRequest>();
  DialogSystem::ShowPage(page);
  Press("fuse");
  auto& dialog = The<CraftingMaterialInfoDialog>("material_info");
  // The dialog counts ahead of the server: 9 pieces less the 4 for one fusion leave 5, and the
  // next level goes up to 6.
  EXPECT_TRUE(Until([&] { return dialog.NumberOwned == 5; }));
  EXPECT_EQ(dialog.NextNumberOwned, 6);
  // Closing the dialog sends the fusion, which is why the refusal shows up here and not after the
  // press.
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Opens(s_dialog_general_info));
  DialogSystem::CloseAllPages(true);
  DialogSystem::ShowPage(page);
  ASSERT_TRUE(Opens(s_dialog_crafting_material_info));
  // `dialog` was found before the closing and is read again here, so the test relies on the same
  // object being shown again. The count is back at 9.
  EXPECT_EQ(dialog.NumberOwned, 9);
  EXPECT_TRUE(dialog.CanFuse);
}

TEST_F(CraftingDialogsTest, TheForgeShowsWhatIsFinishedAtOnce) {
  MenuSystem::MoveToPage({s_menu_crafting_main_menu});
  ASSERT_TRUE(Opens(s_menu_crafting_main_menu));
  // Nothing is touched here: the push alone has to open the dialog while the forge's menu is
  // shown.
  server.Push(Server::UpdateInterstitialState{
      .added = {{.id = "made",
                 .type = InterstitialTypes::CraftingComplete,
                 .craftingData = Server::CraftingInterstitialData{.equipmentIds = {"helm"}}}}});
  EXPECT_TRUE(Opens(s_dialog_crafting_complete));
}

TEST_F(CraftingDialogsTest, ABusySmithCanBeHelped) {
  server.Push(Server::CraftingState{
      .currentJob = Server::ResourceAmount{.type = Kind("PlansIronHead"), .amount = 1, .level = 1},
      .startDate = In(0),
      .endDate = In(60),
      .duration = 60});
  DialogSystem::ShowPage({s_dialog_already_crafting});
  Press("save_time");
  ASSERT_TRUE(Opens(s_dialog_speedup));
  // A state without a job that ends now means that the smith is free. Both dialogs, the one for
  // speeding up and the one below it, have to close by themselves.
  server.Push(Server::CraftingState{.endDate = In(0)});
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); })) << "there is nothing to wait for";
}

}  // namespace
