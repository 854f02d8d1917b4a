// The panel of the chosen tile, and what it leads to, when things go otherwise than planned.
#include "MapTest.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Text.h"
#include "enums/Entities.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/Privacy.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "enums/Teleports.h"
#include "enums/Terrains.h"
#include "map/bases/MapBaseListDialog.h"
#include "map/bases/ScoutingDialog.h"
#include "map/bases/TeleportDialog.h"
#include "map/tile/MapTileMoreInfoDialog.h"
#include "map/tile/TileInfo.h"
#include "map/tile/TileSquadView.h"
#include "map/tile/TileUnitDetailsDialog.h"
#include "model/StateFacts.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "model/bases/TeleportDialogParameters.h"
#include "model/map/BookmarkState.h"
#include "model/map/ChatFacts.h"
#include "model/map/MapData.h"
#include "model/map/TileUnitDetailsDialogParameters.h"
#include "net/ServerTime.h"
#include "protocol/Bases.h"
#include "protocol/Map.h"
#include "protocol/Monument.h"
#include "protocol/Teleports.h"
#include "texts/StringTable.h"
#include "ui/widgets/ServerContent.h"
#include "views/bases/BaseLists.h"
#include "views/bases/LootEventListView.h"
#include "views/context/ContextUIManager.h"
#include "views/menu/MainMenuBar.h"
#include "views/tiles/TileView.h"
#include "world/game/Land.h"

namespace {

using enum GuiPageIdentifier;

// Every test begins with the map open and no tile chosen. Most either tap a cell to get the panel
// or show a dialog directly with a tile or base of their own making.
class TilePanelTest : public MapTest {
 protected:
  TilePanelTest() : MapTest(true) { OpenMap(); }

  // Gives a tile of its own to the test, which can then change owner, terrain or hit points
  // without changing the one in the map. The cell must be loaded already.
  static Ref<Tile> CopyOf(int x, int y) {
    return New<Tile>(*MapData::MainTileContainer().GetTile(x, y));
  }
  // Waits until this page is the one in front. With None it waits until no dialog is open.
  bool Shows(GuiPageIdentifier dialog) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == dialog; });
  }
  bool PanelIsOpen(bool open) {
    return Until([=] { return OverlaySystem::IsOpen(s_overlay_map_tile_info) == open; });
  }
  // Takes the first active one, so the panel must be open before this is called.
  static TileInfo& Info() {
    return *Scenes::FindAll<TileInfo>(SceneObject::Inactive::Skipped).front();
  }
  static std::string Title() { return Info().LevelTypeDesc; }
};

// The panel stays open while the choice moves from tile to tile, and it closes together with the
// choice when the map is dragged away.
TEST_F(TilePanelTest, ItFollowsTheChoiceAndEndsWithIt) {
  TapCell(40, 25);
  ASSERT_TRUE(PanelIsOpen(true));
  EXPECT_EQ(Title(), "Lvl 4 City");
  EXPECT_FALSE(Info().OnlyReinforcable) << "his squads are there";
  // A tap goes to a point on the screen. If the camera were still moving, the next cell might no
  // longer be under it when the touch arrives.
  EXPECT_TRUE(Until([] { return !Map().mapCamera->IsMoving(); }));
  TapCell(41, 25);
  EXPECT_TRUE(Until([] { return Title() != "Lvl 4 City"; }));
  // Time for a panel that took the change of tile for an end of the choice to close itself, which
  // the next line would then notice.
  Frames(5);
  EXPECT_TRUE(PanelIsOpen(true)) << "another choice is no end";
  EXPECT_TRUE(Info().OnlyReinforcable);
  EXPECT_TRUE(Until([] { return !Map().mapCamera->IsMoving(); }));

  finger.Down({500, 400});
  // The finger moves 350 pixels to the left in steps, with a frame for each, so that the map sees
  // a drag and not a tap.
  for (float x : {450, 350, 250, 150}) {
    finger.Move({x, 400});
    Frames(1);
  }
  finger.Up();
  EXPECT_TRUE(PanelIsOpen(false)) << "the player looks elsewhere";
  EXPECT_FALSE(Map().selection->Selected());
}

