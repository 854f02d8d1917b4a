// What players buy, from the city's store button to what they get for it, by touches.
#include "city/buildings/BuildingPageParameters.h"
#include "engine/language/CRCUtils.h"
#include "enums/Resources.h"
#include "model/entities/EntityState.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreManager.h"
#include "protocol/Interstitials.h"
#include "protocol/Resources.h"
#include "session/SessionTest.h"
#include "store/CardDrawRevealOverlay.h"
#include "ui/pages/OverlaySystem.h"
#include "views/cards/CardLists.h"
#include "views/requirements/RequirementView.h"
#include "views/store/StoreBundleView.h"
#include "world/game/Stock.h"

namespace {

using enum Resources;

// Plays whole visits to the store in a running session, with touches on one side and a game world
// on the other whose answers can be held, refused or cut off. EnterStore leads to a tab of the
// hub, and TapOffer works in the hub as well as in the store dialog.
class StoreJourneysTest : public SessionTest {
 protected:
  template <class Id>
  static constexpr Id Of(std::string_view name) {
    // Ids are the CRC of a name, so tests can write "TimberOffer" or "TimberCrate" and get the
    // matching bundle or resource without a constant for it.
    return Id(CRCUtils::GenerateInt(name));
  }
  // Polls, because a stock changes only when the server's message has arrived. The count must
  // match exactly, so something delivered twice fails as well.
  bool Has(Resources type, int count) {
    return Until([=] { return PlayerState::StockOf(type) == count; });
  }
  // Returns nothing because the ASSERT macros need a function without a result; the same goes for
  // TapOffer.
  void EnterStore(const std::string& tab) {
    Start();
    ASSERT_TRUE(EntersGame());
    TapOnceThere("store");
    ASSERT_TRUE(Reaches(Page::s_menu_store_hub));
    TapOnceThere(tab);
  }
  /// Touches a button of an offer in the item store.
  void TapOffer(const char* bundle, const char* button) {
    const auto offers = UsableList();
    ASSERT_TRUE(offers);
    // Finds the offer by its id and not by its place, so the order of the list may change. The
    // button is then looked up within that one view, since other offers have buttons of the same
    // name.
    const auto view = offers->FindView([&](const StoreBundleView& one) {
      return one.Item()->storeBundleId == Of<StoreBundles>(bundle);
    });
    ASSERT_TRUE(view) << bundle;
    Frames(10, 0.05);
    Tap(*view->Object().Find(button));
  }
  // Looks only at active objects, so a hidden store does not answer for the one on the screen. The
  // list may sit under either of two names; the visit ends at the first that holds one. The handle
  // stays empty if none does, which TapOffer checks.
  static Handle<StoreBundleListView> UsableList() {
    Handle<StoreBundleListView> list;
    Scenes::VisitAll(SceneObject::Inactive::Skipped, [&](SceneObject& object) {
      if (object.name == "item_store" || object.name == "items") {
        list = object.GetInChildren<StoreBundleListView>();
      }
      return bool(list);
    });
    return list;
  }
};

TEST_F(StoreJourneysTest, TenCardsTurnOverAtTheTouchOfAFinger) {
  EnterStore("monsters_tab");
  TapOnceThere("monsters/look");
  ASSERT_TRUE(Shows(Page::s_dialog_bundle_details));
  const int silver = PlayerState::StockOf(Silver);
  TapOnceThere("ticket");
  ASSERT_TRUE(Until([] { return OverlaySystem::IsOpen(Page::s_overlay_card_draw_animation); }));
  auto& draw = The<CardDrawRevealOverlay>("draw");
  // Keeps the overlay from opening the pack or turning cards by itself during the test, so the
  // counts below come from the touches alone.
  draw.autoOpenPackTimeout = draw.autoRevealTimeout = 1e6f;
  ASSERT_TRUE(Until([&] { return *draw.CardsLoaded; }));
  EXPECT_EQ(draw.NumberOfCardsPurchased, 10);
  // The draw costs 900 silver, and the overlay must already show the stock that remains after
  // paying.
  EXPECT_EQ(draw.CurrentResourceAmount, ResourceAmount(Silver, silver - 900));

  TapOnceThere("draw/pack");
  Frames(10, 0.05);
  const auto row = draw.cardGrid->Views();
  // From the first card to the fifth, so the swipe touches five of the ten.
  const Vector2 from = On(row[0].Object()), to = On(row[4].Object());
  finger.Down(from);
  // Moves in steps of a fortieth of the way with a frame after each, so that the finger is seen
  // over each card and does not jump past one.
  for (int i = 0; i <= 40; ++i) {
    finger.Move(from + (to - from) * (float(i) / 40));
    Frames(1);
  }
  finger.Up();
  Frames(1);
  EXPECT_EQ(draw.NumberOfCardsRevealed, 5) << "a swipe turns over what it crosses";
  Tap(row[0].Object());
  Frames(2);
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), Page::s_dialog_bundle_details)
      << "a touch shows no details while cards turn over";

  // The same touch on the same card that did nothing above opens its details once the overlay
  // allows it.
  ASSERT_TRUE(Until([&] { return draw.CanShowCardDetails(); }));
  Tap(row[0].Object());
  ASSERT_TRUE(Shows(Page::s_dialog_monster_details));
  Frames(10, 0.05);
  // Back closes only the details. The dialog where the purchase began and the overlay both have to
  // be there still.
  Hit(Key::Back);
  ASSERT_TRUE(Shows(Page::s_dialog_bundle_details));
  EXPECT_TRUE(OverlaySystem::IsOpen(Page::s_overlay_card_draw_animation));

  // With cards still face down, Back turns over the remaining five and does not close the overlay;
  // the count goes from 5 to 10.
  Hit(Key::Back);  // the others
  EXPECT_TRUE(Until([&] { return *draw.NextStep == "Go on"; }));
  EXPECT_EQ(draw.NumberOfCardsRevealed, 10);
  TapOnceThere("draw/next");
  EXPECT_TRUE(Until([] { return !OverlaySystem::IsOpen(Page::s_overlay_card_draw_animation); }));
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), Page::s_dialog_bundle_details);
}

