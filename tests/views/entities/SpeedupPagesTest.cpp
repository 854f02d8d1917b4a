// How players save time, by touches.
#include "definitions/ResourceDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "engine/widgets/LayoutElement.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/EntityPageParameters.h"
#include "model/entities/EntityState.h"
#include "model/heroes/CraftingState.h"
#include "model/production/TroopProduction.h"
#include "model/store/StoreBundleState.h"
#include "protocol/Crafting.h"
#include "protocol/Definitions.h"
#include "protocol/Resources.h"
#include "protocol/Store.h"
#include "session/SessionTest.h"
#include "ui/pages/GuiPageLoader.h"
#include "views/entities/EntitySpeedupDialog.h"
#include "views/entities/EntityView.h"
#include "views/entities/SpeedupView.h"
#include "world/game/Stock.h"

namespace {

// The ids are hashes of the item names, taken while compiling. A misspelt name still compiles and
// stands for some other resource, so the names must match the definitions to the letter.
constexpr auto kFiveMinutes = Resources(CRCUtils::GenerateInt("Hourglass5"));
constexpr auto kHour = Resources(CRCUtils::GenerateInt("Hourglass60"));

class SpeedupPagesTest : public SessionTest {
 protected:
  // Looked up anew on each call, so a condition polled by Until reads what the state holds at that
  // moment.
  static Ref<Entity> Get(const std::string& id) { return EntityState::Instance->EntitiesById[id]; }
  static int Owned(Resources type) { return PlayerState::me->GetResourceCurrentAmount(type); }
  void Enter() {
    Start();
    ASSERT_TRUE(EntersGame());
  }
  Callback<void()> Count() {
    return {kNoOwner, [this] { ++called; }};
  }

