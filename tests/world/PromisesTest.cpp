// What pages promise for deeds that belong to no larger feature: the local world gives it, and
// takes the price that stands there.
#include <numeric>

#include "FeatureTest.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "engine/values/EnumInfo.h"
#include "enums/Entities.h"
#include "enums/EquipmentSlots.h"
#include "enums/GlobalSettings.h"
#include "enums/HeroAvatars.h"
#include "enums/InterstitialTypes.h"
#include "enums/Privacy.h"
#include "enums/Resources.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "model/bases/BaseState.h"
#include "model/entities/EntityState.h"
#include "model/gifts/GiftState.h"
#include "model/heroes/CraftingChances.h"
#include "model/interstitials/InterstitialState.h"
#include "model/map/MapData.h"
#include "model/player/PlayerState.h"
#include "model/player/VipState.h"
#include "model/quests/Quest.h"
#include "model/quests/QuestState.h"
#include "model/squads/SquadState.h"
#include "protocol/Account.h"
#include "protocol/Cards.h"
#include "protocol/Crafting.h"
#include "protocol/Entities.h"
#include "protocol/Equipment.h"
#include "protocol/Heroes.h"
#include "protocol/Quests.h"
#include "protocol/Rewards.h"
#include "protocol/Squads.h"
#include "protocol/Store.h"
#include "protocol/Vip.h"
#include "views/tiles/TileView.h"
#include "world/Luck.h"
#include "world/game/Cards.h"
#include "world/game/Holdings.h"
#include "world/game/Interstitials.h"
#include "world/game/Land.h"
#include "world/game/Players.h"
#include "world/game/Progress.h"
#include "world/game/SquadRoster.h"
#include "world/game/Stock.h"