TEST_F(StoreJourneysTest, NobodyWaitsForCardsThatAreRefused) {
  EnterStore("monsters_tab");
  TapOnceThere("monsters/look");
  ASSERT_TRUE(Shows(Page::s_dialog_bundle_details));
  // Set before the touch, so the very first order is turned down.
  world.game.Refuse<Server::RequestStoreBundlePurchase>();
  TapOnceThere("ticket");
  ASSERT_TRUE(Shows(Page::s_dialog_general_info)) << "says why";
  EXPECT_FALSE(OverlaySystem::IsWanted(Page::s_overlay_card_draw_animation));
}

// The server takes the gold for a crate, and the line breaks with its answer.
TEST_F(StoreJourneysTest, WhoseAnswerIsLostPaysOnceAndSeesWhatItBrought) {
  EnterStore("items_tab");
  TapOnceThere("wood");
  // Atomic, so the handler may count on another thread than the one that reads the number at the
  // end.
  std::atomic<int> orders = 0;
  world.game.On<Server::RequestStoreBundlePurchase>([&](auto& client, const auto& order) {
    ++orders;
    // Logins are held before the line is cut; otherwise the client could be back before the test
    // has tried its second purchase.
    world.game.Hold<Server::AuthRequest>();
    world.game.Cut();
    const Stock::Amounts gain{{.type = Of<Resources>("TimberCrate"), .amount = 1}};
    Stock& stock = world.Shared<Stock>();
    // Payment and delivery are settled on the server although the line is already cut, so the
    // client can learn of them only after it has logged in again.
    stock.Pay(order.spendResources);
    stock.Give(gain);
    stock.Push(client);
    client.Push(Server::StoreBundlePurchaseResult{
        .storeBundleId = order.storeBundleId, .resources = gain, .success = true});
  });
  TapOffer("TimberOffer", "buy");
  TapOnceThere("question/ok");
  ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
  // A second touch while the client is offline. It must neither ask again nor send another order
  // later, which the count of 1 at the end proves.
  TapOffer("TimberOffer", "buy");
  Frames(20, 0.05);
  EXPECT_TRUE(DialogSystem::Empty()) << "it waits to hear what came of the first";
  world.game.Release();
  EXPECT_TRUE(Shows(Page::s_dialog_store_purchase_results_page));
  EXPECT_EQ(orders, 1);
}

