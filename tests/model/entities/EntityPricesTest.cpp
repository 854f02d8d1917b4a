// What levels cost, in resources and in gold.
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/entities/EntityState.h"
#include "protocol/Definitions.h"
#include "protocol/Resources.h"

namespace {

using enum Resources;

/// Wood is two gold each, honour can't be bought, and an hour is 60 gold.
class EntityPricesTest : public StateTest {
 protected:
  // A resource whose premium currency is Nothing, to see what becomes of a price that gold cannot
  // pay.
  static constexpr auto kHonour = Resources(77);

  // A price is the multiplier times the amount raised to the exponent. 100 wood make 2 * 100 = 200
  // gold, and 3600 seconds make the square root, 60.
  EntityPricesTest() {
    server.Push(Server::UpdateGameDefinitions{.resources = {{.type = Wood,
                                                             .maxAmount = -1,
                                                             .premiumCostMultiplier = 2,
                                                             .premiumCostExponent = 1,
                                                             .premiumCurrency = Gold},
                                                            {.type = kHonour,
                                                             .maxAmount = -1,
                                                             .premiumCostMultiplier = 1,
                                                             .premiumCostExponent = 1,
                                                             .premiumCurrency = Nothing},
                                                            {.type = Duration,
                                                             .premiumCostMultiplier = 1,
                                                             .premiumCostExponent = 0.5f,
                                                             .premiumCurrency = Gold}}});
  }
  // Sets the amount held and does not add to it, so each case starts from its own stock.
  void Own(Resources type, int amount) {
    server.Push(Server::UpdatePlayerResources{.resources = {{.type = type, .amount = amount}}});
  }
  // With true the full price is charged whatever the player holds; with false only what he lacks.
  // The push has no resources in it, and the prices from the constructor stay in force.
  void PriceEverything(bool whatThePlayerHolds) {
    server.Push(Server::UpdateGameDefinitions{
        .globalSettings = {{.type = GlobalSettings::EntityInstantIgnoresResources,
                            .value = whatThePlayerHolds ? "true" : "false"}}});
  }
  // Honour stands in the cost even when its amount is zero, so a zero entry must not change a
  // price.
  static Ref<EntityUpgradeDefinition> Level(int seconds, int wood, int honour = 0) {
    return New<EntityUpgradeDefinition>(Server::EntityUpgradeDefinition{
        .level = 1,
        .duration = seconds,
        .cost = {{.type = Wood, .amount = wood}, {.type = kHonour, .amount = honour}}});
  }
};

TEST_F(EntityPricesTest, GoldPaysForTimeAndWhatIsMissing) {
  struct Case {
    int seconds, wood, honour, ownWood;
    bool ignoresStock;
    int charged, shown;
  };
  // With 30 of 100 wood in stock 70 are missing, which makes 140 gold; with 150 nothing is
  // missing, unless the stock is ignored, and then it is 200. In the fifth row 100 s cost 10 and
  // 10 wood cost 20. The 5 honour count in SkipCost, which gives 35, but not in MainSkipCost,
  // which gives 30. Two seconds come to 1.41 and are charged as 1.
  for (const Case& c : {Case{3600, 0, 0, 0, false, 60, 60}, Case{0, 100, 0, 30, false, 140, 140},
                        Case{0, 100, 0, 150, false, 0, 0}, Case{0, 100, 0, 150, true, 200, 200},
                        Case{100, 10, 5, 0, false, 35, 30}, Case{2, 0, 0, 0, false, 1, 1}}) {
    PriceEverything(c.ignoresStock);
    Own(Wood, c.ownWood);
    const Ref<EntityUpgradeDefinition> level = Level(c.seconds, c.wood, c.honour);
    EXPECT_EQ(EntityState::SkipCost(level), c.charged) << c.seconds << " s, wood " << c.wood;
    EXPECT_EQ(EntityState::MainSkipCost(level), c.shown) << c.seconds << " s, wood " << c.wood;
  }
  // No level costs nothing, yet it cannot be afforded either, as the next test ends by checking.
  EXPECT_EQ(EntityState::SkipCost({}), 0);
}

TEST_F(EntityPricesTest, WhoHasThePriceCanPayIt) {
  struct Case {
    int wood, gold;
    bool canBuild, canBuildAtOnce;
  };
  // 100 wood and an hour.
  for (const Case& c : {Case{100, 0, true, false}, Case{99, 61, false, false},
                        Case{99, 62, false, true}, Case{100, 60, true, true}}) {
    Own(Wood, c.wood);
    Own(Gold, c.gold);
    PriceEverything(false);
    EXPECT_EQ(EntityState::CanAfford(Level(3600, 100), false), c.canBuild) << c.wood;
    EXPECT_EQ(EntityState::CanAfford(Level(3600, 100), true), c.canBuildAtOnce) << c.gold;
  }
  // Without a duration and with the wood at hand nothing is left to pay, so an empty purse is
  // enough to build at once.
  Own(Gold, 0);
  EXPECT_TRUE(EntityState::CanAfford(Level(0, 100), true));
  EXPECT_FALSE(EntityState::CanAfford({}, true));
}

TEST_F(EntityPricesTest, RequirementsAreMetAsTheServerMeansThem) {
  using enum PrerequisiteTypes;
  constexpr auto rocks = Entities(5);
  server.Push(Server::UpdateGameDefinitions{.entities = {{.type = rocks}}});
  // One rock of level 1 still stands. The demand that level 1 be cleared is therefore not met,
  // while the one for level 2 is.
  server.Push(Server::UpdateEntityState{.entities = {{.id = "r", .type = rocks, .level = 1}}});
  Own(Wood, 10);
  // Both this and the demand below ask for 11 wood where the player has 10. A cost may be made up
  // for with gold; a demand of the server may not.
  const Prerequisite cost(Wood, 11, 0, true);
  const Prerequisite demand(
      Server::Prerequisite{.prerequisiteType = ResourceAmount, .resource = Wood, .count = 11});
  const Prerequisite cleared(
      Server::Prerequisite{.prerequisiteType = EntityRemoval, .entityType = rocks, .level = 1});
  const Prerequisite clearedHigher(
      Server::Prerequisite{.prerequisiteType = EntityRemoval, .entityType = rocks, .level = 2});
  struct Case {
    const Prerequisite& needed;
    bool isMet, mayBeBought, besidesResources;
  };
  for (const Case& c :
       {Case{cost, false, true, true}, Case{demand, false, false, true},
        Case{cleared, false, false, false}, Case{clearedHigher, true, true, true}}) {
    // A requirement that is met stands in front, so the check has to go on to the second and want
    // both. The two flags pass over costs that can be bought and over resources altogether; the
    // rock that is in the way is excused by neither.
    const std::vector all = {clearedHigher, c.needed};
    SCOPED_TRACE(int(c.needed.prerequisiteType));
    EXPECT_EQ(EntityState::PrerequisitesMet(all, false, false), c.isMet);
    EXPECT_EQ(EntityState::PrerequisitesMet(all, true, false), c.mayBeBought);
    EXPECT_EQ(EntityState::PrerequisitesMet(all, false, true), c.besidesResources);
  }
  // A missing definition is not met even with both allowances, so nothing can be built from it.
  EXPECT_FALSE(EntityState::PrerequisitesMet(Ref<EntityUpgradeDefinition>(), true, true));
}

}  // namespace
