// Synthesis and production as the local world has them.
#include "engine/language/CRCUtils.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/Synthesis.h"
#include "model/cards/SynthesisState.h"
#include "model/production/TroopProduction.h"
#include "protocol/Cards.h"

namespace {

class LocalSynthesisTest : public StateTest {
 protected:
  static Ref<Monster> Card(const std::string& id) {
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)[id];
  }
};

TEST_F(LocalSynthesisTest, AToadIsSacrificedForAnother) {
  const Ref<BattleSkill> song = Card("m9")->Skills[0];
  const int level = song->Level(), souls = Me().GetResourceCurrentAmount(Resources::Souls);
  ASSERT_TRUE(Synthesis::CanEnhance(*Card("m9"), song.get()));
  ASSERT_TRUE(SynthesisState::Instance->Request(SynthesisType::Enhance, Card("m9"), Card("m14"),
                                                song, true));
  EXPECT_TRUE(Until([] { return !SynthesisState::Instance->IsRequesting(); }));
  EXPECT_EQ(Card("m9")->Skills[0]->Level(), level + 1);
  EXPECT_FALSE(Card("m14"));
  EXPECT_GT(Me().GetResourceCurrentAmount(Resources::Souls), souls);
}

TEST_F(LocalSynthesisTest, TroopsComeInTheirTime) {
  const Ref<Monster> stag = Card("m2");
  const int troops = stag->TroopCount();
  ASSERT_GE(TroopProduction(*stag).MaxTrainable, 20);
  TroopProduction::Produce(stag, 20);
  EXPECT_TRUE(Until([&] { return !stag->NetworkBusy; }));
  EXPECT_EQ(Card("m2")->TroopsInProduction(), 20);
  TroopProduction::Speedup(*stag, Resources(CRCUtils::GenerateInt("Hourglass5")), 1);
  EXPECT_TRUE(Until([&] { return Card("m2")->TroopCount() == troops + 20; }));
  EXPECT_EQ(Card("m2")->TroopsInProduction(), 0);
}

}  // namespace
