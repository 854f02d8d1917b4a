// Items that are bought and used on something, on a slow line.
#include "model/GivenOnceTest.h"
#include "model/entities/EntityPageParameters.h"
#include "model/entities/EntityState.h"
#include "protocol/Entities.h"
#include "protocol/Resources.h"
#include "protocol/Vip.h"

namespace {

using enum GuiPageIdentifier;

// Looks the entity up when it is called, so the state must already know the id.
GuiPageData SaveTimeOf(const char* id) {
  return {s_dialog_speedup, EntitySpeedupParameters{EntityState::Instance->EntitiesById[id]}};
}

class ConsumableItemViewTest : public GivenOnceTest {
 protected:
  // Goes all the way from opening the page to the answer of the question, so that it can be run
  // again from any page.
  void Buy(const GuiPageData& dialog, const char* button) {
    Open(dialog);
    PressIfLet(button);
    PressIfLet("question/ok");
  }
};

TEST_F(ConsumableItemViewTest, ItemsAreBoughtOnce) {
  const struct {
    const char* name;
    GuiPageData dialog;
    const char* button;
  } orders[] = {{"a speed-up", SaveTimeOf("r3"), "speedup/buy"},
                {"a shield", {s_dialog_use_shield}, "shields/buy"},
                {"a week as a VIP", {s_dialog_vip_buy_time}, "buy"}};
  // The pages in this table are built once, before the loop, and each order opens its own again
  // through Buy.
  for (const auto& [name, dialog, button] : orders) {
    SCOPED_TRACE(name);
    GiveTwice<Server::RequestResourcePurchase>([&] { Buy(dialog, button); });
  }
}

/// The item is his, and on its way to what he bought it for: he still reads the old time.
TEST_F(ConsumableItemViewTest, ItemsAreBoughtOnceUntilTheyAreUsed) {
  // Two requests are named here, the purchase and the one that uses the item. The page is built
  // inside the lambda, so each run looks the entity up anew.
  GiveTwice<Server::RequestResourcePurchase, Server::RequestEntitySpeedup>(
      [&] { Buy(SaveTimeOf("r3"), "buy"); });
  GiveTwice<Server::RequestResourcePurchase, Server::RequestVipTimeExtension>(
      [&] { Buy({s_dialog_vip_buy_time}, "buy"); });
}

TEST_F(ConsumableItemViewTest, OwnItemsAreUsedOnceOnEachThing) {
  const auto get = [](const char* id) { return EntityState::Instance->EntitiesById[id]; };
  const auto hurry = [&](const char* id) {
    Open(SaveTimeOf(id));
    PressIfLet("speedup/use");
    PressIfLet("consume/use");
  };
  // A speed-up needs something that is under way, so c4 gets an upgrade first and the test waits
  // until the state shows it.
  EntityState::Instance->RequestEntityUpgrade(get("c4"), false);
  ASSERT_TRUE(Until([&] { return get("c4")->HasUpgrades(); }));
  // Using an item on r3 must not keep the player from using one on c4, and r3 can have another one
  // later.
  GiveTwice<Server::RequestEntitySpeedup>([&] { hurry("r3"); }, [&] { hurry("c4"); });
  GiveAgain<Server::RequestEntitySpeedup>([&] { hurry("r3"); });
}

/// He looks at another upgrade before the answer.
TEST_F(ConsumableItemViewTest, ASpeedupIsUsedOnWhatItWasBoughtFor) {
  // Starts from the entity as it is and changes just its upgrades, so c6 has an upgrade that has
  // begun and is far from its end.
  Server::Entity other = EntityState::Instance->EntitiesById["c6"]->ToMessage();
  other.upgrades = {
      {.id = "up", .startTime = In(-9), .endTime = In(9000), .level = other.level + 1}};
  server.Push(Server::UpdateEntityState{.entities = {other}});
  // The purchase has to be held before it is sent. Its answer then waits until Release, and the
  // player has time to open another page.
  world.game.Hold<Server::RequestResourcePurchase>();
  Buy(SaveTimeOf("r3"), "speedup/buy");
  // Without this wait the pages could be closed before the purchase has reached the server.
  ASSERT_TRUE(Until([this] { return world.game.IsHolding(); }));
  DialogSystem::CloseAllPages(true);
  Open(SaveTimeOf("c6"));
  world.game.Release();
  // The page now shows c6, but the request must still name r3, for which the item was bought.
  EXPECT_EQ(server.Next<Server::RequestEntitySpeedup>().id, "r3");
}

}  // namespace