  int called = 0;
};

// The first item takes 300 seconds off and leaves the dialog open, since the upgrade still runs.
// The second ends the upgrade, and only then does the dialog close and the callback run, once.
TEST_F(SpeedupPagesTest, ItemsBringAnUpgradeToItsEnd) {
  Enter();
  DialogSystem::ShowPage({Page::s_dialog_speedup, EntitySpeedupParameters{Get("r3"), Count()}});
  // Copied before the item is used, because the EndTime in the state moves with the answer and
  // would leave nothing to compare with.
  const DateTime end = Get("r3")->CurrentUpgrade()->EndTime;
  TapOnceThere("speedup/use");  // several would be of use
  TapOnceThere("consume/use");
  EXPECT_TRUE(The<SpeedupView>("speedup_row").BuyingOrUsing);  // until the server has answered
  ASSERT_TRUE(Until([&] { return Get("r3")->CurrentUpgrade()->EndTime < end; }));
  EXPECT_EQ((end - Get("r3")->CurrentUpgrade()->EndTime).TotalSeconds(), 300);
  EXPECT_EQ(Owned(kFiveMinutes), 11);
  ASSERT_TRUE(Shows(Page::s_dialog_speedup));
  const auto& dialog = The<EntitySpeedupDialog>("speedup");
  // Polled on its own, as the dialog need not take over the new end in the same frame as the
  // state. OriginalEndTime keeps the end from before.
  ASSERT_TRUE(Until([&] { return dialog.EndTime < end; }));
  EXPECT_EQ(*dialog.OriginalEndTime, end);
  EXPECT_EQ(called, 0);

  // Several rows have a button named "use", and the search takes the first active one. With the
  // five-minute button renamed, the same path leads to the hour.
  Search("speedup/use", SceneObject::Inactive::Skipped)->name = "short";
  TapOnceThere("speedup/use");  // one hour is more than enough
  // No amount is asked for this time, as a single item covers the rest. The tap on the row is the
  // whole use.
  ASSERT_TRUE(Until([] { return DialogSystem::Empty(); }));
  EXPECT_EQ(Get("r3")->Level, 2);
  EXPECT_EQ(Owned(kHour), 2);
  EXPECT_EQ(called, 1);
}

// Here a message from the server ends the upgrade, not an item. The speedup dialog has to close
// itself and nothing else, and the callback still runs once.
TEST_F(SpeedupPagesTest, WhatLiesBelowStaysWhenTheUpgradeEndsByItself) {
  Enter();
  DialogSystem::ShowPage({Page::s_dialog_general_info});
  ASSERT_TRUE(Shows(Page::s_dialog_general_info));
  DialogSystem::ShowPage({Page::s_dialog_speedup, EntitySpeedupParameters{Get("r3"), Count()}});
  ASSERT_TRUE(Shows(Page::s_dialog_speedup));
  world.game.Tell(
      Server::UpdateEntityState{.entities = {{.id = "r3", .type = Get("r3")->Type, .level = 2}}});
  EXPECT_TRUE(Shows(Page::s_dialog_general_info));
  EXPECT_EQ(called, 1);
}

TEST_F(SpeedupPagesTest, UsedItemsLeaveTheStockAtOnceAndComeBackWhenRefused) {
  Enter();
  // Held, so that the time between the use and the answer can be looked at, and refused, so that
  // the two items have to be given back.
  world.game.Hold<Server::RequestEntitySpeedup>();
  world.game.Refuse<Server::RequestEntitySpeedup>();
  const int before = Owned(kHour);
  const Ref<const SpeedupJob> job = SpeedupJob::Of(EntitySpeedupParameters{Get("r3")});
  int answers = 0;
  job->Use(kHour, 2, {kNoOwner, [&](int, int) { ++answers; }});
  EXPECT_EQ(Owned(kHour), before - 2);
  EXPECT_TRUE(job->WasShortened());
  world.game.Release();
  // The callback runs for a refusal too. Its call marks the moment from which the stock and the
  // shortening must both be undone.
  ASSERT_TRUE(Until([&] { return answers == 1; }));
  EXPECT_EQ(Owned(kHour), before);
  EXPECT_FALSE(job->WasShortened());
}

// Two ways lead to nothing here: a purchase that is refused, and an amount dialog that is closed
// without a choice. After either one the use button has to work again.
TEST_F(SpeedupPagesTest, ItemsCanBeUsedAgainWhenNothingCameOfIt) {
  Enter();
  world.game.Refuse<Server::RequestResourcePurchase>();
  DialogSystem::ShowPage({Page::s_dialog_speedup, EntitySpeedupParameters{Get("r3")}});
  ASSERT_TRUE(Shows(Page::s_dialog_speedup));
  world.game.Tell(
      Server::UpdatePlayerResources{.resources = {{.type = Resources::Gold, .amount = 1000}}});
  ASSERT_TRUE(Until([] { return Owned(Resources::Gold) == 1000; }));
  // Rows without items of their own get a new name for their buy button, so that the tap leads to
  // a purchase and not to the first row found.
  for (const auto& view : Named("speedup").GetAllInChildren<SpeedupView>()) {
    if (!view->AnySpeedupsOwned) view->Object().Find("buy")->name = "dear";
  }
  TapOnceThere("dear");
  TapOnceThere("question/ok");
  // The row asked here need not be the one that buys. While a purchase is under way, the use
  // buttons are blocked as well.
  ASSERT_TRUE(Until([this] { return *The<SpeedupView>("speedup_row").BuyingOrUsing; }));
  EXPECT_FALSE(UsableWidget("speedup/use"));
  ASSERT_TRUE(Shows(Page::s_dialog_general_info)) << "says that it was refused";
  DialogSystem::CloseCurrentPage();
  TapOnceThere("speedup/use");
  ASSERT_TRUE(Shows(Page::s_dialog_consume_multiple));
  DialogSystem::CloseCurrentPage();
  EXPECT_TRUE(Until([] { return bool(UsableWidget("speedup/use")); }));
  EXPECT_EQ(Owned(Resources::Gold), 1000);
}

TEST_F(SpeedupPagesTest, WhoHasUsedHisLastItemCanOnlyBuyOne) {
  Stock& stock = world.Shared<Stock>();
  // Paid before the login, so that the player comes in with a single item: of 12 in the stock, 11
  // go and 1 is left.
  stock.Pay({{.type = kFiveMinutes, .amount = stock.AmountOf(kFiveMinutes) - 1}});
  Enter();
  DialogSystem::ShowPage({Page::s_dialog_speedup, EntitySpeedupParameters{Get("r3")}});
  ASSERT_TRUE(Shows(Page::s_dialog_speedup));
  const auto views = Named("speedup").GetAllInChildren<SpeedupView>();
  const SpeedupView& last = **std::ranges::find_if(
      views, [](const auto& view) { return view->Item()->type == kFiveMinutes; });
  EXPECT_EQ(last.Owned, 1);
  // The new name leads the tap to this row, whichever place it has in the list.
  last.Object().Find("use")->name = "last";
  TapOnceThere("last");
  EXPECT_TRUE(Until([&] { return last.Owned == 0; }));
  EXPECT_FALSE(last.AnySpeedupsOwned);
}

/// He bought it to use it, but that was before the line broke.
TEST_F(SpeedupPagesTest, WhatWasBoughtWhenTheLineBrokeIsInThePlayersStock) {
  world.Shared<Stock>().Give({{.type = Resources::Gold, .amount = 1000}});
  Enter();
  // In the first round the gold stays and the item comes from elsewhere, in the second one gold is
  // paid for it. The item count rises by one both times, so only the gold tells whether the
  // purchase went through, and the page shown depends on that.
  for (const bool isDone : {false, true}) {
    world.game.On<Server::RequestResourcePurchase>([=, this](auto&, const auto& request) {
      Stock& stock = world.Shared<Stock>();
      if (isDone) stock.Pay({{.type = Resources::Gold, .amount = 1}});
      stock.Give({{.type = request.resourceType, .amount = 1}});  // else it comes from elsewhere
      // No answer is sent before the cut, so what became of the purchase can only be learnt from
      // the stock afterwards.
      world.game.Cut();
    });
    DialogSystem::ShowPage({Page::s_dialog_speedup, EntitySpeedupParameters{Get("r3")}});
    ASSERT_TRUE(Shows(Page::s_dialog_speedup));
    const auto views = Named("speedup").GetAllInChildren<SpeedupView>();
    const auto sold = std::ranges::find_if(views, [](const auto& view) { return *view->IsSold; });
    ASSERT_NE(sold, views.end());
    const Resources item = (*sold)->Item()->type;
    // Counted in each round, since the first one has already added an item.
    const int before = Owned(item);
    (*sold)->PurchaseItem();
    TapOnceThere("question/ok");
    ASSERT_TRUE(
        Shows(isDone ? Page::s_dialog_store_purchase_results_page : Page::s_dialog_general_info));
    EXPECT_EQ(Owned(item), before + 1);
    DialogSystem::CloseAllPages(true);
  }
  // The bought item is not used by itself in either round, but stays for the player to decide.
  EXPECT_FALSE(world.game.Take<Server::RequestEntitySpeedup>());
}

/// The amount dialog lay over it when the upgrade ended.
TEST_F(SpeedupPagesTest, WhatHasWaitedBeginsOnce) {
  Enter();
  // The same data with the same callback opens the dialog twice. The second opening finds the
  // upgrade over and closes without another call.
  const GuiPageData speedup{Page::s_dialog_speedup, EntitySpeedupParameters{Get("r3"), Count()}};
  DialogSystem::ShowPage(speedup);
  TapOnceThere("speedup/use");
  ASSERT_TRUE(Shows(Page::s_dialog_consume_multiple));
  // Sent past the speedup dialog, which lies under the amount dialog and cannot be tapped. One
  // hour is enough to end the upgrade.
  EntityState::Instance->RequestEntitySpeedup(Get("r3")->CurrentUpgrade(), kHour, 1);
  ASSERT_TRUE(Until([] { return Get("r3")->Level == 2; }));
  TapOnceThere("consume/close");
  ASSERT_TRUE(Until([this] { return called == 1 && DialogSystem::Empty(); }));
  DialogSystem::ShowPage(speedup);
  ASSERT_TRUE(Until([] { return DialogSystem::Empty(); }));
  EXPECT_EQ(called, 1);
}

/// Nobody knows of the upgrade then, but it is not over.
TEST_F(SpeedupPagesTest, WhatHasWaitedDoesNotBeginWhenTheSessionEnds) {
  Enter();
  DialogSystem::ShowPage({Page::s_dialog_speedup, EntitySpeedupParameters{Get("r3"), Count()}});
  ASSERT_TRUE(Shows(Page::s_dialog_speedup));
  GuiPageLoader::ReturnToLoadingPage();
  SessionEvents::_onShutdown();
  // A call that must not come cannot be waited for, so 20 frames of 0.05, one second, go by
  // instead.
  Frames(20, 0.05);
  EXPECT_EQ(called, 0);
}

TEST_F(SpeedupPagesTest, WhatIsFreeIsNoItem) {
  Enter();
  constexpr auto kFree = Resources::InstantComplete;
  // The free completion gets the class, the flag and the bundle of an item for sale, so that it
  // does not stay off the list merely for lack of them.
  world.game.Tell(Server::UpdateGameDefinitions{
      .resources = {{.type = kFree, .behaviour = ResourceClasses::SpeedUp, .enabled = true}}});
  world.game.Tell(Server::UpdateStoreBundles{
      .storeBundlesUpdated = {{.storeBundleId = StoreBundles(1), .inventoryEquivalent = kFree}}});
  ASSERT_TRUE(Until([] { return bool(StoreBundleState::Instance->GetEquivalentBundle(kFree)); }));
  DialogSystem::ShowPage({Page::s_dialog_speedup, EntitySpeedupParameters{Get("r3")}});
  ASSERT_TRUE(Shows(Page::s_dialog_speedup));
  const auto& list = The<SpeedupListView>("speedup/list");
  // With an empty list the loop below would pass without a single check.
  ASSERT_FALSE(list.Items().empty());
  for (const Ref<ResourceDefinition>& item : list.Items()) EXPECT_NE(item->type, kFree);
}

// Each new wish finds another upgrade in its way. The player ends that one, first for nothing and
// then with items, and what he wanted begins without his asking again.
TEST_F(SpeedupPagesTest, ThePlayerFreesTheWayForWhatHeWants) {
  Enter();
  auto& view = SceneObject::New("view").Add<EntityView>();
  view.SetItem(Get("c3"));
  view.OnRequestResearch(false);  // takes a minute, which is free
  ASSERT_TRUE(Until([&] { return *view.CanInstantCompleteUpgrade; }));
  view.SetItem(Get("c2"));
  view.OnRequestResearch(false);
  TapOnceThere("request/free");
  EXPECT_TRUE(Until([] { return Get("c3")->Level == 2 && Get("c2")->HasUpgrades(); }));

  // Fifteen minutes cost an item.
  view.SetItem(Get("c4"));
  view.OnRequestResearch(false);
  TapOnceThere("request/faster");
  TapOnceThere("speedup/use");
  ASSERT_TRUE(Shows(Page::s_dialog_consume_multiple));
  // Three items of five minutes make 15, which covers whatever is left of the fifteen minutes.
  The<Slider>("consume/count").value = 3;
  TapOnceThere("consume/use");
  EXPECT_TRUE(Until([] { return Get("c2")->Level == 4 && Get("c4")->HasUpgrades(); }));
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
}

TEST_F(SpeedupPagesTest, TroopsComeSooner) {
  Enter();
  Ref<Monster> card;
  // There is no break, so the last fitting card is taken. It must be idle, so that zero troops at
  // the end means the new ones are done, and able to train more than the 2 ordered below.
  for (const auto& [id, monster] :
       CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)) {
    const bool isIdle = monster->TroopsInProduction() == 0;
    if (isIdle && TroopProduction(*monster).MaxTrainable > 2) card = monster;
  }
  ASSERT_TRUE(card);
  TroopProduction::Produce(card, 2);
  ASSERT_TRUE(Until([&] { return !card->NetworkBusy; }));
  DialogSystem::ShowPage({Page::s_dialog_speedup, TroopProductionSpeedupParameters{card}});
  TapOnceThere("speedup/use");
  EXPECT_TRUE(Until([&] { return card->TroopsInProduction() == 0; }));
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
}

