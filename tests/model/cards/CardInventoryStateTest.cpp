/*
 * Checks how the player's cards follow the updates of the server. Additions and removals come in
 * one kind of message and have to keep the lookups by id, kind and skill in step. Throwing cards
 * away is a chain of requests with a single answer at its end. The remaining tests cover previews
 * of packs, the list of commanders for hire and the counting of cards for requirements.
 */
#include "model/cards/CardInventoryState.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "enums/Entities.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "model/cards/ArmyTest.h"
#include "model/player/PrerequisiteProgress.h"
#include "protocol/Resources.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class CardInventoryStateTest : public ArmyTest {
 protected:
  // Puts all the cards into one update and remembers their ids in order, which decides the parts
  // in which Discard sends them.
  void OwnMany(int count) {
    Server::UpdateInventoryState update;
    for (int i = 0; i < count; ++i) {
      ids.push_back("m" + std::to_string(i));
      update.cardsAdded.push_back(Card(ids.back(), kToad));
    }
    server.Push(update);
  }
  /// The server removes what it is asked to.
  void Discard() {
    // The removal is told by an ordinary inventory update, just like one caused by another
    // feature.
    world.game.On<Server::DiscardCards>([](PacketServer::Client& client, const auto& request) {
      client.Push(Server::UpdateInventoryState{.cardsRemoved = request.inventoryIds});
    });
    // One answer is added for the whole call, however many requests it takes.
    Cards().RequestDiscardCards(ids, {kNoOwner, [this](bool all) { answers.push_back(all); }});
  }
  // Empties the queue while it reads, so a second call sees only what was sent since.
  std::vector<std::size_t> Batches() {
    std::vector<std::size_t> sizes;
    while (auto request = world.game.Take<Server::DiscardCards>()) {
      sizes.push_back(request->inventoryIds.size());
    }
    return sizes;
  }

  std::vector<std::string> ids;
  std::vector<bool> answers;
};

TEST_F(CardInventoryStateTest, ACardStaysTheSameObject) {
  Server::Card record = Card("m", kPaleWolf);
  record.skillIds = {"a", "b"};
  const Ref<Monster> monster = Own(record);
  Own(Card("n", kWolf));
  record.skillIds = {"b", "c"};
  // A record with a known id updates the object in place, so references held elsewhere stay good.
  // The card still counts as added in that update.
  EXPECT_EQ(Own(record), monster);
  EXPECT_THAT(Cards().CardsAddedLastUpdate, ElementsAre("m"));
  EXPECT_THAT(Cards().GetMonstersByType(kWolf), SizeIs(2));
  EXPECT_EQ(Cards().GetMonstersByType(kWolf).front(), monster);
  // The update replaced skills a and b by b and c, so the lookup has to forget a as well as learn
  // c.
  EXPECT_FALSE(Cards().GetMonsterBySkillId("a", Group::Real));
  EXPECT_EQ(Cards().GetMonsterBySkillId("c", Group::Real), monster);

  // Where one update both adds and removes a card, the removal wins. An id that nobody has is
  // passed over.
  server.Push(Server::UpdateInventoryState{.cardsAdded = {record}, .cardsRemoved = {"m", "?"}});
  EXPECT_THAT(Cards().GetMonsters(Group::Real), SizeIs(1));
  EXPECT_THAT(Cards().GetMonstersByType(kWolf), SizeIs(1));
  EXPECT_FALSE(Cards().GetMonsterBySkillId("c", Group::Real));

  // A skill moves to another card, and the one that had it goes.
  Own(record);
  Server::Card heir = Card("n", kWolf);
  heir.skillIds = {"c"};
  // Skill c belongs to n once the additions are done. Removing m, which had it before, must not
  // take the entry away from its new owner.
  server.Push(Server::UpdateInventoryState{.cardsAdded = {heir}, .cardsRemoved = {"m"}});
  EXPECT_EQ(Cards().GetMonsterBySkillId("c", Group::Real)->InventoryId, "n");
}