TEST_F(TilePanelTest, TheMenusDrawerTakesThePlaceOfWhatLiesThere) {
  TapCell(40, 25);
  ASSERT_TRUE(PanelIsOpen(true));
  const auto catchesTouches = [&](std::string_view widget) {
    return The<CanvasGroup>(widget).catchesTouches;
  };
  for (const bool open : {true, false}) {
    // Toggles the drawer open in the first round and shut in the second. What lies below it must
    // stop and start catching touches at once, as this is checked before any frame passes.
    Scenes::FindAll<MainMenuBar>().front()->ToggleMoreMenu();
    for (const char* widget : {"small_map", "elsewhere"}) {
      EXPECT_EQ(catchesTouches(widget), !open) << widget;
    }
    EXPECT_EQ(Scenes::FindAll<TileInfo>().front()->Object().Get<CanvasGroup>()->catchesTouches,
              !open);
    Frames(10);
  }
}

// The same dialog is shown for two places in turn. The second must have its own reward and must
// not keep that of the horde shown before it.
TEST_F(TilePanelTest, EachPlaceTellsItsOwnRewards) {
  const auto rewardsOf = [this](int x, int y) {
    DialogSystem::ShowPage(
        {s_dialog_tile_more_info, MapTileMoreInfoDialogParameters{CopyOf(x, y)}});
    EXPECT_TRUE(Shows(s_dialog_tile_more_info));
    std::vector<std::string> headers;
    const TileInfo& info = *Scenes::FindAll<MapTileMoreInfoDialog>().front()->tileInfo;
    for (const Handle<LootEventView>& one : *info.loot->LootEvents)
      headers.push_back(one->HeaderText);
    DialogSystem::CloseCurrentPage();
    EXPECT_TRUE(Shows(None));
    return headers;
  };
  const std::string horde = StringTable::GetString(Strings::REWARD_TITLE_HORDE_DEFEAT);
  const std::string ruin = StringTable::GetString(Strings::REWARD_TITLE_DISCOVERY);
  EXPECT_THAT(rewardsOf(42, 15), testing::Contains(horde));
  const std::vector<std::string> others = rewardsOf(44, 34);
  EXPECT_THAT(others, testing::Contains(ruin));
  EXPECT_THAT(others, testing::Not(testing::Contains(horde)));
}

