/*
 * Checks what the card draw views and tiers work out: the chance of each rarity in a tier, the
 * text of a single chance, and the order of tiers. The views are filled through SetItem and read
 * right after it, while the order is asked from the tiers themselves.
 */
#include "views/rewards/CardDraws.h"

#include "engine/language/StableSort.h"
#include "enums/Rarities.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/rewards/LootDialogParameters.h"
#include "views/rewards/LootDialogs.h"

namespace {

class CardDrawsTest : public StateTest {
 protected:
  static CardChance Chance(Rarities rarity, float percent) {
    const Ref<Monster> card = New<Monster>(Monsters(1));
    card->CardRarity = rarity;
    return {card, percent};
  }
};

TEST_F(CardDrawsTest, ATierSumsUpTheChancesOfItsRarities) {
  auto& view = SceneObject::New("tier").Add<CardDrawTierView>();
  const auto tier = New<CardDrawTier>();
  // The empty CardChance counts neither as a card nor as a rarity, so three cards remain. The two
  // Rare ones give 0.5 + 0.25 = 0.75 and keep the place of the first.
  tier->CardChances = {Chance(Rarities::Rare, 0.5f), Chance(Rarities::Common, 1), CardChance{},
                       Chance(Rarities::Rare, 0.25f)};
  view.SetItem(tier);
  EXPECT_EQ(view.Cards->size(), 3u);
  EXPECT_EQ(*view.RarityChances,
            (std::vector<RarityChance>{{Rarities::Rare, 0.75f}, {Rarities::Common, 1}}));
}

TEST_F(CardDrawsTest, WhatIsUnlikelyIsNotImpossible) {
  auto& view = SceneObject::New("card").Add<CardChanceView>();
  for (const auto& [percent, text] :
       {std::pair(12.4f, "12%"), {1, "1%"}, {0.25f, "0.25%"}, {0.0007f, "< 0.01%"}}) {
    view.SetItem(Chance(Rarities::Rare, percent));
    EXPECT_EQ(*view.Chance, text);
  }
}

TEST_F(CardDrawsTest, DrawsForGoldComeLastAndLargeOnesFirst) {
  std::vector<CardDrawTier> tiers(3);
  tiers[0].DrawQuantity = tiers[2].DrawQuantity = 1;
  tiers[1].DrawQuantity = 10;
  tiers[0].Resource = tiers[1].Resource = Resources::Gold;
  tiers[2].Resource = Resources::CrystalTickets;
  // A negative result puts the left tier first: one draw for tickets, then ten for gold, then one
  // for gold.
  EXPECT_LT(tiers[2].CompareTo(&tiers[1]), 0);
  EXPECT_LT(tiers[1].CompareTo(&tiers[0]), 0);
  EXPECT_GT(tiers[0].CompareTo(&tiers[2]), 0);
}

}  // namespace
