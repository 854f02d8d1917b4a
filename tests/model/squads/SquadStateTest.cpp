/*
 * Drives the client's squad store against a simulated server: tests push records or script how a
 * request is handled, give an order and then run frames with Until until the expected state has
 * come. SquadStateTest builds its squads by hand through Add, while LocalArmyTest uses the army of
 * the local world and so covers whole marches, battles and swaps. Answers come frames later, so a
 * check straight after a request sees the squad still waiting. Several cases refuse a request or
 * cut the line halfway, and look that the squads are free again or that a dialog is open just
 * where the order had no effect.
 */
#include "model/squads/SquadState.h"

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "model/bases/BaseState.h"
#include "model/cards/ArmyTest.h"
#include "model/entities/EntityState.h"
#include "model/notifications/NotificationState.h"
#include "support/HearsAnswers.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "world/game/SquadRoster.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class SquadStateTest : public ArmyTest {
 protected:
  // An id that was added before updates the squad that is already there, so the returned Ref can
  // be the one of an earlier call. With an empty card name the record has no cards at all, rather
  // than a slot without a card.
  Ref<Squad> Add(const std::string& id, const std::string& card = "", bool isInArena = false,
                 SquadStates state = SquadStates::Idle) {
    Server::Squad record{
        .squadId = id, .baseId = "b1", .state = state, .playerId = "1", .isInArena = isInArena};
    if (!card.empty()) record.cards = {{SquadGridTypes::FrontTop, card}};
    return Own(record);
  }
};

TEST_F(SquadStateTest, SquadsStayTheSameObjectsUntilAReset) {
  const Ref<Squad> squad = Add("s", "a");
  // The second record has the same id and another card: the object stays, its cards are replaced.
  // Whoever holds a Ref to a squad relies on this between resets.
  EXPECT_EQ(Add("s", "b"), squad);
  EXPECT_FALSE(squad->ContainsCard("a"));
  int pushes = 0;
  SquadState::_onUpdateSquadStates += {kNoOwner, [&] { ++pushes; }};
  // The reset names no squads, so what was there is dropped. The listener is added after both
  // calls of Add and therefore counts this message alone.
  server.Push(Server::UpdateSquadStates{.reset = true});
  EXPECT_THAT(Squads().Squads, IsEmpty());
  EXPECT_EQ(pushes, 1);
}

TEST_F(SquadStateTest, AttackersComeBackAfterAReset) {
  // A march of player 2 against player 1 that began 50 seconds ago and has 500 to go, so it is
  // still under way whenever the test looks.
  const Server::SquadMovements marches{
      .movements = {{.id = "e",
                     .playerId = "2",
                     .defenderId = "1",
                     .task = Server::Task{.startLocation = Server::FloatCoord{0, 0},
                                          .endLocation = Server::Coord{10, 20},
                                          .startTime = In(-50),
                                          .endTime = In(500)}}}};
  // Must stand before the reset is pushed. The reset itself carries no marches, so "e" can return
  // only by a request for them, which this handler answers with the same march as before.
  world.game.On<Server::RequestSquadMovements>(
      [marches](auto& client, const auto&) { client.Push(marches); });
  server.Push(marches);
  ASSERT_TRUE(Squads().Squads["e"]);
  server.Push(Server::UpdateSquadStates{.reset = true});
  EXPECT_TRUE(Until([&] { return bool(Squads().Squads["e"]); }));
}

TEST_F(SquadStateTest, WhoStopsListeningHidesNobodyElse) {
  std::string heard;
  SquadState::_onUpdateSquadStates += {kNoOwner, [&] { heard += "a"; }};
  // Declared apart from its value because the lambda needs the callback itself to take it off the
  // event again.
  Callback<void(const Server::UpdateSquadStates&)> once;
  // The removal happens while the event is still going through its listeners. The one behind must
  // get its turn all the same, and none may be called twice.
  once = {kNoOwner, [&](const auto&) { heard += "b", SquadState::_onUpdateSquadStates -= once; }};
  SquadState::_onUpdateSquadStates += once;
  SquadState::_onUpdateSquadStates += {kNoOwner, [&] { heard += "c"; }};
  Add("s");
  // One Add raises the event once, in the order in which the listeners came. If the removal of the
  // second shifted the list under the loop, the "c" would be missing.
  EXPECT_EQ(heard, "abc");
}

