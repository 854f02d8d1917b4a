/*
 * Checks how changes to squads show at once on the player's side, while they wait as drafts to be
 * sent and confirmed. A test changes squads through the one instance of the drafts, reads the
 * result from the SquadState and then looks at the requests that reached the local server. Drafts
 * go out as frames pass, so Frames or Until stands between a change and its request. Holding,
 * refusing or replacing the server's answer makes the cases where its news and a draft disagree.
 */
#include "squads/army/SquadDrafts.h"

#include "enums/SquadGridTypes.h"
#include "model/StateTest.h"
#include "model/squads/SquadState.h"
#include "session/GameSequence.h"

namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;
using enum SquadGridTypes;

/// With the army of the local world: m2 leads the front of s1, m9 stands in the back of s2, m11 is
/// free.
class SquadDraftsTest : public StateTest {
 protected:
  static SquadDrafts& Drafts() { return *SquadDrafts::Instance; }
  // Looked up anew by each call, so a check after news from the server reads the squad that is
  // there by then. The id has to exist.
  static Squad& Get(const std::string& id) { return *SquadState::Instance->Squads[id]; }
  static const Card& Monster(const std::string& id) {
    return *CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)[id];
  }
  // Keeps the order of the request; a squad without an id gives an empty entry. Tests for which
  // the order has no meaning compare with UnorderedElementsAre.
  static std::vector<std::string> SquadsIn(const Server::ConfigureSquads& request) {
    std::vector<std::string> ids;
    for (const auto& squad : request.squads) ids.push_back(squad.squadId.value_or(""));
    return ids;
  }
  /// What the server has by now.
  void AskAgain() {
    // A check before this may be met by the draft alone. After it, the squads have been told by
    // the server again.
    SquadState::Instance->RequestSquadState();
    EXPECT_TRUE(Until([] { return SquadState::Instance->IsUpToDate(); }));
  }
};

// m2 goes from the front of s1 to the place of m9 in s2, and m9 takes the place that m2 has left.
// The swap touches two squads, so a single request has to name both.
TEST_F(SquadDraftsTest, CardsChangePlacesAndBothSquadsAreSentTogether) {
  Drafts().Place(Monster("m2"), Get("s2"), BackTop);
  EXPECT_EQ(Get("s2").SquadCards[BackTop], "m2");
  EXPECT_EQ(Get("s1").SquadCards[FrontTop], "m9");
  EXPECT_EQ(Monster("m9").Squad()->SquadId, "s1") << "though the server has not said so yet";
  EXPECT_THAT(SquadsIn(server.Next<Server::ConfigureSquads>()), UnorderedElementsAre("s1", "s2"));
  AskAgain();
  EXPECT_EQ(Get("s1").SquadCards[FrontTop], "m9");
}

TEST_F(SquadDraftsTest, WhatWasMovedWhileTheServerWasAskedIsSentNext) {
  int changes = 0;
  SquadDrafts::Changed += {kNoOwner, [&] { ++changes; }};
  Drafts().Place(Monster("m11"), Get("s1"), BackMiddle);
  Frames(1);
  Drafts().Place(Monster("m12"), Get("s2"), FrontMiddle);
  Drafts().Remove(Monster("m11"), Get("s1"));
  // Two cards placed and one removed: each call is told at once, whether or not a request is under
  // way.
  EXPECT_EQ(changes, 3);
  Frames(1);
  EXPECT_FALSE(Drafts().IsEmpty());
  EXPECT_TRUE(Until([] { return Drafts().IsEmpty() && SquadState::Instance->IsUpToDate(); }));
  EXPECT_FALSE(Get("s1").ContainsCard("m11")) << "which the first answer has put there";
  // The requests are read in the order in which they came: the first has s1 with m11, the second
  // has what was changed meanwhile, m11 out of s1 and m12 into s2.
  EXPECT_THAT(SquadsIn(server.Next<Server::ConfigureSquads>()), ElementsAre("s1"));
  EXPECT_THAT(SquadsIn(server.Next<Server::ConfigureSquads>()), UnorderedElementsAre("s1", "s2"));
  AskAgain();
  EXPECT_FALSE(Get("s1").ContainsCard("m11"));
  EXPECT_TRUE(Get("s2").ContainsCard("m12"));
}

TEST_F(SquadDraftsTest, APushThatCrossesAChangeDoesNotUndoIt) {
  const Server::Squad before = Get("s1").ToServerSquad();  // a march has ended, for example
  // The answer is kept back until Release, so the push below arrives while the draft is still
  // open.
  world.game.Hold<Server::ConfigureSquads>();
  Drafts().Place(Monster("m11"), Get("s1"), BackMiddle);
  Frames(1);
  server.Push(Server::UpdateSquadStates{.squads = {before}});
  EXPECT_TRUE(Get("s1").ContainsCard("m11"));
  // A second change to the same squad, made before the first is answered; both cards have to be
  // there at the end.
  Drafts().Place(Monster("m12"), Get("s1"), FrontMiddle);
  world.game.Release();
  EXPECT_TRUE(Until([] { return Drafts().IsEmpty(); }));
  AskAgain();
  EXPECT_TRUE(Get("s1").ContainsCard("m11"));
  EXPECT_TRUE(Get("s1").ContainsCard("m12"));
}