/// Not where he could do nothing in any case.
TEST_F(TilePanelTest, ItTellsWhatKeepsThePlayerFromADeed) {
  TapCell(42, 25);
  ASSERT_TRUE(PanelIsOpen(true));
  // Puts a made-up tile straight into the open panel and reads the warning in the same frame, so
  // no server or selection has to agree with it.
  const auto warningOf = [](const Ref<Tile>& tile) {
    Info().RefreshTileView(tile);
    return *Info().Warning;
  };
  // Starts from a copy of free land at (44, 25) and puts a base of the given type, level and owner
  // on it. An empty owner stands for a base that belongs to no player.
  const auto with = [](Entities type, int level, const std::string& owner) {
    const Ref<Tile> tile = CopyOf(44, 25);
    tile->PlayerId = owner;
    tile->BuildingType = type;
    tile->TileBase = New<const Server::BaseTileData>(Server::BaseTileData{
        .baseId = "b", .baseType = type, .baseLevel = level, .playerId = owner});
    return tile;
  };
  const Ref<Tile> own = CopyOf(42, 25), free = CopyOf(44, 25), rock = CopyOf(44, 25);
  rock->Terrain = Terrains::Water;
  EXPECT_EQ(warningOf(own), "");
  // A horde asks for a victory over one a level lower: level 4 needs 3, and level 1 needs none.
  EXPECT_EQ(warningOf(with(Entities::Horde, 4, "")), "First defeat a horde of level 3.");
  EXPECT_EQ(warningOf(with(Entities::Horde, 1, "")), "");
  // The player's alliance has a monument of level 1, and 2 is asked for.
  EXPECT_EQ(warningOf(with(Entities::Monument, 1, "6")), "") << "too small in any case";
  EXPECT_EQ(warningOf(with(Entities::Monument, 3, "6")),
            "Raise your own monument to level 2 first.");
  EXPECT_FALSE(Info().CanAttack);
  // Only the player's monument is pushed, and the panel isn't refreshed by hand. That CanAttack
  // turns true shows that the panel follows the monument by itself.
  Server::AllianceMonumentUpdate grown = world.Read<Server::AllianceMonumentUpdate>("monument");
  grown.level = 2;
  server.Push(grown);
  EXPECT_TRUE(Info().CanAttack);

  for (const auto& [type, why] :
       {std::pair{EntrenchmentTypes::Holiday, Strings::ERROR_DEPLOYMENT_DURING_SHIELD},
        {EntrenchmentTypes::Emergency, Strings::ERROR_DEPLOYMENT_DURING_ENTRENCHMENT}}) {
    // The type comes from a structured binding, so the lambda takes a copy of it under the same
    // name.
    PushMe([&, type = type](Server::Player& me) {
      me.entrenchments = {
          {.type = type,
           .phase = Server::EntrenchmentPhase{EntrenchmentPhaseTypes::Active, In(3600)}}};
    });
    // A holiday and an emergency have different reasons. Each is told for the player's own land
    // and for free land, where he could otherwise act, but not for water.
    EXPECT_EQ(warningOf(own), StringTable::GetString(why));
    EXPECT_EQ(warningOf(free), StringTable::GetString(why));
    EXPECT_EQ(warningOf(rock), "");
  }
}

TEST_F(TilePanelTest, ItTellsThatNewPlayersAreProtected) {
  TapCell(42, 25);
  ASSERT_TRUE(PanelIsOpen(true));
  const Ref<Tile> tile = CopyOf(44, 25);
  tile->PlayerId = "new";
  // The same tile is shown twice, and only what is known of its owner changes in between. The
  // second round proves that the warning goes away with the protection.
  for (const bool isNew : {true, false}) {
    server.Push(Server::UpdatePlayerData{
        .players = {{.playerId = "new", .underNewPlayerProtection = isNew}}});
    Info().RefreshTileView(tile);
    EXPECT_EQ(*Info().Warning == StringTable::GetString(Strings::NEW_PLAYER_PROTECTED_INFO), isNew);
  }
}

TEST_F(TilePanelTest, ATouchOnItsWordsIsNoneOfTheLandBehindThem) {
  TapCell(42, 25);
  ASSERT_TRUE(PanelIsOpen(true));
  for (const std::string part : {"warning", "who_is_there"}) {
    // Either part may be hidden for this tile, so both are switched on and given half a second to
    // appear. If the touch went through to the map, another cell would be chosen.
    Named("tile_info/" + part).SetActive(true);
    Frames(10, 0.05);
    Tap("tile_info/" + part);
    Frames(5);
    EXPECT_EQ(Map().selection->Selected()->Location, Vector2(42, 25)) << part;
  }
}

TEST_F(TilePanelTest, WhatIsSaidOfOtherThingsDoesNotCloseIt) {
  TapCell(41, 25);
  ASSERT_TRUE(PanelIsOpen(true));
  EXPECT_TRUE(Until([] { return !Map().mapCamera->IsMoving(); }));
  finger.Down(OnScreen(41, 26));
  Frames(1);
  finger.Up();
  Frames(1);
  // Right after the tap on the next tile, something that isn't a tile reports that it is no longer
  // selected. The panel must not take that for the end of its own choice.
  ContextUIManager::Instance->OnSelected(false, SceneObject::New("a building"));
  Frames(10);
  EXPECT_TRUE(PanelIsOpen(true));
  EXPECT_TRUE(Map().selection->Selected());
}

