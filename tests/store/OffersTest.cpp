// What offers cost and bring, on the store's own pages.
#include "engine/language/CRCUtils.h"
#include "engine/widgets/Text.h"
#include "enums/InterstitialTypes.h"
#include "enums/LabelTypes.h"
#include "enums/PurchaseServiceStates.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/PagesTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreManager.h"
#include "model/store/StorePurchase.h"
#include "net/SessionEvents.h"
#include "protocol/Cards.h"
#include "protocol/Definitions.h"
#include "protocol/Interstitials.h"
#include "protocol/Resources.h"
#include "protocol/Store.h"
#include "support/LateNews.h"
#include "texts/StringTable.h"
#include "views/interstitials/InterstitialManager.h"
#include "views/store/StoreBundleView.h"
#include "world/game/Cards.h"
#include "world/game/Stock.h"

namespace {

using enum GuiPageIdentifier;
using Record = Server::StoreBundleDefinition;

// Changes offers through server messages and checks what the store's pages make of them. A test
// usually adjusts an offer with Change, opens a page, finds the offer's row with ViewOf and then
// presses its buttons.
class OffersTest : public PagesTest {
 protected:
  // Ids are hashes of names, so an offer or item can be named here without an enumerator of its
  // own. Being constexpr, the result can be a constant.
  template <class Id>
  static constexpr Id Of(std::string_view name) {
    return Id(CRCUtils::GenerateInt(name));
  }
  /// The local world's offer, as the server changes it.
  void Change(StoreBundles offer, const std::function<void(Record&)>& change) {
    const auto& offers = StoreBundleState::Instance->StoreBundles;
    // The offer must have arrived before it can be looked up and copied. If it never does, only
    // this helper ends, and the test goes on with the offer unchanged.
    ASSERT_TRUE(Until([&] { return offers.ContainsKey(offer); }));
    // A copy is changed, so the client's own record stays as it is until the pushed message
    // replaces it.
    Record changed = *offers[offer];
    change(changed);
    server.Push(Server::UpdateStoreBundles{.storeBundlesUpdated = {changed}});
    Frames(3);
  }
  // Takes away the resource prices, the tiers included, and leaves a product id as the only way to
  // pay. The tests then look for "$" on the button.
  static void SellForMoney(Record& offer) {
    offer.resource.clear();
    offer.resourceCost.clear();
    offer.tiers.clear();
    offer.productId = "gold_550";
  }
  // Waits for an active view of the offer; if several match, the last one found wins. The handle
  // is empty if none turns up, so a caller has to check it before use where that may happen. The
  // 10 frames of 0.05 give the view half a second to settle.
  Handle<StoreBundleView> ViewOf(StoreBundles offer) {
    Handle<StoreBundleView> found;
    Until([&] {
      for (const auto& one : Scenes::FindAll<StoreBundleView>(SceneObject::Inactive::Skipped)) {
        if (one->Item() && one->Item()->storeBundleId == offer) found = one;
      }
      return bool(found);
    });
    Frames(10, 0.05);
    return found;
  }
  /// A button that the player can use, with that text on it.
  static Handle<SceneObject> ButtonWith(const SceneObject& parent, std::string_view text) {
    for (const auto& button : parent.GetAllInChildren<Selectable>(SceneObject::Inactive::Skipped)) {
      // Buttons with a "picture" below them are passed over, so a number that stands there is not
      // taken for a price.
      if (!button->CanBeUsed() || button->Object().Find("picture")) continue;
      for (const auto& label : button->Object().GetAllInChildren<Text>()) {
        // A part of the text is enough: "77" would also be found in "177". That is what lets "$"
        // match whatever the amount of money is.
        if (label->text->find(text) != std::string::npos) return &button->Object();
      }
    }
    return {};
  }
};

TEST_F(OffersTest, APackWithoutQuantitiesHasItsOwnPrice) {
  constexpr auto kPack = Of<StoreBundles>("CommonCards");
  // Closes the details again after looking, so that the next call opens them afresh with the price
  // changed in between.
  const auto isSoldFor = [&](const std::string& price) {
    StoreBundleView::ShowDetailsOf(kPack);
    EXPECT_TRUE(Shows(s_dialog_bundle_details));
    const bool isThere = bool(ButtonWith(ViewOf(kPack)->Object(), price));
    DialogSystem::CloseCurrentPage();
    return isThere;
  };
  // Without tiers the price can only come from the pack's own resourceCost, here 77 gold.
  Change(kPack, [](Record& pack) {
    pack.tiers.clear();
    pack.resource = {Resources::Gold};
    pack.resourceCost = {77};
  });
  EXPECT_TRUE(isSoldFor("77"));
  Change(kPack, &SellForMoney);
  EXPECT_TRUE(isSoldFor("$"));
}

TEST_F(OffersTest, ABoostForMoneyNamesThatPrice) {
  constexpr auto kBoost = Of<StoreBundles>("BattleOffer");
  Change(kBoost, &SellForMoney);
  OpenPage(s_menu_store_hub);
  Press("boosts_tab");
  const Handle<StoreBundleView> row = ViewOf(kBoost);
  ASSERT_TRUE(row);
  EXPECT_TRUE(ButtonWith(row->Object(), "$"));
  // The offer costs money, so the button for the other way to pay must not be usable beside the
  // one with "$".
  EXPECT_FALSE(Usable("buy"));
}

TEST_F(OffersTest, BoostsAreSoldInBulkAndLastTogether) {
  OpenPage(s_menu_store_hub);
  Press("boosts_tab");
  const Handle<StoreBundleView> row = ViewOf(Of<StoreBundles>("HarvestOffer"));
  ASSERT_TRUE(row);
  EXPECT_EQ(*row->Object().Find("together")->Get<Text>()->text, "5d in all");
  EXPECT_TRUE(ButtonWith(row->Object(), "320"));
  Press("several");
  Press("question/ok");
  // The row promises 5 days in all. More than 4 are asked for, because the clock may run on
  // between the purchase and this check.
  EXPECT_TRUE(Until([] {
    return PlayerState::Instance->GetBuffEndTime(Of<Resources>("HarvestTonic"), false) >
           ServerTime::CurrentTime() + TimeSpan::FromDays(4);
  }));
}

TEST_F(OffersTest, ABoostAmongTheOffersOfTheDayBegins) {
  constexpr auto kOffer = Of<StoreBundles>("HarvestOffer");
  // Being featured puts the offer in sight as soon as the hub opens; the boosts tab is not pressed
  // here.
  Change(kOffer, [](Record& offer) { offer.isFeatured = true; });
  OpenPage(s_menu_store_hub);
  // Buys through the view itself rather than a button, but the question still has to be confirmed.
  ViewOf(kOffer)->PurchaseAtShownCost();
  Press("question/ok");
  EXPECT_TRUE(Until([] {
    return PlayerState::Instance->GetBuffEndTime(Of<Resources>("HarvestTonic"), false) >
           ServerTime::CurrentTime();
  }));
}

TEST_F(OffersTest, ABoostBeginsThoughItIsInHisStockOnlyAfterTheAnswer) {
  const LateNews late;
  constexpr auto kBoost = Of<StoreBundles>("HarvestOffer");
  constexpr auto kTonic = Of<Resources>("HarvestTonic");
  Stock& stock = world.Shared<Stock>();
  // The stock is emptied on both sides: the world pays away all it holds, and the client is told
  // of a tonic with no amount. The boost that begins below can then only come from this purchase.
  stock.Pay({{.type = kTonic, .amount = stock.AmountOf(kTonic)}});
  server.Push(Server::UpdatePlayerResources{.resources = {{.type = kTonic}}});
  Change(kBoost, [](Record& offer) { offer.isFeatured = true; });
  OpenPage(s_menu_store_hub);
  ViewOf(kBoost)->PurchaseAtShownCost();
  Press("question/ok");
  EXPECT_TRUE(Until([] {
    return PlayerState::Instance->GetBuffEndTime(kTonic, false) > ServerTime::CurrentTime();
  }));
}

/// What is in it comes when he opens it.
TEST_F(OffersTest, AChestNeedsNoRoomYet) {
  constexpr auto kChest = Of<StoreBundles>("ChestOffer");
  Change(kChest, [](Record& offer) { offer.isFeatured = true; });
  // This much wood stands for a store with no room left. The purchase must still get as far as its
  // confirmation.
  server.Push(
      Server::UpdatePlayerResources{.resources = {{.type = Resources::Wood, .amount = 90000}}});
  OpenPage(s_menu_store_hub);
  ViewOf(kChest)->PurchaseAtShownCost();
  EXPECT_TRUE(Shows(s_dialog_purchase_confirm));
}

TEST_F(OffersTest, ABoughtMonsterIsShownOnceItIsThere) {
  constexpr auto kOffer = StoreBundles(1);
  const auto& monsters = CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real);
  ASSERT_TRUE(Until([&] { return !monsters.empty(); }));
  // Taken from a monster the player already has, so that the client knows this kind of card.
  const auto kind = std::int32_t(monsters.begin()->value->CardId());
  // The card is added to the world but not pushed yet, so the client has no monster of that id
  // until the end of the test.
  const Server::Card card = world.Shared<Cards>().Add({.cardId = kind, .statLevel = 1});
  server.Push(Server::UpdateStoreBundles{.storeBundlesUpdated = {{.storeBundleId = kOffer,
                                                                  .resource = {Resources::Gold},
                                                                  .resourceCost = {5},
                                                                  .content = {kind},
                                                                  .quantity = {1},
                                                                  .isFeatured = true}}});
  // Answers the purchase in the world's place and names the card's id before the client has heard
  // of the card. The id is copied into the handler, which runs later.
  world.game.On<Server::RequestStoreBundlePurchase>([id = *card.id](auto& client, const auto&) {
    client.Push(Server::StoreBundlePurchaseResult{
        .storeBundleId = kOffer, .cardIds = {id}, .success = true});
  });
  OpenPage(s_menu_store_hub);
  ViewOf(kOffer)->PurchaseAtShownCost();
  Press("question/ok");
  ASSERT_TRUE(Shows(s_dialog_store_purchase_results_page));
  // Five frames pass before looking, so that the missing card is not merely one that has yet to be
  // drawn.
  Frames(5);
  EXPECT_FALSE(Search("cards/card_view", SceneObject::Inactive::Skipped));
  // Only now does the inventory hold the card, and the open results page must pick it up by
  // itself.
  server.Push(Server::UpdateInventoryState{.cardsAdded = {card}});
  Frames(5);
  EXPECT_TRUE(Search("cards/card_view", SceneObject::Inactive::Skipped));
}

