/*
 * Checks how a squad view turns the pushed records of a squad, its cards and the game settings
 * into a state, labels, a position and a travel time. The fixture gives the player a commander and
 * four cards; a test builds a squad record, passes it through Own, puts the result into the view
 * and reads the view's fields. The fixture's records share the squad id "s", so a later Own
 * changes the squad that the view already shows. Skip moves the clock, and the frame after it lets
 * the view notice.
 */
#include "views/squads/SquadView.h"

#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/StoreItems.h"
#include "enums/Tasks.h"
#include "model/bases/BaseState.h"
#include "model/cards/ArmyTest.h"
#include "protocol/Bases.h"
#include "ui/pages/DialogSystem.h"

namespace {

using enum SquadStates;
using enum SquadGridTypes;

class SquadViewTest : public ArmyTest {
 protected:
  SquadViewTest() {
    // A layout may cost 8 at most: the toad (3) fits, but with the pale wolf (7) it makes 10.
    Set({{GlobalSettings::MaxUnitCost, "8"}, {GlobalSettings::LowStaminaThreshold, "50"}});
    // The reeve opens just FrontTop and BackTop, so a card put anywhere else makes the layout
    // invalid.
    server.Push(Server::UpdateGameDefinitions{
        .commanders = {{.uniqueId = kReeve, .squadGrid = {{FrontTop, true}, {BackTop, true}}}}});
    Own(Card("reeve", kReeve));
    Own(Card("toad", kToad, 1, 20));     // costs 3
    Own(Card("wolf", kWolf, 1, 30));     // 4
    Own(Card("pale", kPaleWolf, 1, 5));  // 7
    // It has no troops, so a slot that holds it counts as if it were empty.
    Own(Card("none", kToad, 1, 0));
  }

