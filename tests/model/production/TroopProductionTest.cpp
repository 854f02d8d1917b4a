/*
 * Works out what troops cost, how large an order may be and what a refused one gives back, against
 * definitions with round numbers. The fixture sets prices, multipliers and caps and a stock of 400
 * mana and 10000 wood; Own and Card then replace the stock and the one card in its squad. A
 * TroopProduction takes its limits from the state at the time it is made, so a new one is needed
 * after a push. Orders change the client's counts at once, and the later tests hold or refuse the
 * answer to see that undone.
 */
#include "model/production/TroopProduction.h"

#include "enums/Entities.h"
#include "enums/ErrorTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "enums/SquadGridTypes.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "protocol/Cards.h"
#include "protocol/Definitions.h"
#include "protocol/Entities.h"
#include "protocol/Resources.h"
#include "protocol/Squads.h"

namespace {

using enum GlobalSettings;

// kRare and kGifted share rank and card cost and differ in race alone, so what differs in their
// prices is the bonus of the race. kTroopless is of a race without a price.
constexpr auto kPlain = Monsters(201), kRare = Monsters(202), kGifted = Monsters(203),
               kTroopless = Monsters(204);
constexpr auto kRace = MonsterTypes(301), kGiftedRace = MonsterTypes(302);
constexpr auto kCommon = Rarities(401), kRareRank = Rarities(402);

class TroopProductionTest : public StateTest {
 protected:
  TroopProductionTest() {
    server.Push(Server::UpdateGameDefinitions{
        .monsters = {{.uniqueId = kPlain, .rarity = kCommon, .type = kRace},
                     {.uniqueId = kRare, .rarity = kRareRank, .type = kRace, .statCost = 5},
                     {.uniqueId = kGifted, .rarity = kRareRank, .type = kGiftedRace, .statCost = 5},
                     {.uniqueId = kTroopless, .rarity = kCommon, .type = MonsterTypes(303)}},
        .rarities = {{.rarity = kCommon}, {.rarity = kRareRank, .rarityIndex = 2}},
        .globalSettings = {{ProductionTimePerRarity, "0.5"},
                           {ProductionTimePerCardCost, "0.1"},
                           {ProductionTimeLowLevelThreshold, "5"},
                           {ProductionTimeBaseMultiplier, "2"},
                           {ProductionTimePerCardLevel, "0.25"},
                           {ProductionCostPerRarity, "0.2"},
                           {WorldTimeScale, "0.5"},
                           {ProductionCap, "50"},
                           {MaxTroopsPerBase, "1000"},
                           {ManaConversionEfficiencyPercent, "50"}},
        .troopProductionCosts = {Price(kRace), Price(kGiftedRace)},
        .monsterTypes = {{.monsterType = kGiftedRace,
                          .stat = {{Stats::MonsterProductionTimeBonus, 20},
                                   {Stats::MonsterProductionCostBonus, 50}}}}});
    Own(400, 10000);
  }
  static Server::TroopProductionCost Price(MonsterTypes race) {
    return {.race = race,
            .cost = {{.type = Resources::Mana, .amount = 10},
                     {.type = Resources::Wood, .amount = 5},
                     {.type = Resources::Duration, .amount = 4}},
            .maxTroops = 200};
  }

  void Own(int mana, int wood) {
    server.Push(Server::UpdatePlayerResources{
        .resources = {{.type = Resources::Mana, .amount = mana, .lastUpdate = In(0)},
                      {.type = Resources::Wood, .amount = wood, .lastUpdate = In(0)}}});
  }
  static int Amount(Resources type) { return Me().GetResourceCurrentAmount(type); }

  /// In the only squad of the city.
  Ref<Monster> Card(Monsters kind, int troops = 0, int level = 1) {
    server.Push(Server::UpdateInventoryState{.cardsAdded = {{.id = "c",
                                                             .cardId = std::int32_t(kind),
                                                             .squadId = "s1",
                                                             .statTroopCount = troops,
                                                             .statLevel = level}}});
    // The reset drops squads pushed before. A card in no squad could train nothing, so this push
    // is what lets the card take orders.
    server.Push(Server::UpdateSquadStates{
        .squads = {{.squadId = "s1",
                    .cards = {{.squadGridType = SquadGridTypes::FrontTop, .inventoryId = "c"}},
                    .baseId = "b1",
                    .state = SquadStates::Idle}},
        .reset = true});
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)["c"];
  }
};