/// One tap is enough to spend what stands there.
TEST_F(SpeedupPagesTest, TheSmallItemsAreInSightEachTime) {
  Enter();
  // The first opening leaves the list at its end, position 0, and the second has to begin at the
  // top, position 1, all the same.
  for (int opening = 0; opening < 2; ++opening) {
    DialogSystem::ShowPage({Page::s_dialog_speedup, EntitySpeedupParameters{Get("r3")}});
    ASSERT_TRUE(Shows(Page::s_dialog_speedup));
    Frames(10, 0.05);
    auto& items = The<ScrollView>("speedup/list");
    EXPECT_EQ(items.VerticalPosition(), 1);
    auto& room = The<LayoutElement>("speedup/list");  // now for less than all
    room.share = 0;
    room.preferredHeight = 100;
    Frames(2);
    items.ScrollToEnd();
    ASSERT_EQ(items.VerticalPosition(), 0);
    DialogSystem::CloseCurrentPage();
    ASSERT_TRUE(Until([] { return DialogSystem::Empty(); }));
  }
}

TEST_F(SpeedupPagesTest, TheForgeWorksFaster) {
  Enter();
  const auto material = [](const char* name) {
    return Server::ResourceAmount{
        .type = Resources(CRCUtils::GenerateInt(name)), .amount = 1, .level = 1};
  };
  GameServer4X::Send(Server::StartCrafting{
      .recipe = material("PlansLeatherHands"),
      .materials = {material("BogLeather"), material("BogLeather"), material("MothSilk")}});
  // Read anew at each call and checked for null while waiting, since there may be no crafting
  // before the server has answered.
  const auto forge = [] { return PlayerState::me->CraftingState; };
  ASSERT_TRUE(Until([&] { return forge() && forge()->IsRunning(); }));
  DialogSystem::ShowPage({Page::s_dialog_speedup, CraftingSpeedupParameters{}});
  ASSERT_TRUE(Shows(Page::s_dialog_speedup));
  EXPECT_FALSE(The<EntitySpeedupDialog>("speedup").JobName->empty());
  Search("speedup/use", SceneObject::Inactive::Skipped)->name = "short";
  TapOnceThere("speedup/use");
  EXPECT_TRUE(Until([&] { return !forge()->IsRunning() && DialogSystem::Empty(); }));
}

}  // namespace