TEST_F(CardInventoryStateTest, ACommanderMayComeBackAsAnotherCard) {
  Own(Card("k", kReeve));
  // Commanders are looked up by kind, and both cards are of the same kind. Removing "k" must leave
  // the entry alone, since it now leads to "again".
  server.Push(Server::UpdateInventoryState{
      .cardsAdded = {Card("again", kReeve, CommanderStates::Hired)}, .cardsRemoved = {"k"}});
  ASSERT_TRUE(Cards().GetCommanderByType(kReeve));
  EXPECT_EQ(Cards().GetCommanderByType(kReeve)->InventoryId, "again");
  server.Push(Server::UpdateInventoryState{.cardsRemoved = {"again"}});
  EXPECT_FALSE(Cards().GetCommanderByType(kReeve));
}

TEST_F(CardInventoryStateTest, AnUnknownKindKeepsNoOtherCardOut) {
  // Kind 404 has no definition, so no card can be made of it. It is skipped, is not listed as
  // added, and the card after it still arrives.
  server.Push(
      Server::UpdateInventoryState{.cardsAdded = {Card("?", Monsters(404)), Card("m", kWolf)}});
  EXPECT_THAT(Cards().GetMonsters(Group::Real), SizeIs(1));
  EXPECT_THAT(Cards().CardsAddedLastUpdate, ElementsAre("m"));
}

TEST_F(CardInventoryStateTest, TellsOfCardsThatWereThrownAway) {
  Own(Card("m", kWolf));
  std::vector<std::string> discarded;
  // While the listeners run, the thrown-away card can be found among the monsters, so they can
  // look up its object. The message is no inventory update, and the list of cards last added stays
  // as it was.
  CardInventoryState::_onDiscardedCard += {kNoOwner, [&](const Server::Card& card) {
                                             EXPECT_TRUE(Cards().GetMonsters(Group::Real)[*card.id])
                                                 << "it is still there";
                                             discarded.push_back(*card.id);
                                           }};
  server.Push(
      Server::UpdateDiscardedCards{.cardsDiscarded = {Card("?", Monsters(404)), Card("n", kToad)}});
  EXPECT_THAT(discarded, ElementsAre("n"));
  EXPECT_THAT(Cards().CardsAddedLastUpdate, ElementsAre("m"));
}

TEST_F(CardInventoryStateTest, ThrowsManyCardsAwayInParts) {
  OwnMany(25);
  Discard();
  EXPECT_TRUE(Until([&] { return !answers.empty(); }));
  // At most ten cards go into a request, so 25 make three. The single answer comes after the last
  // of them.
  EXPECT_THAT(Batches(), ElementsAre(10, 10, 5));
  EXPECT_THAT(answers, ElementsAre(true));
  EXPECT_THAT(Cards().GetMonsters(Group::Real), IsEmpty());
  EXPECT_TRUE(Cards().IsUpToDate());
}

// Another feature has used one up, or the server has removed them before.
TEST_F(CardInventoryStateTest, OtherRemovalsDoNotConfuseThrowingAway) {
  OwnMany(21);
  world.game.Hold<Server::DiscardCards>();
  Discard();
  // The 21 cards make parts of 10, 10 and 1. While the first part waits at the server, m15
  // disappears from the second.
  server.Push(Server::UpdateInventoryState{.cardsRemoved = {"m15"}});
  // The next part is not sent before the current one is answered, so at most one request can be
  // here.
  EXPECT_THAT(Batches(), SizeIs(testing::Le(1u)));
  world.game.Release();
  // From here on the server reports no removals. The answer must still come and be true, so the
  // end cannot depend on seeing the cards go.
  world.game.On<Server::DiscardCards>([](auto&, const auto&) {});  // says nothing of it
  EXPECT_TRUE(Until([&] { return !answers.empty(); }));
  EXPECT_THAT(answers, ElementsAre(true));
}