namespace {

using enum Resources;

// The tests work at both ends: requests go out through the client's GameServer4X, and InWorld
// changes or reads the local world's own objects directly. What a request brings about may reach
// the client's model later than its answer, hence the many Until after an Ask.
class PromisesTest : public FeatureTest {
 protected:
  /// Whether the server has done it.
  template <class Request>
  bool Ask(const Request& request) {
    // Stays empty until the answer comes. If none does, the expectation fails and the result is
    // false, since an empty optional doesn't equal 0.
    std::optional<int> status;
    GameServer4X::Send(request, {kNoOwner, [&](int, int answer) { status = answer; }});
    EXPECT_TRUE(Until([&] { return status.has_value(); }));
    return status == 0;
  }
  static std::size_t Gifts() { return GiftState::Instance->Gifts.size(); }
};

TEST_F(PromisesTest, ARegistrationBringsItsGiftOnce) {
  const std::size_t before = Gifts();
  ASSERT_TRUE(Ask(Server::UpgradeAccount{.email = "aldis@moor.exampel", .password = "heather"}));
  // The second registration replaces the misspelled address of the first, and neither may bring
  // the gift yet.
  ASSERT_TRUE(Ask(Server::UpgradeAccount{.email = "aldis@moor.example", .password = "heather"}));
  EXPECT_TRUE(world.authentication.IsTaken("aldis@moor.example")) << "he has corrected it";
  EXPECT_EQ(Gifts(), before) << "not before the address is confirmed";
  // In the local world, asking for the mail again is what leads to the confirmation and so to the
  // gift.
  ASSERT_TRUE(Ask(Server::ResendVerification()));
  ASSERT_TRUE(Until([&] { return Gifts() == before + 1; }));
  ASSERT_TRUE(Ask(Server::UpgradeToFacebookAccount{.userId = "77"}));
  // Linking another kind of account afterwards must not bring a second gift.
  EXPECT_EQ(Gifts(), before + 1);

  const int gold = Owned(Gold), tokens = Owned(HeroRenameToken);
  // The gift n1 holds 200 gold and one rename token; both amounts are compared with what he owned
  // just before.
  ASSERT_TRUE(Ask(Server::ClaimGift{.giftId = "n1"}));
  EXPECT_EQ(Owned(Gold), gold + 200);
  EXPECT_EQ(Owned(HeroRenameToken), tokens + 1);
}

TEST_F(PromisesTest, TheLevelThatOpensASquadBringsItToTheCity) {
  const auto squads = [] { return BaseState::Instance->City()->OwnedSquadIds; };
  EXPECT_EQ(squads(), (std::vector<std::string>{"s1", "s2", "s4"}))
      << "the arena's is no other one";
  // Gold for the instant upgrade, so that a lack of it can't be the reason for a refusal.
  InWorld([&] { world.Shared<Stock>().Give({{.type = Gold, .amount = 2000}}); });
  ASSERT_TRUE(Ask(Server::RequestEntityUpgrade{.id = "c6", .level = 3, .instant = true}));
  ASSERT_TRUE(Until([&] { return squads().size() == 4; }));
  // A new squad is appended, so the last id is the one that the upgrade brought.
  const std::string fourth = squads().back();
  // The city may list the id before the squad itself is known, and the requests below are about
  // that squad.
  ASSERT_TRUE(Until([&] { return bool(SquadState::Instance->Squads[fourth]); }));
  // The new squad gets a card and the city as its base before it marches; the world has to accept
  // both steps for the squad to be of use.
  ASSERT_TRUE(Ask(Server::ConfigureSquads{
      .squads = {{.squadId = fourth,
                  .cards = {{.squadGridType = SquadGridTypes::FrontTop, .inventoryId = "m11"}},
                  .baseId = "b1"}}}));
  EXPECT_TRUE(
      Ask(Server::AttackMoveSquad{.squadId = fourth, .destination = Server::Coord{43, 25}}));
}

TEST_F(PromisesTest, AnArkHasItsSquadsWithIt) {
  const Vector2 city = BaseState::Instance->City()->Location;
  // If s6 stood in the city from the start, the last check would pass without the ark having moved
  // it.
  EXPECT_NE(SquadState::Instance->Squads["s6"]->MapLocation, city);
  ASSERT_TRUE(Ask(Server::RequestDeployArk{
      .arkId = "b4", .location = Server::Coord{.x = int(city.x), .y = int(city.y)}}));
  // Follows at once, so the test needn't wait for the ark's journey. The squad is never addressed
  // itself: its place has to change along with the ark's.
  ASSERT_TRUE(Ask(Server::RequestArkQuickReturn{.arkId = "b4"}));
  EXPECT_TRUE(Until([&] { return SquadState::Instance->Squads["s6"]->MapLocation == city; }));
}

TEST_F(PromisesTest, WhatIsBuiltCountsOnTheMapAndForThePlayersPower) {
  const Server::Coord city{40, 25};
  MapData::RequestCurrentMapView(city.x, city.y);
  // The tile has to be loaded first, because the checks below use GetTile without asking whether
  // there is one.
  ASSERT_TRUE(Until([&] { return bool(MapData::MainTileContainer().GetTile(city)); }));
  const int power = Me().Power;
  InWorld([&] {
    // Set in the world directly, without a request or a price, since only the castle's upgrade is
    // tested here.
    world.Shared<Holdings>().At("c5").level = 3;  // as the castle needs it
    world.Shared<Stock>().Give({{.type = Gold, .amount = 2000}});
  });
  // The level in a request is the one the building has now: 4 here, and 5 is expected on the map
  // and in the city.
  ASSERT_TRUE(Ask(Server::RequestEntityUpgrade{.id = "c1", .level = 4, .instant = true}));
  EXPECT_TRUE(
      Until([&] { return MapData::MainTileContainer().GetTile(city)->BuildingLevel == 5; }));
  EXPECT_EQ(BaseState::Instance->City()->UpgradeLevel, 5);
  EXPECT_TRUE(Until([&] { return Me().Power > power; }));
}

TEST_F(PromisesTest, AFrontierBaseAndItsSignTellOfAsManyHidingPlaces) {
  const Server::Coord base{47, 30};
  int told = -1;
  // Listens before the map is requested, so the predictions can't arrive unheard.
  BaseState::_onFrontierBasePredictionsComplete +=
      {kNoOwner, [&](const BaseState::Predictions& all) { told = all.At("b2").SpawnCount; }};
  MapData::RequestCurrentMapView(base.x, base.y);
  // The start value of -1 shows that nothing was told yet, and a count of 0 isn't accepted either:
  // the comparison below needs a real number.
  ASSERT_TRUE(Until([&] { return told > 0; }));
  // The sign's count is read right after this answer, so the details have to be in the tile by
  // then.
  ASSERT_TRUE(Ask(Server::RequestDetailedTileInfo{.location = base}));
  EXPECT_EQ(MapData::MainTileContainer().GetTile(base)->VirtualObjectivePotentialSpawnCount, told);
}

TEST_F(PromisesTest, NoFusionRaisesASkillBeyondItsHighestLevel) {
  const Server::Synthesis fusion{
      .enhanceCardId = "m2", .sacrificeCardId = "m13", .skillId = "m2/1", .spendPremium = true};
  // Looked up anew at each call, so it follows the entity even if the client's state puts another
  // object in its place.
  const auto level = [] { return EntityState::Instance->EntitiesById["m2/1"]->Level; };
  const int highest = EntityState::Instance->EntitiesById["m2/1"]->MaxLevel();
  InWorld([&] {
    // Were m13 still in a squad, the refusal might come from that and not from the skill's level.
    world.Shared<SquadRoster>().Forget("m13");
    world.Shared<Cards>().ChangeSkill("m2/1", world.Shared<Holdings>().At("m2/1").type, highest);
    // The change was made behind the client's back, so it has to be told; the test then waits
    // until the client shows the highest level.
    world.game.Tell(world.Shared<Cards>().SkillChanges());
  });
  ASSERT_TRUE(Until([&] { return level() == highest; }));
  const int gold = Owned(Gold);
  EXPECT_FALSE(Ask(fusion));
  // A refused fusion must leave both as they were: neither the level may rise nor the gold be
  // taken, although the request offers to pay.
  EXPECT_EQ(std::pair(level(), Owned(Gold)), std::pair(highest, gold));
}

TEST_F(PromisesTest, OnlyTheFirstLookOfTheHeroIsFree) {
  const int gold = Owned(Gold);
  ASSERT_TRUE(Ask(Server::RequestSelectAvatar{.avatarId = HeroAvatars::Hero01}));
  EXPECT_EQ(Owned(Gold), gold);
  ASSERT_TRUE(Ask(Server::RequestSelectAvatar{.avatarId = HeroAvatars::Hero02}));
  // The second look costs 100 gold. Together the two checks catch a world that always takes the
  // price and one that never does.
  EXPECT_EQ(Owned(Gold), gold - 100);
}

TEST_F(PromisesTest, ABuildingYieldsMoreWithItsLevelAndWhileItIsOverseen) {
  const auto rate = [] { return GameDefinitions::Resources[Wood]->resourceRate; };
  const int before = rate();
  ASSERT_TRUE(Ask(Server::RequestEntityOversight{.id = "c9"}));  // three times 60, and half of it
  // At level 3 the sawmill yields 3 × 60 = 180, and overseeing adds half of it, 90.
  EXPECT_TRUE(Until([&] { return rate() == before + 90; })) << rate();
  ASSERT_TRUE(Ask(Server::RequestEntityUpgrade{.id = "c9", .level = 3, .instant = true}));
  // At level 4 it yields 240, and half of it is 120, so 360 in all. Against the 180 at the start
  // that is 180 more: 60 for the level and 120 for the oversight, which has to grow with the
  // level.
  EXPECT_TRUE(Until([&] { return rate() == before + 60 + 120; })) << rate();
}

TEST_F(PromisesTest, LandGivesEachHourWhatItsPageTells) {
  const Server::Coord forest{53, 26};
  const auto rate = [] { return GameDefinitions::Resources[Wood]->mapResourceRate; };
  // Taken before the forest is the player's, so what the land gives is the whole difference.
  const int before = rate();
  TileView& page = SceneObject::New("page").Add<TileView>();
  // Adds up the effects that the page shows for the forest. While the tile is missing or not his
  // it gives -1, which matches no case, so the wait goes on.
  const auto told = [&] {
    const Ref<Tile>& tile = MapData::MainTileContainer().GetTile(forest);
    if (!tile || !PlayerState::IsMe(tile->PlayerId)) return -1;
    // The page gets a fresh copy at each call and works out its effects from the tile's present
    // state.
    page.SetItem(New<Tile>(*tile));
    int sum = 0;
    for (const EffectDefinition& effect : page.Effects.Value()) sum += effect.delta;
    return sum;
  };
  MapData::RequestCurrentMapView(forest.x, forest.y);
  ASSERT_TRUE(Until([&] { return bool(MapData::MainTileContainer().GetTile(forest)); }));
  struct Case {
    const char* land;
    Entities base;
    int wear, gives;
  };
  // Bare forest gives 20, one level of wear halves that to 10, a resource base raises it to 25,
  // and a fort leaves nothing.
  for (const Case& c :
       {Case{"as it is", Entities::None, 0, 20}, Case{"worn out", Entities::None, 1, 10},
        Case{"with a resource base", Entities::ResourceBase, 0, 25},
        Case{"with a fort", Entities::DefenceBase, 0, 0}}) {
    InWorld([&] {
      Land& land = world.Shared<Land>();
      Server::TileData& tile = land.At(forest);
      // Bases and wear are set anew in each round, so no case inherits from the one before.
      tile.bases.clear();
      if (c.base != Entities::None) {
        tile.bases = {{.baseId = "new", .baseType = c.base, .privacyType = Privacy::Tharnum}};
      }
      land.Give(tile, Me().PlayerId);
      tile.degradationLevel = c.wear;
      // Sends the changed tile to the client, whose page would otherwise keep showing the old one.
      land.Tell({forest});
    });
    // The page's sum and the rate that the world really grants must both arrive at the same
    // number; one of them alone isn't enough.
    EXPECT_TRUE(Until([&] { return told() == c.gives && rate() == before + c.gives; }))
        << c.land << " should give " << told() << " and gives " << rate() - before;
  }
}

TEST_F(PromisesTest, TheForgeMakesEachLevelAsOftenAsItsPageTells) {
  int made = 0;
  // The result comes as an event and not with the answer to the request, so the level is noted
  // here and waited for below.
  GameServer4X::_onCraftingResult +=
      {kNoOwner, [&](const auto& result) { made = result.newItems.front().level; }};
  const auto item = [](const char* name, int level) {
    return Server::ResourceAmount{
        .type = Resources(CRCUtils::GenerateInt(name)), .amount = 1, .level = level};
  };
  struct Case {
    int level;
    const char* catalyst;
    int catalystLevel;
  };
  // Each case expects another level than the last, so a value left in made can't pass for the new
  // result.
  for (const Case& c : {Case{1, "", 0}, Case{2, "jerkin", 3}, Case{3, "gauntlets", 3}}) {
    // Worked out by the function the page uses, from the same levels as the materials below. The
    // draw is then put just under the sum of the first chances, up to the level wanted. With
    // chances of 0.5, 0.3 and 0.2, for example, level 2 draws 0.8 - 0.02 = 0.78, which lies above
    // the 0.5 of level 1 and below the 0.8 where level 2 ends.
    const std::vector<float> chances =
        CalculateCraftingChances({.recipeLevel = GameDefinitions::CraftingRecipeLevels[1],
                                  .materialLevels = {2, 1, 2},
                                  .catalystLevel = c.catalystLevel});
    // The page rounds them.
    Luck::drawn = std::accumulate(chances.begin(), chances.begin() + c.level, -0.02f);
    // Each round brings its own plan, so a crafting that uses one up can't stop the next.
    InWorld([&] { world.Shared<Stock>().Give({item("PlansIronHead", 1)}); });
    ASSERT_TRUE(Ask(Server::StartCrafting{
        .recipe = item("PlansIronHead", 1),
        .materials = {item("IronIngot", 2), item("IronIngot", 1), item("BogLeather", 2)},
        .catalystId = c.catalyst,
        .instant = true}));
    EXPECT_TRUE(Until([&] { return made == c.level; })) << made << " instead of " << c.level;
  }
}

TEST_F(PromisesTest, AQuestBringsTheExperienceThatItTells) {
  const Ref<Quest> quest =
      QuestState::Instance->FindQuestById(Quests(CRCUtils::GenerateInt("ANameToRemember")));
  // The first reward is taken to be the experience, as it is compared with HeroXP below.
  const ResourceAmount promised = quest->CalculateRewards().front();
  // The promise already contains the helm's bonus, so the world has to apply the same bonus when
  // it pays.
  EXPECT_GT(promised.Amount, 50) << "his helm makes him learn more";
  const int before = Owned(HeroXP);
  ASSERT_TRUE(Ask(Server::RequestClaimQuest{.quest = Server::Quest{.questId = quest->QuestID}}));
  EXPECT_EQ(Owned(HeroXP), before + promised.Amount);
}

TEST_F(PromisesTest, TonicsAndWhatTheHeroWearsRaiseTheYield) {
  constexpr auto kTonic = Resources(CRCUtils::GenerateInt("HarvestTonic"));
  const auto bonus = [] {
    return GameDefinitions::GlobalSettingAsInt(GlobalSettings::CityWoodProductionBonus);
  };
  // Measured rather than written down, so the test doesn't depend on how much the research gives.
  const int before = bonus();
  EXPECT_GT(before, 0) << "he has researched some";
  ASSERT_TRUE(
      Ask(Server::ModifyEquipment{.equipmentId = "gauntlets", .slot = EquipmentSlots::Hands}));
  EXPECT_TRUE(Until([&] { return bonus() == before + 8; })) << bonus();
  ASSERT_TRUE(Ask(Server::RequestConsumeResources{.resources = {{.type = kTonic, .amount = 1}}}));
  // The two add up: 8 from the gauntlets and 25 from the tonic make 33 above the start. Neither
  // may replace the other.
  EXPECT_TRUE(Until([&] { return bonus() == before + 8 + 25; })) << bonus();
}

TEST_F(PromisesTest, ANewMonsterIsNoUpgradeInTheCity) {
  constexpr auto kBadger = Monsters(CRCUtils::GenerateInt("SettBadger"));
  // The new card comes before the upgrade, so if it counted as one, it would already be in the
  // number read below.
  InWorld([this] { world.Shared<Cards>().Add(Cards::Fresh(kBadger)); });
  ASSERT_TRUE(Ask(Server::RequestEntityUpgrade{.id = "c9", .level = 3, .instant = true}));
  int counted = 0;
  EXPECT_TRUE(Until([&] {
    // The count is kept in the world, so each look at it has to go through InWorld.
    InWorld([&] { counted = world.Shared<Progress>().TimesDone(Stats::CityUpgradesCompleted); });
    return counted > 0;
  }));
  // Waiting for more than 0 isn't enough: 2 would mean that the monster was counted along with the
  // sawmill.
  EXPECT_EQ(counted, 1);
}

TEST_F(PromisesTest, AsManyDrawsAreCheaperAsAreLeft) {
  // Covers the four purchases, which cost 3 × 400 + 500 = 1700 together.
  const int given = 2000;
  int gold = Owned(Gold) + given;
  InWorld([&] { world.Shared<Stock>().Give({{.type = Gold, .amount = given}}); });
  // The cheaper draws last for three purchases of ten; the fourth costs the full 500.
  for (const int price : {400, 400, 400, 500}) {
    // The request names gold but no amount, so the price taken is the one that the world works
    // out.
    ASSERT_TRUE(Ask(Server::RequestStoreBundlePurchase{
        .storeBundleId = StoreBundles(CRCUtils::GenerateInt("RareCards")),
        .quantity = 10,
        .spendResources = {{.type = Gold}}}));
    gold -= price;
    EXPECT_EQ(Owned(Gold), gold);
  }
}

TEST_F(PromisesTest, OnlyAdvertisementsComeBack) {
  using enum InterstitialTypes;
  auto& shown = InterstitialState::Instance->Interstitials;
  for (const auto& [type, comesBack] : {std::pair(IAPSuccess, false), {AllianceAdvert, true}}) {
    // Emptied for each type, so that a size of 1 can only mean the one just added.
    shown.Clear();
    InWorld([&, type = type] { world.Shared<Interstitials>().Add({.type = type}); });
    ASSERT_TRUE(Until([&] { return shown.size() == 1; }));
    const std::string id = (*shown.begin()).key;
    // Both types ask to come back, so the difference below comes from the world's rule and not
    // from the request.
    ASSERT_TRUE(
        Ask(Server::RecordInterstitialView{.id = id, .dismissed = true, .resurface = true}));
    EXPECT_EQ(shown.ContainsKey(id), comesBack) << EnumName(type);
  }
}

TEST_F(PromisesTest, TheFirstLoginOfADayGivesVipPoints) {
  // A copy, so the numbers from before stay while the client's own state changes.
  const VipState today = *Me().VipState;
  const int promised = today.CalculateDailyLoginXp();
  // Losing the line makes the client log in again. It is still the same day, so the points must
  // not rise.
  LoseLine();
  EXPECT_EQ(Me().VipState->Xp, today.Xp);
  // Moves the last login back by 86,400,000 ms, exactly one day, so the next login is the first of
  // the following day.
  InWorld([this] { world.Shared<Players>().Me().vipState->lastLoginDate -= 86'400'000; });
  LoseLine();
  EXPECT_TRUE(Until([&] { return Me().VipState->Xp == today.Xp + promised; }));
  // The days follow each other without a gap, so the chain grows by one and doesn't start again.
  EXPECT_EQ(Me().VipState->LoginChainLevel, today.LoginChainLevel + 1);
}

/// While a test waits, the client's clock runs much faster than the world's.
TEST_F(PromisesTest, TheMembershipAndItsBonusesEndInTime) {
  const auto bonus = [] {
    return GameDefinitions::GlobalSettingAsInt(GlobalSettings::EntityBuildSpeedBonus);
  };
  // Sets the end by the world's clock and then sends a request, which the world answers after the
  // change.
  const auto endIn = [this](std::int64_t milliseconds) {
    InWorld(
        [&] { world.Shared<Players>().Me().vipState->endDate = LocalWorld::Now() + milliseconds; });
    EXPECT_TRUE(Ask(Server::RequestVipRewardsCollect()));
  };
  endIn(3'600'000);
  EXPECT_TRUE(Until([&] { return Me().IsVip && bonus() == 5; }));
  // Not instant, so the work stays under way and its start and end can be compared.
  ASSERT_TRUE(Ask(Server::RequestEntityUpgrade{.id = "c9", .level = 3}));
  const Ref<Entity> sawmill = EntityState::Instance->EntitiesById["c9"];
  const Ref<EntityUpgrade> work = sawmill->Upgrades().at(0);
  // The bonus of 5 percent leaves 0.95 of the duration; a second of rounding is allowed.
  EXPECT_NEAR((work->EndTime - work->StartTime).TotalSeconds(),
              0.95 * sawmill->NextLevelDefinition()->duration, 1);

  endIn(1000);
  // The bonus has to vanish without any further request, by the passing of time alone.
  EXPECT_TRUE(Until([&] { return bonus() == 0; }));
  // The client might have ended the membership by its own fast clock, so the world is asked too.
  InWorld([this] { EXPECT_FALSE(world.Shared<Players>().Me().isVip); });
}

}  // namespace