TEST_F(OffersTest, TheOffersPageTellsAllThatIsInItAndAllWaysToPay) {
  const auto& monsters = CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real);
  ASSERT_TRUE(Until([&] { return !monsters.empty(); }));
  const Ref<Monster> monster = (*monsters.begin()).value;
  // Enough of both resources to pay either price: 500 gold against 100, and 5000 silver against
  // 300.
  server.Push(
      Server::UpdatePlayerResources{.resources = {{.type = Resources::Gold, .amount = 500},
                                                  {.type = Resources::Silver, .amount = 5000}}});
  // The lists go together by position: 100 gold or 300 silver buys 70 wood and 27 of the monster.
  // The name is a text with a gap for a number.
  server.Push(Server::UpdateStoreBundles{
      .storeBundlesUpdated = {{.storeBundleId = StoreBundles(1),
                               .resource = {Resources::Gold, Resources::Silver},
                               .resourceCost = {100, 300},
                               .label = {{LabelTypes::Name, Strings::STORE_BUY_SEVERAL}},
                               .content = {int(Resources::Wood), int(monster->CardId())},
                               .quantity = {70, 27}}}});
  Frames(3);
  DialogSystem::ShowPage(
      {s_dialog_promo_contents, StoreBundlePromotionDialogParameters{
                                    StoreBundleState::Instance->StoreBundles[StoreBundles(1)]}});
  ASSERT_TRUE(Shows(s_dialog_promo_contents));
  Frames(10, 0.05);
  const SceneObject& page = Named("promotion");
  EXPECT_EQ(*The<Text>("offer_monster/title").text,
            StringTable::GetString(monster->Labels[LabelTypes::Name]));
  EXPECT_EQ(*The<Text>("offer_monster/amount").text, "27");
  // The gap in the name is filled with the 70 of the first content, not with the monster's 27.
  EXPECT_EQ(*The<Text>("promotion/title").text, "Buy 70");
  std::vector<int> prices;
  for (const auto& way : page.GetAllInChildren<StoreBundleOrderView>())
    prices.push_back(way->Cost->Amount);
  // Order does not matter, and further ways to pay may be listed too; these two must be among
  // them.
  EXPECT_THAT(prices, testing::IsSupersetOf({100, 300}));
}