TEST_F(CardInventoryStateTest, ThrowingAwayEndsWithTheFirstFailure) {
  OwnMany(25);
  world.game.Hold<Server::DiscardCards>();
  Discard();
  // The first round fails by a refusal, the second by a cut connection. Each must give one false
  // and leave the inventory up to date, so that nothing goes on waiting.
  world.game.Refuse<Server::DiscardCards>();
  world.game.Release();
  EXPECT_TRUE(Until([&] { return !answers.empty(); }));
  world.game.Hold<Server::DiscardCards>();
  Discard();
  // Gives the request time to leave, so that the cut hits one that is under way.
  Frames(5);
  world.game.Cut();
  EXPECT_TRUE(Until([&] { return answers.size() == 2; }));
  EXPECT_THAT(answers, ElementsAre(false, false));
  EXPECT_TRUE(Cards().IsUpToDate());
}

TEST_F(CardInventoryStateTest, PacksShowWhatTheyMayHold) {
  Set({{GlobalSettings::DefaultTroopCount, "10"}, {GlobalSettings::DefaultStamina, "80"}});
  constexpr auto pack = StoreBundles(5);
  // The second preview of the same pack replaces the first, so only the toad is left. It also
  // outlasts the end of the session.
  for (Monsters kind : {kWolf, kToad}) {
    server.Push(Server::CardBundlePreview{.cards = {{.cardId = kind, .newCard = true}},
                                          .storeBundleId = pack});
  }
  SessionEvents::_onShutdown();
  ASSERT_THAT(Cards().CardBundlePreviews[pack], SizeIs(1));
  const Ref<::Card> card = Cards().CardBundlePreviews[pack].front();
  EXPECT_EQ(card->UniqueCardId, int(kToad));
  EXPECT_TRUE(card->IsNew);
  // Nobody owns a previewed card, so troops and stamina come from the default settings and its
  // inventory id is empty.
  EXPECT_EQ(card->TroopCount(), 10);
  EXPECT_EQ(card->Stats[Stats::Stamina], 80);
  EXPECT_EQ(card->InventoryId, "");
}

TEST_F(CardInventoryStateTest, APacksCardsAreAskedForOnceUntilTheyCome) {
  const auto next = [&] {
    return int(server.Next<Server::RequestCardBundlePreview>().storeBundleId);
  };
  // The second request for pack 5 comes while the first is still open and is dropped, so the
  // server sees 5 and then 6.
  for (int pack : {5, 5, 6}) Cards().RequestCardPreviews(StoreBundles(pack));
  EXPECT_EQ(next(), 5);
  EXPECT_EQ(next(), 6);
}

TEST_F(CardInventoryStateTest, CommandersForHire) {
  constexpr auto castle = Entities(70);
  auto kind = [](int id, float cost, int castleLevel = 0, bool showIfLocked = false) {
    Server::CommanderDefinition definition{
        .uniqueId = Commanders(id), .stat = {{Stats::Cost, cost}}, .showIfLocked = showIfLocked};
    if (castleLevel > 0) {
      definition.prerequisites = {{.prerequisiteType = PrerequisiteTypes::EntityLevel,
                                   .entityType = castle,
                                   .level = castleLevel}};
    }
    return definition;
  };
  // Removes the kinds defined so far, which would otherwise turn up in the lists below.
  GameDefinitions::Commanders.Clear();
  server.Push(Server::UpdateGameDefinitions{
      .commanders = {kind(1, 3), kind(2, 4), kind(3, 0), kind(4, 1, 9), kind(5, 1, 9, true),
                     kind(6, 2), kind(7, 2)},
      .resources = {{.type = Resources::CommanderPoints, .maxAmount = 5}},
      .entities = {{.type = castle}}});
  server.Push(Server::UpdatePlayerResources{
      .resources = {{.type = Resources::CommanderPoints, .amount = 2}}});
  Own(Card("k6", Commanders(6), CommanderStates::Hired));
  Own(Card("k7", Commanders(7)));  // available

  auto list = [](CommanderFilterType filter) {
    std::vector<int> kinds;
    // The callback turns down kind 2. That keeps it out of the unlocked ones, while All lists it
    // regardless.
    for (const Ref<Commander>& one : Cards().GetCommanders(
             filter, {kNoOwner, [](const ::Card& card) { return card.UniqueCardId != 2; }})) {
      kinds.push_back(one->UniqueCardId);
    }
    return kinds;
  };
  // Kind 3 costs nothing and is left out. Kinds 4 and 5 both need a castle of level 9, but only 5
  // is shown while locked.
  EXPECT_THAT(list(CommanderFilterType::All), ElementsAre(1, 2, 5, 6, 7));
  EXPECT_THAT(list(CommanderFilterType::Unlocked), ElementsAre(1, 6, 7));
  EXPECT_THAT(list(CommanderFilterType::Hired), ElementsAre(6));
  // The amount of points is what is in use: 5 at most less 2 leaves 3. Kind 1 costs 3 and fits,
  // kind 2 costs 4 and does not, and kind 6 is hired already.
  EXPECT_EQ(Cards().NumAffordableCommanders(), 2);  // 1 and 7
  server.Push(Server::UpdateEntityState{.entities = {{.id = "c", .type = castle, .level = 9}}});
  // The castle unlocks kinds 4 and 5, which cost 1 each and join 1 and 7.
  EXPECT_EQ(Cards().NumAffordableCommanders(), 4);
  EXPECT_THAT(list(CommanderFilterType::All), ElementsAre(1, 2, 4, 5, 6, 7));
}

