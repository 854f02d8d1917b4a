/*
 * Pushes marches of the player, of others and of arks to the client and checks what Marches shows
 * and reports about them. To builds a task whose times are relative to now, PushOwn and PushOther
 * send it, and Skip moves the clock so that a march advances or arrives without another word from
 * the server. Marches answers in two ways: through the views among its children, and through
 * HeadingFor, which lists by target cell who is coming. The two can differ, since a march may be
 * shown without counting as heading for its goal.
 */
#include "map/marches/Marches.h"

#include "MapTest.h"
#include "engine/widgets/Text.h"
#include "enums/ArkStates.h"
#include "enums/BattleOutcomeTypes.h"
#include "enums/Entities.h"
#include "enums/Privacy.h"
#include "enums/SquadStates.h"
#include "enums/Tasks.h"
#include "map/bases/Deployments.h"
#include "map/marches/ArkMovementView.h"
#include "map/marches/MobileSquadView.h"
#include "model/bases/SquadMovementState.h"
#include "model/map/MapData.h"
#include "model/player/Player.h"
#include "model/squads/SquadState.h"
#include "protocol/Bases.h"
#include "protocol/Map.h"
#include "protocol/Squads.h"

namespace {

class MarchesTest : public MapTest {
 protected:
  MarchesTest() {
    // The request gets no answer, so each test begins without marches and counts only those it
    // pushes itself.
    world.game.On<Server::RequestSquadMovements>([](auto&, const auto&) {});  // nobody is there yet
  }

