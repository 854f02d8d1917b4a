// What the player does with his land and his bases, by touches.
#include "MapTest.h"
#include "core/TimeUtils.h"
#include "engine/widgets/Text.h"
#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "enums/MapActivityAlertTypes.h"
#include "enums/Resources.h"
#include "enums/Teleports.h"
#include "map/bases/MapBaseListDialog.h"
#include "map/marches/Marches.h"
#include "model/bases/ArkMapState.h"
#include "model/map/MapData.h"
#include "protocol/Bases.h"
#include "protocol/Map.h"
#include "protocol/Reports.h"
#include "protocol/Squads.h"
#include "world/Pace.h"

namespace {

using enum GuiPageIdentifier;

/// Stands before the map, so that the world begins with it.
struct QuickPace {
  // The factor is shared by the whole program, so the destructor puts it back to 1 for the tests
  // that follow.
  explicit QuickPace(double factor) { Pace::factor = factor; }
  ~QuickPace() { Pace::factor = 1; }
};

// Bases are built in the order listed and destroyed in reverse, so the factor also holds until the
// map is gone. With the two exchanged, the world would begin at the ordinary pace.
class JourneysTest : private QuickPace, public MapTest {
 protected:
  explicit JourneysTest(double pace = 1) : QuickPace(pace), MapTest(true) { OpenMap(); }

  // The tap comes after the view has moved and the map is complete, since the place of a cell on
  // the screen depends on the camera.
  void Choose(int x, int y) {
    MapFacts::ViewCoordinates({.DesiredFocusPoint = {float(x), float(y)}});
    ASSERT_TRUE(Until([this] { return IsComplete(); }));
    TapCell(x, y);
    const std::string place = ToText(IntVector2{x, y});
    ASSERT_TRUE(Until([] { return OverlaySystem::IsOpen(s_overlay_map_tile_info); })) << place;
  }
  bool Shows(GuiPageIdentifier dialog) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == dialog; });
  }
  // Needs the tile's panel to be open and leaves it usable, with the list closed again. It does
  // not wait for the building, so callers do that with BecomesAt.
  void BuildFrontierBase() {
    Press("panel/build");
    ASSERT_TRUE(Shows(s_dialog_map_base_list));
    Press("bases/build");
    Press("bases/close");
    ASSERT_TRUE(Shows(None));
  }
  bool BecomesAt(int x, int y, Entities building) {
    return Until([=] { return At(x, y).BuildingType == building; });
  }
  /// The client's clock runs ahead with the frames.
  static void SetClockRight() { DateTime::SetUtcNow(TimeUtils::FromUnixTime(LocalWorld::Now())); }
  // The tile is used unchecked, so the map must have loaded that place.
  static const Tile& At(int x, int y) { return *MapData::MainTileContainer().GetTile(x, y); }
  static int Stock(Resources type) { return PlayerState::StockOf(type); }
  /// For what takes the world some seconds of its own, as marches do.
  bool UntilArrival(const std::function<bool()>& condition) {
    // Gives the condition up to 30 waits and stops at the first success. It is then asked once
    // more for the result, so it should be something that stays true.
    for (int i = 0; i < 30 && !Until(condition); ++i) continue;
    return condition();
  }
};

TEST_F(JourneysTest, WhatIsBeingBuiltCanBeStopped) {
  Choose(42, 25);
  BuildFrontierBase();
  EXPECT_TRUE(BecomesAt(42, 25, Entities::Scaffold));
  Press("panel/stop");
  Press("ok");
  EXPECT_TRUE(BecomesAt(42, 25, Entities::None));
  // The same panel offers the building again, which shows that stopping has left the place free.
  BuildFrontierBase();
  EXPECT_TRUE(BecomesAt(42, 25, Entities::Scaffold));
}

/// What takes hours is done in seconds.
class QuickJourneysTest : public JourneysTest {
 protected:
  // At this factor an hour of 3600 seconds lasts 1.8.
  QuickJourneysTest() : JourneysTest(0.0005) {}
};

