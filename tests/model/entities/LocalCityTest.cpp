// The player's city, as the local world runs it.
#include "definitions/EntityDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "enums/CityTiles.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/bases/BaseState.h"
#include "model/entities/EntityState.h"
#include "protocol/Squads.h"

namespace {

using enum EntityCategories;
using enum Resources;

constexpr auto kPlace = CityTiles::Plot52;
// Worked out from the name at compile time; another spelling gives another resource.
constexpr auto kHourglass = Resources(CRCUtils::GenerateInt("Hourglass5"));

// Orders go through the entity state to the local world, and the results are read back from the
// client's own city. An agreed change puts a new object in the place of the old one, so entities
// are fetched again by id or tile after each order.
class LocalCityTest : public StateTest {
 protected:
  static EntityState& State() { return *EntityState::Instance; }
  static Ref<Entity> Get(const std::string& id) { return State().EntitiesById[id]; }
  static int Owned(Resources type) { return Me().GetResourceCurrentAmount(type); }
  static Ref<Entity> At(CityTiles tile) {
    for (const Ref<Entity>& one : State().Entities) {
      if (one->Location == tile) return one;
    }
    return {};
  }
  // Waits on the very object that was sent, which may be a planned one that is not in the city
  // yet.
  void Ask(const Ref<Entity>& entity, bool instant) {
    State().RequestEntityUpgrade(entity, instant);
    EXPECT_TRUE(Until([&] { return !entity->NetworkBusy; }));
  }
  /// Whether the server has agreed.
  bool Upgrade(const std::string& id, bool instant = false) {
    // Holding the old object keeps it alive, so a different pointer afterwards really means a
    // replaced entity. A refusal leaves the same one in place.
    const Ref<Entity> before = Get(id);
    Ask(before, instant);
    return Get(id) != before;
  }
};

TEST_F(LocalCityTest, ABuildingCostsItsPriceAndTakesItsTime) {
  // Level 0 stands for a building that is not there yet; it stays at 0 until the first upgrade is
  // finished.
  const Ref<Entity> planned = New<Entity>(Entities::Sawmill, kPlace, 0);
  const int wood = Owned(Wood);
  ASSERT_TRUE(EntityState::CanAfford(planned->NextLevelDefinition(), false));
  Ask(planned, false);
  ASSERT_TRUE(At(kPlace));
  EXPECT_EQ(At(kPlace)->Level, 0);
  EXPECT_NEAR(Owned(Wood), wood - 60, 20);  // it grows
  EXPECT_EQ(State().CurrentUpgrade(City)->Parent(), At(kPlace));
  // The next test shows that c2 can be upgraded, so it is the running work that prevents it here.
  EXPECT_FALSE(Upgrade("c2"));  // one at a time

  // One hourglass is used up and finishes the work, which frees the place for the next upgrade.
  State().RequestEntitySpeedup(State().CurrentUpgrade(City), kHourglass, 1);
  EXPECT_TRUE(Until([&] { return At(kPlace)->Level == 1; }));
  EXPECT_FALSE(State().CurrentUpgrade(City));
  EXPECT_EQ(Owned(kHourglass), 11);
}

TEST_F(LocalCityTest, WhatIsStoppedIsPaidBack) {
  const int wood = Owned(Wood);
  ASSERT_TRUE(Upgrade("c2"));
  EXPECT_LT(Owned(Wood), wood);
  State().RequestEntityCancelUpgrade(Get("c2"));
  EXPECT_TRUE(Until([&] { return !Get("c2")->HasUpgrades(); }));
  // Not an exact sum, because wood keeps growing in the meantime.
  EXPECT_GE(Owned(Wood), wood);
  EXPECT_EQ(Get("c2")->Level, 3);
}

TEST_F(LocalCityTest, GoldBuildsAtOnceForThePriceThatIsShown) {
  // Read before the upgrade, since afterwards the next level is another one with its own price.
  const int gold = Owned(Gold), price = EntityState::MainSkipCost(Get("c3")->NextLevelDefinition());
  EXPECT_GT(price, 0);
  ASSERT_TRUE(Upgrade("c3", true));
  EXPECT_EQ(Get("c3")->Level, 2);
  EXPECT_EQ(Owned(Gold), gold - price);
}

TEST_F(LocalCityTest, NothingGrowsBeyondWhatItNeeds) {
  EXPECT_TRUE(EntityState::PrerequisitesMet(Get("c5")->NextLevelDefinition(), true, true));
  ASSERT_TRUE(Upgrade("c5", true));
  // The client's check and the server must agree: both allow the first step and both reject the
  // second.
  EXPECT_FALSE(EntityState::PrerequisitesMet(Get("c5")->NextLevelDefinition(), true, true));
  EXPECT_FALSE(Upgrade("c5", true));
}

TEST_F(LocalCityTest, AnArkGrowsWithItsDock) {
  const auto ark = [] { return BaseState::Instance->GetBaseFromEntity("c13"); };
  ASSERT_EQ(ark()->UpgradeLevel, 2);
  ASSERT_TRUE(Upgrade("c13", true));
  // The base is looked up anew each time, as its level may follow later than that of the dock.
  EXPECT_TRUE(Until([&] { return ark()->UpgradeLevel == 3; }));
}

TEST_F(LocalCityTest, AVictoryClearsANest) {
  GameServer4X::Send(
      Server::BattleMonsterNestSquad{.squadId = "s1", .monsterNestCityTile = CityTiles::Plot62});
  // The state is given no order here; the nest has to vanish through what the server sends after
  // the battle, and Get then gives an empty Ref.
  EXPECT_TRUE(Until([] { return !Get("c17"); }));
}

}  // namespace
