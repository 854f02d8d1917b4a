/*
 * Tests how many crystals a residence has gathered since it was last emptied. Each test pushes the
 * settings as definitions, sets the time of the last emptying and compares the amount. The amount
 * grows with time and level, up to a limit that grows with the level too.
 */
#include "city/activities/Crystals.h"

#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "model/StateTest.h"
#include "model/entities/Entity.h"
#include "protocol/Definitions.h"

namespace {

using enum GlobalSettings;

class CrystalsTest : public StateTest {
 protected:
  // One tick lasts 60 seconds and at least 5 crystals can be collected. The arguments set the
  // yield of a tick and the limit, each as a base and an exponent for the level.
  void Set(int each, int eachExponent, int most, int mostExponent) {
    Server::UpdateGameDefinitions definitions;
    const std::pair<GlobalSettings, int> settings[] = {
        {CrystalsResourceTickSeconds, 60}, {CrystalsMinimumToCollect, 5},
        {CrystalsLevelBaseValue, each},    {CrystalsLevelExponent, eachExponent},
        {CrystalsMaximumBaseValue, most},  {CrystalsMaximumLevelExponent, mostExponent}};
    for (const auto& [type, value] : settings) {
      definitions.globalSettings.push_back({.type = type, .value = std::to_string(value)});
    }
    server.Push(definitions);
  }
  static int After(double seconds, int level = 1, Entities type = Entities::Residence) {
    Entity residence({.id = "r", .type = type, .level = level});
    residence.LastClearTime = ServerTime::CurrentTime() - TimeSpan::FromSeconds(seconds);
    return Crystals::Available(residence);
  }
};

TEST_F(CrystalsTest, GatherWithTimeUpToWhatFitsIn) {
  Set(10, 1, 100, 1);
  // At level 1 a tick yields 10 + 1 = 11, so five minutes give 55. Thirty would give 330, but the
  // limit is 100 + 1 = 101. At level 3 a tick yields 13, hence 65.
  EXPECT_EQ(After(5 * 60), 55);
  EXPECT_EQ(After(30 * 60), 101);
  EXPECT_EQ(After(5 * 60, 3), 65);
  Set(2, 1, 100, 1);
  // Parts of a tick count. With 3 a tick, 1.5 ticks make 4.5, which becomes 4, and 2.5 ticks make
  // 7.5, which becomes 8.
  EXPECT_EQ(After(90), 4) << "halves go to the even number";
  EXPECT_EQ(After(150), 8);
  EXPECT_FALSE(Crystals::AreEnough(After(90)));
  EXPECT_TRUE(Crystals::AreEnough(5));
}

TEST_F(CrystalsTest, OnlyInResidences) {
  Set(10, 1, 100, 1);
  EXPECT_EQ(After(1800, 1, Entities::Castle), 0);
  EXPECT_EQ(After(-60), 0) << "the clocks differ";
  // Without a time of emptying the residence counts as full, so the limit applies and not zero.
  EXPECT_EQ(Crystals::Available(Entity({.id = "r", .type = Entities::Residence, .level = 1})), 101)
      << "never emptied";
}

}  // namespace
