/*
 * Orders troops for a card through the production view and checks the amount chosen, the costs and
 * the state of the order. Slider and number field both set MonstersToTrain, which the view keeps
 * within what room and resources allow. ProduceMonsters then books troops and costs on the card
 * and the player before the server has answered. Both tests use a card with nothing in production,
 * so the counts start at 0.
 */
#include "views/production/CardProductionView.h"

#include "engine/widgets/InputField.h"
#include "engine/widgets/Slider.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/production/TroopProduction.h"
#include "protocol/Resources.h"

namespace {

/// The world's own army, of which some have room for more troops.
class CardProductionViewTest : public StateTest {
 protected:
  // Returns the first card that is idle and can take more than two troops, since the tests order
  // two and need a greater maximum. The result is empty if there is none, which the callers must
  // check before using it.
  static Ref<Monster> WithRoom() {
    using Group = CardInventoryState::Group;
    for (const auto& [id, monster] : CardInventoryState::Instance->GetMonsters(Group::Real)) {
      if (monster->TroopsInProduction() == 0 && TroopProduction(*monster).MaxTrainable > 2) {
        return monster;
      }
    }
    return {};
  }
};

TEST_F(CardProductionViewTest, OrdersWhatThePlayerCanPayAndHasRoomFor) {
  const Ref<Monster> card = WithRoom();
  ASSERT_TRUE(card);
  SceneObject& panel = SceneObject::New("panel");
  // The view stays asleep until slider, field and card are set, so that it starts with all of
  // them.
  panel.SetActive(false);
  auto& view = panel.Add<CardProductionView>();
  view.slider = &panel.Add<Slider>();
  SceneObject& field = SceneObject::New("field");
  view.numericalInput = &field.Add<InputField>();
  view.SetItem(card);
  panel.SetActive(true);

  const int most = view.MaxProductionByResources;
  EXPECT_GT(most, 2);
  EXPECT_EQ(view.MonstersToTrain, most);
  // The slider holds a share of the queue size: for a size of 10 this sets 0.24, which stands for
  // 2.4 troops and must become 2.
  view.slider->value = 2.4f / float(view.ProductionQueueSize);
  EXPECT_EQ(view.MonstersToTrain, 2);
  EXPECT_EQ(*view.numericalInput->text, "2");
  // Far too great a number is cut down to what Fit allows for the queue size.
  view.numericalInput->onEndEdit("1000000000");
  EXPECT_EQ(view.MonstersToTrain, TroopProduction(*card).Fit(view.ProductionQueueSize));
  // Text that is no number must do no lasting harm: the "2" entered next is taken as usual.
  view.numericalInput->onEndEdit("many");
  view.numericalInput->onEndEdit("2");
  EXPECT_EQ(view.MonstersToTrain, 2);
  // Copied along with the owned amount before ordering, because both can change once the order is
  // placed.
  const std::vector<ResourceAmount> costs = *view.ResourceCosts;
  ASSERT_FALSE(costs.empty());
  const int owned = Me().GetResourceCurrentAmount(costs.front().Type);

  view.ProduceMonsters();
  EXPECT_FALSE(view.CanProduce) << "until that is answered";
  EXPECT_EQ(card->TroopsInProduction(), 2);
  EXPECT_EQ(Me().GetResourceCurrentAmount(costs.front().Type), owned - costs.front().Amount);
  EXPECT_TRUE(Until([&] { return !card->NetworkBusy; }));
  // The count was 2 before the answer and must still be 2 after it; adding the confirmed troops to
  // the booked ones would give 4.
  EXPECT_EQ(card->TroopsInProduction(), 2);
}

TEST_F(CardProductionViewTest, WhatCannotBePaidIsNotOrdered) {
  const Ref<Monster> card = WithRoom();
  ASSERT_TRUE(card);
  SceneObject& panel = SceneObject::New("panel");
  panel.SetActive(false);
  auto& view = panel.Add<CardProductionView>();
  view.numericalInput = &SceneObject::New("field").Add<InputField>();
  view.SetItem(card);
  panel.SetActive(true);
  EXPECT_TRUE(view.CanProduce);
  Server::UpdatePlayerResources poor;
  for (const auto& [type, one] : TroopProduction::GetPerMonsterCosts(*card)) {
    // Leaves too little for three: at a cost of 10 the player gets 16, enough for one troop but
    // not for 30. Duration is skipped, as it is not a stock that is paid from.
    if (type != Resources::Duration) poor.resources.push_back({type, int(one * 1.5f) + 1});
  }
  server.Push(poor);
  view.numericalInput->onEndEdit("3");
  EXPECT_TRUE(view.HitMaxResources);
  EXPECT_FALSE(view.CanProduce);
  // Called although CanProduce is false, to show that the refusal lies in the method too and not
  // just in the button.
  view.ProduceMonsters();
  EXPECT_EQ(card->TroopsInProduction(), 0);

  // The same message is sent again with empty stocks. An amount of 0 must still count as limited
  // by resources.
  for (auto& resource : poor.resources) resource.amount = 0;
  server.Push(poor);
  view.numericalInput->onEndEdit("0");
  EXPECT_EQ(view.MonstersToTrain, 0);
  EXPECT_TRUE(view.HitMaxResources) << "or nothing tells why none can be trained";
}

}  // namespace
