// Where monsters come from, synthesis and production as the local world has them.
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "enums/MonsterTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/Synthesis.h"
#include "model/cards/SynthesisState.h"
#include "model/entities/Entity.h"
#include "model/production/TroopProduction.h"
#include "protocol/Auction.h"
#include "protocol/Cards.h"
#include "protocol/Entities.h"
#include "protocol/Rewards.h"
#include "protocol/Store.h"
#include "world/Luck.h"
#include "world/game/Cards.h"

namespace {

// The tests act through client requests or SynthesisState and then wait, since the local world's
// answers arrive later. Inside the fixture the name Card means the lookup below, so the type has
// to be written ::Card.
class LocalSynthesisTest : public StateTest {
 protected:
  // The card is looked up anew at each call, so the result follows what the server has added or
  // removed. An id the player doesn't have gives an empty Ref, which some tests check for and
  // which must not be dereferenced.
  static Ref<Monster> Card(const std::string& id) {
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)[id];
  }
  /// The player gets another one.
  Ref<Monster> Add(const std::string& kind) {
    const Server::Card& card =
        world.Shared<Cards>().Add({.cardId = CRCUtils::GenerateInt(kind), .statLevel = 1});
    // The skills go ahead of the card that refers to them, so that they are known when it arrives.
    server.Push(world.Shared<Cards>().SkillChanges());
    server.Push(Server::UpdateInventoryState{.cardsAdded = {card}});
    return Card(*card.id);
  }
  /// By its skills' places; 0 is one that isn't open.
  static std::string Levels(const std::string& id) {
    // One character stands for one place, so the string is readable only while levels stay below
    // 10: "31" is level 3 in the first place and level 1 in the second.
    std::string levels;
    for (const Ref<BattleSkill>& skill : Card(id)->Skills) {
      levels += skill->Entity() ? std::to_string(skill->Level()) : "?";
    }
    return levels;
  }
  /// What comes of it.
  SynthesisResult Try(const std::function<void()>& request) {
    std::optional<SynthesisResult> heard;
    // The listener is in place before the request is made, so that an early answer isn't missed.
    // It refers to a local variable and has to be gone before the return; Clear drops other
    // listeners to _onResult along with it.
    SynthesisState::_onResult +=
        {kNoOwner, [&](const SynthesisAttempt&, SynthesisResult result) { heard = result; }};
    request();
    EXPECT_TRUE(Until([&] { return heard.has_value(); }));
    SynthesisState::_onResult.Clear();
    // If no result comes, the expectation above has already failed, and Failure merely gives the
    // caller something to go on with.
    return heard.value_or(SynthesisResult::Failure);
  }
  /// Whether it succeeds.
  bool Enhance(const std::string& card, const std::string& sacrifice, std::size_t slot) {
    // A failure that can still be retried counts as false, just as a final one does.
    return Try([&] {
             SynthesisState::Instance->Request(SynthesisType::Enhance, Card(card), Card(sacrifice),
                                               Card(card)->Skills[slot], false);
           }) == SynthesisResult::Success;
  }
};

TEST_F(LocalSynthesisTest, WhoeverComesBringsHisSkills) {
  const StoreBundles pack{CRCUtils::GenerateInt("CommonCards")};
  GameServer4X::Send(Server::RequestStoreBundlePurchase{
      .storeBundleId = pack, .quantity = 1, .spendResources = {{.type = Resources::Silver}}});
  GameServer4X::Send(Server::ClaimGift{.giftId = "g2"});
  GameServer4X::Send(Server::RequestAuctionBuyout{.auctionId = "a7"});
  GameServer4X::Send(Server::ClaimGift{.giftId = "n1"});
  // This has to be an ASSERT, because Levels and the last line dereference the cards.
  ASSERT_TRUE(Until([] { return bool(Card("n3")); }));
  EXPECT_EQ(Levels("n1"), "10");
  EXPECT_EQ(Levels("n2"), "10");
  EXPECT_EQ(Levels("n3"), "31") << "the one that was for sale";
  EXPECT_EQ(Card("n3")->Stats[Stats::Level], 4);
}