TEST_F(SquadStateTest, ACardIsInTheSquadThatMarches) {
  Add("arena", "a", true);
  // A squad in the arena holds copies of cards that may also march, so the search by card passes
  // over it. The search by base below counts it, which makes two squads in "b1".
  EXPECT_FALSE(Squads().GetSquadContainingCard("a"));
  const Ref<Squad> squad = Add("s", "a");
  EXPECT_EQ(Squads().GetSquadContainingCard("a"), squad);
  EXPECT_THAT(Squads().GetSquadsInBase("b1"), SizeIs(2));
  EXPECT_THAT(Squads().GetSquadsInBase("b2"), IsEmpty());
}

TEST_F(SquadStateTest, ARefusedChangeAsksForWhatIsTrue) {
  const Ref<Squad> squad = Add("s", "a");
  // Changes the client's squad alone; the server has heard nothing of "b" yet. It is this second
  // card that the request carries and that the refusal has to take back.
  squad->SquadCards.Set(SquadGridTypes::BackTop, "b");  // as the player's page shows it
  world.game.Refuse<Server::ConfigureSquads>();
  // What the server holds to be true: the squad with "a" only. The client has to ask for it after
  // the refusal, since a refusal doesn't bring the old cards with it.
  world.game.On<Server::RequestSquads>([](auto& client, const auto&) {
    client.Push(Server::UpdateSquadStates{
        .squads = {{.squadId = "s", .cards = {{SquadGridTypes::FrontTop, "a"}}}}});
  });
  // An empty list starts no request, so the state is up to date at once instead of waiting for an
  // answer.
  Squads().RequestConfigureSquads({});
  EXPECT_TRUE(Squads().IsUpToDate());
  Squads().RequestConfigureSquads({squad->ToServerSquad()});
  Squads().RequestSwapSquads(*squad, *squad);  // waits for its turn
  EXPECT_TRUE(squad->NetworkBusy);
  EXPECT_TRUE(Until([&] { return !squad->ContainsCard("b"); }));
  // Both cards went out, "a" and "b", though the squad has only one again by now: the request
  // holds the cards of the moment it was made.
  EXPECT_THAT(server.Next<Server::ConfigureSquads>().squads.front().cards, SizeIs(2));
  EXPECT_EQ(server.Next<Server::RequestSwapSquads>().firstSquadId, "s");
  // The refused change must not block the swap behind it, and the busy mark has to go once both
  // are through.
  EXPECT_TRUE(Until([&] { return Squads().IsUpToDate() && !squad->NetworkBusy; }));
}

TEST_F(SquadStateTest, FailuresLeaveTheWayFreeForTheNextRequest) {
  const Ref<Squad> squad = Add("s", "", false, SquadStates::Returning);
  world.game.Refuse<Server::RequestSquads>();
  Squads().RequestSquadState();
  // False while the question is open. The refusal counts as an end too, or every later request
  // would wait for squads that don't come.
  EXPECT_FALSE(Squads().IsUpToDate());
  EXPECT_TRUE(Until([&] { return Squads().IsUpToDate(); }));

  // Held back, the request has neither an answer nor a refusal, so the cut below catches it while
  // it is open.
  world.game.Hold<Server::SquadQuickReturn>();
  bool isOnItsWay = false;
  Squads().RequestSquadQuickReturn(*squad, {kNoOwner, [&] { isOnItsWay = true; }});
  // The callback comes within the call, when the order is given, and not with the server's answer,
  // which is still held.
  EXPECT_TRUE(isOnItsWay && squad->NetworkBusy);
  Frames(5);
  world.game.Cut();
  EXPECT_TRUE(Until([&] {  // the login brings others in its place
    // Looked up by id each time, since the login replaces the squads. It may be missing
    // altogether, which is as good as no longer being busy; the old Ref serves only for its id.
    const Ref<Squad> now = Squads().Squads[squad->SquadId];
    return Squads().IsUpToDate() && !(now && now->NetworkBusy);
  }));
}

/// With the army that the local world gives the player.
class LocalArmyTest : public StateTest {
 protected:
  // Looks the squad up at each call, because a fresh list from the server replaces the objects and
  // a kept reference would dangle. The id must exist: the result is dereferenced unchecked.
  static Squad& Get(const std::string& id) { return *SquadState::Instance->Squads[id]; }
};

