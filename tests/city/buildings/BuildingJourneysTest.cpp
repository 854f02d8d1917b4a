// What the player does in his city, by touches.
#include "city/ground/BuildingTileValidator.h"
#include "city/ground/CityTest.h"
#include "engine/widgets/Text.h"
#include "enums/ArkStates.h"
#include "enums/Resources.h"
#include "protocol/Bases.h"
#include "protocol/Entities.h"
#include "squads/transfer/UnitTransferPage.h"
#include "ui/pages/DialogSystem.h"

namespace {

using enum CityTiles;
using Page = GuiPageIdentifier;
using State = CityTile::State;

class BuildingJourneysTest : public CityTest {
 protected:
  // Polls until the given dialog is the open one. With Page::None it waits until no dialog is
  // left, which is how the tests check that one has closed.
  bool Shows(Page dialog) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == dialog; });
  }
  void Choose(CityTiles slot) {
    // What waits in the building in front floats over the middle of the boulders.
    Tap(Tile(slot).Object(), {slot == Plot42 ? 0.2f : 0.5f, 0.5f});
    ComeToRest();
  }
  /// From the menu of the slot to the wish.
  void Order(CityTiles slot, const char* deed) {
    // The steps depend on each other: the deed is a button of the slot's menu, and "start" is a
    // button of the dialog that the deed opens. A failed assertion leaves just this helper, as it
    // does in any function that GoogleTest calls indirectly.
    Choose(slot);
    Press(deed);
    ASSERT_TRUE(Shows(Page::s_dialog_city_build_req));
    Press("start");
    Frames(10, 0.05);  // the dialog fades
  }
  // The building is fetched anew on each try and tested before its level is read, since the slot
  // may be empty in between. Asking for the level as well as the state tells a finished order from
  // one that has not begun.
  bool BecomesIdleAt(CityTiles slot, int level) {
    return Until([=] {
      const Ref<Entity> building = Tile(slot).Building();
      return StateOf(slot) == State::Idle && building && building->Level == level;
    });
  }
  // Gives an empty text while there is no sign, so that callers can poll it before the sign has
  // appeared.
  static std::string PlateOf(CityTiles slot) {
    const Handle<SceneObject> sign = Tile(slot).Signs.Level().Object();
    return sign ? *sign->Find("plate")->Find("value")->Get<Text>()->text : "";
  }
  static int Wood() { return Me().GetResourceCurrentAmount(Resources::Wood); }
};

TEST_F(BuildingJourneysTest, FromAnEmptyPlotToABuilding) {
  Choose(Plot52);
  Press("build");
  ASSERT_TRUE(Shows(Page::s_dialog_city_building_list));
  // The preview is recognised by a component somewhere below the tile, so it is looked up again on
  // each call.
  const auto hasPreview = [] {
    return bool(Tile(Plot52).Object().GetInChildren<BuildingTileValidator>());
  };
  EXPECT_TRUE(hasPreview());
  Press("select");
  ASSERT_TRUE(Shows(Page::s_dialog_city_build_req));
  EXPECT_TRUE(hasPreview());
  Press("start");
  // Checked without waiting: the slot has to change as soon as the order is given.
  EXPECT_EQ(StateOf(Plot52), State::Building);
  EXPECT_TRUE(Shows(Page::None));
  Press("finish");  // so short a time costs nothing
  EXPECT_TRUE(BecomesIdleAt(Plot52, 1));
  EXPECT_TRUE(Until([] { return PlateOf(Plot52) == "1"; }));
}

TEST_F(BuildingJourneysTest, AnUpgradeWaitsForAnotherThatThePlayerEnds) {
  Order(Plot15, "upgrade");
  EXPECT_EQ(StateOf(Plot15), State::Upgrading);
  // The second order meets the one still running on Plot15, so a dialog about speeding up comes
  // and Plot24 stays idle. Ending the first with "free" brings Plot15 to level 2, and the waiting
  // order then starts with no further press.
  Order(Plot24, "upgrade");
  ASSERT_TRUE(Shows(Page::s_dialog_speedup_request));
  EXPECT_EQ(StateOf(Plot24), State::Idle);
  Press("free");
  EXPECT_TRUE(BecomesIdleAt(Plot15, 2));
  EXPECT_TRUE(Until([] { return StateOf(Plot24) == State::Upgrading; }));
}

