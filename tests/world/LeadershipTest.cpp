/*
 * Checks what a commander does for his squad: how fast it marches, what its monsters' pages show,
 * how it fights, and what he gains himself. The first two tests send requests as the client does
 * and gather the answers by id until both are there. The other two call Cards and Battles directly
 * within the world.
 */
#include "world/game/Leadership.h"

#include "FeatureTest.h"
#include "enums/BattleTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "protocol/Cards.h"
#include "world/game/Battles.h"
#include "world/game/Cards.h"
#include "world/game/SquadRoster.h"

namespace {

/// Brannoch, whom the heath likes and whose horn rallies, leads s1, and Hesper s2, who knows the
/// old roads.
class LeadershipTest : public FeatureTest {};

TEST_F(LeadershipTest, SomeKnowTheShorterWay) {
  std::map<std::string, float> speeds;
  // Kept by squad, so the order in which the answers arrive doesn't matter.
  GameServer4X::_onCalculateSquadMoveSpeedResponse +=
      {kNoOwner, [&](const auto& told) { speeds[told.squadId.value_or("")] = told.speed; }};
  for (const char* id : {"s1", "s2"}) {
    GameServer4X::Send(Server::CalculateSquadMoveSpeed{.squadId = id});
  }
  ASSERT_TRUE(Until([&] { return speeds.size() == 2; }));
  EXPECT_GT(speeds["s2"], 1.1f * speeds["s1"]);
}

TEST_F(LeadershipTest, AMonstersPageTellsWhatItsSquadDoesForIt) {
  std::map<std::string, Server::CalculateStartingStatsResponse> pages;
  GameServer4X::_onCalculateStartingStats +=
      {kNoOwner, [&](const auto& page) { pages[page.cardId.value_or("")] = page; }};
  const auto attackIn = [](const std::vector<Server::Stat>& stats) {
    // Used unchecked, so all the lists given to it need an Attack entry, even one of 0.
    return std::ranges::find(stats, Stats::Attack, &Server::Stat::type)->value;
  };
  for (const char* id : {"m2", "m13"}) {
    GameServer4X::Send(Server::CalculateStartingStats{.cardId = id});
  }
  ASSERT_TRUE(Until([&] { return pages.size() == 2; }));
  const auto& led = pages["m2"];
  const float own = attackIn(led.baseValues), affinity = attackIn(led.affinityBonus),
              race = attackIn(led.sameRaceBonus), skill = attackIn(led.skillBonus);
  // The bonus for affinity is a tenth of the monster's own value: 100 would give 10.
  EXPECT_FLOAT_EQ(affinity, 0.1f * own);
  EXPECT_GT(skill, 0);
  EXPECT_FLOAT_EQ(attackIn(led.totalValues), own + affinity + race + skill);
  // This one has no bonuses, so its total is the same as its base.
  const auto& alone = pages["m13"];
  EXPECT_FLOAT_EQ(attackIn(alone.totalValues), attackIn(alone.baseValues));
}

TEST_F(LeadershipTest, ASquadFightsBetterWithItsCommander) {
  const auto troopsAfter = [this](bool hasCommander) {
    float sum = 0;
    InWorld([&] {
      Battles& battles = world.Shared<Battles>();
      const std::string id = battles.NewId("trial");
      const Server::BattleSquad all =
          world.Shared<Cards>().InBattle(world.Shared<SquadRoster>().At("s1"));
      // Both trials start from the same squad in the roster; the second merely leaves out the
      // commander's slot.
      Server::BattleSquad attacker = all;
      if (!hasCommander) {
        std::erase_if(attacker.cards, [](const auto& slot) {
          return slot.squadGridType == SquadGridTypes::Commander;
        });
      }
      const Server::BattleLogReport summary{
          .attackerPlayerId = "1", .defenderPlayerId = "5", .battleType = BattleTypes::PlayerTile};
      battles.Fight({.id = id,
                     .attacker = attacker,
                     .defender = world.Read<Server::BattleSquad>("marching_squad"),
                     .report = Server::Report{.reportId = id, .battleLogReport = summary}});
      // Counts the troops that the attackers have left after the battle, so a higher sum means a
      // better fight.
      for (const auto& slot : AttackersAfter(battles.At(id)).cards) {
        for (const Server::Stat& stat : slot.stats) {
          if (stat.type == Stats::TroopCount) sum += stat.value;
        }
      }
    });
    return sum;
  };
  EXPECT_GT(troopsAfter(true), troopsAfter(false));
}

/// He has nothing to spend them on.
TEST_F(LeadershipTest, ACommanderWhoRisesGetsNoStatPoints) {
  InWorld([this] {
    Cards& cards = world.Shared<Cards>();
    const Server::Squad& squad = world.Shared<SquadRoster>().At("s1");
    const int before = cards.At("k1").statLevel;
    // Coming out of battle is what brings experience. Ten rounds are enough for a level, and the
    // squad's line-up is made anew each time, as he may have risen meanwhile.
    for (int i = 0; i < 10; ++i) cards.ComeOut(squad, cards.InBattle(squad));
    EXPECT_GT(cards.At("k1").statLevel, before);
    EXPECT_EQ(cards.At("k1").statStatPoints, 0);
  });
}

}  // namespace