TEST_F(StoreJourneysTest, ACounterOverTheCityTellsOfItsStores) {
  Start();
  ASSERT_TRUE(EntersGame());
  TapOnceThere("stock/wood");
  EXPECT_TRUE(Shows(Page::s_dialog_stock));
  TapOnceThere("mana/help");
  EXPECT_TRUE(Shows(Page::s_dialog_alliance_trading_help)) << "of the alliance's master";
}

/// He has 500 gold, and wants something for 600.
TEST_F(StoreJourneysTest, WhoLacksGoldBuysSomeAndStartsAgain) {
  EnterStore("items_tab");
  TapOnceThere("speedups");
  const int gold = PlayerState::StockOf(Gold);
  // Keeps the shortfall positive. With 500 gold the dialog must say that 100 are missing.
  ASSERT_LT(gold, 600);
  TapOffer("HourglassDayOffer", "buy");
  ASSERT_TRUE(Shows(Page::s_dialog_cannot_afford));
  EXPECT_EQ(*The<Text>("shortfall/value").text, std::to_string(600 - gold));
  TapOnceThere("lacking/ok");
  ASSERT_TRUE(Shows(Page::s_dialog_gold_store));

  // The line breaks after he has paid, and before the server answers.
  world.game.Hold<Server::PurchaseSuccess>();
  TapOnceThere("gold_store/pay");
  // The log line is the sign that the payment went through on the client's side. Cutting the line
  // before it would test a purchase that never took place.
  ASSERT_TRUE(Until([this] {
    return std::ranges::any_of(
        logged, [](const auto& line) { return line.starts_with("OnStoreTransactionSuccess"); });
  }));
  Frames(3);
  world.game.Cut();
  world.game.Release();
  // One delivery makes 500 + 1200 = 1700. Had the purchase been credited again after the new
  // login, the stock would be 2900 and the wait would fail.
  EXPECT_TRUE(Has(Gold, gold + 1200));
  ASSERT_TRUE(Shows(Page::s_dialog_store_purchase_results_page));
  TapOnceThere("gained/ok");
  // Closing the thanks must send a record to the server with resurface unset. Take may find
  // nothing yet, so it is asked repeatedly.
  EXPECT_TRUE(Until([this] {
    const auto view = world.game.Take<Server::RecordInterstitialView>();
    return view && !view->resurface;
  })) << "thanks are for once";
  DialogSystem::CloseAllPages();

  const auto kHourglass = Of<Resources>("HourglassDay");
  const int hourglasses = PlayerState::StockOf(kHourglass);
  // The same touch that led to the shortfall dialog now leads to the question before spending,
  // since 1700 covers the price of 600.
  TapOffer("HourglassDayOffer", "buy");
  ASSERT_TRUE(Shows(Page::s_dialog_purchase_confirm));
  TapOnceThere("question/ok");
  EXPECT_TRUE(Has(kHourglass, hourglasses + 1));
  EXPECT_TRUE(Has(Gold, gold + 1200 - 600)) << "paid for once, and delivered once";
}

