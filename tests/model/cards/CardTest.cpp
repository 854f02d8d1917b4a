// What the client works out of a card by itself until the server tells more.
#include "enums/Entities.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "model/cards/ArmyTest.h"
#include "model/cards/CardStatsBreakdown.h"
#include "model/entities/Entity.h"
#include "protocol/Auction.h"
#include "protocol/Resources.h"

namespace {

class CardTest : public ArmyTest {};

// UpdateStaminaValue turns the time since LastStaminaUpdate into whole points, one a minute at
// levels 1 and 10 and one in two minutes at level 11, and moves LastStaminaUpdate on so that the
// rest still counts. After 90 seconds 50 becomes 51 and 30 seconds stay over. Exactly 60 seconds
// give nothing yet, though 3600 give the full 60 points. At the cap of 100 no time is saved up.
TEST_F(CardTest, StaminaComesBackWithTime) {
  struct Case {
    const char* what;
    int level, stamina;
    double seconds;
    int expected;
    double sinceUpdate;  // what counts for the next point
  };
  for (const Case& c :
       {Case{"exactly one point's time", 1, 50, 60, 50, 60},
        Case{"a part is kept", 1, 50, 90, 51, 30}, Case{"an hour's pause", 10, 10, 3600, 70, 0},
        Case{"no more than there can be", 1, 90, 36000, 100, 0},
        Case{"from a squad, which has more room", 1, 115, 61, 100, 1},
        Case{"slower at high levels", 11, 50, 240, 52, 0},
        Case{"the clock was set back", 1, 50, -7200, 50, -7200}}) {
    SCOPED_TRACE(c.what);
    Server::Card record = Card("m", kWolf, c.level);
    record.statStamina = c.stamina;
    const Ref<Monster> monster = Own(record);
    // The first case lies right on the boundary, so time that passed between the card's arrival
    // and the Skip must not count.
    monster->LastStaminaUpdate = ServerTime::CurrentTime();  // to the tick
    Skip(c.seconds);
    monster->UpdateStaminaValue();
    EXPECT_EQ(monster->Stats[Stats::Stamina], float(c.expected));
    EXPECT_NEAR((ServerTime::CurrentTime() - monster->LastStaminaUpdate).TotalSeconds(),
                c.sinceUpdate, 0.01);
    // StaminaMaxTime is measured from the last update, not from now: at 51 points 49 minutes
    // remain from there, and at level 11 with 52 points 48 points take 96 minutes.
    EXPECT_NEAR((monster->StaminaMaxTime - monster->LastStaminaUpdate).TotalMinutes(),
                (c.level > 10 ? 2 : 1) * (100 - c.expected), 0.01);
  }
  Server::Card record = Card("m", kWolf);
  // The squad id on the record is enough to lift the cap from 100 to 120; ten hours would bring
  // 600 points, so the cap decides.
  record.squadId = "s";
  const Ref<Monster> monster = Own(record);
  Skip(36000);
  monster->UpdateStaminaValue();
  EXPECT_EQ(monster->Stats[Stats::Stamina], 120) << "squads have more room";
}

// The stamina regained on the way is capped first and the cost comes off afterwards. The way {3,
// 4} is 5 long and costs 5 * 2 + 5 = 15, so 50 becomes 45 after ten minutes, and after 1000
// minutes the capped 100 becomes 85.
TEST_F(CardTest, StaminaOnArrival) {
  Set({{GlobalSettings::StaminaCostPerUnitOfDistance, "2"},
       {GlobalSettings::StaminaBaseCost, "5"}});
  const Ref<Monster> monster = Own(Card("m", kWolf));
  struct Case {
    Vector2 way;
    double minutes;
    int expected;
  };
  // A way of no length changes nothing, neither by the base cost nor by the half hour. The last
  // way is 100 long and costs 205, and the result may go below zero: 50 - 205 = -155.
  for (const Case& c : {Case{{0, 0}, 30, 50}, Case{{3, 4}, 10, 45}, Case{{3, 4}, 1000, 85},
                        Case{{60, 80}, 0, -155}}) {
    EXPECT_EQ(monster->PredictStaminaOnArrival(c.way, TimeSpan::FromMinutes(c.minutes)), c.expected)
        << c.way.x << " in " << c.minutes;
  }
}

// The troops' factor fits troops / 10 * (1 + 0.5 * level), which is 20 for 100 troops at level 2.
// The stamina threshold is inclusive: 21 has no penalty, while 20 takes the base quarter off 220
// and leaves 165. At stamina 0 the penalty would exceed the whole, so the minimum of 0.5 holds and
// 110 remain. The bonus is in per cent, so 10 makes 242 of 220.
TEST_F(CardTest, WhatAMonsterCountsInASiege) {
  Set({{GlobalSettings::StatBoostPerLevel, "0.1"},
       {GlobalSettings::MonsterSiegeLevelModifier, "1"},
       {GlobalSettings::MonsterSiegeLevelMultiplier, "0.5"},
       {GlobalSettings::MonsterSiegeDivider, "10"},
       {GlobalSettings::MonsterSiegeExponent, "1"},
       {GlobalSettings::LowStaminaThreshold, "20"},
       {GlobalSettings::StaminaBasePenalty, "0.25"},
       {GlobalSettings::StaminaTotalCostCoefficient, "0.05"},
       {GlobalSettings::StaminaMinValue, "0.5"}});
  struct Case {
    int level, troops, stamina;
    const char* bonus;
    int expected;
  };
  // At level 2, 100 troops count 20 times a siege of 11; at level 6, 40 times one of 15.
  for (const Case& c :
       {Case{2, 100, 21, "0", 220}, Case{6, 100, 100, "0", 600}, Case{2, 100, 20, "0", 165},
        Case{2, 100, 0, "0", 110}, Case{2, 100, 21, "10", 242}, Case{2, 0, 100, "10", 0}}) {
    // The bonus is a global setting and not part of the card, so it has to be set before the card
    // is asked, and again for the next case.
    Set({{GlobalSettings::SiegeBonus, c.bonus}});
    Server::Card record = Card("m", kWolf, c.level, c.troops);
    record.statStamina = c.stamina;
    EXPECT_EQ(Own(record)->GetSiegeCapability(), c.expected)
        << c.level << ", " << c.troops << ", " << c.stamina << ", " << c.bonus;
  }
}

TEST_F(CardTest, ACommanderWhoIsNotHiredCanBeAskedAgain) {
  server.Push(Server::UpdateGameDefinitions{.commanders = {{.uniqueId = kReeve}}});
  Own(Card("k", kReeve));
  const Ref<Commander> commander = Cards().GetCommanders(Group::Real)["k"];
  world.game.Refuse<Server::HireCommander>();
  // Hire marks the commander busy at once, before any answer. The second round shows that the
  // refusal has cleared the mark and that another request really goes out.
  for (int attempt = 0; attempt < 2; ++attempt) {
    commander->Hire({});
    EXPECT_TRUE(commander->NetworkBusy);
    server.Next<Server::HireCommander>();
    EXPECT_TRUE(Until([&] { return !commander->NetworkBusy; }));
  }
}

TEST_F(CardTest, ProductionIsForetold) {
  server.Push(
      Server::UpdatePlayerResources{.resources = {{.type = Resources::Mana, .amount = 90}}});
  const Ref<Monster> monster = Own(Card("m", kWolf, 1, 30));
  // The prediction takes effect without waiting for the server: 90 - 40 leaves 50 mana, and 30
  // standing troops with 20 in training make 50. Duration stands among the costs but is the length
  // of the production, here 60 seconds.
  monster->PredictProduction({.id = "m", .count = 20},
                             {{Resources::Mana, 40}, {Resources::Duration, 60}});
  EXPECT_EQ(Me().GetResourceCurrentAmount(Resources::Mana), 50);
  EXPECT_EQ(monster->TroopsInProduction(), 20);
  EXPECT_EQ(monster->FinalTroopCount(), 50);
  const DateTime end = monster->ProductionEndTime;
  EXPECT_EQ((end - ServerTime::CurrentTime()).TotalSeconds(), 60);

  // A refusal brings back what was, but not where the server has told more meanwhile.
  world.game.Refuse<Server::CancelMonsterProduction>();
  // Cancelling is foretold as well, so the counts drop at once to 0 and 30. The refusal then
  // restores both the 20 troops and the very same end time.
  monster->CancelProduction();
  EXPECT_EQ(monster->TroopsInProduction(), 0);
  EXPECT_EQ(monster->FinalTroopCount(), 30);
  EXPECT_TRUE(Until([&] { return !monster->NetworkBusy; }));
  EXPECT_EQ(monster->TroopsInProduction(), 20);
  EXPECT_EQ(monster->ProductionEndTime, end);

  // The answer is held back so that the server's newer record arrives between the prediction and
  // its end. Restoring the old state would give 20 and 50; the 15 and 0 found at the end are what
  // the newer record left.
  world.game.Hold<Server::CancelMonsterProduction>();
  monster->CancelProduction();
  Server::Card record = Card("m", kWolf, 1, 35);
  record.statTroopsInProduction = 15;
  Own(record);
  monster->NetworkUpdateRequested();
  world.game.Release();
  EXPECT_TRUE(Until([&] { return !monster->NetworkBusy; }));
  EXPECT_EQ(monster->TroopsInProduction(), 15);
  EXPECT_EQ(monster->FinalTroopCount(), 0);
}

// The squad arrives before its cards, so it knows just their ids and has no commander until card k
// is there. The card records name no squad; index, base, state and owner reach the monster through
// the squad's list. A card in no squad answers with -1, Invalid, an empty name and false.
TEST_F(CardTest, KnowsItsSquadWhicheverComesFirst) {
  const Ref<Squad> squad = Own(
      Server::Squad{.squadId = "s",
                    .cards = {{SquadGridTypes::Commander, "k"}, {SquadGridTypes::FrontTop, "m"}},
                    .baseId = "b1",
                    .state = SquadStates::Returning,
                    .playerId = "1",
                    .squadIndex = 4});
  EXPECT_FALSE(squad->HasCommander());
  const Ref<Monster> monster = Own(Card("m", kWolf)), other = Own(Card("x", kWolf));
  Own(Card("k", kReeve));
  EXPECT_TRUE(squad->HasCommander());
  EXPECT_EQ(monster->SquadIndex(), 4);
  EXPECT_EQ(monster->BaseName(), "City");
  EXPECT_TRUE(monster->IsPlayers());
  EXPECT_TRUE(monster->AwayFromBase());
  EXPECT_EQ(other->SquadIndex(), -1);
  EXPECT_EQ(other->State(), SquadStates::Invalid);
  EXPECT_EQ(other->BaseName(), "");
  EXPECT_FALSE(other->IsPlayers());
}

// A race without prerequisites is free to use. Once the definition asks for the building at level
// 2, having it at level 1 is not enough, and the answer follows the building's level without a new
// card.
TEST_F(CardTest, ARaceMayNeedABuilding) {
  const Ref<Monster> monster = Own(Card("m", kWolf));
  EXPECT_TRUE(monster->AvailableForUseInSquads());
  constexpr auto lab = Entities(70);
  server.Push(Server::UpdateGameDefinitions{
      .monsterTypes = {{.monsterType = kWild,
                        .prerequisites = {{.prerequisiteType = PrerequisiteTypes::EntityLevel,
                                           .entityType = lab,
                                           .level = 2}}}},
      .entities = {{.type = lab}}});
  for (int level : {1, 2}) {
    server.Push(
        Server::UpdateEntityState{.entities = {{.id = "lab", .type = lab, .level = level}}});
    EXPECT_EQ(monster->AvailableForUseInSquads(), level == 2);
  }
}

// The copy is filled place by place. The first place takes the card's own entity, leap at level 4,
// although the definition has howl there. The unknown id falls back to the definition's second
// skill at level 0, and the third place, beyond the card's list, does the same. The unlock list
// has two entries, so the third place gets 0.
TEST_F(CardTest, CopiesHaveAllSkillsOfTheirKind) {
  constexpr auto howl = Entities(51), leap = Entities(52), slot = Entities(53);
  server.Push(Server::UpdateGameDefinitions{
      .monsters = {{.uniqueId = Monsters(99), .skill = {howl, leap, slot}, .skillUnlock = {0, 3}}},
      .entities = {{.type = howl}, {.type = leap}, {.type = slot}}});
  server.Push(Server::UpdateEntityState{.entities = {{.id = "a", .type = leap, .level = 4}}});
  Server::Card record = Card("m", Monsters(99), 7);
  record.skillIds = {"a", "unknown"};
  const Ref<Monster> copy = Cards().AddFakeMonster(*Own(record));
  std::vector<std::tuple<Entities, int, int>> skills;
  for (const Ref<BattleSkill>& skill : copy->Skills) {
    skills.emplace_back(skill->Entity()->Type, skill->Level(), skill->UnlockLevel);
    EXPECT_EQ(Cards().GetMonsterBySkillId(skill->EntityId(), Group::Fake), copy);
  }
  EXPECT_THAT(skills, testing::ElementsAre(std::tuple(leap, 4, 0), std::tuple(leap, 0, 3),
                                           std::tuple(slot, 0, 0)));
  EXPECT_EQ(copy->Stats[Stats::Level], 7);
  EXPECT_TRUE(copy->LevelUnlocksSkill(3));
  EXPECT_FALSE(copy->LevelUnlocksSkill(0)) << "the first skill is there from the beginning";

  // A card in a pack has no record behind it, so its skills come from the definition alone: the
  // first at level 1, the others at level 0.
  const Ref<Monster> inPack = Monster::InPack(Monsters(99), false);
  skills.clear();
  for (const Ref<BattleSkill>& skill : inPack->Skills) {
    skills.emplace_back(skill->Entity()->Type, skill->Level(), skill->UnlockLevel);
  }
  EXPECT_THAT(skills, testing::ElementsAre(std::tuple(howl, 1, 0), std::tuple(leap, 0, 3),
                                           std::tuple(slot, 0, 0)));
}

TEST_F(CardTest, ACardForSaleShowsWhatItsBuyerGets) {
  Set({{GlobalSettings::DefaultTroopCount, "10"}, {GlobalSettings::StatBoostPerLevel, "0.1"}});
  constexpr auto howl = Entities(51);
  server.Push(Server::UpdateGameDefinitions{.entities = {{.type = howl}}});
  // An auction carries no troop count, so the card falls back to DefaultTroopCount; level,
  // experience and skills come from the auction itself.
  const Monster card(Server::Auction{.cardLevel = 4,
                                     .cardId = kWolf,
                                     .cardXp = 320,
                                     .skills = {{.type = howl, .level = 3, .activeSlot = 1}}});
  EXPECT_TRUE(card.IsAuctionCard && card.IsFake);
  EXPECT_EQ(card.Stats[Stats::Level], 4);
  EXPECT_EQ(card.Stats[Stats::EarnedXp], 320);
  EXPECT_EQ(card.TroopCount(), 10);
  ASSERT_EQ(card.Skills.size(), 1u);
  EXPECT_EQ(card.Skills[0]->Level(), 3);
  EXPECT_EQ(card.Skills[0]->ActiveSlot, 1);
  const CardDetailStat attack = card.GetSingleStatBreakdown(Stats::Attack);
  // Level 4 is three steps of 0.1 above level 1, so a base of 100 becomes 130.
  EXPECT_FLOAT_EQ(attack.Total, 130) << "three levels above the first";
  EXPECT_EQ(attack.StatBonus, 0) << "nobody has spent points";
}

}  // namespace
