/*
 * Checks what a view of a store offer works out from its definition, the player's stock and the
 * running buffs: prices and ways to pay, contents, previews of cards and what blocks a buff. The
 * fixture pushes a small set of definitions, and the tests then push offers under two fixed ids
 * and show one of them in a view. Later pushes for the same id reach the view without another
 * SetItem. Some changes come from the clock alone, so those tests skip time and run frames instead
 * of pushing.
 */
#include "definitions/GameDefinitions.h"
#include "enums/FlagTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/store/StoreBundleState.h"
#include "protocol/Cards.h"
#include "protocol/Definitions.h"
#include "protocol/Resources.h"
#include "texts/StringTable.h"
#include "views/store/BuffBundleView.h"

namespace {

using enum Resources;
using testing::ElementsAre;
using testing::IsEmpty;
using Record = Server::StoreBundleDefinition;

// Ids made up for these tests. The two offers are separate entries in the store, and an offer
// names the other as its bulk form through bulkBundleId.
constexpr auto kOffer = StoreBundles(301), kBulk = StoreBundles(302);
constexpr auto kHourglass = Resources(401), kTonic = Resources(402), kBitter = Resources(403);

class StoreBundleViewTest : public StateTest {
 protected:
  StoreBundleViewTest() {
    Frames(1);
    // At most 10 can be bought at once. The hourglass lasts 3600 seconds and the tonic 60. The
    // tonic is blocked by itself and by the bitter, while the bitter has no blockers. Their names
    // borrow the texts of two buttons, so that the tests can look up the same strings and compare.
    server.Push(Server::UpdateGameDefinitions{
        .globalSettings = {{.type = GlobalSettings::MaxMultiPurchaseQuantity, .value = "10"}},
        .resources = {{.type = kHourglass, .behaviour = ResourceClasses::SpeedUp},
                      {.type = kTonic,
                       .behaviour = ResourceClasses::StatBuff,
                       .label = {{.type = LabelTypes::Name, .id = Strings::BUTTON_BUY}}},
                      {.type = kBitter,
                       .behaviour = ResourceClasses::StatBuff,
                       .label = {{.type = LabelTypes::Name, .id = Strings::BUTTON_OK}}}},
        .resourceEffects = {{.type = kHourglass, .resourceType = {Duration}, .amount = {3600}},
                            {.type = kTonic, .resourceType = {Duration}, .amount = {60}}},
        .resourceClasses = {{.type = ResourceClasses::StatBuff, .consumable = true}},
        .buffLimitations = {{.type = kTonic, .blockedBy = {kTonic, kBitter}}, {.type = kBitter}}});
  }
  void Offer(std::vector<Record> records) {
    server.Push(Server::UpdateStoreBundles{.storeBundlesUpdated = std::move(records)});
    Frames(1);
  }
  void Own(Resources type, int amount) {
    server.Push(Server::UpdatePlayerResources{
        .resources = {{.type = type, .amount = amount, .lastUpdate = In(0)}}});
  }
  // Keeps the order in which the view lists the ways to pay, because the tests compare the order
  // too.
  static std::vector<ResourceAmount> CostsOf(const StoreBundleView& view) {
    std::vector<ResourceAmount> costs;
    for (const StoreBundleOrder& way : *view.Orders) costs.push_back(way.Total());
    return costs;
  }
  /// It waits for the cards that may be in the pack.
  StoreBundleView& ShowPack() {
    Offer({{.storeBundleId = kOffer, .isDrawPack = true}});
    SceneObject& object = SceneObject::New("pack");
    // The object sleeps while its fields are set, so the view already knows that it should load
    // previews, and for which pack, when it wakes.
    object.SetActive(false);
    auto& view = object.Add<StoreBundleView>();
    view.loadCardPreviews = true;
    view.SetItem(StoreBundleState::Instance->StoreBundles[kOffer]);
    object.SetActive(true);
    EXPECT_TRUE(view.LoadingCards);
    return view;
  }
  template <class View>
  View& Show() {
    // Here the object is awake from the start, and the item comes to a running view.
    View& view = SceneObject::New("offer").Add<View>();
    view.SetItem(StoreBundleState::Instance->StoreBundles[kOffer]);
    return view;
  }
};

TEST_F(StoreBundleViewTest, PricesFollowTheDiscountsAndThePlayersStock) {
  Offer({{.storeBundleId = kOffer,
          .resource = {Stone, Gold},
          .resourceCost = {100, 50},
          .discountCost = {80},
          .content = {int(Wood)},
          .quantity = {7}}});
  StoreBundleView& view = Show<StoreBundleView>();
  // The first currency listed sets the main price, with its discount: 80 instead of 100 stone.
  EXPECT_EQ(*view.ResourceCost, ResourceAmount(Stone, 80));
  struct Case {
    int stone;
    ResourceAmount shown;
    int discount;
    std::vector<ResourceAmount> ways;  // one in each currency, then several
  };
  // With 79 stone the price of 80 is out of reach, so the gold price is shown, without a discount.
  // 250 stone pay for 3 packs, which is 240. 100,000 would pay for 1250, but the limit of 10 makes
  // it 800. A way to buy several in stone is left out when the stock doesn't reach for more than
  // one.
  for (const Case& c :
       {Case{79, {Gold, 50}, 0, {{Stone, 80}, {Gold, 50}, {Gold, 500}}},
        Case{250, {Stone, 80}, 20, {{Stone, 80}, {Gold, 50}, {Stone, 240}, {Gold, 500}}},
        Case{100'000, {Stone, 80}, 20, {{Stone, 80}, {Gold, 50}, {Stone, 800}, {Gold, 500}}}}) {
    Own(Stone, c.stone);
    EXPECT_EQ(*view.PurchaseCost, c.shown);
    EXPECT_EQ(view.PurchaseDiscountPercent, c.discount);
    EXPECT_EQ(CostsOf(view), c.ways);
  }

  // What is free can be had up to the limit, and what is limited no more often. In bulk it is an
  // offer of its own.
  Offer({{.storeBundleId = kBulk, .resource = {Gold}, .resourceCost = {9}},
         {.storeBundleId = kOffer,
          .resource = {Gold},
          .resourceCost = {0},
          .discountPercent = 5,
          .purchaseLimit = 1,
          .bulkBundleId = kBulk}});
  // The record has a discountPercent, but no discountCost that would lower its price. The two ways
  // are the free pack, once because of its purchase limit, and the bulk offer at 9 gold.
  EXPECT_FALSE(view.HasPurchaseDiscount);
  EXPECT_EQ(CostsOf(view), (std::vector<ResourceAmount>{{Gold, 0}, {Gold, 9}}));

  EXPECT_TRUE(view.IsForSale);
  // The view keeps its item after the offer is gone, and has to say that it can't be bought and
  // why.
  server.Push(Server::UpdateStoreBundles{.storeBundlesRemoved = {kOffer}});
  Frames(1);
  EXPECT_FALSE(view.IsForSale);
  EXPECT_NE(*view.UnavailableText, "");
}

TEST_F(StoreBundleViewTest, TellsWhatAnOfferGives) {
  // Contents and quantities belong together by position. 999 is no known resource, so it is left
  // out of the list and of the total: 100 + 5 + 20 = 125. Gold that appears twice stays as two
  // entries.
  Offer({{.storeBundleId = kOffer,
          .content = {int(Gold), int(Wood), int(Gold), 999},
          .quantity = {100, 5, 20, 1}}});
  StoreBundleView& view = Show<StoreBundleView>();
  EXPECT_THAT(*view.MixedContents, ElementsAre(ResourceAmount(Gold, 100), ResourceAmount(Wood, 5),
                                               ResourceAmount(Gold, 20)));
  EXPECT_EQ(view.TotalBundleQuantity, 125);

  // A reused view keeps nothing of it. A chest is not in itself.
  const auto lootOf = [](Resources type, int amount) {
    return Server::StoreBundleLoot{.loot = Server::Loot{.resourceAmount = Server::ResourceAmount{
                                                            .type = type, .amount = amount}}};
  };
  // One single content goes to ResourceContents and leaves MixedContents empty, so the mixed list
  // of the offer before must be cleared. Of the loot only the wood stays: the hourglass is the
  // chest itself, and an amount of 0 gives nothing.
  Offer({{.storeBundleId = kBulk,
          .label = {{.type = LabelTypes::Name, .id = Strings::MONSTER_PRODUCTION_SPEEDUP_TYPE}},
          .content = {int(kHourglass)},
          .quantity = {1},
          .inventoryEquivalent = kHourglass,
          .loot = {lootOf(kHourglass, 1), lootOf(Wood, 9), lootOf(Iron, 0)}}});
  Own(kHourglass, 3);
  view.SetItem(StoreBundleState::Instance->StoreBundles[kBulk]);
  EXPECT_THAT(*view.ResourceContents, ElementsAre(ResourceAmount(kHourglass, 1)));
  EXPECT_THAT(*view.MixedContents, IsEmpty());
  EXPECT_THAT(*view.Loot, ElementsAre(ResourceAmount(Wood, 9)));
  EXPECT_EQ(view.NumberEquivalentOwned, 3);
  // Owning three isn't enough to make it usable. The definitions above mark only the class
  // StatBuff as consumable, and the hourglass is a SpeedUp.
  EXPECT_FALSE(view.Usable);
  EXPECT_EQ(view.Labels[LabelTypes::Name]->substr(0, 2), "1h");  // for how long
}

TEST_F(StoreBundleViewTest, PreviewsShowOnceHoweverOftenTheyCome) {
  // The world takes the request and says nothing, so that the test can send the answers itself.
  world.game.On<Server::RequestCardBundlePreview>([](auto&, const auto&) {});
  StoreBundleView& view = ShowPack();
  EXPECT_EQ(server.Next<Server::RequestCardBundlePreview>().storeBundleId, kOffer);
  // A card that the world's own definitions contain, so that the preview has something to refer
  // to.
  const Server::MonsterDefinition kind =
      world.Read<Server::UpdateGameDefinitions>("definitions").monsters.front();
  // The same answer comes twice and must replace the preview, not add a second one.
  for (int i = 0; i < 2; ++i) {
    server.Push(
        Server::CardBundlePreview{.cards = {{.cardId = kind.uniqueId}}, .storeBundleId = kOffer});
    view.Refresh();
    EXPECT_FALSE(view.LoadingCards);
    EXPECT_EQ(view.CardPreviews->size(), 1u);
  }
}

TEST_F(StoreBundleViewTest, NobodyWaitsForPreviewsThatAreRefused) {
  // A refusal brings no preview, so it has to end the loading by itself.
  world.game.Refuse<Server::RequestCardBundlePreview>();
  StoreBundleView& view = ShowPack();
  EXPECT_TRUE(Until([&] { return !view.LoadingCards; }));
}

TEST_F(StoreBundleViewTest, ABuffTellsWhatBlocksIt) {
  Offer({{.storeBundleId = kBulk, .content = {int(kTonic)}, .quantity = {10}},
         {.storeBundleId = kOffer,
          .content = {int(kTonic)},
          .quantity = {1},
          .inventoryEquivalent = kTonic,
          .bulkBundleId = kBulk}});
  auto& view = Show<BuffBundleView>();
  EXPECT_TRUE(view.IsBuff());
  // For one tonic, whatever the bulk offer holds.
  EXPECT_EQ(view.SingleDuration->TotalSeconds(), 60);
  struct Case {
    std::vector<Resources> running;
    bool isActive, isBlocked, bySelfOnly;
    std::string names;
  };
  const std::string buy = StringTable::GetString(Strings::BUTTON_BUY),
                    ok = StringTable::GetString(Strings::BUTTON_OK);
  // When the tonic blocks only itself the list of names stays empty, since IsBlockedBySelfOnly
  // already tells it. As soon as the bitter runs too, both are named, with an empty line between
  // them.
  for (const Case& c :
       {Case{{kTonic}, true, true, true, ""}, Case{{kBitter}, false, true, false, ok},
        Case{{kTonic, kBitter}, true, true, false, buy + "\n\n" + ok},
        Case{{}, false, false, false, ""}}) {
    // The buffs are replaced each time, so no case inherits those of the one before.
    PushMe([&](Server::Player& me) {
      me.activeBuffs.clear();
      for (Resources type : c.running) me.activeBuffs.push_back({.type = type, .endTime = In(30)});
    });
    EXPECT_EQ(view.IsActive, c.isActive);
    EXPECT_EQ(view.IsBlocked, c.isBlocked);
    EXPECT_EQ(view.IsBlockedBySelfOnly, c.bySelfOnly);
    EXPECT_EQ(*view.BlockingBuffsString, c.names);
  }

  PushMe([](Server::Player& me) { me.activeBuffs = {{.type = kTonic, .endTime = In(30)}}; });
  EXPECT_TRUE(view.IsActive && view.IsBlocked);
  // The buff ended a second ago and no push says so. The frames add another 1.2 seconds, in which
  // the view has to look at the clock by itself.
  Skip(31);
  Frames(12, 0.1);  // nobody tells that it has run out
  EXPECT_FALSE(view.IsActive || view.IsBlocked);
}

TEST_F(StoreBundleViewTest, APacksLeastPriceIsThatOfItsQuantities) {
  // The tier asks 90 gold while the pack itself says 100, and the tier's price is the one that
  // counts. Silver costs just 1, but as long as the premium time runs the gold price is shown;
  // amounts in different currencies aren't compared.
  const Server::StoreBundlePremiumTier gold{
      .tierId = 1, .drawQuantity = 1, .resource = Gold, .resourceCost = 90};
  Offer({{.storeBundleId = kOffer,
          .resource = {Gold},
          .resourceCost = {100},
          .isDrawPack = true,
          .isPremiumDrawPack = true,
          .tiers = {gold, {.tierId = 2, .drawQuantity = 1, .resource = Silver, .resourceCost = 1}},
          .premiumEndTime = In(60)}});
  const StoreBundleView& view = Show<StoreBundleView>();
  EXPECT_EQ(*view.LeastCost, ResourceAmount(Gold, 90));
  // It keeps the tierId 1, so the push replaces the gold tier instead of adding one. The new price
  // shows without a frame in between.
  Server::StoreBundlePremiumTier cheaper = gold;
  cheaper.resourceCost = 70;
  server.Push(Server::UpdateStoreBundlePremiumTier{.storeBundleId = kOffer, .tier = cheaper});
  EXPECT_EQ(*view.LeastCost, ResourceAmount(Gold, 70));
  // The premium time of 60 seconds is over, so the gold tier drops out and the silver one is left.
  Skip(61);
  Frames(3, 1);
  EXPECT_EQ(*view.LeastCost, ResourceAmount(Silver, 1)) << "it doesn't sell for gold any more";
}

}  // namespace
