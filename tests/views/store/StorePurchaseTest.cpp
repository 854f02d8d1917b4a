// Buying in the store of the local world, with empty pages.
#include <gmock/gmock.h>

#include "engine/language/CRCUtils.h"
#include "engine/widgets/ScrollView.h"
#include "enums/Resources.h"
#include "model/MapPageTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreDialogParameters.h"
#include "model/store/StorePurchase.h"
#include "protocol/Resources.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/settings/GraphicsSettingManager.h"
#include "views/store/BuffBundleView.h"
#include "views/store/ItemUse.h"

namespace {

using enum GuiPageIdentifier;

// Turns a name into the number that serves as its id. It is constexpr, so the ids can be
// compile-time constants.
template <class Id>
constexpr Id Of(std::string_view name) {
  return Id(CRCUtils::GenerateInt(name));
}
constexpr auto kTonic = Of<Resources>("HarvestTonic"), kCrate = Of<Resources>("TimberCrate");

class BuyingTest : public MapPageTest {
 protected:
  BuyingTest() {
    // A purchase may open these pages. They need no content, since the tests only read the
    // parameters with which a page was shown.
    for (const char* page : {"s_dialog_store_purchase_results_page", "s_dialog_general_info",
                             "s_dialog_store_warn_capacity"}) {
      WritePage(page, "Dialog");
    }
    WritePage("s_overlay_card_draw_animation", "DialogOverlay");
    // Otherwise paying with gold could first ask the player, and no test answers that.
    GraphicsSettingManager::Instance->EnableGoldPurchaseWarning = false;
    // The stock comes from the server, and until then the counts that the tests start from would
    // be wrong. EXPECT is used because ASSERT can't stand in a constructor.
    EXPECT_TRUE(TestServer::WaitUntil([] { return CountOf(Resources::Gold) > 0; }));
    Frames(2);
  }
  static int CountOf(Resources type) { return PlayerState::me->GetResourceCurrentAmount(type); }

  template <class View>
  View& Show(StoreBundles bundle) {
    View& view = SceneObject::New("offer").Add<View>();
    view.SetItem(StoreBundleState::Instance->StoreBundles[bundle]);
    // One counter for all the views of a test, so two views that both report the same purchase
    // would show up as 2.
    view.OnTransactionSuccess += {kNoOwner, [this] { ++successes; }};
    return view;
  }
  /// The purchase is over, with all that follows from it.
  void Finish() {
    // The end of the request isn't the end of its effects. The 20 frames make one second of game
    // time, and the short real pauses give the local world time to send what follows.
    EXPECT_TRUE(TestServer::WaitUntil([] { return !StorePurchase::Instance->InProgress(); }));
    for (int i = 0; i < 20; ++i) {
      Frames(1, 0.05);
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
  }
  int successes = 0;
};

TEST_F(BuyingTest, WhoPressesTwicePaysOnce) {
  constexpr auto kToken = Resources::HeroRenameToken;
  auto& view = Show<StoreBundleView>(StoreBundles::HeroRenamePack);
  // Read before the first press, so the checks below see the whole change: one price paid and one
  // token gained.
  const int gold = CountOf(Resources::Gold), tokens = CountOf(kToken);
  view.Purchase();
  EXPECT_TRUE(view.AnyTransactionInProgress);
  // While the first purchase is running, neither way of buying may send another request.
  view.Purchase();
  view.PurchaseAtShownCost();
  Finish();
  EXPECT_EQ(CountOf(Resources::Gold), gold - view.ResourceCost->Amount);
  EXPECT_EQ(CountOf(kToken), tokens + 1);
  EXPECT_EQ(successes, 1);
  EXPECT_FALSE(view.AnyTransactionInProgress);
  const auto* shown =
      Shown<StorePurchaseResultDialogParameters>(s_dialog_store_purchase_results_page);
  ASSERT_TRUE(shown);
  EXPECT_THAT(shown->ResourcesGained, testing::ElementsAre(ResourceAmount(kToken, 1)));
}

/// Also where the view is gone by the time that the answer comes.
TEST_F(BuyingTest, ARefusedPurchaseSaysWhyAndUsesNothing) {
  world.game.Refuse<Server::RequestStoreBundlePurchase>();
  auto& view = Show<BuffBundleView>(Of<StoreBundles>("HarvestOffer"));
  const int tonics = CountOf(kTonic);
  // The offer's buff would be used right after buying. With a tonic already in stock, using one
  // after a refusal would be possible, and the unchanged count below shows that it didn't happen.
  ASSERT_GT(tonics, 0);
  view.Purchase();
  // From here on the reference is dead and must not be touched. The message has to appear without
  // the view.
  view.Object().Destroy();
  Finish();
  EXPECT_TRUE(Shown<GeneralInfoDialogParameters>(s_dialog_general_info));
  EXPECT_EQ(CountOf(kTonic), tonics);
  EXPECT_EQ(successes, 0);
}

TEST_F(BuyingTest, ABoughtBuffIsUsedOnceThoughTwoViewsShowIt) {
  const auto offer = Of<StoreBundles>("HarvestOffer");
  auto& view = Show<BuffBundleView>(offer);
  auto& other = Show<BuffBundleView>(offer);
  // One tonic is bought and one is used, so the count ends where it began. If both views used one,
  // it would be lower by one.
  const int tonics = CountOf(kTonic);
  view.Purchase();
  Finish();
  EXPECT_TRUE(TestServer::WaitUntil([&] { return *other.IsActive; }));
  EXPECT_EQ(CountOf(kTonic), tonics);
  EXPECT_EQ(successes, 1);
}

/// One request for all of them: each answer tells what its items gave, and shows once.
TEST_F(BuyingTest, SeveralItemsAreUsedTogether) {
  const auto stone = Of<Resources>("StoneCrate");
  server.Push(Server::UpdatePlayerResources{
      .resources = {{.type = kCrate, .amount = 2}, {.type = stone, .amount = 1}}});
  // The two entries for the crate become one of 2. Of the stone crates 5 are asked for but 1 is
  // owned, so 1 is sent. Wood is a plain resource and not an item to use, so it is left out.
  ItemUse::Use({{kCrate, 1}, {stone, 5}, {Resources::Wood, 1}, {kCrate, 1}});
  const auto used = server.Next<Server::RequestConsumeResources>().resources;
  // ASSERT, because the next lines index into the list.
  ASSERT_EQ(used.size(), 2u);
  EXPECT_EQ(used[0].amount, 2);
  EXPECT_EQ(used[1].amount, 1);
}

TEST_F(BuyingTest, AListOfOffersKeepsItsPlace) {
  // The frame is only 300 high, so that the offers don't fit and the list can scroll.
  WriteContent("scenes/shelf.json", R"({"objects": [{"name": "shelf", "rect": {"fill": 0},
      "components": {"Canvas": {}}, "children": [{"template": "scroll_grid", "name": "offers",
      "rect": {"width": 340, "height": 300}, "components": {"StoreBundleListView":
      {"ViewPrefab": {"template": "offer_card"}, "Container": "cards"}}}]}]})");
  ASSERT_EQ(Load("shelf"), "");
  auto& list = The<StoreBundleListView>("offers");
  const auto fill = [&] { list.SetItems(StoreBundleState::Instance->PurchasableStoreBundles()); };
  // The list is filled anew whenever the store's offers change, which is what could throw it back
  // to the top after a purchase.
  StoreBundleState::_onUpdateStoreBundles += {&list, fill};
  fill();
  Frames(3);
  auto& view = The<ScrollView>("offers");
  view.SetVerticalPosition(0.4f);
  // Gives the layout time to settle before the position is taken as the one to keep.
  Frames(3);
  const float at = view.content->LocalPosition().y;
  list.SortedViews()[4].Purchase();
  Finish();
  EXPECT_NEAR(view.content->LocalPosition().y, at, 1);
}