TEST_F(TilePanelTest, DetailsMeasureFromWhereTheChosenBaseStandsNow) {
  DialogSystem::ShowPage(
      {s_dialog_tile_more_info, MapTileMoreInfoDialogParameters{CopyOf(44, 25)}});
  ASSERT_TRUE(Shows(s_dialog_tile_more_info));
  const TileInfo& info = *Scenes::FindAll<MapTileMoreInfoDialog>().front()->tileInfo;
  const std::string city = info.bases->SelectedLabel;
  // The city stands at (40, 25), four cells from this land.
  EXPECT_EQ(info.tileView->Distance, 4);
  for (int i = 0; i < info.bases->GetItemCount(); ++i) {
    Press("from/next");
    // The button goes through the bases in a circle. With three of them the first two presses show
    // others and the third comes back to the city, so the city is chosen again when it is moved
    // below.
    EXPECT_EQ(*info.bases->SelectedLabel == city, i + 1 == info.bases->GetItemCount()) << i;
  }
  Server::UpdateBaseStates bases = world.Read<Server::UpdateBaseStates>("bases");
  bases.refreshAll = true;
  // The first base in the list is the city. Moved to (46, 25) it is two cells away on the other
  // side, and the open dialog has to notice this without being shown again.
  bases.bases.front().location = Server::Coord{46, 25};
  server.Push(bases);
  EXPECT_EQ(info.tileView->Distance, 2);
}

// A profile opened from the dialog covers it for a while, and the base must still be shown on the
// way back. The same dialog shown for empty land must let go of the old base.
TEST_F(TilePanelTest, DetailsStillTellWhatStandsThereAfterTheOwnersProfile) {
  DialogSystem::ShowPage(
      {s_dialog_tile_more_info, MapTileMoreInfoDialogParameters{CopyOf(44, 19)}});
  ASSERT_TRUE(Shows(s_dialog_tile_more_info));
  const auto dialog = Scenes::FindAll<MapTileMoreInfoDialog>().front();
  EXPECT_TRUE(dialog->ShowsBase);
  Press("tile_details/owner");
  ASSERT_TRUE(Shows(s_dialog_player_profile));
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Shows(s_dialog_tile_more_info));
  EXPECT_TRUE(dialog->ShowsBase);
  DialogSystem::ShowPage(
      {s_dialog_tile_more_info, MapTileMoreInfoDialogParameters{CopyOf(44, 25)}});
  EXPECT_TRUE(Until([&] { return !dialog->HasBase; })) << "on other land nothing does";
}

TEST_F(TilePanelTest, TheSignOfAnAttackLeadsToWhoComes) {
  // Looks at the cell and chooses it as well, so the panel with the sign of the attack opens
  // without a tap.
  MapFacts::ViewCoordinates({.DesiredFocusPoint = {47, 30}, .SelectTile = true});
  Press("who_is_there");
  ASSERT_TRUE(Shows(s_dialog_tile_unit_details));
  EXPECT_EQ(*Scenes::FindAll<TileUnitDetailsDialog>().front()->CurrentTab,
            ManoeuvreTypes::IncomingEnemyAttacks);
}

TEST_F(TilePanelTest, OnLandThatWasLostNothingCanBeBuilt) {
  const Ref<Tile> lost = CopyOf(42, 25);
  // The copy says that player "2" holds the land now, as if it had been lost just before the list
  // was opened. All choices stay visible, but each has to name this obstacle.
  lost->PlayerId = "2";
  DialogSystem::ShowPage({s_dialog_map_base_list, MapBaseListDialogParameters{lost}});
  ASSERT_TRUE(Shows(s_dialog_map_base_list));
  const auto choices = Scenes::FindAll<MapBaseChoiceView>(SceneObject::Inactive::Skipped);
  EXPECT_FALSE(choices.empty());
  for (const auto& choice : choices) EXPECT_EQ(*choice->Obstacle, "This land isn't yours.");
}

