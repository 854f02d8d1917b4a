/*
 * Tests the arena's campaigns and their contests, from asking for them through the entry, the
 * battle and its end to the reward. The fixture silences the local world's handlers for the
 * campaigns, the contests and the entry, so a test decides by its pushes what is answered and
 * when. Campaigns come first, since the stages of the chosen one say which contests to ask for.
 * Several tests shut the session down or lose the line to check that nothing stays waiting
 * afterwards.
 */
#include "model/arena/ArenaState.h"

#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "enums/SquadGridTypes.h"
#include "model/StateTest.h"
#include "model/player/PrerequisiteProgress.h"
#include "model/squads/SquadState.h"
#include "protocol/Arena.h"
#include "support/HearsAnswers.h"
#include "ui/pages/DialogSystem.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Campaigns = Server::ArenaCampaignsResult;
using Contests = Server::ArenaContestsResult;

class ArenaStateTest : public StateTest {
 protected:
  ArenaStateTest() {
    // The tests say what comes of a request.
    world.game.On<Server::RequestArenaCampaigns>([](auto&, const auto&) {});
    world.game.On<Server::RequestArenaContests>([](auto&, const auto&) {});
    world.game.On<Server::EnterArenaCampaign>([](auto&, const auto&) {});
    server.Push(Campaigns{
        .arenaCampaigns = {
            {.id = "late", .sortOrder = 2},
            {.id = "early", .stageIds = {"one", "two"}, .haveWon = true, .sortOrder = 1}}});
    State().CampaignId = "early";
  }
  static ArenaState& State() { return *ArenaState::Instance; }
  template <class List>
  static std::vector<std::string> Ids(const List& things) {
    std::vector<std::string> ids;
    for (const auto& thing : things) ids.push_back(thing->ID);
    return ids;
  }
  // The answer lists one, two, three while sortOrder gives two, three, one, so a test can tell
  // which of the two orders a result follows.
  void PushContests() {
    server.Push(
        Contests{.arenaContests = {
                     {.id = "one", .haveWon = true, .battleLogIds = {"b1", "b2"}, .sortOrder = 9},
                     {.id = "two", .loot = {{Resources::Wood, 5, 10}}, .sortOrder = 1},
                     {.id = "three", .haveWon = true, .sortOrder = 5}}});
  }
};

TEST_F(ArenaStateTest, EachStageOpensTheNextInTheOrderOfTheAnswer) {
  std::vector<std::string> told;
  ArenaState::ArenaContestsUpdated +=
      {kNoOwner, [&](const ArenaState::ContestList& contests) { told = Ids(contests); }};
  State().RequestArenaContests();
  EXPECT_THAT(server.Next<Server::RequestArenaContests>().arenaContestIds,
              ElementsAre("one", "two"));
  EXPECT_EQ(State().Status(), StateStatus::Requesting);
  PushContests();
  EXPECT_TRUE(State().IsUpToDate());
  EXPECT_THAT(told, ElementsAre("two", "three", "one"));
  // Entry follows the answer's order: one is first, two opens because one is won, and three stays
  // shut because two is not won, although three itself counts as won.
  EXPECT_TRUE(State().Contests["one"]->CanEnter && State().Contests["two"]->CanEnter);
  EXPECT_FALSE(State().Contests["three"]->CanEnter);
  EXPECT_THAT(State().Contests["two"]->Loot, ElementsAre(ResourceAmount(Resources::Wood, 10)));
  EXPECT_THAT(Ids(State().GetCampaigns()), ElementsAre("early", "late"));
  for (const auto& [id, count] : {std::pair("early", 1), {"late", 0}, {"unknown", 0}}) {
    EXPECT_EQ(PrerequisiteProgress::CurrentCount(Server::Prerequisite{
                  .prerequisiteType = PrerequisiteTypes::Campaign, .campaignId = id}),
              count);
  }
  // A new request drops the contests at once but keeps the old campaigns to show until the answer
  // replaces the whole list.
  State().RequestArenaCampaigns();
  EXPECT_THAT(State().GetContests(), IsEmpty());
  EXPECT_THAT(Ids(State().GetCampaigns()), ElementsAre("early", "late")) << "until the answer";
  server.Push(Campaigns{.arenaCampaigns = {{.id = "new"}}});
  EXPECT_THAT(Ids(State().GetCampaigns()), ElementsAre("new"));
}