TEST_F(QuickJourneysTest, ABaseIsDemolishedAndItsLandGivenUp) {
  Choose(42, 25);
  // Noted while the land is already his but nothing stands on it. From 10, the stock rises above
  // 10 with the base and ends at 9 when both the base and the land are gone.
  const int reign = Stock(Resources::Reign);
  BuildFrontierBase();
  EXPECT_TRUE(BecomesAt(42, 25, Entities::FrontierBase));
  EXPECT_TRUE(Until([&] { return Stock(Resources::Reign) > reign; })) << "it binds some";
  Press("panel/more");
  Press("panel/demolish");
  Press("ok");
  EXPECT_TRUE(BecomesAt(42, 25, Entities::None));
  Press("panel/release");
  Press("ok");
  EXPECT_TRUE(Until([] { return At(42, 25).PlayerId.empty(); }));
  EXPECT_TRUE(Until([&] { return Stock(Resources::Reign) == reign - 1; })) << "the land's own";
}

TEST_F(QuickJourneysTest, TheCityMovesToAnotherPlace) {
  // The view is aimed at (44, 27) but the city goes to (44, 28), so the wait asks about the very
  // cell that is tapped.
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = {44, 27}, .TeleportType = Teleports::AdvancedTeleport});
  ASSERT_TRUE(Until([this] { return IsComplete() && At(44, 28).CanTeleportTo; }));
  TapCell(44, 28);
  ASSERT_TRUE(Shows(s_dialog_teleport));
  const int gold = Stock(Resources::Gold);
  Press("buy");
  ASSERT_TRUE(Shows(s_dialog_purchase_confirm));
  Press("ok");
  // The flag is awaited before the new location, because it holds only while the city is on its
  // way.
  ASSERT_TRUE(Until([] { return Me().Teleporting; }));
  EXPECT_LT(Stock(Resources::Gold), gold);
  EXPECT_TRUE(Until([] { return *MapFacts::InTeleportType == Teleports(); }));
  // The player's own data changes first; the camera and the tiles are then awaited one by one.
  ASSERT_TRUE(Until([] { return Me().CityLocation == Vector2{44, 28}; }));
  EXPECT_TRUE(Until([] { return Middle() == IntVector2{44, 28}; })) << "the camera follows";
  EXPECT_TRUE(BecomesAt(44, 28, Entities::City));
  EXPECT_TRUE(BecomesAt(40, 25, Entities::None));
  // The land beside the old place is given up with it, not just the cell where the city stood.
  EXPECT_EQ(At(39, 25).PlayerId, "");
}

/// What takes minutes takes hours: nothing arrives, and no price falls.
class SlowJourneysTest : public JourneysTest {
 protected:
  // At this factor a minute lasts 6000 seconds, so the ark is still travelling whenever a step
  // looks at it.
  SlowJourneysTest() : JourneysTest(100) {}
};

TEST_F(SlowJourneysTest, AnArkThatIsCalledBackCostsWhatIsShown) {
  // Asks for the base anew at each call, so that the later checks see its present state.
  const auto heron = [] { return BaseState::Instance->GetBase("b4"); };
  const auto becomes = [&](ArkStates state) {
    return Until([&] { return heron()->arkState == state; });
  };
  Choose(42, 25);
  Press("panel/build");
  ASSERT_TRUE(Shows(s_dialog_map_base_list));
  const auto choices = Scenes::FindAll<MapBaseChoiceView>(SceneObject::Inactive::Skipped);
  // The row is found by its name, so its position in the list does not matter.
  const auto row = std::ranges::find(choices, "Heron", [](const auto& one) { return *one->Name; });
  ASSERT_NE(row, choices.end());
  Frames(10, 0.05);  // the dialog grows into its place
  // The button is sought inside Heron's row, because other arks may be offered in the same list.
  Tap(*(*row)->Object().Find("send"));
  ASSERT_TRUE(Shows(None));
  ASSERT_TRUE(becomes(ArkStates::Deploying));
  Press("deployment");
  ASSERT_TRUE(Shows(s_dialog_ark_info));
  EXPECT_TRUE(Until([&] { return ArkMapState::Instance->Movements.ContainsKey("b4"); }));
  Press("ark_info/cancel");
  ASSERT_TRUE(becomes(ArkStates::Returning));
  // Read when the ark is already returning, as the price is for that journey. The same number must
  // then be on the button's label and be missing from the gold.
  const int price = heron()->QuickReturnCost().Amount, gold = Stock(Resources::Gold);
  EXPECT_GT(price, 0);
  ASSERT_TRUE(Until([] { return bool(Usable("ark_info/return")); }));
  EXPECT_EQ(*The<Text>("price/value").text, ToText(price));
  Press("ark_info/return");
  ASSERT_TRUE(Shows(s_dialog_purchase_confirm));
  Press("ok");
  EXPECT_TRUE(becomes(ArkStates::Docked));
  EXPECT_TRUE(Until([&] { return !ArkMapState::Instance->Movements.ContainsKey("b4"); }));
  EXPECT_TRUE(Until([&] { return Stock(Resources::Gold) == gold - price; })) << price;

  // The dialog outlasts the docking, so it is the deletion of the base that closes it.
  ASSERT_TRUE(Shows(s_dialog_ark_info));
  server.Push(Server::DeleteBases{.baseIds = {"b4"}});
  EXPECT_TRUE(Shows(None)) << "nothing more can be done with it";
}

