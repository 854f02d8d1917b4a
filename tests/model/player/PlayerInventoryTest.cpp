// What the player owns, how it grows, and what of it counts.
#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/StableSort.h"
#include "enums/FlagTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/alliance/AllianceState.h"
#include "model/notifications/NotificationState.h"
#include "model/player/Benefit.h"
#include "model/player/PrerequisiteProgress.h"
#include "model/player/ResourceInventoryInfo.h"
#include "model/player/ResourceRates.h"
#include "protocol/Definitions.h"
#include "protocol/Resources.h"

namespace {

using enum Resources;
using testing::ElementsAre;
using Update = Server::UpdatePlayerResources;
using Record = Server::ResourceInventoryInfo;

// Kinds of resources made for these tests; the definitions that the fixture sends give them their
// behaviour.
constexpr auto kHerbs = Resources(101), kRecipe = Resources(102), kOtherRecipe = Resources(103),
               kBundle = Resources(104), kEmptyBundle = Resources(105), kGlue = Resources(106);

// Gives every test the same small economy. Silver grows by 3600 an hour, which is one a second, up
// to 100; a maximum of -1 means no limit, and the soft cap of the glue may be passed.
class PlayerInventoryTest : public StateTest {
 protected:
  PlayerInventoryTest() {
    using enum ResourceClasses;
    SessionEvents::_onShutdown();  // without an alliance, whose bonus would count
    PushMe([](Server::Player& me) { me.allianceId.clear(); });
    server.Push(Server::UpdateGameDefinitions{
        .resources =
            {{.type = Silver,
              .behaviour = Renewable,
              .tick = true,
              .resourceRate = 3600,
              .maxAmount = 100},
             {.type = kHerbs, .behaviour = CraftingMaterial, .maxAmount = -1, .hasLevels = true},
             {.type = kRecipe, .behaviour = CraftingRecipe, .maxAmount = -1},
             {.type = kOtherRecipe, .behaviour = CraftingRecipe, .maxAmount = -1},
             {.type = kBundle, .behaviour = Pack},
             {.type = kEmptyBundle, .behaviour = Pack},
             {.type = kGlue, .maxAmount = 10, .softCap = true}},
        .resourceEffects = {{.type = kBundle,
                             .resourceType = {Silver, Gold},
                             .amount = {20, 5},
                             .chance = {1, 0.5f}}}});
    // An update that lists nothing, with resetMissing set, clears whatever stock the player began
    // with.
    server.Push(Update{.resetMissing = true});
  }
  void Set(Resources type, int amount, std::vector<int> levels = {}) {
    // The amount is dated now, since production is reckoned from this moment on.
    server.Push(Update{
        .resources = {
            {.type = type, .amount = amount, .lastUpdate = In(0), .levels = std::move(levels)}}});
  }
  static int Amount(Resources type) { return Me().GetResourceCurrentAmount(type); }
};

TEST_F(PlayerInventoryTest, ProductionFollowsTheServersClock) {
  struct Case {
    int stock;
    double seconds;
    int expected;
  };
  // Only whole units count, so 0.9 seconds give nothing and 2.5 give two. Production stops at 100
  // but takes away nothing above it, and a clock that runs back changes nothing.
  for (const Case& c : {Case{50, 0.9, 50}, Case{50, 2.5, 52}, Case{95, 10, 100}, Case{120, 10, 120},
                        Case{0, 3600, 100}, Case{50, -30, 50}}) {
    Set(Silver, c.stock);
    Skip(c.seconds);
    // Despite its name the call doesn't add a second's worth: it reckons the amount from the
    // clock, as 50 after 0.9 seconds shows.
    Me().TickResourcesByOneSecond();
    EXPECT_EQ(Amount(Silver), c.expected) << c.stock << " after " << c.seconds << " s";
  }
  // A payment shows at once, until the next unit is due.
  Set(Silver, 50);
  Me().ProcessTransaction({{Silver, 30}, {kHerbs, 1}});
  EXPECT_EQ(Amount(Silver), 20);
  Skip(3.2);
  Frames(2, 1);
  // The 30 paid are back, because the amount is reckoned anew from the 50 that the server told: 50
  // + 5.2, rounded down. Only a new record from the server makes a payment last.
  EXPECT_EQ(Amount(Silver), 55);  // 3.2 seconds, and the two of the frames
  // Paying more than there is ends at zero, not below.
  Me().ProcessTransaction({{Silver, 1000}});
  EXPECT_EQ(Amount(Silver), 0);
}

TEST_F(PlayerInventoryTest, TellsWhenTheNextUnitIsThere) {
  server.Push(Server::UpdateGameDefinitions{
      .resources = {{.type = Silver, .tick = true, .resourceRate = 10, .maxAmount = 100}}});
  Set(Silver, 1);
  const Ref<ResourceInventoryInfo> silver = Me().GetInventoryInfo(Silver);
  // Ten an hour is one in 360 seconds. After 1.55 hours 15.5 units have grown, so half a unit is
  // missing, which takes 180 seconds.
  Skip(1.55 * 3600);
  const TimeSpan wait = silver->NextWholeResourceTick() - ServerTime::CurrentTime();
  EXPECT_NEAR(wait.TotalSeconds(), 180, 0.01);
  // What doesn't grow has no next unit, and the answer is the present moment.
  EXPECT_EQ(Me().GetInventoryInfo(kHerbs)->NextWholeResourceTick(), ServerTime::CurrentTime());
}

TEST_F(PlayerInventoryTest, CountsItemsByTheirLevel) {
  // The list begins with level 1: five items there, none at level 2 and two at level 3, seven in
  // all.
  Set(kHerbs, 7, {5, 0, 2});
  const Ref<ResourceInventoryInfo> herbs = Me().GetInventoryInfo(kHerbs);
  EXPECT_EQ(Me().GetResourceCurrentAmount(kHerbs, 3), 2);
  // With the last argument set, higher levels count as well.
  EXPECT_EQ(Me().GetResourceCurrentAmount(kHerbs, 1, true), 7);
  EXPECT_EQ(Me().GetResourceCurrentAmount(kHerbs, 4, true), 0);
  EXPECT_EQ(herbs->MaxAvailableLevel(), 3);
  // The first entry is the sum, followed by levels 1 to 5, with zeros for those beyond the stock.
  EXPECT_THAT(herbs->GetAmountSplitByLevel(5), ElementsAre(7, 5, 0, 2, 0, 0));

  auto levelOf = [](const Ref<ResourceInventoryInfo>& info) { return info ? info->Level : -1; };
  // Level 2 is empty, so an exact search finds nothing, while one that may go higher finds level
  // 3.
  EXPECT_EQ(levelOf(Me().GetNonZeroResourceAtLevel(kHerbs, 2, false)), -1);
  EXPECT_EQ(levelOf(Me().GetNonZeroResourceAtLevel(kHerbs, 2, true)), 3);
  EXPECT_EQ(levelOf(Me().GetOptimalResource(kHerbs, 1, 2, false)), 3);
  EXPECT_EQ(levelOf(Me().GetOptimalResource(kHerbs, 1, 9, true)), 3);
  // Nothing is left when the search begins at level 4, as the stock ends at 3.
  EXPECT_EQ(levelOf(Me().GetOptimalResource(kHerbs, 4, 9, true)), -1);

  EXPECT_FALSE(herbs->HasNew(1));  // the first record is nothing new
  Set(kHerbs, 9, {5, 1, 3});
  // Against the first record level 1 is unchanged, while levels 2 and 3 have one more each.
  EXPECT_THAT(std::vector({herbs->HasNew(1), herbs->HasNew(2), herbs->HasNew(3)}),
              ElementsAre(false, true, true));
  // This object stands for level 2 alone but shares what has been seen with the whole stock, so
  // the mark shows in herbs too.
  ResourceInventoryInfo(herbs, 2).MarkAsSeen(0);
  EXPECT_THAT(std::vector({herbs->HasNew(1), herbs->HasNew(2), herbs->HasNew(3)}),
              ElementsAre(false, false, true));
}

TEST_F(PlayerInventoryTest, BadgesCountWhatThePlayerHasNotSeen) {
  auto badge = [] {
    return NotificationState::UnseenNotifications[NotificationBadges::UnseenRecipes].Value();
  };
  Set(kRecipe, 3);
  Set(kOtherRecipe, 2);
  EXPECT_EQ(badge(), 5);
  PlayerState::Instance->UpdateInventoryItemsViewed(NotificationBadges::UnseenRecipes);
  EXPECT_EQ(badge(), 0);
  Set(kRecipe, 1);
  EXPECT_EQ(badge(), 0);
  // The seen count went down with the stock from 3 to 1, which is why the second recipe is new
  // again, though three had been seen before.
  Set(kRecipe, 2);
  EXPECT_EQ(badge(), 1);
  EXPECT_TRUE(Me().CanCraft());

  SessionEvents::_onShutdown();
  // The seen counts belong to one player, so another one on the same device starts with none.
  server.Push(Server::UpdatePlayerData{.players = {{.isMe = true, .playerId = "another"}}});
  Set(kRecipe, 2);
  EXPECT_EQ(badge(), 2) << "what others have looked at is new to him";
}

TEST_F(PlayerInventoryTest, WarnsOfWhatTheStoresCannotHold) {
  Set(Silver, 90);
  Set(kGlue, 10);
  auto overflows = [](const std::vector<ResourceAmount>& amounts) {
    return PlayerState::Instance->ResourcesWillCauseOverflow(amounts);
  };
  EXPECT_FALSE(overflows({{Silver, 10}}));
  EXPECT_TRUE(overflows({{Silver, 11}}));
  // Amounts of one kind are added up before the comparison: either 6 would fit on top of 90, but
  // 12 won't.
  EXPECT_TRUE(overflows({{Silver, 6}, {Silver, 6}}));
  // Glue is full already, but its cap is soft, and herbs have no limit.
  EXPECT_FALSE(overflows({{kGlue, 99}, {kHerbs, 99}}));
  EXPECT_TRUE(overflows({{kBundle, 1}}));        // 20 silver for certain
  EXPECT_FALSE(overflows({{kEmptyBundle, 1}}));  // and takes no room itself
}

TEST_F(PlayerInventoryTest, ARefusedUseOfItemsFreesThePlayer) {
  int status = 0;
  world.game.Refuse<Server::RequestConsumeResources>();
  PlayerState::Instance->RequestConsumeResources(std::vector<ResourceAmount>{{kBundle, 2}},
                                                 {kNoOwner, [&](int, int s) { status = s; }});
  // The flag is set as soon as the request leaves, and a refusal must clear it as an answer would,
  // or the player would stay blocked.
  EXPECT_TRUE(Me().NetworkBusy);
  EXPECT_TRUE(Until([&] { return status != 0; }));
  EXPECT_FALSE(Me().NetworkBusy);
  EXPECT_EQ(server.Next<Server::RequestConsumeResources>().resources.at(0).amount, 2);
}

TEST_F(PlayerInventoryTest, AllianceBonusesRaiseWhatResourcesYield) {
  using enum GlobalSettings;
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GuildHallHarvestBonusRate, .value = "50"},
                         {.type = AllianceHarvestBonusScaling, .value = "1"},
                         {.type = CityStoneProductionBonus, .value = "10"},
                         {.type = ResourceTradeRateBonus, .value = "20"},
                         {.type = ManaConversionEfficiencyPercent, .value = "40"},
                         {.type = ManaConversionEfficiencyBonus, .value = "10"},
                         {.type = ManaConversionEfficiencyBonusHero, .value = "0"}},
      .resources = {{.type = Stone,
                     .tick = true,
                     .resourceRate = 100,
                     .maxAmount = 10,
                     .mapResourceRate = 5}}});
  auto rate = [] { return ResourceRates::HourlyResourceRate(*GameDefinitions::Resources[Stone]); };
  EXPECT_EQ(rate(), 115);
  // The percentages add up to 40 + 10 + 0 = 50, and the half unit of 499.5 is dropped.
  EXPECT_EQ(ResourceRates::ConvertResourcesToMana(999), 499);
  EXPECT_FLOAT_EQ(Me().GetTotalTradeEfficiency(), 0.2f);
  server.Push(
      Server::AllianceInfo{.alliance = Server::Alliance{
                               .allianceId = "a9",
                               .members = {{.playerId = "1"}},
                               .tradeEfficiencyBonus = 0.5f,
                               .harvestEfficiencyBonuses = {{.resourceType = Stone, .amount = 5}},
                               .alchemyEfficiencyBonus = 0.5f}});
  EXPECT_EQ(rate(), 117);
  EXPECT_FLOAT_EQ(ResourceRates::ManaConversionRate(), 0.75f);
  // The bonus of 0.5 is neither added to 0.2, which would make 0.7, nor multiplied in, which would
  // make 0.3. It takes away half of the 0.8 that is lost: 0.2 + 0.4 = 0.6.
  EXPECT_FLOAT_EQ(Me().GetTotalTradeEfficiency(), 0.6f);
}

