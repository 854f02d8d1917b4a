/*
 * Fights battles in a local world and checks what comes of them in reports, battle logs, map tiles
 * and the stock. A test first sets the scene from within InWorld, then starts a battle through
 * Attack, where the player's squad arrives somewhere, or through Conquest's Defend, where an enemy
 * reaches the player's land. The report comes back later through _onUpdatePlayerReports and is
 * gathered in reports, so a test has to wait for it before it reads reports.back(). The battle
 * itself is found in Battles by the id which that report carries.
 */
#include "world/game/Conquest.h"

#include "FeatureTest.h"
#include "engine/language/CRCUtils.h"
#include "engine/values/EnumInfo.h"
#include "enums/BattleTypes.h"
#include "enums/Entities.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/Privacy.h"
#include "enums/Resources.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "enums/Tasks.h"
#include "model/alliance/Subjugator.h"
#include "model/bases/Base.h"
#include "model/battles/BattleLogReport.h"
#include "model/cards/CardStatsBreakdown.h"
#include "model/cards/Monster.h"
#include "model/map/MapData.h"
#include "model/squads/Squad.h"
#include "model/squads/SquadState.h"
#include "world/Pace.h"

namespace {

// A kind of monster is the number made from its name, so this can be compared with the cardId of a
// slot in a battle log.
constexpr auto kStag = Monsters(CRCUtils::GenerateInt("HeathStag"));

/// Stands before the world, so that it begins with it.
struct QuickPace {
  QuickPace() { Pace::factor = 0.0005; }
  // The factor is shared by the whole program, so it is put back for tests that run afterwards at
  // the usual pace.
  ~QuickPace() { Pace::factor = 1; }
};

// Bases are built in the order in which they are listed and destroyed in reverse. QuickPace
// therefore sets the factor before FeatureTest is built and restores it after FeatureTest is gone.
// Swapping the two would start the world at the old pace.
class ConquestTest : private QuickPace, public FeatureTest {
 protected:
  ConquestTest() {
    // Reports are appended in the order of their arrival, so reports.back() is the latest. A
    // reference to an element may dangle once another report arrives, as the vector can move its
    // contents.
    GameServer4X::_onUpdatePlayerReports +=
        {kNoOwner, [this](const Server::UpdatePlayerReports& update) {
           for (const Server::Report& report : update.reports) reports.push_back(report);
         }};
  }
  /// The squad, fresh again, has just got there.
  void Attack(const std::string& squadId, const Server::Coord& place, int troops = 900) {
    // Counted before the battle, so that the wait below ends with a new report and not with one
    // from an earlier attack in the same test.
    const std::size_t before = reports.size();
    InWorld([&] {
      // A copy: the task set below never reaches the squad in the roster. The troops are changed
      // in Cards itself and do stay changed.
      Server::Squad squad = world.Shared<SquadRoster>().At(squadId);
      for (const auto& slot : squad.cards) {
        // Makes good what earlier battles have cost, so that several attacks in one test begin
        // with equal troops.
        world.Shared<Cards>().Change(slot.inventoryId).statTroopCount = troops;
      }
      squad.task = Server::Task{.type = Tasks::Attack, .endLocation = place};
      world.Shared<Conquest>().Attack(squad);
    });
    // A failed ASSERT leaves just this method, not the test that called it. That is why callers
    // wrap it in ASSERT_NO_FATAL_FAILURE.
    ASSERT_TRUE(Until([&] { return reports.size() > before; }));
  }
  // Copies the log out while inside the world, so that it can be read afterwards without entering
  // again. There must be a report already, and it must carry a battle log id.
  Server::BattleLog LastBattle() {
    Server::BattleLog log;
    InWorld(
        [&] { log = world.Shared<Battles>().At(*reports.back().battleLogReport->battleLogId); });
    return log;
  }
  /// As the map shows it now.
  const Tile& Look(const Server::Coord& place) {
    bool isTold = false;
    // The tile is asked for anew and the answer awaited, because the client's own map holds what
    // it was last told. A test that changes the land has to call this again to see the change.
    MapData::RequestRegionMapData({place.x, place.y}, {kNoOwner, [&] { isTold = true; }});
    EXPECT_TRUE(Until([&] { return isTold; }));
    return *MapData::MainTileContainer().GetTile(place.x, place.y);
  }
  // A stat that is missing from the log counts as 0, so the two can't be told apart by the result.
  static float StatOf(const Server::BattleLog& log, Stats type) {
    const auto found = std::ranges::find(log.stat, type, &Server::Stat::type);
    return found == log.stat.end() ? 0 : found->value;
  }
  std::vector<Server::Report> reports;
};

// Attacks four kinds of places in turn. Gold, wood and souls are gains from a single attack,
// whereas hordeLevel is the level reached so far, so the horde of level 1 has to come before that
// of level 2.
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
    // Read anew for each place, or the gains of the places before would be counted again.
    const int gold = Owned(Gold), wood = Owned(Wood), souls = Owned(Souls);
    ASSERT_NO_FATAL_FAILURE(Attack("s1", c.place));
    const BattleLogReport report(reports.back());
    ASSERT_TRUE(report.IsVictorious()) << EnumName(c.kind);
    EXPECT_EQ(report.mapLocationEntityType, c.kind);
    // The two enums are compared by number: for these kinds of places a battle type has the same
    // value as the entity.
    EXPECT_EQ(int(report.battleType), int(c.kind));
    // The stock and the horde level may be told after the report, hence the wait. Gold and souls
    // must match exactly, while wood has just a lower bound: after the ruin at least 400 more.
    EXPECT_TRUE(Until([&] {
      return Owned(Gold) == gold + c.gold && Owned(Wood) >= wood + c.wood &&  // which grows
             Owned(Souls) == souls + c.souls && Me().HordeLevelCompleted == c.hordeLevel;
    })) << EnumName(c.kind)
        << " gave " << Owned(Gold) - gold << " gold, " << Owned(Wood) - wood << " wood and "
        << Owned(Souls) - souls << " souls";
  }
}