TEST_F(BuyingTest, PacksGiveCardsAndRareOffersAreSoldOut) {
  auto count = [] {
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real).size();
  };
  const std::size_t cards = count();
  Show<StoreBundleView>(Of<StoreBundles>("CommonCards")).Purchase();
  Finish();
  EXPECT_EQ(count(), cards + 1);

  const auto settlers = Of<StoreBundles>("SettlersBundle");
  auto& view = Show<StoreBundleView>(settlers);
  EXPECT_TRUE(view.IsForSale);
  // Bought past the view, with the price written out, so the view has to learn from the store that
  // the offer is sold out. A single purchase is enough for that.
  StorePurchase::Instance->Buy({.storeBundleId = settlers,
                                .quantity = 1,
                                .spendResources = {{.type = Resources::Gold, .amount = 150}}});
  Finish();
  EXPECT_FALSE(view.IsForSale);
  view.Purchase();  // hears why not
  EXPECT_TRUE(Shown<GeneralInfoDialogParameters>(s_dialog_general_info));
  // The message comes instead of a request, so nothing is left running.
  EXPECT_FALSE(StorePurchase::Instance->InProgress());
}

/// A success counts when the request is acknowledged, and only for what was asked for.
TEST_F(BuyingTest, TheResultOfAnotherPurchaseIsNotThisOnes) {
  // The real answer is held back, so the results pushed below are the only ones that the view
  // hears.
  world.game.Hold<Server::RequestStoreBundlePurchase>();
  const auto offer = Of<StoreBundles>("TimberOffer");
  auto& view = Show<StoreBundleView>(offer);
  view.Purchase();
  server.Push(Server::StoreBundlePurchaseResult{.storeBundleId = StoreBundles(1), .success = true});
  EXPECT_TRUE(view.AnyTransactionInProgress);
  // This result names the offer that was asked for, so the view stops waiting. The request itself
  // is still unanswered, so no success is counted yet.
  server.Push(Server::StoreBundlePurchaseResult{.storeBundleId = offer, .success = true});
  EXPECT_FALSE(view.AnyTransactionInProgress);
  EXPECT_EQ(successes, 0);
}

}  // namespace