/// Their land has hit points, too.
TEST_F(TilePanelTest, DetailsTellHowFastWallsRecover) {
  const Ref<Tile> city = CopyOf(44, 19);
  // Starting from nothing an hour ago, the land now has exactly as many points as it gains per
  // hour, so the two numbers can be compared. The tolerance of 1 covers the time that passes
  // during the test.
  city->FieldHP = 0;
  DialogSystem::ShowPage({s_dialog_tile_more_info, MapTileMoreInfoDialogParameters{city}});
  ASSERT_TRUE(Shows(s_dialog_tile_more_info));
  const TileInfo& info = *Scenes::FindAll<MapTileMoreInfoDialog>().front()->tileInfo;
  city->LastFieldHPUpdate = ServerTime::CurrentTime() - TimeSpan::FromHours(1);
  EXPECT_TRUE(Until([&] { return info.HPRecoveryPerHour > 0; }));
  EXPECT_NEAR(info.HPRecoveryPerHour, city->GenerateFieldHP().now, 1);
}

TEST_F(TilePanelTest, AnArkThatIsUpgradedSaysSo) {
  // The dialog is for the base b3, but the answer is yes only for c13. The text therefore appears
  // only if the dialog asks with that id and not with the id of the base.
  StateFacts::IsUpgrading = {kNoOwner, [](const std::string& id) { return id == "c13"; }};
  DialogSystem::ShowPage(
      {s_dialog_ark_info, ArkInfoDialogParameters{BaseState::Instance->GetBase("b3")}});
  ASSERT_TRUE(Shows(s_dialog_ark_info));
  EXPECT_EQ(*The<Text>("ark_info/doing").text,
            StringTable::GetString(Strings::BUILDING_STATE_UPGRADING));
}

TEST_F(TilePanelTest, AnArkGetsAnotherName) {
  const Ref<Base> ark = BaseState::Instance->GetBase("b3");
  DialogSystem::ShowPage({s_dialog_ark_info, ArkInfoDialogParameters{ark}});
  ASSERT_TRUE(Shows(s_dialog_ark_info));
  Frames(10, 0.05);
  // The field is emptied first so that only what is typed remains. The spaces around the name must
  // not reach the server, and the tap on the title ends the input, which sends the request.
  The<InputField>("looks/name").text = "";
  Tap("looks/name");
  Type(" Tern ");
  Tap("ark_info/title");
  EXPECT_EQ(server.Next<Server::RequestRenameBase>().name, "Tern");
  EXPECT_TRUE(Until([this] { return *The<Text>("ark_info/title").text == "Tern"; }));
}

TEST_F(TilePanelTest, APlaceIsOnlySharedWhereThereIsAChat) {
  bool isConnected = false;
  ChatFacts::CanShare = {kNoOwner, [&](const std::string&) { return isConnected; }};
  // Opens the prompt anew for each state of the chat and closes it again, so the second call
  // doesn't see what the first one left behind.
  const auto isOffered = [&](bool connected) {
    isConnected = connected;
    BookmarkState::Instance->PromptAddBookmark(New<BookmarkDataTypeLocation>(42, 25), "Bay");
    EXPECT_TRUE(Shows(s_dialog_set_bookmark_name));
    Frames(10, 0.05);
    const bool offered = bool(Usable("bookmark/share"));
    DialogSystem::CloseCurrentPage(s_dialog_set_bookmark_name);
    EXPECT_TRUE(Shows(None));
    return offered;
  };
  EXPECT_FALSE(isOffered(false));
  EXPECT_TRUE(isOffered(true));
}