/// A march of three tiles can be seen, and is soon over.
class SquadJourneyTest : public JourneysTest {
 protected:
  // At this factor a march of one minute lasts 3 seconds.
  SquadJourneyTest() : JourneysTest(0.05) {}
};

TEST_F(SquadJourneyTest, ASquadTakesTheLandBesideThePlayers) {
  // The city is at (40, 25) and its land reaches two steps, to 42, so this is the first cell
  // beyond it.
  Choose(43, 25);
  Press("panel/attack");
  ASSERT_TRUE(Shows(s_dialog_squad_selection));
  Press("squad_to_send");
  Press("buttons/attack");
  // Marches are looked up by the hash of the cell they go to, and the list must be filled before
  // its front is read.
  const auto heading = [] { return Marches::Instance->HeadingFor(MapData::GridToHash(43, 25)); };
  ASSERT_TRUE(Until([&] { return !heading().empty(); }));
  EXPECT_EQ(heading().front().Type, Manoeuvre::Kind::Attack);
  std::string told;
  // Subscribed while the squad is still marching, so the alert of its arrival cannot be missed.
  // The latest alert replaces those before it.
  GameServer4X::_onMapActivityAlert +=
      {kNoOwner, [&](const Server::MapActivityAlert& alert) { told = EnumName(alert.type); }};
  EXPECT_TRUE(UntilArrival([] { return At(43, 25).PlayerId == Me().PlayerId; }));
  EXPECT_TRUE(Until([&] { return told == "Captured"; }));
}

/// The march lasts long enough to be found from the city, also on a slow machine.
class EnemyJourneyTest : public JourneysTest {
 protected:
  // At this factor ten minutes last 7.2 seconds.
  EnemyJourneyTest() : JourneysTest(0.012) {}
};

TEST_F(EnemyJourneyTest, AnEnemyIsSeenComingUntilHeFights) {
  MenuSystem::MoveToPage({s_menu_city_map}, {.flattenStack = true});
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_city_map; }));
  bool hasFought = false;
  // Once a report has come the flag stays true, even if an empty update follows, as the last check
  // in UntilArrival requires.
  GameServer4X::_onUpdatePlayerReports +=
      {kNoOwner,
       [&](const Server::UpdatePlayerReports& update) { hasFought |= !update.reports.empty(); }};
  Press("manoeuvres");
  ASSERT_TRUE(Shows(s_dialog_tile_unit_details)) << "he learns of it in his city";
  Press("tile_squad/to");
  // The squad's link has to open the map, centre it on the target and have it loaded before
  // marches are looked for there.
  ASSERT_TRUE(Until([this] {
    return MenuSystem::CurrentlyOpenPage() == s_menu_main_map && Middle() == IntVector2{47, 30} &&
           IsComplete();
  }));
  // A clock that has run ahead could take the march for finished, so it is set right before the
  // movements are announced as changed.
  SetClockRight();
  server.Push(Server::DirtySquadMovements());
  const auto heading = [] { return Marches::Instance->HeadingFor(MapData::GridToHash(47, 30)); };
  ASSERT_TRUE(Until([&] { return !heading().empty(); }));
  EXPECT_EQ(heading().front().Type, Manoeuvre::Kind::EnemyAttack);
  EXPECT_TRUE(UntilArrival([&] { return hasFought; }));
  // After the fight the march must also vanish from the map, not just be reported.
  EXPECT_TRUE(Until([&] { return heading().empty(); }));
}

}  // namespace