TEST_F(OffersTest, WhoeverBuysAnItemOnItsPageSeesThatHeHasIt) {
  constexpr auto kOffer = Of<StoreBundles>("Hourglass60Offer");
  constexpr auto kItem = Of<Resources>("Hourglass60");
  const auto& offers = StoreBundleState::Instance->StoreBundles;
  ASSERT_TRUE(Until([&] { return offers.ContainsKey(kOffer); }));
  // Read before the purchase, so the text at the end can be checked against one more than this.
  const int before = PlayerState::StockOf(kItem);
  DialogSystem::ShowPage(
      {s_dialog_promo_contents, StoreBundlePromotionDialogParameters{offers[kOffer]}});
  ASSERT_TRUE(Shows(s_dialog_promo_contents));
  Press("pay/main");
  Press("question/ok");
  // The same label is watched while the question and whatever follows it lie over the page, so the
  // page must update in place.
  const Text& told = The<Text>("what/have");
  EXPECT_TRUE(Until([&] { return *told.text == Format("You have {0}.", before + 1); }));
}

TEST_F(OffersTest, AnOfferThatEndsBehindAnotherDialogIsOver) {
  constexpr auto kOffer = Of<StoreBundles>("RareCards");
  const auto& offers = StoreBundleState::Instance->StoreBundles;
  // An end time ahead makes the page show how long the offer lasts; the test first makes sure of
  // that, so that its absence later means something.
  Change(kOffer, [](Record& offer) { offer.endTime = In(3600); });
  DialogSystem::ShowPage(
      {s_dialog_promo_contents, StoreBundlePromotionDialogParameters{offers[kOffer]}});
  EXPECT_TRUE(Until([this] { return bool(Usable("cards/look")); }));
  ASSERT_TRUE(Named("what/ends").ActiveInHierarchy());
  // A second dialog covers the page, so the removal arrives while the page is not the current one.
  StoreBundleView::ShowDetailsOf(Of<StoreBundles>("CommonCards"));
  ASSERT_TRUE(Shows(s_dialog_bundle_details));
  server.Push(Server::UpdateStoreBundles{.storeBundlesRemoved = {kOffer}});
  Frames(3);
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Shows(s_dialog_promo_contents));
  Frames(3);
  // Back on top, the page must have dropped both its button and its remaining time, though the
  // offer ended while it was covered.
  EXPECT_FALSE(Search("cards/look", SceneObject::Inactive::Skipped));
  EXPECT_FALSE(Named("what/ends").ActiveInHierarchy()) << "no time is left";
}