TEST_F(LocalArmyTest, MarchesOutAndComesHome) {
  EXPECT_EQ(Get("s1").SquadOrCommanderName(), "Hearthguard");
  EXPECT_EQ(Get("s2").SquadOrCommanderName(), "Hesper, who reads the mist");
  EXPECT_GT(BaseState::Instance->CountMonstersInBase("b1", false), 500);
  EXPECT_GT(Get("s1").GetSiegeCapability(), 0);
  GameServer4X::Send(
      Server::AttackMoveSquad{.squadId = "s1", .destination = Server::Coord{50, 25}});
  // Each order is fit for one state only, so every step waits for the last: Deploying can be
  // cancelled, Returning can be hurried, and Idle ends the round.
  EXPECT_TRUE(Until([] { return Get("s1").State == SquadStates::Deploying; }));
  SquadState::Instance->RequestSquadCancelAction(Get("s1"));
  EXPECT_TRUE(Until([] { return Get("s1").State == SquadStates::Returning; }));
  SquadState::Instance->RequestSquadQuickReturn(Get("s1"));
  EXPECT_TRUE(Until([] { return Get("s1").State == SquadStates::Idle; }));
}

TEST_F(LocalArmyTest, ACallThatIsLostWithTheLineIsMissedOnlyWhereTheSquadMarchesOn) {
  // For "s1" the world carries the order out and then loses the line, so only the answer is
  // missing. For "s2" the line goes before anything has changed. The client can tell the two apart
  // only by the squads that the next login brings.
  world.game.On<Server::SquadCancelAction>([this](auto&, const auto& request) {
    if (request.squadId == "s1") {
      world.Shared<SquadRoster>().At("s1").state = SquadStates::Returning;
    }
    world.game.Cut();
  });
  // "s1" has to come first: it expects no dialog at all, and the one that "s2" leaves open would
  // spoil that.
  for (const std::string id : {"s1", "s2"}) {
    GameServer4X::Send(
        Server::AttackMoveSquad{.squadId = id, .destination = Server::Coord{50, 25}});
    ASSERT_TRUE(Until([&] { return Get(id).State == SquadStates::Deploying; }));
    SquadState::Instance->RequestSquadCancelAction(Get(id));
    EXPECT_TRUE(Until(HearsAnswers()));
    EXPECT_EQ(DialogSystem::Empty(), id == "s1");
  }
}

/// An order that comes too late has changed nothing.
TEST_F(LocalArmyTest, OnlyWhoIsStillUnderWayRefusesToHurryHome) {
  GameServer4X::Send(
      Server::AttackMoveSquad{.squadId = "s1", .destination = Server::Coord{50, 25}});
  ASSERT_TRUE(Until([] { return Get("s1").State == SquadStates::Deploying; }));
  SquadState::Instance->RequestSquadCancelAction(Get("s1"));
  ASSERT_TRUE(Until([] { return Get("s1").State == SquadStates::Returning; }));
  // The squad must still be returning in the first round, so the round in which it gets home comes
  // second. There the refusal takes nothing from the player, as the squad is where he wanted it.
  for (const bool isHome : {false, true}) {
    world.game.Hold<Server::SquadQuickReturn>();
    SquadState::Instance->RequestSquadQuickReturn(Get("s1"));
    // The news that the squad is home must fall between request and refusal, so the test goes on
    // only when the world has the request in hand.
    ASSERT_TRUE(Until([this] { return world.game.IsHolding(); }));
    Server::Squad squad = Get("s1").ToServerSquad();
    squad.state = SquadStates::Idle;
    if (isHome) server.Push(Server::UpdateSquadStates{.squads = {squad}});
    // Set before the release, since the held request meets whatever handler is in place when it is
    // let go.
    world.game.Refuse<Server::SquadQuickReturn>();
    world.game.Release();
    EXPECT_TRUE(Until(HearsAnswers()));
    EXPECT_EQ(DialogSystem::Empty(), isHome);
    // Clears the dialog of the first round, so that the second sees only its own.
    DialogSystem::CloseAllPages(true);
  }
}

TEST_F(LocalArmyTest, ASquadGetsItsNameUnderWay) {
  GameServer4X::Send(
      Server::AttackMoveSquad{.squadId = "s1", .destination = Server::Coord{50, 25}});
  ASSERT_TRUE(Until([] { return Get("s1").State == SquadStates::Deploying; }));
  // A full copy of the record, so that only the name differs in what is sent. The march must go on
  // as it was when the server's answer comes back.
  Server::Squad wish = Get("s1").ToServerSquad();
  wish.name = "Wayfarers";
  SquadState::Instance->RequestConfigureSquads({wish});
  EXPECT_TRUE(Until([] { return Get("s1").Name == "Wayfarers"; }));
  EXPECT_EQ(Get("s1").State, SquadStates::Deploying);
}