TEST_F(PlayerInventoryTest, RequirementsAreCountedAndSorted) {
  using enum PrerequisiteTypes;
  Set(Silver, 99);
  auto need = [](PrerequisiteTypes type, int count, Resources resource = Silver, int level = 0) {
    return Prerequisite(Server::Prerequisite{
        .prerequisiteType = type, .resource = resource, .level = level, .count = count});
  };
  struct Case {
    Prerequisite need;
    bool isMet;
  };
  // The count for this type comes from a function that is registered here, in place of a real
  // monument.
  PrerequisiteProgress::Counts.Set(MonumentLevel, {kNoOwner, [] { return 3; }});
  // An amount that is just reached is enough. Membership isn't met by a count of 0 when there is
  // no alliance, and for the monument the level decides, not the count: level 3 passes with a
  // count of 9, and level 4 fails with a count of 0.
  for (const Case& c :
       {Case{need(ResourceAmount, 99), true}, Case{need(ResourceAmount, 100), false},
        Case{need(ResourceAmount, 0, Iron), true}, Case{need(PlayerStats, 0), true},
        Case{need(PlayerStats, 2), false}, Case{need(AllianceMembership, 0), false},
        Case{need(MonumentLevel, 9, Silver, 3), true},
        Case{need(MonumentLevel, 0, Silver, 4), false}}) {
    EXPECT_EQ(PrerequisiteProgress::IsMet(c.need), c.isMet)
        << int(c.need.prerequisiteType) << " " << c.need.count;
  }
  // A negative result puts the first requirement before the second. Membership comes before an
  // unmet amount, but with a count of 0 it goes behind it.
  EXPECT_LT(PrerequisiteProgress::Compare(need(AllianceMembership, 1), need(ResourceAmount, 100)),
            0);
  EXPECT_GT(PrerequisiteProgress::Compare(need(AllianceMembership, 0), need(ResourceAmount, 100)),
            0);
  EXPECT_LT(PrerequisiteProgress::Compare(need(ResourceAmount, 100, Wood),
                                          need(ResourceAmount, 9999, Stone)),
            0);
}

TEST_F(PlayerInventoryTest, RewardsThatAreNoResourcesComeFirst) {
  std::vector<Benefit> rewards = {ResourceAmount(Stone, 1), ResourceAmount(Wood, 9),
                                  Benefit(5, Strings(6), Strings(7)), ResourceAmount(Gold, 2)};
  StableSort(rewards, [](const Benefit& a, const Benefit& b) { return a.CompareTo(&b); });
  std::vector<Resources> order;
  // Nothing stands here for a reward without a resource.
  for (const Benefit& one : rewards) order.push_back(one.Resource ? one.Resource->Type : Nothing);
  // The amounts in this order are 2, 9 and 1, so it is the kind of resource that decides and not
  // how much there is.
  EXPECT_THAT(order, ElementsAre(Nothing, Gold, Wood, Stone));
}

}  // namespace