/// The castle needs 2500 wood. He has 1800, and a crate holds 500.
TEST_F(StoreJourneysTest, TheStoreClosesWhenNothingIsMissingForAnUpgrade) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Plenty of stone and iron leaves wood as the only thing that the upgrade lacks.
  world.game.Tell(Server::UpdatePlayerResources{
      .resources = {{.type = Stone, .amount = 9000}, {.type = Iron, .amount = 9000}}});
  ASSERT_TRUE(Until([] { return PlayerState::StockOf(Iron) >= 9000; }));
  DialogSystem::ShowPage({Page::s_dialog_city_build_req,
                          BuildingParameters{EntityState::Instance->EntitiesById["c1"]}});
  ASSERT_TRUE(Shows(Page::s_dialog_city_build_req));
  Frames(10, 0.05);
  const auto wood = The<RequirementListView>("needs").FindView(
      [](const RequirementView& one) { return one.Resource == Wood; });
  ASSERT_TRUE(wood);
  Tap(*wood->Object().Find("go"));
  ASSERT_TRUE(Shows(Page::s_dialog_general_store));
  // After the first crate he has 1800 + 500 = 2300, still too little, so the store must be back
  // for the second round. The second makes 2800, which covers 2500, and the store must not return.
  for (int crate = 0; crate < 2; ++crate) {
    ASSERT_TRUE(Shows(Page::s_dialog_general_store)) << crate;
    TapOffer("TimberOffer", "buy");
    ASSERT_TRUE(Shows(Page::s_dialog_purchase_confirm));
    TapOnceThere("question/ok");
    ASSERT_TRUE(Shows(Page::s_dialog_store_purchase_results_page));
    TapOnceThere("gained/ok");
  }
  EXPECT_TRUE(Shows(Page::s_dialog_city_build_req)) << "the player is back where he came from";
  // Only the upgrade's own dialog is left; a store still lying beneath it would make the count 2.
  EXPECT_EQ(DialogSystem::PageCount(), 1);
}

TEST_F(StoreJourneysTest, AChestThatHasNoRoomAsksFirst) {
  EnterStore("items_tab");
  TapOnceThere("chests");
  // Fills the stock so far that the chest's content finds no room, which is what brings up the
  // warning.
  world.game.Tell(Server::UpdatePlayerResources{.resources = {{.type = Wood, .amount = 90000}}});
  ASSERT_TRUE(Until([] { return PlayerState::StockOf(Wood) >= 90000; }));
  TapOffer("ChestOffer", "use");
  ASSERT_TRUE(Shows(Page::s_dialog_store_warn_capacity));
  TapOnceThere("capacity/ok");
  ASSERT_TRUE(Shows(Page::s_dialog_loot_chest_reward));
  EXPECT_EQ(PlayerState::StockOf(Of<Resources>("RiverChest")), 0);
}

TEST_F(StoreJourneysTest, WhoGoesOnBeforeTheAnswerSeesHisCardsAllTheSame) {
  EnterStore("monsters_tab");
  TapOnceThere("monsters/look");
  ASSERT_TRUE(Shows(Page::s_dialog_bundle_details));
  // The order stays unanswered, so the overlay opens without cards and the player can leave it
  // first.
  world.game.Hold<Server::RequestStoreBundlePurchase>();
  TapOnceThere("ticket");
  ASSERT_TRUE(Until([] { return OverlaySystem::IsOpen(Page::s_overlay_card_draw_animation); }));
  TapOnceThere("draw/next");
  ASSERT_TRUE(Until([] { return !OverlaySystem::IsOpen(Page::s_overlay_card_draw_animation); }));
  world.game.Release();
  // With the overlay gone, the late answer has to show the ten cards in the results dialog
  // instead.
  ASSERT_TRUE(Shows(Page::s_dialog_store_purchase_results_page));
  EXPECT_TRUE(
      Until([this] { return The<CardDynamicListView>("gained/cards").Views().size() == 10; }));
}

}  // namespace
