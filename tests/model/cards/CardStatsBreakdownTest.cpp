/*
 * Checks how a monster's stat is split into its sources. The client first makes a local estimate
 * from the definitions, and an answer of the server replaces it until something marks the figures
 * as out of date. Then the local split returns and the server can be asked again.
 */
#include "model/cards/CardStatsBreakdown.h"

#include "enums/Entities.h"
#include "model/cards/ArmyTest.h"
#include "model/entities/Entity.h"

namespace {

using Response = Server::CalculateStartingStatsResponse;

class CardStatsBreakdownTest : public ArmyTest {
 protected:
  CardStatsBreakdownTest() { Set({{GlobalSettings::StatBoostPerLevel, "0.1"}}); }
  // The callback keeps a reference, so the vector has to outlive any open request.
  static Callback<void(bool)> Into(std::vector<bool>& answers) {
    return {kNoOwner, [&answers](bool isThere) { answers.push_back(isThere); }};
  }
};

TEST_F(CardStatsBreakdownTest, TheClientSplitsWhatItKnows) {
  server.Push(Server::UpdateGameDefinitions{
      .monsterTypes = {{.monsterType = kBog, .stat = {{Stats::Attack, 8}}}}});
  struct Case {
    Monsters kind;
    Stats stat;
    float total, base, points, research;
  };
  // Points come out whole and a fraction stays with the base: 125.5 is 120.5 + 5, and 130.5 is
  // 120.5 + 2 + 8, where 8 is the research for kBog. A total slightly below the computed base
  // lowers the base instead of giving negative points. Range is not split, so its base stays 2
  // though the total is 4.
  for (const Case& c :
       {Case{kWolf, Stats::Attack, 125.5f, 120.5f, 5, 0},
        Case{kWolf, Stats::Attack, 119.99999f, 119.99999f, 0, 0},  // added up in another order
        Case{kToad, Stats::Attack, 130.5f, 120.5f, 2, 8}, Case{kWolf, Stats::Range, 4, 2, 0, 0}}) {
    const Ref<Monster> monster = Own(Card("m" + std::to_string(int(c.kind)), c.kind, 3));
    monster->Stats.Set(c.stat, c.total);
    // The split is worked out from the current total, so this has to follow the change of the
    // stat.
    monster->ResetStatsBreakdownToLocalData();
    const CardDetailStat part = monster->GetSingleStatBreakdown(c.stat);
    EXPECT_EQ(std::tuple(part.Total, part.BaseValue, part.StatBonus, part.ResearchBonus),
              std::tuple(c.total, c.base, c.points, c.research));
  }
}

TEST_F(CardStatsBreakdownTest, TheServerKnowsMore) {
  server.Push(Server::UpdateGameDefinitions{.entities = {{.type = Entities(51)}}});
  const Entity skill(Server::Entity{.id = "a", .type = Entities(51), .level = 2});
  const Ref<Monster> monster = Own(Card("m", kWolf));
  Response response{.cardId = "m",
                    .skillBonus = {{Stats::Attack, 7}},
                    .totalValues = {{Stats::Attack, 107}},
                    .statPoints = 3,
                    .skillInfo = {{.level = 2, .databaseId = "a", .chance = 40}}};
  server.Push(response);
  const auto attack = [&] { return monster->GetSingleStatBreakdown(Stats::Attack); };
  EXPECT_EQ(std::pair(attack().SkillBonus, attack().Bonus()), std::pair(7.0f, 7.0f));
  EXPECT_EQ(monster->StatsBreakdown->UnspentPoints, 3);
  EXPECT_EQ(monster->StatsBreakdown->GetSkillInfo(skill)->chance, 40);

  // With pointsSpent set, the answer must not touch the monster's own figures: the total stays
  // 107, not 200.
  response.pointsSpent = true;  // a forecast for whoever asked
  response.totalValues = {{Stats::Attack, 200}};
  server.Push(response);
  EXPECT_EQ(attack().Total, 107);
  // Only monsters of the named races lose the server's figures. The wolf is of kWild, so kBog
  // leaves it alone.
  server.Push(Server::InvalidateMonsterStats{.races = {kBog}});
  EXPECT_FALSE(monster->StatsBreakdown->IsLocal());
  server.Push(Server::InvalidateMonsterStats{.races = {kWild}});
  EXPECT_TRUE(monster->StatsBreakdown->IsLocal());
  EXPECT_EQ(attack().SkillBonus, 0);

  response.pointsSpent = false;
  server.Push(response);
  EXPECT_FALSE(monster->StatsBreakdown->IsLocal());
  Cards().MarkMonsterStatsAsDirty({"unknown", "m"});
  EXPECT_TRUE(monster->StatsBreakdown->IsLocal());
}

TEST_F(CardStatsBreakdownTest, AsksOnceForAll) {
  const Ref<Monster> monster = Own(Card("m", kWolf));
  world.game.On<Server::CalculateStartingStats>([](auto& client, const auto& request) {
    client.Push(Response{.cardId = request.cardId, .totalValues = {{Stats::Attack, 107}}});
  });
  world.game.Hold<Server::CalculateStartingStats>();
  std::vector<bool> answers;
  monster->StatsBreakdown->RequestStats(Into(answers));
  monster->StatsBreakdown->RequestStats(Into(answers));
  // The update comes while the request is open. Both callers must still be answered, and the
  // figures must reach the monster as it is now.
  Own(Card("m", kWolf, 2));  // replaces what has asked
  world.game.Release();
  EXPECT_TRUE(Until([&] { return answers.size() == 2; }));
  EXPECT_THAT(answers, testing::ElementsAre(true, true));
  EXPECT_EQ(monster->GetSingleStatBreakdown(Stats::Attack).Total, 107);
  server.Next<Server::CalculateStartingStats>();
  EXPECT_FALSE(world.game.Take<Server::CalculateStartingStats>());

  // A card in a pack has no inventory id to ask about, so the answer is false at once, without a
  // frame passing.
  Monster::InPack(kWolf, false)->StatsBreakdown->RequestStats(Into(answers));
  EXPECT_EQ(answers, std::vector({true, true, false}));
  world.game.Refuse<Server::CalculateStartingStats>();
  // Drops the server's figures first, so that the request below really has to ask and meets the
  // refusal.
  monster->ResetStatsBreakdownToLocalData();
  monster->StatsBreakdown->RequestStats(Into(answers));
  EXPECT_TRUE(Until([&] { return answers.size() == 4; }));
  EXPECT_FALSE(answers.back());
}

}  // namespace