TEST_F(TilePanelTest, AQuestionIsAboutTheTileThatItWasAskedAbout) {
  TapCell(42, 25);
  ASSERT_TRUE(PanelIsOpen(true));
  Press("panel/more");
  Press("panel/release");
  ASSERT_TRUE(Shows(s_dialog_confirmation));
  // The choice moves on while the question is open. The request sent after "ok" must still name x
  // = 42, or the player would give up land that he wasn't asked about.
  Map().selection->SelectTile(38, 25);
  EXPECT_TRUE(Until([] { return Map().selection->Selected()->X == 38; }));
  Press("ok");
  EXPECT_EQ(server.Next<Server::InitiateReleaseLand>().location->x, 42);
}

// Demolishes a base, then asks whether to stop that, and deletes bases while the question is open.
// It must stay when b4 goes and close when b2 goes, since that is the base it is about.
TEST_F(TilePanelTest, AQuestionAboutABaseGoesWithIt) {
  MapFacts::ViewCoordinates({.DesiredFocusPoint = {47, 30}, .SelectTile = true});
  ASSERT_TRUE(PanelIsOpen(true));
  Press("panel/more");
  Press("panel/demolish");
  Press("ok");
  Press("panel/less");
  Press("panel/keep_building");
  ASSERT_TRUE(Shows(s_dialog_confirmation));
  server.Push(Server::DeleteBases{.baseIds = {"b4"}});
  Frames(5);
  EXPECT_TRUE(Shows(s_dialog_confirmation)) << "another base";
  server.Push(Server::DeleteBases{.baseIds = {"b2"}});
  EXPECT_TRUE(Shows(None));
}

// An order may have been carried out although its answer never came. Only the state of the land
// after the break tells, so a message is shown just when the release didn't happen.
TEST_F(TilePanelTest, AnOrderThatIsLostWithTheLineIsMissedOnlyWhereTheLandIsAsBefore) {
  TapCell(42, 25);
  ASSERT_TRUE(PanelIsOpen(true));
  Press("panel/more");
  for (const bool isDone : {false, true}) {
    // The handler cuts the line instead of answering. In the first round the land stays as it was;
    // in the second it is already being released when the line breaks.
    world.game.On<Server::InitiateReleaseLand>([=, this](auto&, const auto& request) {
      world.Shared<Land>().At(*request.location).isBeingReleased = isDone;
      world.game.Cut();
    });
    Press("panel/release");
    Press("ok");
    // Waits for the start and then for the end of the request. Waiting for the end alone could
    // succeed before anything was sent.
    ASSERT_TRUE(Until([] { return *Info().NetworkBusy; }));
    ASSERT_TRUE(Until([] { return !*Info().NetworkBusy; }));
    if (isDone) {
      EXPECT_TRUE(
          Until([] { return MapData::MainTileContainer().GetTile(42, 25)->IsBeingReleased; }));
      // A wrong message might come a little late; without these frames the check for no dialog
      // could pass too early.
      Frames(5);
      EXPECT_TRUE(Shows(None));
    } else {
      ASSERT_TRUE(Shows(s_dialog_general_info));
      DialogSystem::CloseCurrentPage();
    }
  }
}

TEST_F(TilePanelTest, AnArkThatLeavesClosesNoOtherPanel) {
  MapFacts::ViewCoordinates({.DesiredFocusPoint = {36, 20}});
  ASSERT_TRUE(Until([this] { return IsComplete(); }));
  TapCell(36, 20);
  ASSERT_TRUE(PanelIsOpen(true));
  // Holds the ark's order back until another tile is chosen. The departure then takes effect with
  // the panel already showing x = 38, which must stay open.
  world.game.Hold<Server::RequestDeployArk>();
  Press("panel/home");
  Map().selection->SelectTile(38, 25);
  EXPECT_TRUE(Until([] { return Map().selection->Selected()->X == 38; }));
  world.game.Release();
  EXPECT_TRUE(Until([] { return BaseState::Instance->GetBase("b4")->IsWorking(); }));
  Frames(5);
  EXPECT_TRUE(PanelIsOpen(true));
}

