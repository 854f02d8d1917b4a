/*
 * Checks the rules by which two cards and a skill are chosen for a synthesis, without any page.
 * Put fills the place of the card first and that of the sacrifice next, and refuses what does not
 * fit. The skill follows from the card unless it is chosen, and a change of card or skill can
 * empty the sacrifice again.
 */
#include "squads/synthesis/SynthesisChoice.h"

#include "definitions/MonsterDefinitions.h"
#include "definitions/ResourceAmount.h"
#include "engine/language/CRCUtils.h"
#include "model/StateTest.h"
#include "model/cards/BattleSkill.h"
#include "model/cards/CardInventoryState.h"
#include "protocol/Cards.h"
#include "world/game/Cards.h"

namespace {

// Of the local world: m2 and m13 are stags with three skills, m9 and m14 toads. m1 is a drake.
class SynthesisChoiceTest : public StateTest {
 protected:
  static Ref<Monster> Card(const std::string& id) {
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)[id];
  }
  // One digit for each skill that can be chosen: slots 1 and 2 give "12".
  static std::string Slots(const SynthesisChoice& choice) {
    std::string slots;
    for (const Ref<BattleSkill>& skill : choice.Skills()) {
      slots += std::to_string(skill->ActiveSlot);
    }
    return slots;
  }
};

TEST_F(SynthesisChoiceTest, FirstTheCardThenItsSacrifice) {
  SynthesisChoice choice({.Type = SynthesisType::Enhance});
  EXPECT_FALSE(choice.Accepts(*Card("m1"))) << "the only one of its kind";
  EXPECT_EQ(choice.Chance(false), 0);
  ASSERT_TRUE(choice.Put(Card("m9")));
  EXPECT_EQ(choice.Skill(), Card("m9")->Skills[0]);
  EXPECT_FALSE(choice.Put(Card("m9"))) << "itself";
  EXPECT_FALSE(choice.Put(Card("m13"))) << "another kind";
  EXPECT_FALSE(choice.IsReady());
  ASSERT_TRUE(choice.Put(Card("m14")));
  EXPECT_TRUE(choice.IsReady());
  EXPECT_GT(choice.Chance(true), choice.Chance(false));
  EXPECT_GT(choice.Cost(false).Amount, 0);

  choice.Remove(*Card("m14"));
  EXPECT_EQ(choice.Card(), Card("m9"));
  EXPECT_FALSE(choice.IsReady());
  choice.Put(Card("m14"));
  // The sacrifice was chosen for this card, so it goes with it, and so does the skill. Removing
  // m14 before left the card in place.
  choice.Remove(*Card("m9"));
  EXPECT_FALSE(choice.Card() || choice.Sacrifice() || choice.Skill());
}

TEST_F(SynthesisChoiceTest, AnotherPlaceForASkillNeedsAnotherSacrifice) {
  SynthesisChoice choice({.Type = SynthesisType::Acquire, .Card = Card("m2")});
  const auto skills = choice.Skills();
  ASSERT_GE(skills.size(), 1u) << Slots(choice);
  EXPECT_EQ(Slots(choice).find('0'), std::string::npos) << "its own skill stays";
  EXPECT_EQ(choice.Skill(), Card("m2")->Skills[2]) << "nothing is lost while a place is free";
  choice = SynthesisChoice(
      {.Type = SynthesisType::Acquire, .Card = Card("m2"), .Skill = Card("m2")->Skills[2]});
  ASSERT_TRUE(choice.Put(Card("m14")));
  EXPECT_EQ(choice.SacrificedSkill(), Card("m14")->Skills[0]);
  // The skill in slot 0 is not among those to choose, so the call changes nothing and m14 stays.
  choice.ChooseSkill(Card("m2")->Skills[0]);
  EXPECT_TRUE(choice.Sacrifice()) << "that one can't be replaced";
  choice.ChooseSkill(Card("m2")->Skills[1]);
  // With a single skill to choose, Skills[1] is not offered and the sacrifice stays. With more,
  // the choice changes and m14 has to go.
  EXPECT_EQ(bool(choice.Sacrifice()), skills.size() == 1);
}

TEST_F(SynthesisChoiceTest, AVariantPromotes) {
  const Server::Card& record =
      world.Shared<Cards>().Add({.cardId = CRCUtils::GenerateInt("PaleStag"), .statLevel = 1});
  server.Push(Server::UpdateInventoryState{.cardsAdded = {record}});
  SynthesisChoice choice({.Card = Card("m2"), .Sacrifice = Card("m13")});
  EXPECT_EQ(choice.Type(), SynthesisType::Enhance);
  EXPECT_FALSE(choice.Promotion());
  // Both places are taken, so the new card replaces m13 as the sacrifice. Its kind makes the
  // attempt a promotion.
  ASSERT_TRUE(choice.Put(Card(*record.id)));
  EXPECT_TRUE(choice.Promotion());
}

}  // namespace