TEST_F(LocalSynthesisTest, NobodyDrawsABoss) {
  const StoreBundles pack{CRCUtils::GenerateInt("PremiumCards")};
  auto& previews = CardInventoryState::Instance->CardBundlePreviews;
  CardInventoryState::Instance->RequestCardPreviews(pack);
  // Without this the loop below would pass on an empty preview without having looked at a single
  // card.
  ASSERT_TRUE(Until([&] { return !previews[pack].empty(); }));
  for (const Ref<::Card>& card : previews[pack]) {
    EXPECT_NE(RefCast<Monster>(card)->Definition()->MonsterType, MonsterTypes::Boss);
  }
}

// The two toads start alike at "20", a first skill at level 2 and a closed second place. One rises
// by a sacrifice, the other by an instant upgrade of its skill entity; either way level 3 opens
// the second place at level 1.
TEST_F(LocalSynthesisTest, ANativeSkillOpensPlacesAsItRises) {
  EXPECT_EQ(Levels("m9") + Levels("m10"), "2020");
  EXPECT_TRUE(Enhance("m9", "m14", 0));
  EXPECT_EQ(Levels("m9"), "31");
  GameServer4X::Send(Server::RequestEntityUpgrade{.id = "m10/1", .level = 2, .instant = true});
  EXPECT_TRUE(Until([] { return Levels("m10") == "31"; }));
}

TEST_F(LocalSynthesisTest, SacrificesBringSouls) {
  const int souls = Me().GetResourceCurrentAmount(Resources::Souls);
  // The sum is taken before the request, since the cards can't be asked for their rarity once they
  // are discarded.
  const int gained = GameDefinitions::Rarities[Card("m12")->CardRarity]->discardValue +
                     GameDefinitions::Rarities[Card("m11")->CardRarity]->discardValue;
  GameServer4X::Send(Server::DiscardCards{.inventoryIds = {"m11", "m12"}});
  EXPECT_TRUE(
      Until([&] { return Me().GetResourceCurrentAmount(Resources::Souls) == souls + gained; }));
}

TEST_F(LocalSynthesisTest, AToadIsSacrificedForAnother) {
  const Ref<BattleSkill> song = Card("m9")->Skills[0];
  const int level = song->Level(), souls = Me().GetResourceCurrentAmount(Resources::Souls);
  ASSERT_TRUE(Synthesis::CanEnhance(*Card("m9"), song.get()));
  ASSERT_TRUE(SynthesisState::Instance->Request(SynthesisType::Enhance, Card("m9"), Card("m14"),
                                                song, true));
  // No listener is set here, so the end of the request is what tells that the answer has come.
  EXPECT_TRUE(Until([] { return !SynthesisState::Instance->IsRequesting(); }));
  EXPECT_EQ(Card("m9")->Skills[0]->Level(), level + 1);
  EXPECT_FALSE(Card("m14"));
  EXPECT_GT(Me().GetResourceCurrentAmount(Resources::Souls), souls);
}

TEST_F(LocalSynthesisTest, AStagLearnsTheSongOfAToad) {
  const Ref<BattleSkill> slot = Card("m2")->Skills[2], song = Card("m14")->Skills[0];
  ASSERT_TRUE(Synthesis::CanAcquire(*Card("m2"), slot.get()));
  // The type is noted beforehand because the toad is given up with its skill. The slot is kept as
  // it is: the same BattleSkill object shows the new entity afterwards, at level 1 whatever the
  // toad had.
  const Entities type = song->Entity()->Type;
  ASSERT_TRUE(SynthesisState::Instance->Request(SynthesisType::Acquire, Card("m2"), Card("m14"),
                                                slot, true));
  EXPECT_TRUE(Until([] { return !SynthesisState::Instance->IsRequesting(); }));
  EXPECT_EQ(slot->Entity()->Type, type);
  EXPECT_EQ(slot->Level(), 1);
}