TEST_F(TroopProductionTest, ATroopCostsByItsCard) {
  struct Case {
    Monsters kind;
    int level;
    float mana, seconds;
  };
  for (const Case& c : {Case{kPlain, 1, 10, 4}, Case{kRare, 1, 14, 12}, Case{kRare, 5, 14, 12},
                        Case{kRare, 9, 14, 18}, Case{kGifted, 1, 7, 9.6f}}) {
    const auto costs = TroopProduction::GetPerMonsterCosts(*Card(c.kind, 0, c.level));
    // The rarity index 2 at 0.2 each turns 10 into 14, and the race's bonus of 50 percent halves
    // that to 7. The level has no effect on the mana.
    EXPECT_FLOAT_EQ(costs[Resources::Mana], c.mana) << int(c.kind);
    // kRare takes 4 seconds x 2 for its rarity x 1.5 for its card cost, which is 12. Up to level 5
    // the base multiplier 2 and the time scale 0.5 cancel out; at level 9 the multiplier is 2 + 4
    // x 0.25 = 3, which makes 18. The gifted race saves 20 percent of the 12: 9.6.
    EXPECT_FLOAT_EQ(costs[Resources::Duration], c.seconds) << int(c.kind) << " " << c.level;
  }
  EXPECT_TRUE(TroopProduction::GetPerMonsterCosts(*Card(kTroopless)).empty());
}

TEST_F(TroopProductionTest, AnOrderIsAsLargeAsEverythingHasRoomFor) {
  struct Case {
    Monsters kind;
    int troops, mana, most;
    const char* limit;
    bool isPoor = false;
  };
  // 400 mana pay for 40 troops at 10 each; 9000 would pay for 900, but the queue takes 50. A card
  // holds 200, so 180 leave room for 20, and 300 give 0 and not a negative count. 9 mana do not
  // pay for a single one.
  for (const Case& c :
       {Case{kPlain, 0, 400, 40, "resources", true}, Case{kPlain, 0, 9000, 50, "queue"},
        Case{kPlain, 180, 400, 20, "card"}, Case{kPlain, 300, 400, 0, "full card"},
        Case{kPlain, 0, 9, 0, "poverty", true}, Case{kTroopless, 0, 400, 0, "race"}}) {
    Own(c.mana, 10000);
    const TroopProduction production(*Card(c.kind, c.troops));
    EXPECT_EQ(production.MaxTrainable, c.most) << c.limit;
    EXPECT_EQ(production.MinTrainable, c.most > 0) << c.limit;
    EXPECT_EQ(production.MaxProductionByResources, c.most) << c.limit;
    EXPECT_EQ(production.HitMaxResources(c.most + 1), c.isPoor) << c.limit;
    EXPECT_FALSE(production.HitMaxResources(c.most)) << c.limit;
  }
  const TroopProduction poor(*Card(kPlain));
  EXPECT_EQ(poor.Fit(500), 50);  // what is missing can be seen, but not ordered for nothing
  const TroopProduction nearlyFull(*Card(kPlain, 180));
  EXPECT_EQ(nearlyFull.Fit(500), 20);
  server.Push(Server::UpdateGameDefinitions{.globalSettings = {{MaxTroopsPerBase, "100"}}});
  Card(kPlain, 60);
  // Card cannot set troops in production, so the card is pushed again with 30 of them. 60 + 30
  // leave 10 of the base's 100.
  server.Push(Server::UpdateInventoryState{.cardsAdded = {{.id = "c",
                                                           .cardId = std::int32_t(kPlain),
                                                           .squadId = "s1",
                                                           .statTroopCount = 60,
                                                           .statTroopsInProduction = 30}}});
  EXPECT_EQ(TroopProduction(
                *CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)["c"])
                .MaxTrainable,
            10)
      << "the base has room for those in production, too";
  const Ref<Monster> loose = Card(kPlain);
  server.Push(Server::UpdateSquadStates{.reset = true});
  EXPECT_EQ(TroopProduction(*loose).MaxTrainable, 0) << "in no squad";
}

TEST_F(TroopProductionTest, WhatManaIsMissingComesFromOtherResources) {
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{AutoConvertManaInMonsterProduction, "true"}}});
  Own(100, 1000);
  const Ref<Monster> card = Card(kPlain);
  EXPECT_EQ(TroopProduction(*card).MaxTrainable, 10) << "without the works";

  server.Push(Server::UpdateEntityState{
      .entities = {{.id = "works", .type = Entities::Resource4Works, .level = 1}}});
  Own(100, 100);  // 50 wood are left, and as much is asked of each of the three resources
  // The first 10 troops take 50 wood. Another 50 from each of three resources make 150, and half
  // of that, 75 mana, is enough for 7 more at 10 each.
  EXPECT_EQ(TroopProduction(*card).MaxProductionByConversion, 7);
  Own(100, 1000);
  const TroopProduction production(*card);
  EXPECT_EQ(production.MaxProductionByResources, 10);
  // The wood would do for more, but the 10 paid for with mana leave 40 of the queue's 50.
  EXPECT_EQ(production.MaxProductionByConversion, 40);
  const auto costs = production.CostsOf(20);
  // 20 troops need 200 mana. The cost shows the 100 that are there; the other 100 are converted,
  // which pays for 10 of the 20 troops.
  EXPECT_EQ(costs[Resources::Mana], 100);
  EXPECT_EQ(costs[Resources::Wood], 100);
  EXPECT_EQ(production.ConvertedMana(20), 100);
  TroopProduction::Produce(card, 20);
  const auto request = server.Next<Server::ProduceMonsters>();
  EXPECT_EQ(request.count, 20);
  EXPECT_EQ(request.convertedCount, 10);
}