TEST_F(ArenaStateTest, AWonCampaignCountsWithoutAVisit) {
  SessionEvents::_onShutdown();  // nobody has looked into the arena yet
  const Server::Prerequisite won{.prerequisiteType = PrerequisiteTypes::Campaign,
                                 .campaignId = "early"};
  // The check itself sends the request when the campaigns are unknown, and says no for now.
  // Repeating it must not send another while the first is open.
  EXPECT_FALSE(PrerequisiteProgress::IsMet(won));
  server.Next<Server::RequestArenaCampaigns>();
  EXPECT_FALSE(PrerequisiteProgress::IsMet(won));
  Frames(5);
  EXPECT_FALSE(world.game.Take<Server::RequestArenaCampaigns>()) << "asked again";
  server.Push(Campaigns{.arenaCampaigns = {{.id = "early", .haveWon = true}}});
  EXPECT_TRUE(PrerequisiteProgress::IsMet(won));
}

TEST_F(ArenaStateTest, ACampaignIsWonWithItsLastContest) {
  server.Push(Campaigns{.arenaCampaigns = {{.id = "early", .stageIds = {"one", "two"}}}});
  const Server::Prerequisite won{.prerequisiteType = PrerequisiteTypes::Campaign,
                                 .campaignId = "early"};
  // Stage two is still to be won here. After the next push both stages of early are won, and that
  // suffices without a new campaign answer.
  PushContests();
  EXPECT_FALSE(PrerequisiteProgress::IsMet(won));
  server.Push(
      Contests{.arenaContests = {{.id = "one", .haveWon = true}, {.id = "two", .haveWon = true}}});
  EXPECT_TRUE(PrerequisiteProgress::IsMet(won));
}

TEST_F(ArenaStateTest, NobodyWaitsForWhatWillNotCome) {
  int heard = 0;
  const AckHandler hear{kNoOwner, [&](int, int status) { heard = status; }};
  State().CampaignId = "unknown";
  State().RequestArenaContests(hear);
  // An unknown campaign has no stages to ask for, so nothing is sent and the handler hears a
  // refusal right away instead of never.
  EXPECT_TRUE(State().IsUpToDate());
  EXPECT_TRUE(IsRefused(std::exchange(heard, 0)));
  EXPECT_FALSE(world.game.Take<Server::RequestArenaContests>());

  State().CampaignId = "early";
  world.game.Refuse<Server::RequestArenaContests>();
  State().RequestArenaContests(hear);
  EXPECT_TRUE(Until([&] { return heard == 1; }));
  EXPECT_TRUE(State().IsUpToDate());

  // Of two requests both must be answered.
  State().RequestArenaCampaigns();
  PushContests();
  // Contests do not answer the campaign request, so the state stays busy; the shutdown drops that
  // request, after which nothing is left to wait for.
  EXPECT_EQ(State().Status(), StateStatus::Requesting);
  SessionEvents::_onShutdown();
  PushContests();
  EXPECT_TRUE(State().IsUpToDate());
}

TEST_F(ArenaStateTest, OnlyTheChosenContestCanBeLeft) {
  PushContests();
  std::vector<std::pair<std::string, bool>> told;
  ArenaState::ArenaContestSelected += {kNoOwner, [&](const Ref<ArenaContest>& one, bool selected) {
                                         told.emplace_back(one ? one->ID : "", selected);
                                       }};
  State().SelectCampaignContest("one", true);
  // Deselecting a contest that is not chosen says nothing. Deselecting the chosen one tells the
  // listeners but keeps ContestId, and an unknown id is told as null.
  State().SelectCampaignContest("two", false);
  State().SelectCampaignContest("one", false);
  EXPECT_EQ(State().ContestId, "one");
  State().SelectCampaignContest("unknown", true);
  EXPECT_THAT(told,
              ElementsAre(std::pair("one", true), std::pair("one", false), std::pair("", true)));
}

TEST_F(ArenaStateTest, TheBattleShowsOnceItIsFoughtAndLeadsBack) {
  PushContests();
  const std::vector<std::string> battles = {"b1", "b2"};
  const Server::ArenaBattleFinished finished{.arenaContestId = "one"};
  State().SquadId = "s1";
  State().SelectCampaignContest("one", true);
  // A finished battle counts only after an entry, and only for the contest entered: this one and
  // the one for two below are both ignored.
  server.Push(finished);  // of which nobody has asked
  EXPECT_FALSE(State().IsPlayingBattle(battles));
  State().EnterArenaCampaignContest();
  const auto entry = server.Next<Server::EnterArenaCampaign>();
  EXPECT_EQ(entry.squadId, "s1");
  EXPECT_EQ(entry.arenaCampaignId, "early");
  EXPECT_EQ(entry.arenaContestId, "one");
  EXPECT_TRUE(entry.runNow);
  server.Push(Server::ArenaBattleFinished{.arenaContestId = "two"});
  EXPECT_FALSE(State().IsPlayingBattle(battles));
  server.Push(finished);
  EXPECT_TRUE(State().IsPlayingBattle(battles));
  // The logs have to match in order as well, so b2 before b1 is another battle.
  EXPECT_FALSE(State().IsPlayingBattle({"b2", "b1"}));

  State().OnEndBattle({"b1"});
  EXPECT_TRUE(State().IsPlayingBattle(battles)) << "another one has ended";
  // Ending the right battle clears the contests and the choice, so the outcome has to be asked for
  // again.
  State().OnEndBattle(battles);
  EXPECT_FALSE(State().IsPlayingBattle(battles));
  EXPECT_THAT(State().GetContests(), IsEmpty()) << "the page asks how they stand now";
  EXPECT_EQ(State().ContestId, "");
}

