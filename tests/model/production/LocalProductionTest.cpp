// The client foretells what the local world then asks for.
#include "enums/Entities.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/production/TroopProduction.h"
#include "protocol/Cards.h"
#include "protocol/Entities.h"
#include "support/ComeBackLate.h"
#include "support/HearsAnswers.h"
#include "ui/pages/DialogSystem.h"
#include "world/game/Cards.h"

namespace {

class LocalProductionTest : public StateTest {
 protected:
  static Ref<Monster> Card(const std::string& id) {
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)[id];
  }
  static int Amount(Resources type) { return Me().GetResourceCurrentAmount(type); }
  void Produce(const Ref<Monster>& card, int count) {
    TroopProduction::Produce(card, count);
    EXPECT_TRUE(Until([&] { return !card->NetworkBusy; }));
    EXPECT_EQ(card->TroopsInProduction(), count);
    EXPECT_EQ(card->FinalTroopCount(), 0) << "the server has told nothing";
  }
};

TEST_F(LocalProductionTest, TroopsCostWhatWasForetold) {
  for (const char* id : {"m2", "m5", "m7"}) {  // of different rarities, strengths and levels
    SCOPED_TRACE(id);
    const Ref<Monster> card = Card(id);
    // Has to be asked before the order, which changes the card and the stock.
    const auto costs = TroopProduction(*card).CostsOf(10);
    const int mana = Amount(Resources::Mana), stone = Amount(Resources::Stone);
    Produce(card, 10);
    EXPECT_EQ(Amount(Resources::Mana), mana - costs[Resources::Mana]);
    EXPECT_NEAR(Amount(Resources::Stone), stone - costs[Resources::Stone], 1);  // it grows
    EXPECT_NEAR((card->ProductionEndTime - ServerTime::CurrentTime()).TotalSeconds(),
                costs[Resources::Duration], 5);
  }
}

TEST_F(LocalProductionTest, MissingManaIsMadeOfOtherResources) {
  // Without this building, missing mana just limits an order and nothing is converted.
  server.Push(Server::UpdateEntityState{
      .entities = {{.id = "works", .type = Entities::Resource4Works, .level = 1}}});
  // Uses up mana first, so that the order for m5 soon has to turn to the other resources.
  Produce(Card("m2"), 40);
  const Ref<Monster> card = Card("m5");
  const TroopProduction production(*card);
  ASSERT_GT(production.MaxProductionByConversion, 10);
  const int count = production.MaxProductionByResources + 10, wood = Amount(Resources::Wood);
  Produce(card, count);
  // The ten troops beyond the stock need up to 40 mana. Taking 27 from each of three resources
  // gives 81, half of which is 40.5. Less than the 4 mana of one troop may be left over.
  EXPECT_LT(Amount(Resources::Mana), 4);
  // Half of what three resources give becomes mana, of which a troop takes 4.
  EXPECT_NEAR(Amount(Resources::Wood), wood - 27, 1);
}

TEST_F(LocalProductionTest, WhoStopsTheTrainingGetsItsPriceBackOnce) {
  server.Push(Server::UpdateEntityState{
      .entities = {{.id = "works", .type = Entities::Resource4Works, .level = 1}}});
  const int mana = Amount(Resources::Mana), wood = Amount(Resources::Wood);
  const Ref<Monster> card = Card("m2");
  // Ten more than the mana pays for, so the price has a converted part that must come back as
  // wood.
  const int count = TroopProduction(*card).MaxProductionByResources + 10;
  Produce(card, count);
  ASSERT_LT(Amount(Resources::Mana), mana);
  ASSERT_LT(Amount(Resources::Wood), wood) << "some of it became mana";
  // The second cancellation finds nothing in training and must not pay again.
  for (int attempt = 0; attempt < 2; ++attempt) {
    GameServer4X::Send(Server::CancelMonsterProduction{.id = "m2"});
    EXPECT_TRUE(Until(HearsAnswers()));
    EXPECT_EQ(Card("m2")->TroopsInProduction(), 0);
    EXPECT_EQ(Amount(Resources::Mana), mana);
    EXPECT_NEAR(Amount(Resources::Wood), wood, 1);  // it grows
  }
}

TEST_F(LocalProductionTest, AnOrderThatIsLostWithTheLineIsMissedOnlyWhereNobodyIsTrained) {
  // For m2 and m7 the order takes effect and just its answer is lost with the connection; for m5
  // the order itself is lost.
  world.game.On<Server::ProduceMonsters>([this](auto&, const auto& request) {
    if (request.id != "m5") world.Shared<Cards>().Change(request.id).statTroopsInProduction = 10;
    world.game.Cut();
  });
  // m5 comes last because its lost order leaves a dialog open, which would spoil the check for an
  // empty dialog system in a later round.
  for (const std::string id : {"m2", "m7", "m5"}) {
    SCOPED_TRACE(id);
    if (id == "m7") ComeBackLate();
    TroopProduction::Produce(Card(id), 10);
    EXPECT_TRUE(Until(HearsAnswers()));
    EXPECT_EQ(Card(id)->TroopsInProduction(), id == "m5" ? 0 : 10);
    EXPECT_EQ(DialogSystem::Empty(), id != "m5");
  }
}

}  // namespace