TEST_F(TroopProductionTest, ARefusedOrderIsTakenBack) {
  world.game.Refuse<Server::ProduceMonsters>(int(ErrorTypes::ALLIANCE_NOT_FOUND));
  for (const bool isTold : {false, true}) {
    SCOPED_TRACE(isTold ? "the server has told the mana since" : "nothing was told since");
    Own(400, 1000);
    const Ref<Monster> card = Card(kPlain, 30);
    world.game.Hold<Server::ProduceMonsters>();
    TroopProduction::Produce(card, 5);
    // The forecast stands before any answer: 30 + 5 troops, 5 x 4 seconds, and 400 - 50 mana.
    EXPECT_EQ(card->TroopsInProduction(), 5);
    EXPECT_EQ(card->FinalTroopCount(), 35);
    EXPECT_EQ(card->ProductionEndTime, ServerTime::CurrentTime() + TimeSpan::FromSeconds(20));
    EXPECT_EQ(Amount(Resources::Mana), 350);
    Frames(3);
    if (isTold) {
      // A newly told stock replaces the forecast, so the 50 taken in advance are back already. Of
      // the 400, 30 are then spent, and the refusal must leave the 370 and not pay 50 on top.
      Own(400, 1000);
      Me().ProcessTransaction({{Resources::Mana, 30}});
    }
    world.game.Release();
    EXPECT_TRUE(Until([&] { return !card->NetworkBusy; }));
    EXPECT_EQ(card->TroopsInProduction(), 0);
    EXPECT_LE(card->ProductionEndTime, ServerTime::CurrentTime());
    EXPECT_EQ(Amount(Resources::Mana), isTold ? 370 : 400);
    EXPECT_EQ(Amount(Resources::Wood), 1000);
  }
}

TEST_F(TroopProductionTest, WhatHasGrownBackIsNotPaidBack) {
  server.Push(Server::UpdateGameDefinitions{
      .resources = {
          {.type = Resources::Wood, .tick = true, .resourceRate = 360, .maxAmount = 5000}}});
  Own(400, 1000);
  const Ref<Monster> card = Card(kPlain);
  world.game.Refuse<Server::ProduceMonsters>();
  world.game.Hold<Server::ProduceMonsters>();
  TroopProduction::Produce(card, 20);
  EXPECT_EQ(Amount(Resources::Wood), 900);
  Skip(20);
  // In 20 seconds a rate of 360 an hour makes 2. They are added to the 1000 that the server told,
  // not to the 900, so the tick has already undone the 100 that the order took. Paying them back
  // as well would give about 1100.
  Me().TickResourcesByOneSecond();
  EXPECT_EQ(Amount(Resources::Wood), 1002);
  world.game.Release();
  EXPECT_TRUE(Until([&] { return !card->NetworkBusy; }));
  EXPECT_LT(Amount(Resources::Wood), 1050);
  EXPECT_EQ(Amount(Resources::Mana), 400);
}

TEST_F(TroopProductionTest, NothingIsLeftOfRefusedOrdersAndCancellations) {
  world.game.Refuse<Server::ProduceMonsters>();
  world.game.Refuse<Server::CancelMonsterProduction>();
  const Ref<Monster> card = Card(kPlain, 30);
  const DateTime end = card->ProductionEndTime;
  // Two orders and a cancellation are open together and are all refused. The orders for 5 and 8
  // troops take 130 mana, which must come back whole, and the end must return to what it was
  // before the first of them.
  TroopProduction::Produce(card, 5);
  TroopProduction::Produce(card, 8);
  card->CancelProduction();
  server.Next<Server::CancelMonsterProduction>();
  server.Push(Server::UpdateInventoryState{});  // after all answers
  EXPECT_FALSE(card->NetworkBusy);
  EXPECT_EQ(card->TroopsInProduction(), 0);
  // The count is 0 and not the card's 30, since it is given just while troops are in training.
  EXPECT_EQ(card->FinalTroopCount(), 0);
  EXPECT_EQ(card->ProductionEndTime, end);
  EXPECT_EQ(Amount(Resources::Mana), 400);
}

}  // namespace