TEST_F(ArenaStateTest, ARefusedEntryWaitsForNoBattle) {
  PushContests();
  State().SelectCampaignContest("one", true);
  world.game.Refuse<Server::EnterArenaCampaign>();
  State().EnterArenaCampaignContest();
  EXPECT_TRUE(Until([] { return !ArenaState::IsEntering(); }));
  server.Push(Server::ArenaBattleFinished{.arenaContestId = "one"});
  EXPECT_FALSE(State().IsPlayingBattle({"b1", "b2"}));
}

TEST_F(ArenaStateTest, AfterABreakItAsksWhatCameOfTheBattle) {
  PushContests();
  State().SelectCampaignContest("one", true);
  world.game.Hold<Server::EnterArenaCampaign>();
  State().EnterArenaCampaignContest();
  // Whether the entry went through is unknown once the line is gone, so the contests are asked for
  // again.
  LoseLine();
  EXPECT_THAT(server.Next<Server::RequestArenaContests>().arenaContestIds,
              ElementsAre("one", "two"));
}

TEST_F(ArenaStateTest, TheArenaSquadTakesOverAnotherOnesCards) {
  using enum SquadGridTypes;
  server.Push(Server::UpdateSquadStates{
      .squads = {{.squadId = "real", .cards = {{FrontTop, "m1"}, {BackTop, "m2"}}},
                 {.squadId = "arena", .cards = {{FrontBottom, "m3"}}, .isSpecialArenaSquad = true}},
      .reset = true});
  const Ref<Squad> real = SquadState::Instance->Squads["real"],
                   arena = SquadState::Instance->Squads["arena"];
  // Before the unit screen has been shown, the call changes nothing. Showing it sets SquadId to
  // the squad flagged for the arena, whose cards the second call replaces: m3 goes, m1 and m2
  // come.
  State().SetCampaignContestUnit(*real);
  EXPECT_TRUE(arena->ContainsCard("m3"));
  State().ShowCampaignContestUnitScreen();
  EXPECT_EQ(State().SquadId, "arena");
  State().SetCampaignContestUnit(*real);
  EXPECT_TRUE(arena->ContainsCard("m1") && arena->ContainsCard("m2"));
  EXPECT_FALSE(arena->ContainsCard("m3"));
}

TEST_F(ArenaStateTest, ARewardThatIsAskedForAsTheLineBreaksIsMissedOnlyWhereItStillWaits) {
  PushContests();
  // The claimed round has to come first: the unclaimed one leaves a dialog open, and the check for
  // an empty DialogSystem would then fail.
  for (const bool isClaimed : {true, false}) {
    // Copies isClaimed, because the handler outlives the round's variable.
    world.game.On<Server::RequestArenaContests>([=](auto& client, const auto&) {
      client.Push(Contests{
          .arenaContests = {{.id = "one", .haveWon = true, .haveClaimedLoot = isClaimed}}});
    });
    world.game.Hold<Server::ClaimArenaContestLoot>();
    State().CollectCampaignContestReward("one");
    LoseLine();
    EXPECT_TRUE(Until(HearsAnswers()));
    EXPECT_TRUE(Until(HearsAnswers())) << "to what was asked after the first";
    // The claim's own answer was lost, so the renewed contests decide: a reward still unclaimed
    // opens a dialog, one already claimed stays silent.
    EXPECT_EQ(DialogSystem::Empty(), isClaimed);
  }
}

TEST_F(ArenaStateTest, LootIsCollectedOnceThoughTheContestsComeAnew) {
  world.game.Hold<Server::ClaimArenaContestLoot>();
  for (int i = 0; i < 2; ++i) {
    PushContests();
    // The second push renews the contests while the claim is open. The running claim has to be
    // remembered apart from them, so that the second call sends nothing.
    State().CollectCampaignContestReward("one");
    EXPECT_TRUE(ArenaState::IsCollecting("one"));
  }
  world.game.Release();
  EXPECT_TRUE(Until([] { return !ArenaState::IsCollecting("one"); }));
  EXPECT_TRUE(world.game.Take<Server::ClaimArenaContestLoot>());
  EXPECT_FALSE(world.game.Take<Server::ClaimArenaContestLoot>());
}

}  // namespace