TEST_F(TilePanelTest, TheSquadsOfAnArkTakeThePlaceOfItsDialog) {
  DialogSystem::ShowPage(
      {s_dialog_ark_info, ArkInfoDialogParameters{BaseState::Instance->GetBase("b4")}});
  ASSERT_TRUE(Shows(s_dialog_ark_info));
  // The dialog has to close itself when the inventory page opens; otherwise it would lie in front
  // of the squads.
  Press("ark_info/aboard");
  EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_card_inventory_page; }));
  EXPECT_TRUE(Shows(None));
}

TEST_F(TilePanelTest, GoldForScoutsIsPaidForWhatTheyFind) {
  DialogSystem::ShowPage({s_dialog_scouting, ScoutingDialogParameters{CopyOf(47, 30)}});
  ASSERT_TRUE(Shows(s_dialog_scouting));
  // Stock and price are both read before the purchase, as the dialog gives way to the report
  // afterwards.
  const int gold = PlayerState::StockOf(Resources::Gold);
  const int price =
      Scenes::FindAll<ScoutingDialog>(SceneObject::Inactive::Skipped).front()->PremiumCost->Amount;
  Press("now");
  Press("ok");
  ASSERT_TRUE(Shows(s_dialog_scouting_report));
  EXPECT_TRUE(Until([&] { return PlayerState::StockOf(Resources::Gold) == gold - price; }));
  EXPECT_TRUE(Until([] { return bool(Usable("found_base")); }));
}

TEST_F(TilePanelTest, WhatScoutsFoundIsNamedThoughItsLandIsToldLater) {
  DialogSystem::ShowPage(
      {s_dialog_scouting_report, ScoutingReportDialogParameters{{CopyOf(50, 32)}}});
  // The row is there before the server has told of the land. The region pushed next brings the
  // ruin, and the row already shown has to take its title from it.
  ASSERT_TRUE(Until([] { return bool(Usable("found_base")); }));
  Server::MapDataRegion region{.xMin = 50, .yMin = 32, .xMax = 50, .yMax = 32};
  region.fullTiles = {{.position = Server::Coord{50, 32},
                       .bases = {{.baseId = "new",
                                  .baseType = Entities::Ruin,
                                  .privacyType = Privacy::Tharnum,
                                  .baseLevel = 3}}}};
  server.Push(Server::RegionResponse{.mapRegion = region, .lastUpdate = 1});
  Frames(2);
  EXPECT_EQ(*Named("found_base/title").Get<Text>()->text, "Ruin");
}

TEST_F(TilePanelTest, WhoComesIsListedWithHisAllianceAndAskedForAgainAfterABreak) {
  DialogSystem::ShowPage(
      {s_dialog_tile_unit_details,
       TileUnitDetailsDialogParameters{.tabToSelect = ManoeuvreTypes::IncomingEnemyAttacks,
                                       .tile = IntVector2{47, 30}}});
  const auto isListed = [] {
    const auto rows = Scenes::FindAll<TileSquadView>(SceneObject::Inactive::Skipped);
    return rows.size() == 1 && *rows.front()->AllianceName == "Mirefolk";
  };
  EXPECT_TRUE(Until(isListed));

  // The handler stays with the server side after this block, so it shares the counter instead of
  // borrowing it, and the count is atomic in case it runs on another thread.
  const auto asked = std::make_shared<std::atomic<int>>(0);
  world.game.On<Server::RequestDetailedTileInfo>([this, asked](auto&, const auto&) {
    if (++*asked == 1) world.game.Cut();
  });
  EXPECT_TRUE(Until([&] {
    // Reports a change of the tile until the first request has gone out, which the handler answers
    // by cutting the line. A count above 1 then means that the dialog asked again by itself after
    // the break.
    if (*asked == 0) MapData::onTilesChanged({47, 30});
    return *asked > 1;
  }));
}

