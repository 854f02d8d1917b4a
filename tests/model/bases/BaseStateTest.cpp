/*
 * Feeds server messages about bases, settings and the map into the game's state singletons and
 * checks what these then report about the player's bases and arks. The fixture sends a base and
 * hands back the record held under its id, so pushing the same id again changes that record. Bases
 * b1 to b4 are there from the start: b1 is the city, b3 and b4 are arks. Tests that depend on time
 * set the clock by hand before they push, and tests that need an answer from the simulated game
 * wait for it.
 */
#include "model/bases/BaseState.h"

#include <gmock/gmock.h>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "enums/ArkStates.h"
#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Privacy.h"
#include "enums/TileStates.h"
#include "model/StateFacts.h"
#include "model/bases/ArkMapState.h"
#include "model/map/MapData.h"
#include "model/player/PrerequisiteProgress.h"
#include "net/ServerTime.h"
#include "protocol/Bases.h"
#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "support/GameTest.h"
#include "ui/pages/DialogSystem.h"

namespace {

using testing::ElementsAre;

class BaseStateTest : public GameTest {
 protected:
  // Gives an empty Ref for an id that is not held, which is how the tests see that a base is gone.
  static Ref<Base> Get(const std::string& id) { return BaseState::Instance->GetBase(id); }
  Ref<Base> Push(Server::Base base, bool refreshAll = false) {
    // The id is copied first because the base is moved into the message. The lookup right after it
    // relies on the message having been applied by the time the server's Push returns.
    const std::string id = base.baseId;
    server.Push(Server::UpdateBaseStates{.bases = {std::move(base)}, .refreshAll = refreshAll});
    return Get(id);
  }
  // Sends all the settings in one update. The values travel as text, numbers too, so "12.5" is
  // turned into a figure on the receiving side.
  void Set(std::vector<std::pair<GlobalSettings, std::string>> settings) {
    Server::UpdateGameDefinitions update;
    for (auto& [type, value] : settings) {
      update.globalSettings.push_back({.type = type, .value = value});
    }
    server.Push(update);
  }
};

// Follows the set of bases through an update, a scaffold, a deletion, a full refresh and a
// shutdown. The steps build on each other, so their order matters.
TEST_F(BaseStateTest, MirrorsThePlayersBases) {
  const Ref<Base> city = BaseState::Instance->City();
  ASSERT_TRUE(city);
  EXPECT_EQ(city->GetName(false), "City");
  EXPECT_EQ(city->Relationship(), TileStates::Mine);
  EXPECT_EQ(BaseState::Instance->GetAmountOfBaseType(Entities::Ark), 2);
  EXPECT_EQ(BaseState::Instance->CityInfo()->CityHP, 2000);

  // A record stays the same object, and what is being built counts as what it will be.
  EXPECT_EQ(Push({.baseId = "b1", .baseType = Entities::City, .upgradeLevel = 9}), city);
  EXPECT_EQ(city->UpgradeLevel, 9);
  // The scaffold takes its count, its name and its build time from scaffoldingType, not from its
  // own type Scaffold.
  Push({.baseId = "n", .baseType = Entities::Scaffold, .scaffoldingType = Entities::Catapult});
  EXPECT_EQ(BaseState::Instance->GetAmountOfBaseType(Entities::Catapult), 1);
  EXPECT_EQ(Get("n")->GetName(false), "Catapult");
  EXPECT_EQ(Get("n")->InitialBuildTimeSeconds, 1800);

  // An id that is not held does no harm in a deletion; the known one beside it is still removed.
  server.Push(Server::DeleteBases{.baseIds = {"n", "unknown"}});
  EXPECT_FALSE(Get("n"));
  // With refreshAll the message is the whole list: x is the one base left, and the city goes
  // although no deletion named it.
  Push({.baseId = "x", .baseType = Entities::Tower}, true);
  EXPECT_EQ(BaseState::Instance->AllBases().size(), 1u);
  EXPECT_FALSE(BaseState::Instance->City());

  SessionEvents::_onShutdown();
  EXPECT_TRUE(BaseState::Instance->AllBases().empty());
  EXPECT_FALSE(BaseState::Instance->CityInfo());
}

// The counterpart to GetAmountOfBaseType, which counts a scaffold as what it will be. A
// requirement counts finished bases of at least the given level: with levels 1 and 3 standing,
// level 1 gives 2, level 2 gives 1 and level 4 gives 0. The scaffold c3 is left out even at level
// 0, where the answer is 2 and not 3.
TEST_F(BaseStateTest, CountsTheBasesThatARequirementAsksFor) {
  Push({.baseId = "c1", .baseType = Entities::Catapult, .upgradeLevel = 1});
  Push({.baseId = "c2", .baseType = Entities::Catapult, .upgradeLevel = 3});
  Push({.baseId = "c3", .baseType = Entities::Scaffold, .scaffoldingType = Entities::Catapult});
  for (auto [level, expected] : {std::pair(0, 2), {1, 2}, {2, 1}, {4, 0}}) {
    EXPECT_EQ(PrerequisiteProgress::CurrentCount(
                  Server::Prerequisite{.prerequisiteType = PrerequisiteTypes::BaseLevel,
                                       .entityType = Entities::Catapult,
                                       .level = level}),
              expected)
        << level;
  }
}

TEST_F(BaseStateTest, WorksOutAnArksFigures) {
  // These bonuses are already contained in the expected figures. At level 1, 2250 is 2000 plus
  // 12.5 percent, 1100 is 1000 plus 10 percent, and 72 is 60 plus 20 percent.
  Set({{GlobalSettings::ArkMaxHPPercent, "12.5"},
       {GlobalSettings::ArkMaxMonstersPercent, "10"},
       {GlobalSettings::ArkSpeedBonus, "20"},
       {GlobalSettings::ArkRepairSpeedBonus, "50"}});
  // Recovery is worked out from the rounded hit points: at level 2, 2812 * 0.2 * 1.5 is 843.6,
  // while the unrounded 2812.5 would give 843.75 and miss the tolerance of 0.01. At level 3,
  // 3937.5 rounds up to 3938, again the even neighbour. A returning ark recovers nothing.
  struct Case {
    int level;
    ArkStates state;
    int hitPoints, troops;
    float speed, recovery;
  } cases[] = {{1, ArkStates::Landed, 2250, 1100, 72, 337.5f},
               {2, ArkStates::Docked, 2812, 1375, 90, 843.6f},  // 2812.5 rounds to the even one
               {3, ArkStates::Returning, 3938, 1925, 108, 0}};
  for (const Case& c : cases) {
    // The id stays "a" in every round, so each case overwrites the level and state of the one
    // before.
    const Ref<Base> ark = Push({.baseId = "a",
                                .baseType = Entities::Ark,
                                .upgradeLevel = c.level,
                                .state = c.state,
                                .playerId = "1"});
    EXPECT_EQ(ark->GetMaxHitpoints(), c.hitPoints);
    EXPECT_EQ(ark->GetMaxTroops(), c.troops);
    EXPECT_FLOAT_EQ(ark->GetArkSpeed(), c.speed);
    EXPECT_NEAR(ark->GetHitpointRecoveryPerHour(), c.recovery, 0.01f);
  }
  // Of another player's ark only what the server says is known.
  Server::BaseTileData other{.baseType = Entities::Ark, .maxBaseHitPoints = 70, .playerId = "2"};
  // This Base is made straight from tile data and is not in BaseState. The 70 comes back as it is;
  // with the 12.5 percent from above it would be nearly 79.
  EXPECT_EQ(Base(&other, {}).GetMaxHitpoints(), 70);
}

// The estimate is worked out on each call from the last known hit points and the time since then.
// Here the base gains 360 an hour: 100 + 180 after 30 minutes and 100 + 360 after 60. After 600
// minutes the sum would be 3700, but it stops at 1000. A clock that is set back an hour takes
// nothing away.
TEST_F(BaseStateTest, HitPointsRecoverByTheServersClock) {
  const DateTime start = DateTime::Of(2030, 1, 1, 0, 0, 0, DateTime::Kind::Utc);
  // The clock has to be set before the push, because lastHitPointUpdate is read from it.
  DateTime::SetUtcNow(start);
  const Ref<Base> base =
      Push({.baseId = "f",
            .baseType = Entities::FrontierBase,
            .upgradeLevel = 2,
            .hitPoints = 100,
            .fieldHPBoost = 1000,
            .lastHitPointUpdate = TimeUtils::ToUnixTime(ServerTime::CurrentTime())});
  struct Case {
    double minutes;
    float expected;
  } cases[] = {{0, 100}, {30, 280}, {60, 460}, {600, 1000}, {-60, 100}};
  for (auto [minutes, expected] : cases) {
    DateTime::SetUtcNow(start + TimeSpan::FromMinutes(minutes));
    EXPECT_NEAR(base->GetEstimatedHitpoints(), expected, 0.01f) << minutes;
  }
  // A base made from a definition alone has no hit points on record, so the estimate is -1 however
  // much time goes by.
  const Base preview(GameDefinitions::Entities[Entities::FrontierBase]);
  DateTime::SetUtcNow(start + TimeSpan::FromHours(1000));
  EXPECT_EQ(preview.GetEstimatedHitpoints(), -1);
}

TEST_F(BaseStateTest, ADockedArkWaitsBeforeItLeavesAgain) {
  const DateTime start = DateTime::Of(2030, 1, 1, 0, 0, 0, DateTime::Kind::Utc);
  DateTime::SetUtcNow(start);
  const std::int64_t now = TimeUtils::ToUnixTime(ServerTime::CurrentTime());
  const Ref<Base> ark = Push({.baseId = "a",
                              .baseType = Entities::Ark,
                              .upgradeLevel = 1,
                              .state = ArkStates::Docked,
                              .unroutedTime = now - 299'000});
  EXPECT_FALSE(ark->CanDeploy());
  DateTime::SetUtcNow(start + TimeSpan::FromSeconds(2));
  EXPECT_TRUE(ark->CanDeploy());

  // Replaces the question of what is being upgraded with one that says yes for "dock" alone. An
  // ark whose EntityId is being upgraded may not leave even though its wait is over. The id is
  // changed again afterwards so that this does not block the cases below.
  StateFacts::IsUpgrading = {kNoOwner, [](const std::string& entity) { return entity == "dock"; }};
  ark->EntityId = "dock";
  EXPECT_FALSE(ark->CanDeploy());
  ark->EntityId = "other";

  struct Case {
    ArkStates state;
    bool moves, works, isAway, canCancel, canDeploy;
  } cases[] = {{ArkStates(), false, false, true, false, true},
               {ArkStates::Landed, false, false, true, false, true},
               {ArkStates::Preparing, false, true, true, true, false},
               {ArkStates::Deploying, true, true, true, true, false},
               {ArkStates::Routed, true, true, true, false, false}};
  for (const Case& c : cases) {
    // Sets the field directly, without a message, so everything but the state stays the same from
    // case to case.
    ark->arkState = c.state;
    EXPECT_EQ(std::tuple(ark->IsMoving(), ark->IsWorking(), ark->IsAwayFromCity(), ark->CanCancel(),
                         ark->CanDeploy()),
              std::tuple(c.moves, c.works, c.isAway, c.canCancel, c.canDeploy))
        << int(c.state);
  }
}

TEST_F(BaseStateTest, NamesArksByTheirNumberAndState) {
  // The three arks come without names. Two arks with names are there already, so z1 is number 3
  // and z2 number 4. Asking with true puts the state behind such a name, while b3 is shown here by
  // its own name alone.
  for (const char* id : {"z1", "z2", "z3"}) {
    Push({.baseId = id, .baseType = Entities::Ark, .state = ArkStates::Returning});
  }
  EXPECT_EQ(Get("z2")->GetName(true), "Ark 4 (returning)");  // after the two that have names
  EXPECT_EQ(Get("b3")->GetName(true), "Gull");
}

TEST_F(BaseStateTest, SquadsChangePlacesWhereThereIsRoom) {
  // Makes the id of a squad its troop count, so the sums can be read off the ids; squad 900 has
  // 200 more in the second figure. The city then holds 900 + 600 + 4000 + 200 = 5700.
  StateFacts::TroopsOfSquad = {kNoOwner, [](const std::string& id) {
                                 return StateFacts::Troops{std::stoi(id), id == "900" ? 200 : 0};
                               }};
  Push({.baseId = "b3", .baseType = Entities::Ark, .squadIds = {"300", "500"}, .upgradeLevel = 1});
  Push({.baseId = "b1", .baseType = Entities::City, .squadIds = {"900", "600", "4000"}});
  EXPECT_EQ(BaseState::Instance->CountMonstersInBase("b1", true), 5700);
  EXPECT_EQ(BaseState::Instance->CountMonstersInBase("unknown", true), 0);
  using enum BaseState::SquadSwapResult;
  // The bool in a place says whether the squad is idle, and that is checked first. Two squads of
  // the same base may swap even if the base is unknown, since no troop total changes. After that
  // each base must have room for what it gets: 300 for 600 leaves b3 with 500 + 600 = 1100, too
  // many, while 500 for 600 leaves it with 900 but the city with 5600, which is too many there. If
  // b3 has no room, that is what is reported.
  struct Case {
    BaseState::SquadPlace one, other;
    BaseState::SquadSwapResult expected;
  } cases[] = {{{"300", "b3", false}, {"900", "b1", false}, Squad1NotIdle},
               {{"300", "b3", true}, {"900", "b1", false}, Squad2NotIdle},
               {{"300", "x", true}, {"900", "x", true}, Success},
               {{"300", "b3", true}, {"900", "x", true}, Squad2NoValidBase},
               {{"300", "b3", true}, {"900", "b1", true}, Base1TroopsExceedMax},
               {{"300", "b3", true}, {"600", "b1", true}, Base1TroopsExceedMax},
               {{"500", "b3", true}, {"600", "b1", true}, Base2TroopsExceedMax},
               {{"500", "b3", true}, {"900", "b1", true}, Base1TroopsExceedMax}};
  for (const Case& c : cases) {
    EXPECT_EQ(BaseState::Instance->IsValidSwap(c.one, c.other), c.expected)
        << c.one.SquadId << "/" << c.other.SquadId;
  }
}

TEST_F(BaseStateTest, PredictsWhatScoutingMayFind) {
  std::vector<int> counts;
  BaseState::_onFrontierBasePredictionsComplete +=
      {kNoOwner, [&](const BaseState::Predictions& all) {
         const ProbableSpawnInfo* info = all.Find("b2");
         counts.push_back(info ? info->SpawnCount : 0);
       }};
  MapData::RequestCurrentMapView(47, 30);
  // The map's answer comes later, and the predictions are made again with it. The handler keeps
  // every count, so the latest one is at the back.
  ASSERT_TRUE(TestServer::WaitUntil([&] { return !counts.empty(); }));
  const int tiles = int(BaseState::GetSpawnableTiles(5, {47, 30}).size());
  const int nests = int(BaseState::GetSpawnableTiles(3, {47, 30}).size());
  ASSERT_GT(nests, 0);
  // A reach of 5 covers 11 by 11 tiles, 121 in all, and the 3 by 3 around the base fall away.
  EXPECT_LT(tiles, 121 - 9);  // none beside a base
  // Two ruins and two nests are known: floor(0.04 per tile) + 1 - 2, and floor(0.02 per tile) + 1
  // - 2.
  EXPECT_EQ(counts.back(), std::max(0, tiles * 4 / 100 - 1) + std::max(0, nests * 2 / 100 - 1));

  // Only what happens around the base makes it think again.
  const std::size_t before = counts.size();
  // Reports a region of a single tile in row 30, the row of the base, so x alone decides the
  // distance.
  auto tell = [&](int x) {
    server.Push(Server::RegionResponse{
        .mapRegion = Server::MapDataRegion{.xMin = x, .yMin = 30, .xMax = x, .yMax = 30}});
  };
  // The base stands at x 47. 55 is 8 tiles away and changes nothing; 54 is 7 away and sets off one
  // new prediction.
  tell(55);
  EXPECT_EQ(counts.size(), before);
  tell(54);
  EXPECT_EQ(counts.size(), before + 1);

  // A base counts once it stands, and for as long as it does.
  const int radius = 7;
  Push({.baseId = "n",
        .location = Server::Coord{100, 30},
        .baseType = Entities::Scaffold,
        .scaffoldingType = Entities::FrontierBase});
  tell(100 - radius);
  EXPECT_EQ(counts.size(), before + 1);
  Push({.baseId = "n", .location = Server::Coord{100, 30}, .baseType = Entities::FrontierBase});
  tell(100 - radius);
  EXPECT_EQ(counts.size(), before + 2);
  server.Push(Server::DeleteBases{.baseIds = {"n"}});
  tell(100 - radius);
  EXPECT_EQ(counts.size(), before + 2);
}

TEST_F(BaseStateTest, BringsAReturningArkHomeAtOnce) {
  const Ref<Base> ark = Get("b4");
  // The ark is not on its way home yet, so the request is dropped at once and does not leave the
  // ark marked as busy.
  ArkMapState::Instance->RequestArkQuickReturn(*ark);
  EXPECT_FALSE(ark->NetworkBusy);
  bool isSent = false;
  // Sending the ark to the city's own location is what makes it return.
  ArkMapState::Instance->RequestDeployArk(*ark, BaseState::Instance->City()->Location,
                                          {kNoOwner, [&] { isSent = true; }});
  EXPECT_TRUE(
      TestServer::WaitUntil([&] { return isSent && ark->arkState == ArkStates::Returning; }));
  int requests = 0;
  for (int tap = 0; tap < 2; ++tap) {  // the second one comes before the answer
    ArkMapState::Instance->RequestArkQuickReturn(*ark, {kNoOwner, [&] { ++requests; }});
  }
  // The callback has run once although the answer is still to come, so it marks the sending. The
  // second tap finds the ark busy and neither sends nor calls back.
  EXPECT_TRUE(ark->NetworkBusy);
  EXPECT_EQ(requests, 1);
  EXPECT_EQ(server.Next<Server::RequestArkQuickReturn>().arkId, "b4");
  EXPECT_TRUE(TestServer::WaitUntil([] { return ArkMapState::Instance->IsUpToDate(); }));
  EXPECT_EQ(ark->ArkState(), ArkStates::Docked);

  Frames(12, 0.05);
  // The next request is turned down. The ark must not stay busy then, or no later tap would get
  // through, and a dialog tells the player.
  world.game.Refuse<Server::RequestArkQuickReturn>();
  ark->arkState = ArkStates::Returning;
  ArkMapState::Instance->RequestArkQuickReturn(*ark);
  EXPECT_TRUE(TestServer::WaitUntil([] { return ArkMapState::Instance->IsUpToDate(); }));
  EXPECT_FALSE(ark->NetworkBusy);
  EXPECT_TRUE(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info)) << "he is told";
}

TEST_F(BaseStateTest, AnArkThatIsTappedTwiceIsCalledBackOnce) {
  const Ref<Base> ark = Get("b4");
  for (int tap = 0; tap < 2; ++tap) ArkMapState::Instance->RequestCancelDeployment(*ark);
  EXPECT_TRUE(TestServer::WaitUntil([&] { return !ark->NetworkBusy; }));
  EXPECT_EQ(server.Next<Server::RequestCancelArkDeployment>().arkId, "b4");
  // The request for b3 serves as a marker: requests are taken in the order they were sent, so a
  // second one for b4 would turn up here in its place.
  ArkMapState::Instance->RequestCancelDeployment(*Get("b3"));  // what was sent before is there, too
  EXPECT_EQ(server.Next<Server::RequestCancelArkDeployment>().arkId, "b3");
}

}  // namespace