TEST_F(SquadDraftsTest, WhatTheServerHasTakenInStaysUntilItTellsSo) {
  const Server::Squad before = Get("s1").ToServerSquad();
  // The request is taken in but no news of the squad follows, so the drafts empty before the
  // server has told the new state.
  world.game.On<Server::ConfigureSquads>([](auto&, const auto&) {});
  Drafts().Place(Monster("m11"), Get("s1"), BackMiddle);
  const Server::Squad after = Get("s1").ToServerSquad();
  EXPECT_TRUE(Until([] { return Drafts().IsEmpty(); }));
  server.Push(Server::UpdateSquadStates{.squads = {before}});  // which the acknowledgement overtook
  EXPECT_TRUE(Get("s1").ContainsCard("m11"));
  // The first push repeats what was sent and so ends the wait for it. From then on the old record
  // is no longer late but real news, and m11 leaves the squad.
  for (const Server::Squad& news : {after, before}) {
    server.Push(Server::UpdateSquadStates{.squads = {news}});
    Frames(1);
  }
  EXPECT_FALSE(Get("s1").ContainsCard("m11")) << "he has lost it since";
}

TEST_F(SquadDraftsTest, AChangeThatIsLostWithTheLineIsMadeAgain) {
  const Server::Squad before = Get("s1").ToServerSquad();
  world.game.Hold<Server::ConfigureSquads>();
  Drafts().Place(Monster("m11"), Get("s1"), BackMiddle);
  // The request is still unanswered when the line breaks. The old state pushed afterwards must not
  // win, and the draft has to be sent again for the server to know m11 in the end.
  LoseLine();
  server.Push(Server::UpdateSquadStates{.squads = {before}});
  EXPECT_TRUE(Get("s1").ContainsCard("m11"));
  EXPECT_TRUE(Until([] { return Drafts().IsEmpty() && SquadState::Instance->IsUpToDate(); }));
  AskAgain();
  EXPECT_TRUE(Get("s1").ContainsCard("m11"));
}

TEST_F(SquadDraftsTest, WhatTheServerMakesOfAChangeCounts) {
  // Captured by value below, with a name that is neither the old one nor the one asked for. Unlike
  // a late push of the old state, such news replaces the player's own version.
  Server::Squad made = Get("s1").ToServerSquad();
  made.name = "Grey *****";
  world.game.On<Server::ConfigureSquads>([made](auto& client, const auto&) {
    client.Push(Server::UpdateSquadStates{.squads = {made}});
  });
  Drafts().Rename(Get("s1"), "Grey words");
  EXPECT_TRUE(Until([] { return Get("s1").Name == "Grey *****"; }));
}

TEST_F(SquadDraftsTest, WhatTheServerRefusesIsTakenBack) {
  world.game.Refuse<Server::ConfigureSquads>();
  Drafts().Place(Monster("m11"), Get("s1"), BackMiddle);
  EXPECT_TRUE(Until([] { return !Monster("m11").IsInSquad(); }));
  EXPECT_TRUE(Get("s1").ContainsCard("m6"));
}

TEST_F(SquadDraftsTest, TheArenaFightsWithCopies) {
  Drafts().Place(Monster("m2"), Get("arena"), BackBottom);
  EXPECT_TRUE(Get("s1").ContainsCard("m2"));
  // Now m2 is in the arena squad already, so this is a swap within it: m1 is found at the back,
  // where m2 stood. s1 keeps its m2 and is not in the request.
  Drafts().Place(Monster("m2"), Get("arena"), FrontTop);
  EXPECT_EQ(Get("arena").SquadCards[BackBottom], "m1");
  EXPECT_THAT(SquadsIn(server.Next<Server::ConfigureSquads>()), ElementsAre("arena"));
}

TEST_F(SquadDraftsTest, TheNextPlayerStartsWithoutDrafts) {
  Drafts().Place(Monster("m11"), Get("s1"), BackMiddle);
  // A shutdown alone keeps the draft, even after two frames; it is dropped with the orders.
  SessionEvents::_onShutdown();
  Frames(2);
  EXPECT_FALSE(Drafts().IsEmpty()) << "the same player may only begin anew";
  GameSequence::_onOrdersDropped();
  EXPECT_TRUE(Drafts().IsEmpty());
}

TEST_F(SquadDraftsTest, ANewNameIsSent) {
  Drafts().Rename(Get("s1"), "Hearthguard");
  EXPECT_TRUE(Drafts().IsEmpty()) << "it is called so already";
  Drafts().Rename(Get("s1"), "Grey cloaks");
  EXPECT_EQ(server.Next<Server::ConfigureSquads>().squads.front().name, "Grey cloaks");
}

}  // namespace