  static Server::Squad Record(std::vector<Server::SquadSlot> cards) {
    return {.squadId = "s",
            .cards = std::move(cards),
            .location = Server::FloatCoord{10, 20},
            .baseId = "b1",
            .state = Idle,
            .playerId = "1"};
  }
  // Both times are seconds from now, so -100 and 100 describe a squad that is halfway, at x = 12
  // between 10 and 14.
  static Server::Squad Marching(Tasks type, double since, double until) {
    Server::Squad record = Record({{SquadGridTypes::Commander, "reeve"}, {FrontTop, "toad"}});
    record.state = type == Tasks::Return ? Returning : Deploying;
    record.task = Server::Task{.type = type,
                               .startLocation = Server::FloatCoord{10, 20},
                               .endLocation = Server::Coord{14, 20},
                               .startTime = In(since),
                               .endTime = In(until),
                               .taskId = "t"};
    return record;
  }
  // Member initialisers run before the constructor's body, so the view exists before the settings,
  // definitions and cards are pushed.
  SquadView& view = SceneObject::New("view").Add<SquadView>();
};

TEST_F(SquadViewTest, TellsWhatKeepsASquadAtHome) {
  const Server::SquadSlot leader{SquadGridTypes::Commander, "reeve"};
  // The order of the checks shows here: a squad without troops is Empty before the missing
  // commander matters, and a commander without troops has NoMonsters. A card id that the player
  // doesn't own is passed over, so the last squad is still Idle through its toad.
  const struct {
    std::vector<Server::SquadSlot> cards;
    SquadStates state;
  } cases[] = {
      {{}, Empty},
      {{{FrontTop, "none"}}, Empty},
      {{{FrontTop, "toad"}}, InvalidLayout},
      {{leader}, NoMonsters},
      {{leader, {FrontTop, "none"}}, NoMonsters},
      {{leader, {FrontTop, "toad"}}, Idle},
      {{leader, {FrontBottom, "toad"}}, InvalidLayout},
      {{leader, {FrontTop, "toad"}, {BackTop, "pale"}}, OverCost},
      {{leader, {FrontTop, "unknown"}, {BackTop, "toad"}}, Idle},
  };
  for (const auto& [cards, state] : cases) {
    view.SetItem(Own(Record(cards)));
    EXPECT_EQ(*view.State, state) << cards.size();
    EXPECT_EQ(*view.CanDeploy, state == Idle);
    EXPECT_TRUE(view.CanModify);
  }
  // There is no SetItem after this one; the view must hear of the change through the squad it
  // already holds.
  Server::Squad stationed = Record({leader, {FrontTop, "toad"}});
  stationed.stationedBaseId = "b2";
  stationed.stationedBaseType = Entities::City;
  Own(stationed);
  EXPECT_EQ(*view.State, Stationed) << "a push is seen at once";
  EXPECT_EQ(*view.Labels[LabelTypes::State], "Stationed: City");
}

TEST_F(SquadViewTest, AnotherSquadOrNoneLeavesNothingBehind) {
  view.SetItem(Own(Marching(Tasks::Attack, -100, 100)));
  EXPECT_EQ((*view.Cards[FrontTop])->InventoryId, "toad");
  EXPECT_TRUE(view.ValidSlots[BackTop] && view.SlotFilled[FrontTop] && view.HasCommander);
  EXPECT_EQ(view.CurrentTroops, 20);
  // The threshold is 50 as well, so a stamina right at the limit already counts as low.
  EXPECT_EQ(view.LowestStamina, 50);
  EXPECT_TRUE(view.LowStamina);
  // An empty item must reset what the marching squad has set, or a reused view would show the
  // slots and times of the squad before.
  view.SetItem({});
  EXPECT_TRUE(view.Locked && view.IsEmpty);
  EXPECT_FALSE(view.ValidSlots[BackTop] || view.SlotFilled[FrontTop] || view.HasCommander);
  EXPECT_FALSE(view.LowStamina || view.LowestStamina > 0);
  EXPECT_EQ(*view.State, Empty);
  EXPECT_EQ(*view.Labels[LabelTypes::Name] + *view.Labels[LabelTypes::State], "");
  EXPECT_EQ(view.TimeLeftToDestination, TimeSpan());
}

TEST_F(SquadViewTest, TrainingTellsHowLongItTakes) {
  Server::Card trained = Card("toad", kToad, 1, 20);
  trained.statTroopsInProduction = 5;
  // The odd half second keeps the shown time clear of the edge between two whole seconds: 80.5
  // reads 01:20, and 50 seconds later 30.5 reads 00:30.
  trained.productionEndTime = In(80.5);
  Own(trained);
  view.SetItem(Own(Record({{SquadGridTypes::Commander, "reeve"}, {FrontTop, "toad"}})));
  EXPECT_EQ(*view.Labels[LabelTypes::State], "Training · 01:20");
  // After the second skip the end time has passed, but the troops are still in production, so the
  // word stays and only the time goes.
  for (const char* later : {"Training · 00:30", "Training"}) {
    Skip(50);
    Frames(1, 0);
    EXPECT_EQ(*view.Labels[LabelTypes::State], later);
  }
}

TEST_F(SquadViewTest, FollowsASquadOnItsWay) {
  view.SetItem(Own(Marching(Tasks::Attack, -100, 100)));
  EXPECT_NEAR(view.PositionOnGrid->x, 12, 0.01);
  EXPECT_NEAR(view.RemainingMovement().x, 2, 0.01);
  EXPECT_FALSE(view.CanModify || view.ReachedDestination);
  // 150 of the 200 seconds are over, so the squad has done three quarters of the 4 tiles and
  // stands at x = 13.
  Skip(50);
  Frames(1, 0);
  EXPECT_NEAR(view.TimeLeftToDestination->TotalSeconds(), 50, 0.01);
  EXPECT_NEAR(view.PositionOnGrid->x, 13, 0.01);
  // Now it is 10 seconds past the end time.
  Skip(60);
  Frames(1, 0);
  EXPECT_TRUE(view.ReachedDestination && view.BattleInProgress);

  // Another squad may have to wait until it is drawn.
  SceneObject::New("queue").Add<SquadViewManager>().maxOperations = 0;
  // With no operations allowed per frame the update for this squad stays queued, and the view has
  // to live through two frames with a new item and the old squad's values without logging an error
  // from OnUpdate. FlushAll then does the waiting work.
  Server::Squad other = Record({});
  other.squadId = "other";
  view.SetItem(Own(other));
  Frames(2);
  EXPECT_THAT(logged, testing::Not(testing::Contains(testing::HasSubstr("OnUpdate"))));
  SquadViewManager::Instance->FlushAll();
  EXPECT_FALSE(view.TimesToDestinationValid);
}

TEST_F(SquadViewTest, ShowsTheWayToAPlaceWhereItCouldGo) {
  world.game.On<Server::CalculateSquadMoveSpeed>([](auto& client, const auto& request) {
    client.Push(Server::CalculateSquadMoveSpeedResponse{.squadId = request.squadId, .speed = 10});
  });
  auto& other = SceneObject::New("other").Add<SquadView>();
  const Ref<Squad> squad = Own(Record({{SquadGridTypes::Commander, "reeve"}, {FrontTop, "toad"}}));
  const Ref<Tile> tile = New<Tile>(15, 20, nullptr);
  // Two views ask for the same squad, and both must get their answer. Until the speed is known the
  // time isn't valid, but the squad can already be chosen.
  for (SquadView* each : {&view, &other}) {
    each->SetItem(squad);
    each->SetCustomDestination(tile);
    EXPECT_FALSE(each->TimesToDestinationValid);
    EXPECT_TRUE(each->ValidForSelection);
  }
  EXPECT_TRUE(Until([&] { return view.TimesToDestinationValid && other.TimesToDestinationValid; }));
  // The way from x = 10 to 15 is 5 tiles, and at speed 10 that takes half an hour, so the speed is
  // in tiles per hour.
  EXPECT_EQ(other.TimeLeftToDestination->TotalSeconds(), 1800);
  EXPECT_EQ(view.RemainingMovement(), Vector2(5, 0));

  // Nobody attacks his own city, and an ark's squads must wait until it has landed.
  const Vector2 city = BaseState::Instance->City()->Location;
  view.SetCustomDestination(New<Tile>(int(city.x), int(city.y), nullptr));
  EXPECT_FALSE(view.ValidForSelection);
  view.SetCustomDestination({});
  EXPECT_TRUE(view.ValidForSelection);
  EXPECT_EQ(view.RemainingMovement(), Vector2());
  EXPECT_FALSE(view.TimesToDestinationValid);
  // The base is written straight into the model, so the view is told to read it again. Without a
  // destination the squad stays selectable; the same tile that was fine before now rules it out.
  squad->BaseId = "b3";
  view.RefreshImmediate();
  EXPECT_TRUE(view.ValidForSelection) << "for what it needn't leave the ark for";
  view.SetCustomDestination(tile);
  EXPECT_FALSE(view.ValidForSelection);
}

TEST_F(SquadViewTest, AQuickReturnCostsByTheTimeThatIsLeft) {
  server.Push(Server::UpdateGameDefinitions{
      .storeItems = {{.type = StoreItems::QuickReturn, .currency = Resources::Gold, .cost = 7}}});
  Set({{GlobalSettings::QuickReturnFreeTimeSeconds, "10"},
       {GlobalSettings::QuickReturnTimeStepSeconds, "50"}});
  view.SetItem(Own(Marching(Tasks::Return, -100, 120)));
  // Steps of 50 seconds that have begun count in full: the 120 seconds left make 3 steps, at 7
  // gold each.
  EXPECT_EQ(view.CompiledQuickReturnCost->Amount, 21);
  // 5 seconds are left, which is within the 10 that are free. The request must still go out when
  // it costs nothing.
  Skip(115);
  Frames(1);
  EXPECT_EQ(view.CompiledQuickReturnCost->Amount, 0);
  view.OnQuickReturn();
  EXPECT_EQ(server.Next<Server::SquadQuickReturn>().squadId, "s");
}

}  // namespace