TEST_F(LocalArmyTest, ASwapThatIsLostWithTheLineIsMissedOnlyWhereTheSquadsHaveStayed) {
  // True comes first for the sake of the dialogs: the round without an effect leaves one open.
  for (const bool isDone : {true, false}) {
    // The flag is copied because the handler stays with the world when the loop's variable is
    // gone.
    world.game.On<Server::RequestSwapSquads>([=, this](auto&, const auto&) {
      auto& roster = world.Shared<SquadRoster>();
      // Exchanges the bases in the world's own list, as the real handler would, and the client
      // learns of it only after the line is back.
      if (isDone) std::swap(roster.At("s1").baseId, roster.At("s3").baseId);
      world.game.Cut();
    });
    SquadState::Instance->RequestSwapSquads(Get("s1"), Get("s3"));
    // Takes the request first, so that the wait for answers begins after the line was cut and not
    // before.
    server.Next<Server::RequestSwapSquads>();
    EXPECT_TRUE(Until(HearsAnswers()));
    EXPECT_EQ(DialogSystem::Empty(), isDone);
  }
}

TEST_F(LocalArmyTest, AnEmptySquadIsIdleButDoesNotMarch) {
  EXPECT_EQ(Get("s4").State, SquadStates::Idle);
  // Zero means that no status has come yet. The order fails by its status, while the squad's state
  // gives no hint that it can't march.
  int refused = 0;
  GameServer4X::Send(Server::AttackMoveSquad{.squadId = "s4", .destination = Server::Coord{50, 25}},
                     {kNoOwner, [&](int, int status) { refused = status; }});
  EXPECT_TRUE(Until([&] { return refused != 0; }));
}

TEST_F(LocalArmyTest, APlayerMayTakeHisTimeToConfirm) {
  // All squads are sent anew meanwhile, and replaced.
  const auto confirm = [this] {
    // Taken before any frame runs, so that the action belongs to the question that was just asked.
    const GuiPageData question = DialogSystem::GetAllPageDatas().back();
    // A Handle doesn't keep the squad alive and turns false when it is gone; a Ref would prevent
    // the very thing that is waited for. The action then runs without the object that asked, and
    // has to find the squad of the same id.
    const Handle<Squad> before(Get("s1"));
    SquadState::Instance->RequestSquadState();
    EXPECT_TRUE(Until([&] { return !before; }));
    question.parameters.As<ConfirmationDialogParameters>()->okAction();
  };
  GameServer4X::Send(
      Server::AttackMoveSquad{.squadId = "s1", .destination = Server::Coord{50, 25}});
  EXPECT_TRUE(Until([] { return Get("s1").State == SquadStates::Deploying; }));
  // This one and QuickReturn ask the player first, unlike the Request methods of SquadState, which
  // send at once.
  Get("s1").CancelDeployment();
  confirm();
  EXPECT_TRUE(Until([] { return Get("s1").State == SquadStates::Returning; }));
  Get("s1").QuickReturn();
  confirm();
  EXPECT_TRUE(Until([] { return Get("s1").State == SquadStates::Idle; }));
}

TEST_F(LocalArmyTest, WhatIsAskedWhileAllSquadsComeAnewIsSentOnce) {
  GameServer4X::Send(
      Server::AttackMoveSquad{.squadId = "s1", .destination = Server::Coord{50, 25}});
  ASSERT_TRUE(Until([] { return Get("s1").State == SquadStates::Deploying; }));
  SquadState::Instance->RequestSquadCancelAction(Get("s1"));
  ASSERT_TRUE(Until([] { return Get("s1").State == SquadStates::Returning; }));
  const Handle<Squad> before(Get("s1"));
  // From here until the list arrives, the orders below are given to squads that are about to be
  // replaced.
  SquadState::Instance->RequestSquadState();
  SquadState::Instance->RequestSquadQuickReturn(Get("s1"));
  SquadState::Instance->RequestSquadQuickReturn(Get("s1"));  // a second tap
  // Waits behind the others. "s3" stands in "b3", which is how the base of "s2" tells that the
  // swap was carried out.
  SquadState::Instance->RequestSwapSquads(Get("s2"), Get("s3"));
  EXPECT_TRUE(Until([] { return Get("s1").State == SquadStates::Idle; }));
  EXPECT_FALSE(before) << "another object is home by now";
  EXPECT_TRUE(Until([] { return Get("s2").BaseId == "b3" && SquadState::Instance->IsUpToDate(); }));
  // Take removes one request that the server has received. One is found and a second is not, so
  // the two taps were sent as one order.
  EXPECT_TRUE(world.game.Take<Server::SquadQuickReturn>());
  EXPECT_FALSE(world.game.Take<Server::SquadQuickReturn>());
  EXPECT_TRUE(Until(HearsAnswers()));
  EXPECT_FALSE(Get("s1").NetworkBusy || Get("s2").NetworkBusy);
}