TEST_F(ConquestTest, ABattleTonicMakesThePlayersMonstersStrikeHarder) {
  // Adds up the Attack stat of the player's monsters in the latest battle. It looks at
  // reports.back() when it is called, so it has to be called between the two attacks and again
  // after the second.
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
  // Replaces whatever buffs there were. The end lies 60'000 after the world's present time, so
  // that the tonic still works when the second battle is fought.
  InWorld([this] {
    world.Shared<Players>().Me().activeBuffs = {
        {.type = kTonic, .endTime = LocalWorld::Now() + 60'000}};
  });
  ASSERT_NO_FATAL_FAILURE(Attack("s1", {50, 27}));
  // Both battles begin with 900 troops a card, so the tonic's quarter is what is left to make the
  // difference: a sum of 400 would become 500.
  EXPECT_FLOAT_EQ(strength(), 1.25f * before);
}

// Compares two ways to the same number: the Attack that the monster's page adds up and the Attack
// that the battle log records for it.
TEST_F(ConquestTest, AMonsterFightsWithWhatItsPageShowsAndLearnsFromIt) {
  // Both are empty until somebody fills them. A stag that is missing from the battle leaves fought
  // empty, which then differs from shown and fails the last check.
  std::optional<float> shown, fought;
  const auto attackIn = [](const std::vector<Server::Stat>& stats) {
    // The result of the search is used unchecked, so the list must have an Attack entry.
    return std::ranges::find(stats, Stats::Attack, &Server::Stat::type)->value;
  };
  GameServer4X::_onCalculateStartingStats +=
      {kNoOwner,
       [&](const auto& page) { shown = attackIn(page.baseValues) + attackIn(page.statBonus); }};
  // The points are spent before the page is asked for, so that statBonus already has them.
  GameServer4X::Send(Server::SpendStatPoints{.cardId = "m2", .stats = {{Stats::Attack, 3}}});
  GameServer4X::Send(Server::CalculateStartingStats{.cardId = "m2"});
  ASSERT_TRUE(Until([&] { return shown.has_value(); }));
  // One point short of the next level, so that whatever the battle teaches is enough to rise. The
  // page was answered before this, and thus shows the strength with which the stag goes into
  // battle.
  InWorld([this] { world.Shared<Cards>().Change("m2").statExperience = 1943; });  // of 1944
  ASSERT_NO_FATAL_FAILURE(Attack("s1", {44, 34}));
  InWorld([&] {
    const auto& log = world.Shared<Battles>().At(*reports.back().battleLogReport->battleLogId);
    for (const Server::BattleSquadSlot& slot : log.attacker->cards) {
      // The log names the kind of a monster, not the player's card, so m2 is found by being a
      // stag.
      if (Monsters(slot.cardId) != kStag) continue;
      fought = attackIn(slot.stats);
      Monster stag(slot, "", false);
      for (const Stats stat : {Stats::Attack, Stats::Defence, Stats::Intelligence, Stats::Speed}) {
        // Three points went into Attack and none elsewhere, so the breakdown has to give 3 for
        // Attack and 0 for the other three.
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
    // A reference this time, so the new location stays with the squad in the roster, where Defend
    // can find it.
    Server::Squad& squad = world.Shared<SquadRoster>().At("s2");
    // Put there directly, without a march. Standing on the attacked tile is what makes the squad
    // its defender.
    squad.location = Server::FloatCoord{float(base.x), float(base.y)};
    for (const auto& slot : squad.cards) {
      world.Shared<Cards>().Change(slot.inventoryId).statTroopCount = troops;
    }
    // The attacker is described by his player and his task alone; the squad given here has no
    // cards of its own.
    world.Shared<Conquest>().Defend(
        {.playerId = "5", .task = Server::Task{.type = Tasks::Attack, .endLocation = base}});
  });
  ASSERT_TRUE(Until([&] { return !reports.empty(); }));
  int left = 0, before = 0;
  InWorld([&] {
    const auto& log = world.Shared<Battles>().At(*reports.back().battleLogReport->battleLogId);
    const Server::Squad& squad = world.Shared<SquadRoster>().At("s2");
    // As many defenders as the squad has cards: nobody is missing and nobody else has joined.
    EXPECT_EQ(log.defender->cards.size(), squad.cards.size());
    for (const auto& slot : squad.cards) {
      // Read from the player's cards and not from the log, so this also shows that losses are
      // written back. With two cards, before would be 500 and left has to be less.
      left += world.Shared<Cards>().At(slot.inventoryId).statTroopCount;
      before += troops;
    }
  });
  EXPECT_LT(left, before) << "it has fought";
}

// For each place troops is the sum over all its defenders, while level holds for any defender
// whose level is told. The named monster has to be there exactly once; the others may be of other
// kinds.
TEST_F(ConquestTest, APlaceIsDefendedByAsManyAndAsStrongAsItsPageSays) {
  struct Case {
    Server::Coord place;
    const char* monster;
    int troops, level;
  };
  for (const Case& c :
       {Case{{42, 15}, "ThornBoar", 900, 1}, Case{{28, 22}, "ThornBoar", 2100, 3},
        Case{{57, 33}, "OldStonehorn", 3200, 4}, Case{{30, 30}, "MossBear", 1000, 10},
        Case{{52, 18}, "MistWolf", 700, 7}, Case{{53, 26}, "MireToad", 300, 3}}) {
    // Ten troops a card are enough, since a defeat is logged with its defenders as well and
    // nothing here depends on winning.
    ASSERT_NO_FATAL_FAILURE(Attack("s2", c.place, 10));
    const Server::BattleSquad defenders = *LastBattle().defender;
    float troops = 0;
    for (const Server::BattleSquadSlot& one : defenders.cards) {
      for (const Server::Stat& stat : one.stats) {
        if (stat.type == Stats::TroopCount) troops += stat.value;
        // Reads as "if this is the level, it is the right one". A defender without a Level stat
        // passes.
        EXPECT_TRUE(stat.type != Stats::Level || stat.value == float(c.level)) << c.monster;
      }
    }
    EXPECT_EQ(troops, c.troops) << c.monster;
    EXPECT_EQ(std::ranges::count(defenders.cards, int(CRCUtils::GenerateInt(c.monster)),
                                 &Server::BattleSquadSlot::cardId),
              1)
        << c.monster;
  }
}

TEST_F(ConquestTest, ANestIsKnownOnceSomebodyHasAttackedItAndKeepsItsWounds) {
  const Server::Coord nest{57, 33};
  // Before the first attack the map gives a general name, afterwards that of the monster within.
  EXPECT_EQ(Look(nest).FindTileBase()->GetName(false), "Monster nest");
  ASSERT_NO_FATAL_FAILURE(Attack("s1", nest));
  const BattleLogReport report(reports.back());
  EXPECT_GT(report.battleObjectiveDamageReceived, 0);
  // Looked at again, because the battle has changed both the name and the hitpoints.
  const Ref<Base> known = Look(nest).FindTileBase();
  EXPECT_EQ(known->GetName(false), "Old Stonehorn");
  // The nest begins with 3200, the number of its troops. If the report tells of 900 damage, the
  // map must show 2300 from then on.
  EXPECT_EQ(known->Hitpoints, 3200 - report.battleObjectiveDamageReceived);
}

// Compares the siege damage in the battle log with the capability that the client works out for
// the squad. The three cases wear down the same walls one after another.
TEST_F(ConquestTest, ASquadThatWinsBesiegesTheWallsAsItsPageForetells) {
  const Server::Coord city{52, 18};
  // Puts a single new base on the tile in place of those that stood there. A catapult's tile is
  // also given to the player, as it is meant to help his side, while the city's land keeps its
  // owner.
  const auto build = [&](const Server::Coord& place, Entities kind, int walls) {
    InWorld([&] {
      Server::TileData& tile = world.Shared<Land>().At(place);
      tile.bases = {{.baseId = "new",
                     .baseType = kind,
                     .privacyType = Privacy::Tharnum,
                     .baseLevel = 5,
                     .fieldHPBoost = walls}};
      if (kind == Entities::Catapult) world.Shared<Land>().Give(tile, Me().PlayerId);
    });
  };
  build(city, Entities::City, 30'000);
  InWorld([this] {  // nobody rises to the next level
    // Without experience a battle isn't enough for a new level. A level gained in battle would
    // change the capability afterwards, and it would no longer match the damage done.
    for (const char* id : {"m9", "m10"}) world.Shared<Cards>().Change(id).statExperience = 0;
  });
  struct Case {
    const char* squad;
    // The expected damage is factor times the foretold number plus more. If 1000 is foretold, s2
    // does 1000, s3 about 1217, and s2 with the catapult 1400.
    bool hasCatapult;
    float factor, more;
  };
  // The third is led by somebody with steady hands.
  for (const Case& c :
       {Case{"s2", false, 1, 0}, Case{"s3", false, 1.4f / 1.15f, 0}, Case{"s2", true, 1, 400}}) {
    // Built just before the last case, since it stays once it is there and would add its 400 to
    // the others too.
    if (c.hasCatapult) build({46, 18}, Entities::Catapult, 0);
    // The walls aren't mended between the cases, so each one is measured from what the one before
    // has left.
    const int before = Look(city).GenerateFieldHP().now;
    ASSERT_NO_FATAL_FAILURE(Attack(c.squad, city, 600));
    const Server::BattleLog battle = LastBattle();
    const float damage = StatOf(battle, Stats::SiegeDamage);
    EXPECT_EQ(StatOf(battle, Stats::InitialSiege), before);
    // Siege capability depends on the troops that are left, not on the 600 sent. The client hears
    // of the losses some time after the report, so the comparison is repeated until it fits, with
    // less than 10 to spare for rounding.
    EXPECT_TRUE(Until([&] {  // when it is told who is left
      const int foretold = SquadState::Instance->Squads[c.squad]->GetSiegeCapability();
      return std::abs(c.factor * float(foretold) + c.more - damage) < 10;
    })) << c.squad
        << " did " << damage << " instead of "
        << SquadState::Instance->Squads[c.squad]->GetSiegeCapability();
    // The walls lose whole points while the log has a fraction, hence the tolerance of one.
    EXPECT_NEAR(Look(city).GenerateFieldHP().now, before - int(damage), 1);
  }
}

TEST_F(ConquestTest, WhoseCityHasFallenIsTheVassalOfWhoeverHoldsTheLandBesideIt) {
  const Server::Coord city{52, 18};
  // Asks for the player again on each call, so that it shows what has been told since.
  const auto thessaly = [] { return PlayerState::GetPlayer("6", true); };
  // The name is empty until the world has told of this player, so this waits for him to be known.
  ASSERT_TRUE(Until([&] { return !thessaly()->Name().empty(); }));
  // The first attack breaks the city down to 0, yet makes no vassal: the player holds no land
  // beside it yet.
  ASSERT_NO_FATAL_FAILURE(Attack("s1", city));
  EXPECT_EQ(BattleLogReport(reports.back()).battleObjectiveRemainingHP, 0);
  EXPECT_FALSE(thessaly()->IsSubjugated()) << "his page has warned: he can't take it";

  // {51, 19} touches {52, 18} at a corner, one step off in both directions, and that is near
  // enough.
  InWorld([&] { world.Shared<Land>().Give(world.Shared<Land>().At({51, 19}), Me().PlayerId); });
  ASSERT_NO_FATAL_FAILURE(Attack("s1", city));
  ASSERT_TRUE(Until([&] { return thessaly()->IsSubjugated(); }));
  EXPECT_EQ(thessaly()->Subjugator->Id, Me().PlayerId);
  // Exactly once, although the city has been attacked twice.
  EXPECT_EQ(std::ranges::count(Me().Vassals, std::string("6"), &Vassal::Id), 1);
  EXPECT_EQ(Look(city).PlayerId, "6") << "his land stays his";
}

TEST_F(ConquestTest, DamageHealsAndTheMapTellsItAsThePageDoes) {
  const Server::Coord land{51, 18};
  InWorld([&] {
    world.Shared<Land>().Damage(land, 600);
    // Moves the last change into the past instead of waiting. Healing is reckoned from this time
    // whenever somebody looks.
    world.Shared<Land>().At(land).lastHPUpdateTime -= 1'800'000;  // half an hour ago
  });
  // Of 1000 points 600 are lost, which leaves 400. Half an hour brings back 250, a rate of 500 an
  // hour.
  const int healed = 400 + 250;
  EXPECT_NEAR(Look(land).GenerateFieldHP().now, healed, 1);
  // Zero stands for "not told yet", which works because the expected 650 can't be mistaken for it.
  int told = 0;
  GameServer4X::_onUpdateDetailedTileInfo +=
      {kNoOwner, [&](const auto& update) { told = update.tile->fieldHP; }};
  GameServer4X::Send(Server::RequestDetailedTileInfo{.location = land});
  ASSERT_TRUE(Until([&] { return told != 0; }));
  EXPECT_NEAR(told, healed, 1);
}

// It is a higher stock of Reign that stands in the way. With 1000 more of it the battle is won and
// the land stays free; the second call takes the same 1000 away again, and then the land is the
// player's.
TEST_F(ConquestTest, LandIsTakenOnlyWithEnoughReign) {
  const Server::Coord land{50, 19};
  const auto take = [&](int reign, bool isEnough) {
    InWorld([&] {
      // {51, 19} lies next to the land in question, so the player reaches it from his own ground
      // in both calls.
      world.Shared<Land>().Give(world.Shared<Land>().At({51, 19}), Me().PlayerId);
      Stock& stock = world.Shared<Stock>();
      stock.Give({{.type = Resources::Reign, .amount = reign}});
    });
    ASSERT_NO_FATAL_FAILURE(Attack("s1", land));
    // Winning and taking are two things: the attacker has won in both cases, but TookLand differs.
    EXPECT_TRUE(BattleLogReport(reports.back()).AttackerWon());
    EXPECT_EQ(BattleLogReport(reports.back()).TookLand(), isEnough);
  };
  ASSERT_NO_FATAL_FAILURE(take(1000, false));
  EXPECT_EQ(Look(land).PlayerId, "");
  ASSERT_NO_FATAL_FAILURE(take(-1000, true));
  EXPECT_EQ(Look(land).PlayerId, Me().PlayerId);
}

TEST_F(ConquestTest, AReportTellsWhenThePlayersLandIsLost) {
  const Server::Coord land{41, 26};
  // The land has to be the player's to begin with, or there would be nothing to lose.
  ASSERT_EQ(Look(land).PlayerId, Me().PlayerId);
  InWorld([&] {
    Server::Squad& guard = world.Shared<SquadRoster>().At("s2");
    guard.location = Server::FloatCoord{float(land.x), float(land.y)};
    for (const auto& slot : guard.cards) {
      // One troop a card and land that is already damaged by 990 let a single attack both win and
      // take the land.
      world.Shared<Cards>().Change(slot.inventoryId).statTroopCount = 1;
    }
    world.Shared<Land>().Damage(land, 990);
    world.Shared<Conquest>().Defend(
        {.playerId = "5", .task = Server::Task{.type = Tasks::Attack, .endLocation = land}});
  });
  ASSERT_TRUE(Until([&] { return !reports.empty(); }));
  // TookLand speaks for the attacker, who is the enemy here, so true means that the player has
  // lost it.
  EXPECT_TRUE(BattleLogReport(reports.back()).TookLand());
  EXPECT_EQ(Look(land).PlayerId, "5");
}

TEST_F(ConquestTest, NewPlayersAreProtected) {
  const Server::Coord cityOfNewPlayer{27, 14};
  ASSERT_NO_FATAL_FAILURE(Attack("s1", cityOfNewPlayer));
  const BattleLogReport report(reports.back());
  EXPECT_TRUE(report.defenderProtected);
  EXPECT_FALSE(report.AttackerWon());
  // Attack has set this card to 900 just before. That none are missing shows that protection
  // prevents the battle and doesn't merely turn it into a defeat.
  InWorld([this] { EXPECT_EQ(world.Shared<Cards>().At("m2").statTroopCount, 900); });
}

TEST_F(ConquestTest, WhoIsEntrenchedOrUnderAShieldIsNotAttacked) {
  using enum EntrenchmentPhaseTypes;
  struct Case {
    EntrenchmentTypes type;
    EntrenchmentPhaseTypes phase;
    bool isEntrenched, isProtected;
  };
  // An active Emergency or Daily is reported as entrenched, an active Holiday as protected. Daily
  // under preparation does neither, so there the battle takes place.
  for (const Case& c : {Case{EntrenchmentTypes::Emergency, Active, true, false},
                        Case{EntrenchmentTypes::Daily, Active, true, false},
                        Case{EntrenchmentTypes::Holiday, Active, false, true},
                        Case{EntrenchmentTypes::Daily, Preparation, false, false}}) {
    SCOPED_TRACE(std::string(EnumName(c.type)) + " " + std::string(EnumName(c.phase)));
    const std::size_t before = reports.size();
    InWorld([&] {
      // Replaces the entrenchment of the case before, so that they don't add up.
      world.Shared<Players>().Me().entrenchments = {
          {.type = c.type, .phase = Server::EntrenchmentPhase{.type = c.phase}}};
      world.Shared<Conquest>().Defend(
          {.playerId = "5",
           .task = Server::Task{.type = Tasks::Attack, .endLocation = Server::Coord{47, 30}}});
    });
    ASSERT_TRUE(Until([&] { return reports.size() > before; }));
    const BattleLogReport report(reports.back());
    EXPECT_EQ(report.defenderEntrenched, c.isEntrenched);
    EXPECT_EQ(report.defenderProtected, c.isProtected);
    const bool isSafe = c.isEntrenched || c.isProtected;
    // Where nobody may be attacked a log is still written, but without an attacker. This tells a
    // battle that never was from one that was lost.
    EXPECT_EQ(!LastBattle().attacker, isSafe) << "who fights";
    EXPECT_EQ(reports.back().battleLogReport->title->content, "Enemies have reached your land");
    // When he is safe, the attacker can't have won. Without protection either outcome is fine.
    EXPECT_TRUE(!isSafe || !report.AttackerWon());
  }
}

TEST_F(ConquestTest, OfTwoSquadsTheSecondStaysWhereTheFirstHasWon) {
  // A hundred times slower than in the other tests here. QuickPace sets the factor back to 1 in
  // the end, whatever it is by then.
  Pace::factor = 0.05;  // so that the first is still on its way home
  const auto stateOf = [](const std::string& id) {
    return SquadState::Instance->Squads[id]->State;
  };
  for (const char* id : {"s2", "s1"}) {  // the faster one first
    GameServer4X::Send(
        Server::AttackMoveSquad{.squadId = id, .destination = Server::Coord{43, 25}});
  }
  // The second squad finds the land already won and stays as a reinforcement, while the winner is
  // still on its way back.
  ASSERT_TRUE(Until([&] { return stateOf("s1") == SquadStates::Reinforcing; }));
  EXPECT_EQ(stateOf("s2"), SquadStates::Returning);
  EXPECT_EQ(reports.size(), 1u) << "nobody fights the player himself";
}

}  // namespace