TEST_F(CardInventoryStateTest, RequirementsCountCards) {
  using enum PrerequisiteTypes;
  constexpr auto howl = Entities(51);
  server.Push(Server::UpdateGameDefinitions{.entities = {{.type = howl}}});
  server.Push(Server::UpdateEntityState{.entities = {{.id = "a", .type = howl, .level = 2}}});
  Server::Card wolf = Card("w1", kWolf, 5, 120);
  wolf.skillIds = {"a"};
  Own(wolf);
  Own(Card("w2", kWolf, 2, 200));
  Own(Card("t", kToad, 5, 100));
  Own(Card("k", kReeve, CommanderStates::Hired));
  // This commander is being released, and only hired ones count towards a requirement.
  Own(Card("k2", Commanders(22), CommanderStates::Releasing));
  Own(Server::Squad{.squadId = "s1",
                    .cards = {{SquadGridTypes::Commander, "k"},
                              {SquadGridTypes::FrontTop, "w1"},
                              {SquadGridTypes::BackTop, "unknown"}}});
  Own(Server::Squad{.squadId = "s2",
                    .cards = {{SquadGridTypes::FrontTop, "w2"}, {SquadGridTypes::BackTop, "t"}}});
  struct Case {
    Server::Prerequisite wanted;
    int expected;
  };
  // Level 5 is met by w1 and t, and together with the wolf kind by w1 alone. All troops are 120 +
  // 200 + 100 = 420. For squads the largest counts, not the sum: s1 has 120, s2 has 200 + 100 =
  // 300.
  for (const Case& c :
       {Case{{.prerequisiteType = MonsterLevel, .level = 5}, 2},
        Case{{.prerequisiteType = MonsterLevel, .monsterId = kWolf}, 2},
        Case{{.prerequisiteType = MonsterLevel, .level = 5, .monsterId = kWolf}, 1},
        Case{{.prerequisiteType = CommanderLevel}, 1},
        Case{{.prerequisiteType = CommanderLevel, .commanderId = Commanders(22)}, 0},
        Case{{.prerequisiteType = MonsterSkillLevel, .level = 2}, 1},
        Case{{.prerequisiteType = MonsterSkillLevel, .skillType = BattleSkills(int(howl))}, 1},
        Case{{.prerequisiteType = MonsterSkillLevel, .skillType = BattleSkills(52)}, 0},
        Case{{.prerequisiteType = TotalMonsterCount}, 420},
        Case{{.prerequisiteType = SquadMonsterCount}, 300}}) {
    EXPECT_EQ(PrerequisiteProgress::CurrentCount(c.wanted), c.expected)
        << int(c.wanted.prerequisiteType) << " at " << c.wanted.level;
  }
}

}  // namespace