TEST_F(LocalArmyTest, WhoFallsInABattleIsGone) {
  // Read anew at each call, as the number grows with each report.
  const auto reports = [] {
    return *NotificationState::UnseenNotifications[NotificationBadges::Report];
  };
  const int troops = Get("s1").GetTroopCountWithProduction().count, unseen = reports();
  // Each battle is awaited by its report before the next begins, because the squad can't fight two
  // at once: the count goes to one more than before, then to two more.
  for (int battle = 1; battle <= 2; ++battle) {
    GameServer4X::Send(Server::BattleMonsterNestSquad{.squadId = "s1"});
    EXPECT_TRUE(Until([&] { return reports() == unseen + battle; }));
  }
  EXPECT_TRUE(Until([&] { return Get("s1").GetTroopCountWithProduction().count < troops; }));
}

TEST_F(LocalArmyTest, CardsAndSquadsMoveTogether) {
  // Both squads go in one request. Sent singly, the first would claim cards that the other still
  // holds.
  Server::Squad wish = Get("s1").ToServerSquad(), other = Get("s2").ToServerSquad();
  std::swap(wish.cards, other.cards);
  SquadState::Instance->RequestConfigureSquads({wish, other});
  EXPECT_TRUE(Until([] { return Get("s2").ContainsCard("m2"); }));
  // The card keeps its own note of the squad it is in, which has to follow the squad's list of
  // cards.
  EXPECT_EQ(
      CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)["m2"]->SquadId,
      "s2");
  EXPECT_TRUE(Until([] { return SquadState::Instance->IsUpToDate(); }));
  SquadState::Instance->RequestSwapSquads(Get("s1"), Get("s3"));
  EXPECT_TRUE(Until([] { return Get("s1").BaseId == "b3"; }));
  // The base lists its squads too: "s3" has left, and "s1" stands behind "s5", which was there
  // already.
  EXPECT_THAT(BaseState::Instance->GetBase("b3")->OwnedSquadIds, ElementsAre("s5", "s1"));
}

TEST_F(LocalArmyTest, SkillsCostWhatTheClientShows) {
  // Looked up at each call, because the upgrade can put another object under the same id. "before"
  // keeps the old one, whose next level gives the price and the duration.
  const auto skill = [] { return EntityState::Instance->EntitiesById["m6/1"]; };
  const Ref<Entity> before = skill();
  const std::int32_t price = before->NextLevelDefinition()->GetResourceCosts()[Resources::Mana];
  const std::int32_t mana = Me().GetResourceCurrentAmount(Resources::Mana);
  EntityState::Instance->RequestEntityUpgrade(before, false);
  EXPECT_TRUE(Until([&] { return skill()->HasUpgrades(); }));
  EXPECT_GT(price, 0);
  EXPECT_EQ(Me().GetResourceCurrentAmount(Resources::Mana), mana - price);
  const Ref<EntityUpgrade> upgrade = skill()->CurrentUpgrade();
  const int faster = GameDefinitions::GlobalSettingAsInt(GlobalSettings::SkillResearchSpeedBonus);
  EXPECT_GT(faster, 0) << "he has a laboratory";
  // A bonus of 20 would leave 80 percent of the duration. The 100.0 matters: divided as whole
  // numbers, a bonus below 100 would come to 0.
  EXPECT_NEAR((upgrade->EndTime - upgrade->StartTime).TotalSeconds(),
              before->NextLevelDefinition()->duration * (1 - faster / 100.0), 0.01);
}

}  // namespace
