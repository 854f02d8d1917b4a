/*
 * Opens the list of buildings for an empty plot and checks which one is chosen at first and
 * whether it may be selected. Open() shows the dialog anew, with or without a wished type, and the
 * tests then read the choice from the live dialog. Buildings pushed while it is open change the
 * answer under the player's eyes.
 */
#include "city/buildings/CityBuildingListDialog.h"

#include "city/buildings/BuildingPageParameters.h"
#include "city/ground/CityTest.h"
#include "ui/pages/DialogSystem.h"

namespace {

using enum CityTiles;

class CityBuildingListDialogTest : public CityTest {
 protected:
  // Open pages are closed first, so the wait cannot be met by the dialog of an earlier call and
  // the choice is made again.
  void Open(Entities selection = {}) {
    const GuiPageIdentifier page = GuiPageIdentifier::s_dialog_city_building_list;
    DialogSystem::CloseAllPages();
    DialogSystem::ShowPage({page, CityBuildingListDialogParameters{Plot56, selection}},
                           {.applyBackgroundProcess = false});
    ASSERT_TRUE(Until([=] { return DialogSystem::CurrentlyOpenPage() == page; }));
  }
  CityBuildingListDialog& Dialog() { return The<CityBuildingListDialog>("buildings_dialog"); }
  Entities Chosen() { return (*Dialog().currentBuilding)->Type; }
};

TEST_F(CityBuildingListDialogTest, WhatTheCityHasEnoughOfCantBeChosen) {
  Open();
  EXPECT_EQ(Chosen(), Entities::Residence);
  EXPECT_TRUE(Dialog().CanSelect);
  PushBuilding({.id = "new", .type = Entities::Residence, .level = 1, .location = {Plot56}});
  const Ref<Entity> post = EntityState::Instance->EntitiesByType[Entities::TradingPost];
  // Reusing the id of the trading post turns that building into a residence on its own plot, so no
  // further free plot is needed. Together with the one on Plot56 this reaches the limit.
  PushBuilding({.id = post->ID,  // in its place
                .type = Entities::Residence,
                .level = 1,
                .location = {post->Location}});
  EXPECT_FALSE(Dialog().CanSelect) << "they were built while the player looked at the list";
  Open();
  EXPECT_NE(Chosen(), Entities::Residence) << "others come first";
  EXPECT_TRUE(Dialog().CanSelect);
  // A wish decides what is chosen at first but does not lift the limit, so the residence is shown
  // and still cannot be selected.
  Open(Entities::Residence);
  EXPECT_EQ(Chosen(), Entities::Residence) << "the player was led there";
  EXPECT_FALSE(Dialog().CanSelect);
}

}  // namespace