TEST_F(OffersTest, APurchaseElsewhereIsNoAnswerToAPopUp) {
  server.Push(Server::UpdateGameDefinitions{
      .interstitialTypes = {{.type = InterstitialTypes::StorePromotion,
                             .showAnywhere = true,
                             .priority = 99,
                             .dialog = s_dialog_promo_contents}}});
  // The pop-up is about "SettlersBundle", while the purchase below is of "Hourglass5Offer".
  server.Push(Server::UpdateInterstitialState{
      .added = {{.id = "offer",
                 .type = InterstitialTypes::StorePromotion,
                 .newStoreEventStartedData = Server::NewStoreEventStartedInterstitialData{
                     .storeBundleId = Of<StoreBundles>("SettlersBundle")}}}});
  ASSERT_TRUE(InterstitialManager::Instance->ShowInterstitial(InterstitialTypes::StorePromotion));
  ASSERT_TRUE(Shows(s_dialog_promo_contents));
  bool isOver = false;
  // Goes straight to StorePurchase, past the buttons of the pop-up. The callback writes to a local
  // variable by reference, so the test has to wait for it before it ends.
  StorePurchase::Instance->Buy(
      {.storeBundleId = Of<StoreBundles>("Hourglass5Offer"),
       .quantity = 1,
       .spendResources = {{.type = Resources::Gold, .amount = 5}}},
      {kNoOwner, [&](const StorePurchase::Result& result) { isOver = result.success; }});
  ASSERT_TRUE(Until([&] { return isOver; }));
  DialogSystem::CloseCurrentPage();
  // The purchase succeeded, but not for the offer shown, so closing the pop-up still counts as
  // dismissing it.
  EXPECT_TRUE(server.Next<Server::RecordInterstitialView>().dismissed);
}