  // Each way takes 60 seconds and ends in the given number. To(44, 25, 30) is thus half done and
  // stands at x = 42; after another 15 seconds it is three quarters done, at x = 43.
  Server::Task To(int x, int y, double seconds, Tasks type = Tasks::Attack) {
    return {.type = type,
            .startLocation = Server::FloatCoord{40, 25},
            .endLocation = Server::Coord{x, y},
            .startTime = In(seconds - 60),
            .endTime = In(seconds),
            .taskId = "t"};
  }
  // A revealed attack names the player, "1", as the defender; otherwise "7" is named.
  void PushOther(const std::string& id, const Server::Task& task, const std::string& alliance = "",
                 bool revealed = false) {
    server.Push(Server::SquadMovements{.movements = {{.id = id,
                                                      .playerId = "5",
                                                      .allianceId = alliance,
                                                      .defenderId = revealed ? "1" : "7",
                                                      .task = task,
                                                      .revealed = revealed}}});
    Frames(2);
  }
  // The id is the same in each call, so a second push changes the squad instead of adding one.
  // Without a task the squad simply stands at (40, 25).
  void PushOwn(SquadStates state, const std::optional<Server::Task>& task) {
    Server::Squad squad{.squadId = "s1", .baseId = "b1", .state = state, .playerId = "1"};
    squad.location = Server::FloatCoord{40, 25};
    if (task) squad.task = *task;
    server.Push(Server::UpdateSquadStates{.squads = {squad}});
    Frames(2);
  }
  /// Of another player, half of the way to (42, 25).
  Handle<ArkMovementView> PushArk() {
    // The region stays at its defaults, so the answer is about the ark and not about land.
    Server::RegionResponse response{.mapRegion = Server::MapDataRegion{}, .lastUpdate = 1};
    response.isBroadcast = true;
    response.arks = {{.startLocation = Server::FloatCoord{38, 25},
                      .endLocation = Server::FloatCoord{42, 25},
                      .startTime = In(-30),
                      .endTime = In(30),
                      .playerId = "2",
                      .arkId = "a",
                      .level = 2,
                      .state = ArkStates::Deploying}};
    server.Push(response);
    Frames(2);
    // Other arks may be moving as well, so the view is picked by its id; an empty handle comes
    // back if there is none.
    const auto all = Marches::Instance->Object().GetAllInChildren<ArkMovementView>();
    const auto found =
        std::ranges::find(all, "a", [](const auto& view) { return view->Item()->ArkId; });
    return found == all.end() ? Handle<ArkMovementView>() : *found;
  }
  // Reduces the answer to the kinds and keeps its order, which the tests compare too.
  static std::vector<Manoeuvre::Kind> HeadingFor(int x, int y) {
    std::vector<Manoeuvre::Kind> kinds;
    for (const Manoeuvre& one : Marches::Instance->HeadingFor(MapData::GridToHash(x, y))) {
      kinds.push_back(one.Type);
    }
    return kinds;
  }
  static int Count() { return Marches::Instance->Count(); }
  using Kinds = std::vector<Manoeuvre::Kind>;
  using enum Manoeuvre::Kind;
};

TEST_F(MarchesTest, AllWhoMarchAreShownWhereTheyAre) {
  OpenMap();
  ASSERT_EQ(Count(), 0);
  PushOwn(SquadStates::Deploying, To(44, 25, 30));
  ASSERT_EQ(Count(), 1);
  const Handle<SquadMovementView> squad =
      Marches::Instance->Object().GetInChildren<SquadMovementView>();
  const auto isAt = [&](float x, float y) {
    return (squad->GetTransform().Position() - Grid::GridReferenceToPosition(x, y)).Length() < 0.1f;
  };
  EXPECT_TRUE(isAt(42, 25)) << "half of the way";
  Skip(15);
  Frames(1);
  EXPECT_TRUE(isAt(43, 25));
  PushOwn(SquadStates::Returning, To(36, 25, 30, Tasks::Return));
  EXPECT_TRUE(isAt(38, 25)) << "the same squad, on another way";
  PushOwn(SquadStates::Idle, {});
  EXPECT_EQ(Count(), 0);
  // The handle empties with its view, which shows that the view is really gone and not just left
  // out of the count.
  EXPECT_FALSE(squad);
}

TEST_F(MarchesTest, ARoadHasItsColourAsSoonAsItsEndIsKnown) {
  OpenMap();
  PushOwn(SquadStates::Deploying, To(44, 25, 30));
  const Colour special = Marches::Instance->virtualObjectiveMarchColour;
  // Looks the view up on each call, so it does not matter whether the road is recoloured or built
  // again.
  const auto colour = [] {
    return Marches::Instance->Object().GetInChildren<SquadMovementView>()->Shown().Colour;
  };
  EXPECT_NE(colour(), special);
  const Server::TileData ruin{
      .position = Server::Coord{44, 25},
      .bases = {{.baseId = "x", .baseType = Entities::Ruin, .privacyType = Privacy::Tharnum}}};
  // Only the target tile becomes known here. The march is not pushed again, so the road has to
  // follow the change of the tile.
  server.Push(Server::RegionResponse{
      .mapRegion =
          Server::MapDataRegion{
              .xMin = 44, .yMin = 25, .xMax = 44, .yMax = 25, .fullTiles = {ruin}},
      .isBroadcast = true});
  Frames(2);
  EXPECT_EQ(colour(), special);
}

TEST_F(MarchesTest, WhoHeadsForATileIsKnownFromTheFirstToTheLast) {
  OpenMap();
  // They are pushed out of order. By arrival it is "home" at 10, the own squad at 20, "ally" at 40
  // and "slow" at 50, and HeadingFor leaves "home" out.
  PushOther("slow", To(44, 25, 50));
  PushOther("ally", To(44, 25, 40, Tasks::Reinforce), Me().AllianceId);
  PushOther("home", To(44, 25, 10, Tasks::Return));
  PushOwn(SquadStates::Deploying, To(44, 25, 20));
  EXPECT_EQ(HeadingFor(44, 25), (Kinds{Attack, Reinforcement, EnemyAttack}));
  EXPECT_EQ(Count(), 4) << "who goes home is shown, too";
  // At 21 seconds the own squad has arrived and drops out, while the ally has 19 seconds left and
  // the enemy 29.
  Skip(21);
  Frames(2);
  EXPECT_EQ(HeadingFor(44, 25), (Kinds{Reinforcement, EnemyAttack})) << "the first has arrived";
  EXPECT_EQ(HeadingFor(45, 25), Kinds());
  PushOwn(SquadStates::Returning, To(40, 25, 30, Tasks::Return));
  EXPECT_EQ(HeadingFor(40, 25), Kinds()) << "coming home is no attack";
}

TEST_F(MarchesTest, ASquadDefendsThePlaceWhereItStands) {
  OpenMap();
  PushOwn(SquadStates::Reinforcing, {});
  const auto isDefended = [](int x, int y) {
    return Marches::Instance->IsReinforced(MapData::GridToHash(x, y));
  };
  EXPECT_TRUE(isDefended(40, 25));
  // Asking for the time to (50, 50) must not move the squad in the eyes of Marches, even once
  // further movements have come in.
  SquadState::Instance->Squads["s1"]->CalculateTimesToDestination({50, 50}, {});
  PushOther("m", To(44, 25, 30));
  EXPECT_TRUE(isDefended(40, 25)) << "the player only asks how far it would be";
  EXPECT_FALSE(isDefended(50, 50));
}

TEST_F(MarchesTest, TheListOverTheMapTellsWhenWhoReinforcesIsThere) {
  OpenMap();
  PushOwn(SquadStates::Reinforcing, To(44, 25, 30, Tasks::Reinforce));
  // Rows without a squad are in the list too, hence the check before the id is read. The row is
  // looked up anew each time.
  const auto squad = [] {
    for (const auto& row : Scenes::FindAll<DeploymentView>(SceneObject::Inactive::Skipped)) {
      if (row->Item()->Squad && row->Item()->Squad->SquadId == "s1") return row;
    }
    return Handle<DeploymentView>();
  };
  ASSERT_TRUE(Until([&] { return bool(squad()); }));
  EXPECT_TRUE(squad()->IsUnderWay);
  // The squad arrives at 30 seconds, and the row has to notice that by the clock alone, as nothing
  // is pushed.
  Skip(31);
  Frames(2);
  EXPECT_FALSE(squad()->IsUnderWay);
}

TEST_F(MarchesTest, TheFoldedListOverTheMapTellsHowManyAreUnderWay) {
  OpenMap();
  PushOwn(SquadStates::Deploying, To(44, 25, 30));
  ASSERT_TRUE(Until([] { return Usable("under_way/fold") && Usable("deployments/deployment"); }));
  // A copy of the text, as the label itself is going to change. Only a difference is checked, not
  // the wording.
  const std::string number = *Named("fold/count").Get<Text>()->text;
  EXPECT_NE(number, "");
  Press("under_way/fold");
  EXPECT_FALSE(Usable("deployments/deployment"));
  PushOwn(SquadStates::Idle, {});
  EXPECT_NE(*Named("fold/count").Get<Text>()->text, number) << "it follows them";
}

TEST_F(MarchesTest, AnAttackThatIsRevealedStaysOne) {
  OpenMap();
  PushOther("m1", To(44, 25, 30));
  // The same id comes a second time with more detail, so it has to replace the first entry and not
  // stand beside it.
  PushOther("m1", To(44, 25, 30), "", true);
  EXPECT_EQ(Count(), 1);
  EXPECT_EQ(HeadingFor(44, 25), Kinds{EnemyAttack});
  const auto told = Marches::Instance->Object().GetInChildren<MobileSquadView>();
  ASSERT_TRUE(told) << "the player knows more of it now";
  EXPECT_TRUE(told->IsEnemySquad);
}

TEST_F(MarchesTest, NothingOutlivesItsMarchBehindAClosedMap) {
  OpenMap();
  PushOther("over", To(44, 25, 30));
  MenuSystem::CloseAllPages();
  Frames(2);
  // A movement with nothing but its id has no task any more: that march is over. It has to be
  // dropped although no map is open to show it.
  server.Push(Server::SquadMovements{.movements = {{.id = "over"}}});
  server.Push(
      Server::UpdateArkDeployment{.deployments = {{.arkId = "b3",
                                                   .startLocation = Server::FloatCoord{40, 25},
                                                   .endLocation = Server::Coord{42, 25},
                                                   .state = ArkStates::Deploying,
                                                   .endTime = In(60)}}});
  OpenMap();
  // Count stays at zero although HeadingFor already tells of the ark.
  EXPECT_EQ(Count(), 0);
  EXPECT_EQ(HeadingFor(42, 25), Kinds{ArkMove}) << "that has begun meanwhile";
  BeginAnew();
  OpenMap();
  EXPECT_EQ(HeadingFor(42, 25), Kinds()) << "the next player knows nothing of it";
}

TEST_F(MarchesTest, HowABattleEndedIsToldOverTheSquad) {
  OpenMap();
  PushOwn(SquadStates::Deploying, To(44, 25, 30));
  // The handle is kept over the next push, so the message has to appear on the same view and not
  // on a new one.
  const auto told = Marches::Instance->Object().GetInChildren<MobileSquadView>();
  ASSERT_TRUE(told);
  EXPECT_FALSE(told->MessageActive);
  Server::Task home = To(36, 25, 30, Tasks::Return);
  // The outcome travels with the task of the way home.
  home.battleOutcomeType = BattleOutcomeTypes::Lost;
  PushOwn(SquadStates::Returning, home);
  EXPECT_TRUE(told->MessageActive);
  EXPECT_FALSE(told->MessageWin);
}

TEST_F(MarchesTest, ATapOnTheSignsOfSquadsAndArksTellsMore) {
  OpenMap();
  // Waits until the dialog is closed again, so that the next sign can be tapped with nothing lying
  // over it.
  const auto leadsTo = [this](const SceneObject& sign, GuiPageIdentifier page) {
    Frames(10, 0.05);
    Tap(sign);
    EXPECT_TRUE(Until([=] { return DialogSystem::CurrentlyOpenPage() == page; }));
    DialogSystem::CloseAllPages();
    EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  };
  PushOwn(SquadStates::Deploying, To(44, 25, 30));
  const auto squad = Marches::Instance->Object().GetInChildren<MobileSquadView>();
  leadsTo(*squad->Object().Find("plate"), GuiPageIdentifier::s_dialog_squad_overview);
  leadsTo(*PushArk()->Object().Find("row"), GuiPageIdentifier::s_dialog_player_profile);
}

TEST_F(MarchesTest, ArksAreThereForAsLongAsTheyMove) {
  OpenMap();
  const Handle<ArkMovementView> ark = PushArk();
  ASSERT_TRUE(ark);
  // The ark's record holds only the player's id. Name and icon follow later, so they are waited
  // for.
  EXPECT_TRUE(Until([&] { return *ark->PlayerName == "Maerwyn" && *ark->MemberLevelIcon; }));
  EXPECT_EQ(ark->UpgradeLevel, 2);
  EXPECT_LT((ark->GetTransform().Position() - Grid::GridReferenceToPosition(40, 25)).Length(),
            0.1f);
  // The ark arrives after 30 seconds, so it is well past its end here.
  Skip(60);
  Frames(2);
  EXPECT_FALSE(ark);
}

}  // namespace