TEST_F(BuildingJourneysTest, WhatTheServerRefusesLeavesEverythingAsItWas) {
  const int before = Wood();
  world.game.Refuse<Server::RequestEntityUpgrade>();
  // Holding back the answer keeps the time between order and refusal open. In it the slot already
  // shows the upgrade and the wood is already paid. Release() lets the refusal through, and both
  // must be undone: level 2 again and no less wood than before.
  world.game.Hold<Server::RequestEntityUpgrade>();
  Order(Plot24, "upgrade");
  EXPECT_EQ(StateOf(Plot24), State::Upgrading);
  EXPECT_LT(Wood(), before);
  world.game.Release();
  EXPECT_TRUE(BecomesIdleAt(Plot24, 2));
  EXPECT_GE(Wood(), before);
  EXPECT_TRUE(Shows(Page::s_dialog_general_info)) << "and the player hears of it";
}

TEST_F(BuildingJourneysTest, EachDockShowsItsArkAndLeadsToTheSquadsThere) {
  const auto isInRepair = [] {
    return bool(Search("dock_info/shown", SceneObject::Inactive::Skipped));
  };
  EXPECT_FALSE(isInRepair());
  // Starts from the full set of bases and changes just "b4", so the other bases in the pushed
  // message stay as they were read.
  Server::UpdateBaseStates bases = world.Read<Server::UpdateBaseStates>("bases");
  for (Server::Base& base : bases.bases) {
    if (base.baseId != "b4") continue;
    base.state = ArkStates::Docked;
    base.unroutedTime = In(0);
  }
  server.Push(bases);
  EXPECT_TRUE(Until(isInRepair));
  // The dock is selected by a direct call here, and the press on "squads" then needs the menu
  // which that selection brings.
  Tile(ArkStationBClear).OnSelected(true, false, {}, true);
  Press("squads");
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == Page::s_menu_unit_transfer; }));
  EXPECT_EQ(*The<UnitTransferPage>("transfer").FromName, "Heron");
}

TEST_F(BuildingJourneysTest, GoldFinishesItAtOnceAndComesBackAfterARefusal) {
  const auto gold = [] { return Me().GetResourceCurrentAmount(Resources::Gold); };
  // Expects the menu of the slot to be open already. The price is paid after two steps, "at_once"
  // and then the confirmation.
  const auto buy = [&] {
    Press("upgrade");
    Press("at_once");
    ASSERT_TRUE(Shows(Page::s_dialog_purchase_confirm));
    Press("ok");
  };
  const int before = gold();
  Choose(Plot24);
  buy();
  EXPECT_TRUE(BecomesIdleAt(Plot24, 3));
  // The balance after the first purchase is what the refused second one must restore; the amount
  // from the start would be too high, as the first purchase stands.
  const int left = gold();
  EXPECT_LT(left, before);

  world.game.Refuse<Server::RequestEntityUpgrade>();
  world.game.Hold<Server::RequestEntityUpgrade>();
  // Plot24 is not chosen again, since its menu is still there after the first purchase. The held
  // answer makes it possible to see the gold leave before it returns.
  buy();
  EXPECT_LT(gold(), left);
  world.game.Release();
  EXPECT_TRUE(Until([&] { return gold() == left; }));
}

TEST_F(BuildingJourneysTest, WhereBouldersLaySomethingCanBeBuilt) {
  // Taken before the clearing, so that the reward can be told from the stone the player already
  // had. The gain must be more than 100, so a small trickle of stone would not pass for it.
  const int before = Me().GetResourceCurrentAmount(Resources::Stone);
  Choose(Plot42);
  Press("reward");
  ASSERT_TRUE(Shows(Page::s_dialog_city_reward));
  Press("clear_away");
  EXPECT_EQ(StateOf(Plot42), State::Removing);
  EXPECT_TRUE(Shows(Page::None));
  Press("finish");
  // The slot has to be empty before it is chosen again, otherwise the menu would still offer the
  // deeds of the boulders and not "build".
  ASSERT_TRUE(Until([] { return !Tile(Plot42).Building(); }));
  EXPECT_TRUE(
      Until([&] { return Me().GetResourceCurrentAmount(Resources::Stone) > before + 100; }));
  Choose(Plot42);
  Press("build");
  EXPECT_TRUE(Shows(Page::s_dialog_city_building_list));
}

TEST_F(BuildingJourneysTest, TheMenuGoesWithWhatCoveredSeveralPlots) {
  const auto isOpen = [] { return OverlaySystem::IsOpen(Page::s_overlay_city_context_menu); };
  Choose(Rockfall);
  ASSERT_TRUE(Until(isOpen));
  // Level 0 with no upgrade under way tells that the building is gone. The type is read from the
  // tile while it still holds the building. Afterwards the menu has nothing to belong to, and
  // Plot64, which lay underneath, comes to light.
  PushBuilding(
      {.id = "c18", .type = Tile(Rockfall).Building()->Type, .level = 0, .location = {Rockfall}});
  EXPECT_TRUE(Until([=] { return !isOpen(); }));
  EXPECT_TRUE(IsShown(Plot64));
}

}  // namespace