/// What the player buys there he has seen, whatever questions and results lie over it meanwhile.
TEST_F(OffersTest, WhoBuysFromAPopUpIsNotToldAgain) {
  constexpr auto kOffer = Of<StoreBundles>("SettlersBundle"), kPack = Of<StoreBundles>("RareCards");
  // With 5000 gold the first offer can be paid at once, and no dialog about lacking gold comes
  // between.
  server.Push(
      Server::UpdatePlayerResources{.resources = {{.type = Resources::Gold, .amount = 5000}}});
  server.Push(Server::UpdateGameDefinitions{
      .interstitialTypes = {{.type = InterstitialTypes::StorePromotion,
                             .showAnywhere = true,
                             .priority = 99,
                             .dialog = s_dialog_promo_contents}}});
  // Two rounds: the first buys from the pop-up itself, the second only goes on to the details of
  // the pack. Neither may count as turning the offer down.
  for (const auto& [offer, id] : {std::pair(kOffer, "offer"), std::pair(kPack, "pack")}) {
    // The binding is copied into a capture of its own, since not all compilers let a lambda
    // capture a structured binding by reference.
    ASSERT_TRUE(Until(
        [&, one = offer] { return StoreBundleState::Instance->StoreBundles.ContainsKey(one); }));
    server.Push(Server::UpdateInterstitialState{
        .added = {{.id = id,
                   .type = InterstitialTypes::StorePromotion,
                   .newStoreEventStartedData =
                       Server::NewStoreEventStartedInterstitialData{.storeBundleId = offer}}}});
    ASSERT_TRUE(InterstitialManager::Instance->ShowInterstitial(InterstitialTypes::StorePromotion));
    ASSERT_TRUE(Shows(s_dialog_promo_contents));
    Frames(20, 0.05);
    if (offer == kOffer) {
      Press("offer_price/main");
      Press("question/ok");
      EXPECT_TRUE(Shows(s_dialog_store_purchase_results_page));
    } else {
      Press("cards/look");
      EXPECT_TRUE(Shows(s_dialog_bundle_details));
    }
    // Closes whatever lies on top, one dialog at a time, down to the pop-up itself. The second
    // between them lets the one beneath come up before it is closed in turn.
    while (DialogSystem::CurrentlyOpenPage() != None) {
      DialogSystem::CloseCurrentPage();
      Frames(20, 0.05);
    }
    const auto view = server.Next<Server::RecordInterstitialView>();
    // A record left over from the first round would show up here in the second one with the wrong
    // id.
    EXPECT_EQ(view.id, id);
    EXPECT_FALSE(view.dismissed || view.resurface) << id;
  }
}

/// He lacks gold for the offer of a pop-up, and buys some.
TEST_F(OffersTest, WhoeverPaysIsThankedWhereHeIs) {
  constexpr auto kOffer = Of<StoreBundles>("SettlersBundle");
  const auto& offers = StoreBundleState::Instance->StoreBundles;
  ASSERT_TRUE(Until([&] { return offers.ContainsKey(kOffer); }));
  // Raised by hand, as this test does not go through entering the game.
  SessionEvents::_onGameEntered();
  // Gold without an amount leaves the player with none, which is what sends him from the offer to
  // the gold store.
  server.Push(Server::UpdatePlayerResources{.resources = {{.type = Resources::Gold}}});
  server.Push(Server::UpdateGameDefinitions{
      .interstitialTypes = {{.type = InterstitialTypes::StorePromotion,
                             .showAnywhere = true,
                             .dialog = s_dialog_promo_contents}}});
  server.Push(Server::UpdateInterstitialState{
      .added = {{.id = "offer",
                 .type = InterstitialTypes::StorePromotion,
                 .newStoreEventStartedData =
                     Server::NewStoreEventStartedInterstitialData{.storeBundleId = kOffer}}}});
  ASSERT_TRUE(InterstitialManager::Instance->ShowInterstitial(InterstitialTypes::StorePromotion));
  ASSERT_TRUE(Shows(s_dialog_promo_contents));
  Press("offer_price/main");
  ASSERT_TRUE(Shows(s_dialog_cannot_afford));
  Press("lacking/ok");
  ASSERT_TRUE(Shows(s_dialog_gold_store));
  Press("gold_store/pay");
  ASSERT_TRUE(Shows(s_dialog_store_purchase_results_page));
  // The pop-up is still open beneath the other dialogs, so the view recorded here must belong to
  // something else. Recording "offer" already would mean that the payment had ended it.
  EXPECT_NE(server.Next<Server::RecordInterstitialView>().id, "offer");
  // From here the way leads back one dialog at a time: from the thanks to the gold store, and from
  // there to the offer he wanted.
  Press("gained/ok");
  ASSERT_TRUE(Shows(s_dialog_gold_store));
  Press("gold_store/close");
  ASSERT_TRUE(Shows(s_dialog_promo_contents));
  DialogSystem::CloseCurrentPage();
  // Only closing the pop-up itself brings its record.
  EXPECT_EQ(server.Next<Server::RecordInterstitialView>().id, "offer");
}

}  // namespace