TEST_F(TilePanelTest, WhoHasArrivedIsNotListedAsComing) {
  // No tile is given here, so the dialog lists what comes towards all of the player's land.
  DialogSystem::ShowPage(
      {s_dialog_tile_unit_details,
       TileUnitDetailsDialogParameters{.tabToSelect = ManoeuvreTypes::IncomingEnemyAttacks}});
  const auto rows = [] {
    return Scenes::FindAll<TileSquadView>(SceneObject::Inactive::Skipped).size();
  };
  ASSERT_TRUE(Until([&] { return rows() == 1; }));
  const auto dialog = Scenes::FindAll<TileUnitDetailsDialog>().front();
  ASSERT_TRUE(Until([&] { return *dialog->content->IsAnswered; }));
  // Takes the first request out of the way, so that the one awaited at the end can only be a new
  // one, sent because somebody has arrived.
  server.Next<Server::RequestTileSquadDataForOwnedTiles>();
  Skip(3600);
  EXPECT_TRUE(Until([&] { return rows() == 0; }));
  server.Next<Server::RequestTileSquadDataForOwnedTiles>();  // he may stand there now
}

// Covers a refusal, after which the dialog must be usable again, and then an order that is still
// on its way.
TEST_F(TilePanelTest, ScoutsThatAreRefusedFindNothingAndGoOnce) {
  DialogSystem::ShowPage({s_dialog_scouting, ScoutingDialogParameters{CopyOf(47, 30)}});
  ASSERT_TRUE(Shows(s_dialog_scouting));
  world.game.Refuse<Server::RequestVirtualObjectiveRefresh>();
  Press("send");
  Press("ok");
  server.Next<Server::RequestVirtualObjectiveRefresh>();
  const auto dialog = Scenes::FindAll<ScoutingDialog>(SceneObject::Inactive::Skipped).front();
  EXPECT_TRUE(Until([&] { return !dialog->ScoutingInProgress; }));
  ASSERT_TRUE(Shows(s_dialog_general_info)) << "it says so";
  Press("ok");
  EXPECT_TRUE(Shows(s_dialog_scouting)) << "it can be tried again";

  // With the answer held, the scouts stay under way. Ordering them once more must neither open the
  // question nor send them twice.
  world.game.Hold<Server::RequestVirtualObjectiveRefresh>();
  Press("send");
  Press("ok");
  EXPECT_TRUE(dialog->ScoutingInProgress);
  dialog->ScoutOrderSoft();
  EXPECT_TRUE(Shows(s_dialog_scouting)) << "there is nothing to ask";
}

TEST_F(TilePanelTest, AVerdictOnAnotherPlaceOrTeleportDoesNotCount) {
  // Keeps the world from answering by itself, so that AllValid depends on nothing but the verdicts
  // pushed below.
  world.game.Hold<Server::ValidateTeleportRequest>();
  DialogSystem::ShowPage({s_dialog_teleport, TeleportDialogParameters{CopyOf(44, 28)}});
  ASSERT_TRUE(Shows(s_dialog_teleport));
  const auto dialog = Scenes::FindAll<TeleportDialog>(SceneObject::Inactive::Skipped).front();
  // Each verdict says valid and is wrong in one point at most. The right one comes last, because
  // once AllValid is true a false result for the others could no longer be told apart.
  const auto tell = [&](int x, Teleports type) {
    server.Push(Server::ValidateTeleportResponse{
        .toLocation = Server::Coord{x, 28}, .teleportType = type, .isValid = true});
    return *dialog->AllValid;
  };
  EXPECT_FALSE(tell(45, Teleports::AdvancedTeleport));
  EXPECT_FALSE(tell(44, Teleports::MonumentTeleport));
  EXPECT_TRUE(tell(44, Teleports::AdvancedTeleport));

  EXPECT_EQ(*The<Text>("teleport/title").text, "Move your city here?");
  dialog->ToggleMonument(true);
  EXPECT_EQ(*The<Text>("teleport/title").text, "Move the monument here?");
}

}  // namespace
