#include "world/game/Conquest.h"

#include "FeatureTest.h"
#include "engine/language/CRCUtils.h"
#include "engine/values/EnumInfo.h"
#include "enums/BattleTypes.h"
#include "enums/Entities.h"
#include "enums/Resources.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "enums/Tasks.h"
#include "model/battles/BattleLogReport.h"
#include "model/cards/CardStatsBreakdown.h"
#include "model/cards/Monster.h"
#include "model/squads/SquadState.h"
#include "world/Pace.h"

namespace {

constexpr auto kStag = Monsters(CRCUtils::GenerateInt("HeathStag"));

/// Stands before the world, so that it begins with it.
struct QuickPace {
  QuickPace() { Pace::factor = 0.0005; }
  ~QuickPace() { Pace::factor = 1; }
};

class ConquestTest : private QuickPace, public FeatureTest {
 protected:
  ConquestTest() {
    GameServer4X::_onUpdatePlayerReports +=
        {kNoOwner, [this](const Server::UpdatePlayerReports& update) {
           for (const Server::Report& report : update.reports) reports.push_back(report);
         }};
  }
  /// The squad, fresh again, has just got there.
  void Attack(const std::string& squadId, const Server::Coord& place) {
    const std::size_t before = reports.size();
    InWorld([&] {
      Server::Squad squad = world.Shared<SquadRoster>().At(squadId);
      for (const auto& slot : squad.cards) {
        world.Shared<Cards>().Change(slot.inventoryId).statTroopCount = 900;
      }
      squad.task = Server::Task{.type = Tasks::Attack, .endLocation = place};
      world.Shared<Conquest>().Attack(squad);
    });
    ASSERT_TRUE(Until([&] { return reports.size() > before; }));
  }
  std::vector<Server::Report> reports;
};

TEST_F(ConquestTest, APlaceIsReportedAsWhatItIsAndGivesWhatItsPagePromises) {
  using enum Resources;
  struct Case {
    Server::Coord place;
    Entities kind;
    int gold, wood, souls, hordeLevel;
  };
  for (const Case& c : {Case{{44, 34}, Entities::Ruin, 20, 400, 0, 0},
                        Case{{35, 35}, Entities::RaidBoss, 0, 0, 0, 0},
                        Case{{42, 15}, Entities::Horde, 25, 0, 30, 1},
                        Case{{35, 17}, Entities::Horde, 0, 0, 45, 2}}) {
    const int gold = Owned(Gold), wood = Owned(Wood), souls = Owned(Souls);
    ASSERT_NO_FATAL_FAILURE(Attack("s1", c.place));
    const BattleLogReport report(reports.back());
    ASSERT_TRUE(report.IsVictorious()) << EnumName(c.kind);
    EXPECT_EQ(report.mapLocationEntityType, c.kind);
    EXPECT_EQ(int(report.battleType), int(c.kind));
    EXPECT_TRUE(Until([&] {
      return Owned(Gold) == gold + c.gold && Owned(Wood) >= wood + c.wood &&  // which grows
             Owned(Souls) == souls + c.souls && Me().HordeLevelCompleted == c.hordeLevel;
    })) << EnumName(c.kind)
        << " gave " << Owned(Gold) - gold << " gold, " << Owned(Wood) - wood << " wood and "
        << Owned(Souls) - souls << " souls";
  }
}

TEST_F(ConquestTest, ABattleTonicMakesThePlayersMonstersStrikeHarder) {
  const auto strength = [this] {
    float sum = 0;
    InWorld([&] {
      const auto& log = world.Shared<Battles>().At(*reports.back().battleLogReport->battleLogId);
      for (const Server::BattleSquadSlot& slot : log.attacker->cards) {
        for (const Server::Stat& stat : slot.stats) {
          if (stat.type == Stats::Attack) sum += stat.value;
        }
      }
    });
    return sum;
  };
  ASSERT_NO_FATAL_FAILURE(Attack("s1", {44, 34}));
  const float before = strength();
  constexpr auto kTonic = Resources(CRCUtils::GenerateInt("BattleTonic"));
  InWorld([this] {
    world.Shared<Players>().Me().activeBuffs = {
        {.type = kTonic, .endTime = LocalWorld::Now() + 60'000}};
  });
  ASSERT_NO_FATAL_FAILURE(Attack("s1", {50, 27}));
  EXPECT_FLOAT_EQ(strength(), 1.25f * before);
}

TEST_F(ConquestTest, AMonsterFightsWithWhatItsPageShowsAndLearnsFromIt) {
  std::optional<float> shown, fought;
  const auto attackIn = [](const std::vector<Server::Stat>& stats) {
    return std::ranges::find(stats, Stats::Attack, &Server::Stat::type)->value;
  };
  GameServer4X::_onCalculateStartingStats +=
      {kNoOwner, [&](const auto& page) { shown = attackIn(page.totalValues); }};
  GameServer4X::Send(Server::SpendStatPoints{.cardId = "m2", .stats = {{Stats::Attack, 3}}});
  GameServer4X::Send(Server::CalculateStartingStats{.cardId = "m2"});
  ASSERT_TRUE(Until([&] { return shown.has_value(); }));
  InWorld([this] { world.Shared<Cards>().Change("m2").statExperience = 1943; });  // of 1944
  ASSERT_NO_FATAL_FAILURE(Attack("s1", {44, 34}));
  InWorld([&] {
    const auto& log = world.Shared<Battles>().At(*reports.back().battleLogReport->battleLogId);
    for (const Server::BattleSquadSlot& slot : log.attacker->cards) {
      if (Monsters(slot.cardId) != kStag) continue;
      fought = attackIn(slot.stats);
      Monster stag(slot, "", false);
      for (const Stats stat : {Stats::Attack, Stats::Defence, Stats::Intelligence, Stats::Speed}) {
        const float points = stat == Stats::Attack ? 3 : 0;
        EXPECT_EQ(stag.GetSingleStatBreakdown(stat).StatBonus, points) << EnumName(stat);
      }
      EXPECT_GT(stag.Stats[Stats::Stamina], 0);
    }
    EXPECT_EQ(world.Shared<Cards>().At("m2").statLevel, 10);
  });
  EXPECT_EQ(fought, shown);
}

TEST_F(ConquestTest, ASquadThatStandsInABaseDefendsIt) {
  const Server::Coord base{47, 30};
  const int troops = 250;
  InWorld([&] {
    Server::Squad& squad = world.Shared<SquadRoster>().At("s2");
    squad.location = Server::FloatCoord{float(base.x), float(base.y)};
    for (const auto& slot : squad.cards) {
      world.Shared<Cards>().Change(slot.inventoryId).statTroopCount = troops;
    }
    world.Shared<Conquest>().Defend(
        {.playerId = "5", .task = Server::Task{.type = Tasks::Attack, .endLocation = base}});
  });
  ASSERT_TRUE(Until([&] { return !reports.empty(); }));
  int left = 0, before = 0;
  InWorld([&] {
    const auto& log = world.Shared<Battles>().At(*reports.back().battleLogReport->battleLogId);
    const Server::Squad& squad = world.Shared<SquadRoster>().At("s2");
    EXPECT_EQ(log.defender->cards.size(), squad.cards.size());
    for (const auto& slot : squad.cards) {
      left += world.Shared<Cards>().At(slot.inventoryId).statTroopCount;
      before += troops;
    }
  });
  EXPECT_LT(left, before) << "it has fought";
}

/// Marches last ten seconds at least.
TEST_F(ConquestTest, OfTwoSquadsTheSecondStaysWhereTheFirstHasWon) {
  const auto stateOf = [](const std::string& id) {
    return SquadState::Instance->Squads[id]->State;
  };
  for (const char* id : {"s1", "s2"}) {
    GameServer4X::Send(
        Server::AttackMoveSquad{.squadId = id, .destination = Server::Coord{43, 25}});
  }
  ASSERT_TRUE(Until([&] { return stateOf("s2") == SquadStates::Reinforcing; }));
  EXPECT_EQ(stateOf("s1"), SquadStates::Returning);
  EXPECT_EQ(reports.size(), 1u) << "nobody fights the player himself";
}

}  // namespace