// The shown chance is tested from both sides. A draw just above it must fail and one just below it
// must succeed, so a difference of more than 0.001 between what the client shows and what the
// world uses would be noticed, with silver and with gold.
TEST_F(LocalSynthesisTest, ItSucceedsAsOftenAsItsPageTells) {
  using enum SynthesisType;
  constexpr float kLittle = 0.001f;
  for (const SynthesisType type : {Enhance, Acquire}) {
    for (const bool premium : {false, true}) {
      const std::string id = type == Enhance ? "m9" : "m2";
      const std::size_t place = type == Enhance ? 0 : 2;
      const auto chance = [&](const Monster& sacrifice, bool gold, int retries) {
        const BattleSkill* skill = sacrifice.Skills[0].get();
        return type == Enhance ? Synthesis::EnhanceChance(*Card(id), gold, retries)
                               : Synthesis::AcquireChance(*Card(id), skill, gold, retries);
      };
      const auto attempt = [&](const Ref<Monster>& sacrifice) {
        return Try([&] {
          SynthesisState::Instance->Request(type, Card(id), sacrifice, Card(id)->Skills[place],
                                            premium);
        });
      };
      Ref<Monster> toad = Add("MireToad");
      Luck::drawn = chance(*toad, premium, 0) + kLittle;
      EXPECT_EQ(attempt(toad), SynthesisResult::FailureWithRetry);
      // The retry's chance is worked out with gold even if the first attempt was made without, and
      // with one retry counted. A retry that fails is final.
      Luck::drawn = chance(*toad, true, 1) + kLittle;
      EXPECT_EQ(Try([] { SynthesisState::Instance->Retry(); }), SynthesisResult::Failure);
      // The final failure has used up the first toad, so the success needs another one.
      toad = Add("MireToad");
      Luck::drawn = chance(*toad, premium, 0) - kLittle;
      EXPECT_EQ(attempt(toad), SynthesisResult::Success);
    }
  }
}

TEST_F(LocalSynthesisTest, AVariantPromotesAStag) {
  const Ref<Monster> pale = Add("PaleStag");
  EXPECT_TRUE(Enhance("m2", pale->InventoryId, 1));
  // The stag keeps its inventory id and takes over the variant's kind. The Ref still holds the
  // sacrificed card, so its CardId can be compared.
  EXPECT_EQ(Card("m2")->CardId(), pale->CardId());
}

TEST_F(LocalSynthesisTest, WhatIsGivenUpLeavesNoCard) {
  const std::string toad = Add("MireToad")->InventoryId;
  // The highest draw makes the attempt fail. The sacrifice then disappears from the client while a
  // retry is still open, comes back when the connection is cut, and is gone for good after Cancel.
  Luck::drawn = 1;
  EXPECT_FALSE(Enhance("m9", toad, 0));
  EXPECT_FALSE(Card(toad));
  world.game.Cut();
  EXPECT_TRUE(Until([&] { return bool(Card(toad)); })) << "the server reminds the player";
  SynthesisState::Instance->Cancel();
  EXPECT_TRUE(Until([&] { return !Card(toad); }));
}

TEST_F(LocalSynthesisTest, TroopsComeInTheirTime) {
  const Ref<Monster> stag = Card("m2");
  const int troops = stag->TroopCount();
  // The test needs room and means for 20 more; without them the production below would prove
  // nothing.
  ASSERT_GE(TroopProduction(*stag).MaxTrainable, 20);
  TroopProduction::Produce(stag, 20);
  EXPECT_TRUE(Until([&] { return !stag->NetworkBusy; }));
  EXPECT_EQ(Card("m2")->TroopsInProduction(), 20);
  // The hourglass ends the production early, and the 20 troops move from those in training to
  // those standing.
  TroopProduction::Speedup(*stag, Resources(CRCUtils::GenerateInt("Hourglass5")), 1);
  EXPECT_TRUE(Until([&] { return Card("m2")->TroopCount() == troops + 20; }));
  EXPECT_EQ(Card("m2")->TroopsInProduction(), 0);
}

}  // namespace
