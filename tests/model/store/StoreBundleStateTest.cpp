/*
 * Tests what the store offers, how a purchase runs and what things cost in gold. StoreBundleState
 * holds the bundles by id and lists the promoted and the discounted ones among those that can be
 * bought; StorePurchase runs one purchase at a time, and PremiumPrice works prices out from the
 * bundles. Updates of the store are put off to the end of the frame, and further while a purchase
 * is under way, so a test has to run frames before it looks. The lists also depend on the clock,
 * the player's alliance and his tickets, which the tests change one by one.
 */
#include "model/store/StoreBundleState.h"

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/StableSort.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/DiscountTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/LootCategories.h"
#include "enums/Monsters.h"
#include "enums/ResourceClasses.h"
#include "enums/ResourceRestrictionTypes.h"
#include "enums/Resources.h"
#include "enums/StoreBundleItemTypes.h"
#include "enums/StoreBundles.h"
#include "model/MapPageTest.h"
#include "model/StateTest.h"
#include "model/player/PremiumPrice.h"
#include "model/store/StorePurchase.h"
#include "protocol/Definitions.h"
#include "protocol/Resources.h"
#include "support/ComeBackLate.h"

namespace {

using enum Resources;
using testing::ElementsAre;
using testing::IsEmpty;
using Record = Server::StoreBundleDefinition;
using Tier = Server::StoreBundlePremiumTier;

constexpr auto kOffer = StoreBundles(301), kOther = StoreBundles(302), kThird = StoreBundles(303);
constexpr auto kCrate = Resources(401), kLargeCrate = Resources(402), kHugeCrate = Resources(403),
               kHourglass = Resources(404);

class StoreBundleStateTest : public StateTest {
 protected:
  StoreBundleStateTest() {
    Frames(1);
    SessionEvents::_onShutdown();  // without what the world sells
    // Without an alliance, offers that are meant for its members or lords stay closed until a test
    // gives him one.
    PushMe([](Server::Player& me) { me.allianceId.clear(); });
  }
  static StoreBundleState& Store() { return *StoreBundleState::Instance; }
  // Empty for an id that the store doesn't hold, which is how the tests see that an offer is gone.
  static Ref<StoreBundleDefinition> Bundle(StoreBundles id = kOffer) {
    return Store().StoreBundles[id];
  }
  /// The store changes when the frame is over.
  void Update(std::vector<Record> updated, std::vector<StoreBundles> removed = {}) {
    server.Push(Server::UpdateStoreBundles{.storeBundlesUpdated = std::move(updated),
                                           .storeBundlesRemoved = std::move(removed)});
    Frames(1);
  }
  // Gives the amount as of now, so that nothing is added for time that has passed.
  void Set(Resources type, int amount) {
    server.Push(Server::UpdatePlayerResources{
        .resources = {{.type = type, .amount = amount, .lastUpdate = In(0)}}});
  }
};

TEST_F(StoreBundleStateTest, OffersStayTheSameWhileTheServerChangesThem) {
  // Costs and contents come as lists that belong together by position: Gold 100 and Wood 900. The
  // discount has one entry only, so it applies to Gold and leaves Wood without one.
  Update({{.storeBundleId = kOffer,
           .resource = {Gold, Wood},
           .resourceCost = {100, 900},
           .discountCost = {60},
           .content = {int(Wood), int(Stone), 999},
           .quantity = {1, 2},
           .inventoryEquivalent = kCrate,
           .discountPercent = 25,
           .resourceRestrictionTypes = {ResourceRestrictionTypes::AllianceLord}}});
  const Ref<StoreBundleDefinition> offer = Bundle();
  EXPECT_THAT(offer->ResourceCost,
              ElementsAre(ResourceAmount(Gold, 100), ResourceAmount(Wood, 900)));
  EXPECT_THAT(offer->DiscountCost, ElementsAre(ResourceAmount(Gold, 60)));
  EXPECT_EQ(offer->GetCost(Wood), 900);
  EXPECT_EQ(offer->GetCost(Stone), 0);
  // A discount of 25 percent leaves three quarters of the price.
  EXPECT_EQ(offer->CostModifier(), 0.75f);
  ASSERT_EQ(offer->Content.size(), 3u);
  // Two quantities for three contents: then none of them is used, since it can't be told which
  // belongs to which.
  EXPECT_EQ(offer->Content[1].Quantity, 0);  // the quantities don't fit the contents
  EXPECT_EQ(offer->Content[2].ItemType, StoreBundleItemTypes::DrawPack);

  // Marks the offer as busy, to see that the next update frees it again.
  offer->NetworkUpdateRequested();
  Update({{.storeBundleId = kOffer, .content = {int(Wood)}, .quantity = {7}}});
  // The same object takes the new values, so a page that holds the offer shows them without
  // looking it up.
  EXPECT_EQ(Bundle(), offer);
  EXPECT_FALSE(offer->NetworkBusy);
  EXPECT_TRUE(offer->IsResourceBundle(Wood));
  EXPECT_TRUE(offer->IsResourceClassBundle(ResourceClasses::Renewable));
  // The costs are left out of the second record and are gone, in contrast to the two values below,
  // which stay.
  EXPECT_THAT(offer->ResourceCost, IsEmpty());
  EXPECT_EQ(offer->inventoryEquivalent, kCrate);  // a short update leaves these two out
  EXPECT_EQ(offer->resourceRestrictionTypes.size(), 1u);
}

TEST_F(StoreBundleStateTest, ListsOnlyOffersThatCanBeBought) {
  // Fit for both lists, by promotion and by discount. Each record below adds one reason against
  // it, so a failure points to that reason.
  const Record usual{.storeBundleId = kOffer, .isPromoted = true, .discountPercent = 10};
  auto with = [&](auto change) {
    Record record = usual;
    change(record);
    return record;
  };
  const Record outsideLists[] = {
      with([](Record& r) { r.hidden = true; }),
      with([](Record& r) { r.unavailableForPurchase = true; }),
      with([&](Record& r) { r.endTime = In(0); }),
      with([](Record& r) { r.storeBundleSubType = StoreBundleItemTypes::Redirect; }),
      with([](Record& r) { r.isPremiumDrawPack = r.isPremiumDrawPackCooldown = true; })};
  for (const Record& record : outsideLists) {
    // Puts the offer back in order before each round. Otherwise the first bad record would keep it
    // out of the lists and the later ones would prove nothing.
    Update({usual});
    EXPECT_TRUE(Store().PromotedBundles.ContainsKey(kOffer));
    EXPECT_TRUE(Store().DiscountedBundles.ContainsKey(kOffer));
    Update({record});
    EXPECT_FALSE(Store().PromotedBundles.ContainsKey(kOffer));
    EXPECT_FALSE(Store().DiscountedBundles.ContainsKey(kOffer));
    // It is off the lists, but still in the store, where it can be found by its id.
    EXPECT_TRUE(Bundle());
  }
  Update({usual, with([](Record& r) { r.storeBundleId = kOther; })});
  // One offer loses its promotion and the other is removed in the same message, so both lists have
  // to let go: nothing is promoted any more, and one discount is left.
  Update({with([](Record& r) { r.isPromoted = false; })}, {kOther});
  EXPECT_THAT(Store().PromotedBundles, IsEmpty());
  EXPECT_EQ(Store().DiscountedBundles.size(), 1u);
  // The removed offer is an empty Ref by now, and the check has to take that for something that
  // can't be bought.
  EXPECT_FALSE(StoreBundleState::PurchasableStoreBundleValid(Bundle(kOther)));
}

/// Also where the server has changed another one since.
TEST_F(StoreBundleStateTest, TellsWhenAnOfferHasEnded) {
  // Two ends, 30 and 60 seconds away. After the first the store has to look out for the second by
  // itself.
  Update({{.storeBundleId = kOffer, .endTime = In(30), .isPromoted = true},
          {.storeBundleId = kOther, .endTime = In(60), .isPromoted = true}});
  Skip(31);
  // A change to a third offer comes just when the first has run out. It must not make the store
  // overlook that end.
  Update({{.storeBundleId = kThird}});
  EXPECT_TRUE(Until([] { return !Store().PromotedBundles.ContainsKey(kOffer); }));
  int changes = 0;
  StoreBundleState::_onUpdateStoreBundles += {kNoOwner, [&] { ++changes; }};
  // 62 seconds in all, past the end of the second offer. No message from the server helps this
  // time.
  Skip(31);
  EXPECT_TRUE(Until([] { return !Store().PromotedBundles.ContainsKey(kOther); }));
  Frames(5, 1);
  // The end is told once. If the store went on finding the same offer over, the further frames
  // would add a change each.
  EXPECT_EQ(changes, 1);
}

TEST_F(StoreBundleStateTest, RestrictionsAskForThePlayersPlace) {
  using enum ResourceRestrictionTypes;
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GlobalSettings::CastleLevelForAdvanceThreshold, .value = "5"}}});
  struct Case {
    int castleLevel;
    const char* alliance;
    AllianceMemberLevels rank;
    std::vector<ResourceRestrictionTypes> satisfied;
  };
  // The threshold itself already counts as advanced: 5 is, 4 isn't. A beginner needs an alliance,
  // and a leader's rank without one doesn't make a lord, as the first case shows.
  for (const Case& c :
       {Case{5, "", AllianceMemberLevels::Leader, {AdvancedPlayer}},
        Case{4, "", AllianceMemberLevels::Member, {}},
        Case{4, "a1", AllianceMemberLevels::Member, {BeginnerPlayerInAlliance}},
        Case{5, "a1", AllianceMemberLevels::Leader, {AdvancedPlayer, AllianceLord}}}) {
    PushMe([&](Server::Player& me) {
      me.heroInfo->castleLevel = c.castleLevel;
      me.allianceId = c.alliance;
      me.allianceMemberLevel = c.rank;
    });
    std::vector<ResourceRestrictionTypes> satisfied;
    // Asked in the order in which the cases list them, since the two vectors are compared in
    // order. Disabled is in no case, so nobody satisfies it.
    for (auto one : {AdvancedPlayer, BeginnerPlayerInAlliance, AllianceLord, Disabled}) {
      if (StoreBundleState::RestrictionSatisfied(one)) satisfied.push_back(one);
    }
    EXPECT_EQ(satisfied, c.satisfied) << c.castleLevel << c.alliance;
  }
}

TEST_F(StoreBundleStateTest, OffersForCertainPlayersAreListedForThem) {
  // What makes a ticket is its category in the definitions, so the resource must be defined before
  // the pack can be judged.
  server.Push(Server::UpdateGameDefinitions{
      .resources = {{.type = RareTickets, .category = LootCategories::PremiumDrawTickets}}});
  // The first offer waits for a rank and the second, already in its cooldown, for a ticket.
  // Neither can be listed at the start.
  Update({{.storeBundleId = kOffer,
           .isPromoted = true,
           .resourceRestrictionTypes = {ResourceRestrictionTypes::AllianceLord}},
          {.storeBundleId = kOther,
           .discountPercent = 10,
           .isDrawPack = true,
           .isPremiumDrawPack = true,
           .tiers = {{.tierId = 1, .resource = RareTickets}},
           .isPremiumDrawPackCooldown = true}});
  int changes = 0;
  StoreBundleState::_onUpdateStoreBundles += {kNoOwner, [&] { ++changes; }};
  // The lists follow a change of the player at the end of the frame, so one has to pass before
  // they are counted.
  auto lists = [&] {
    Frames(1);
    return std::pair(int(Store().PromotedBundles.size()), int(Store().DiscountedBundles.size()));
  };
  EXPECT_EQ(lists(), std::pair(0, 0));
  // Listed for the lord, and taken off again when he is none. The server sends no word about the
  // store in either case.
  for (bool isLord : {true, false}) {
    PushMe([&](Server::Player& me) {
      me.allianceId = isLord ? "a1" : "";
      me.allianceMemberLevel = AllianceMemberLevels::Leader;
    });
    EXPECT_EQ(lists(), std::pair(int(isLord), 0));
  }
  Set(RareTickets, 1);
  EXPECT_EQ(lists(), std::pair(0, 1));
  // One for the lord's offer coming, one for its going and one for the pack that the ticket opens.
  // The first look, where nothing had changed, adds none.
  EXPECT_EQ(changes, 3);
}

TEST_F(StoreBundleStateTest, PremiumPacksSellForTicketsWhenTheirTimeIsOver) {
  server.Push(Server::UpdateGameDefinitions{
      .resources = {{.type = RareTickets, .category = LootCategories::PremiumDrawTickets}}});
  Set(RareTickets, 1);
  // On sale for both tiers during the next 10 seconds; after that only the tier for tickets
  // counts.
  Update({{.storeBundleId = kOffer,
           .isDrawPack = true,
           .isPremiumDrawPack = true,
           .tiers = {{.tierId = 1, .resource = Gold}, {.tierId = 2, .resource = RareTickets}},
           .premiumEndTime = In(10)}});
  auto canBuy = [] { return StoreBundleState::PurchasableStoreBundleValid(Bundle()); };
  EXPECT_TRUE(canBuy());
  Skip(11);
  EXPECT_TRUE(Bundle()->IsPremiumDrawPackCooldown());
  // The cooldown began by the clock alone. The pack still sells because there is one ticket left,
  // and without it the Gold tier doesn't help.
  EXPECT_TRUE(canBuy());
  Set(RareTickets, 0);
  EXPECT_FALSE(canBuy());
}

TEST_F(StoreBundleStateTest, ADrawPackHasTheTiersThatTheServerToldOfLast) {
  auto pack = [](std::vector<Tier> tiers) {
    return Record{.storeBundleId = kOffer, .isDrawPack = true, .tiers = std::move(tiers)};
  };
  Update({pack({{.tierId = 1, .resourceCost = 10}, {.tierId = 2, .resourceCost = 20}})});
  // The tier with id 2, in second place for now.
  const Ref<StoreBundlePremiumTier> second = Bundle()->Tiers.at(1);
  // The last record decides: tier 1 is dropped, 2 gets a new price and 3 is added. Tier 2 moves to
  // the front but stays the same object, so the Ref taken above sees the new price.
  Update({pack({{.tierId = 2, .resourceCost = 25}, {.tierId = 3, .resourceCost = 30}})});
  ASSERT_EQ(Bundle()->Tiers.size(), 2u);
  EXPECT_EQ(Bundle()->Tiers[0], second);
  EXPECT_EQ(second->GetCost(), 25);
  // Changes one tier without touching the rest of the pack. With its discount active the tier
  // costs 5 instead of 25.
  server.Push(
      Server::UpdateStoreBundlePremiumTier{.storeBundleId = kOffer,
                                           .tier = Tier{.tierId = 2,
                                                        .resource = Wood,
                                                        .resourceCost = 25,
                                                        .discountActive = true,
                                                        .discountCost = 5,
                                                        .discountType = DiscountTypes::Limit}});
  EXPECT_EQ(second->GetCost(), 5);
  // The limit is the reduced price: 4 is too little, and exactly 5 is enough.
  Set(Wood, 4);
  EXPECT_FALSE(second->CanAfford());
  Set(Wood, 5);
  EXPECT_TRUE(second->CanAfford());
}

TEST_F(StoreBundleStateTest, SortsOffersAndTiers) {
  std::vector<Ref<StoreBundlePremiumTier>> tiers;
  // The tier for tickets goes first although it draws only once. Among those for Gold the one with
  // more draws comes first.
  for (auto [draws, currency] : {std::pair(10, Gold), {1, Gold}, {1, RareTickets}}) {
    tiers.push_back(
        New<StoreBundlePremiumTier>(Tier{.drawQuantity = draws, .resource = currency}, Record()));
  }
  StableSort(tiers, [](const auto& a, const auto& b) { return a->Compare(*a, *b); });
  EXPECT_EQ(tiers[0]->resource, RareTickets);
  EXPECT_EQ(tiers[1]->drawQuantity, 10);

  // By priority, else by the items; an offer without either goes before all others, and they
  // before it: any order will do, as long as none is lost.
  std::vector<Ref<StoreBundleDefinition>> offers;
  // Every third offer has no item and every second no priority, so those at 0, 6, 12 and so on
  // have neither. A comparison that puts them both before and after others breaks the order that
  // std::sort demands, which is undefined behaviour there; StableSort has to get through it.
  for (int i = 0; i < 40; ++i) {
    offers.push_back(New<StoreBundleDefinition>(
        Record{.inventoryEquivalent = i % 3 ? Wood : Resources(), .priority = i % 2 ? 40 - i : 0}));
  }
  StableSort(offers, [](const auto& a, const auto& b) { return a->Compare(*a, *b); });
  // Compared by address, so an offer that was lost or doubled in sorting would leave fewer than
  // 40.
  EXPECT_EQ(
      std::set(offers.begin(), offers.end(), [](auto& a, auto& b) { return a.get() < b.get(); })
          .size(),
      40u);

  // With a product id, the Gold that the bundle holds is what counts, 100, and not the 9 of its
  // listed cost.
  EXPECT_EQ(StoreBundleDefinition({.resource = {Gold},
                                   .resourceCost = {9},
                                   .productId = "gold",
                                   .content = {int(Gold)},
                                   .quantity = {100}})
                .SortingCost(),
            100);
  // Without a product the cost in Gold is taken, wherever it stands in the list: 3, not the 9 of
  // Wood before it.
  EXPECT_EQ(StoreBundleDefinition({.resource = {Wood, Gold}, .resourceCost = {9, 3}}).SortingCost(),
            3);
}

TEST_F(StoreBundleStateTest, TheStoreStandsStillWhileAPurchaseWaits) {
  Update({{.storeBundleId = kOffer, .priority = 1}});
  // Keeps the request open, so that the purchase lasts as long as the test needs.
  world.game.Hold<Server::RequestStoreBundlePurchase>();
  std::vector<bool> ended;
  StorePurchase::_onEndTransaction += {kNoOwner, [&](bool success) { ended.push_back(success); }};
  const StorePurchase::Request request{.storeBundleId = kOffer, .quantity = 1};
  EXPECT_TRUE(StorePurchase::Instance->Buy(request));
  // A second purchase is turned down while the first one runs, and leaves that one as it is.
  EXPECT_FALSE(StorePurchase::Instance->Buy(request));
  // Both updates arrive during the purchase and are kept back, so the offer doesn't change under
  // the player who is buying it.
  Update({{.storeBundleId = kOffer, .priority = 2}});
  Update({{.storeBundleId = kOffer, .priority = 3}});
  EXPECT_EQ(Bundle()->priority, 1);
  server.Push(Server::StoreBundlePurchaseResult{.storeBundleId = kOffer, .success = true});
  // The result ends the purchase though the request is still held: the two reach the client on
  // separate ways.
  EXPECT_THAT(ended, ElementsAre(true));
  Frames(2);
  // The updates were kept in order, so the later one has the last word.
  EXPECT_EQ(Bundle()->priority, 3);

  // A result that never comes holds up nothing for ever, and a lost request ends the purchase.
  EXPECT_TRUE(StorePurchase::Instance->Buy(request));
  Update({{.storeBundleId = kOffer, .priority = 4}});
  EXPECT_EQ(Bundle()->priority, 3);
  // After this time the store takes its updates again, although the purchase hasn't ended. Its end
  // comes only with the cut below.
  Skip(21);
  Frames(1);
  EXPECT_EQ(Bundle()->priority, 4);
  // Nothing can answer the open request any more, so the purchase has to end as failed.
  world.game.Cut();
  EXPECT_TRUE(Until([&] { return ended.size() == 2; }));
  EXPECT_FALSE(ended[1]);
}

TEST_F(StoreBundleStateTest, AResultThatWasLostEndsThePurchase) {
  std::vector<bool> ended;
  StorePurchase::_onEndTransaction += {kNoOwner, [&](bool success) { ended.push_back(success); }};
  // Accepts the request and sends no result, so the client knows that it arrived but not what came
  // of it.
  world.game.On<Server::RequestStoreBundlePurchase>([](auto&, const auto&) {});
  const StorePurchase::Request request{.storeBundleId = kOffer, .quantity = 1};
  EXPECT_TRUE(StorePurchase::Instance->Buy(request));
  // One second in small steps. The request being accepted must not count as the end of the
  // purchase.
  Frames(20, 0.05);
  EXPECT_TRUE(StorePurchase::Instance->InProgress());  // the server has it, and will answer
  world.game.Cut();
  EXPECT_TRUE(Until([&] { return !ended.empty(); }));
  // Just one entry: the purchase that was lost is reported once.
  EXPECT_THAT(ended, ElementsAre(false));
  // The next one waits for the login, and for its own result.
  EXPECT_TRUE(StorePurchase::Instance->Buy(request));
  EXPECT_TRUE(Until([] { return GameServer4X::Connection()->LoginComplete; }));
  Frames(20, 0.05);
  EXPECT_TRUE(StorePurchase::Instance->InProgress());
}

TEST_F(StoreBundleStateTest, WhatCameOfAPurchaseIsAskedOnceTheNextSessionHasTold) {
  ComeBackLate();
  std::vector<bool> isKnown;
  world.game.Hold<Server::RequestStoreBundlePurchase>();
  // Notes whether the player is known at the moment of the answer. After a lost line that has to
  // wait until the next session has told of him, since only then can it be seen what the purchase
  // brought.
  StorePurchase::Instance->Buy(
      {.storeBundleId = kOffer, .quantity = 1},
      {kNoOwner, [&](const auto&) { isKnown.push_back(bool(PlayerState::me)); }});
  LoseLine();
  EXPECT_TRUE(Until([&] { return !isKnown.empty(); }));
  // One entry means that the callback came once, and not a second time with the login.
  EXPECT_THAT(isKnown, ElementsAre(true));
}

TEST_F(StoreBundleStateTest, ALateAnswerIsNotTheNextPurchases) {
  // Refuses the first request and accepts the later ones; the count lives in the lambda itself,
  // which is why it is mutable.
  world.game.On<Server::RequestStoreBundlePurchase>([requests = 0](auto&, const auto&) mutable {
    if (++requests == 1) throw PacketServer::Refusal(1);
  });
  world.game.Hold<Server::RequestStoreBundlePurchase>();
  const Server::StoreBundlePurchaseResult first{.storeBundleId = kOffer, .success = true};
  // In the first round the result ends the purchase, which makes room for the second. In that
  // round the same result comes again, for the wrong bundle, and must not end the purchase of the
  // other one.
  for (auto bundle : {kOffer, kOther}) {
    EXPECT_TRUE(StorePurchase::Instance->Buy({.storeBundleId = bundle, .quantity = 1}));
    server.Push(first);
  }
  Frames(3);
  // Now the refusal of the first request arrives, long after its purchase has ended. It must not
  // be taken for the failure of the one that is running.
  world.game.Release();
  for (int i = 0; i < 2; ++i) server.Next<Server::RequestStoreBundlePurchase>();
  server.Push(first);  // and all that came before it
  EXPECT_TRUE(StorePurchase::Instance->InProgress());
}

TEST_F(StoreBundleStateTest, ForgetsUpdatesOfAnotherSession) {
  // Pushed without a frame, so the update is still waiting when the session ends. It belongs to
  // that session and must go with it.
  server.Push(Server::UpdateStoreBundles{.storeBundlesUpdated = {{.storeBundleId = kOffer}}});
  SessionEvents::_onShutdown();
  Frames(2);
  EXPECT_FALSE(Bundle());
}

TEST_F(StoreBundleStateTest, FindsAnotherBundleForTicketsWhenTheFirstIsGone) {
  Update({{.storeBundleId = kOffer, .resource = {RareTickets}, .resourceCost = {1}},
          {.storeBundleId = kOther, .resource = {RareTickets}, .resourceCost = {2}},
          {.storeBundleId = kThird, .inventoryEquivalent = kCrate}});
  EXPECT_EQ(Store().PurchasableBundleByResource(RareTickets), Bundle(kOffer));
  Update({}, {kOffer});
  EXPECT_EQ(Store().PurchasableBundleByResource(RareTickets), Bundle(kOther));
  // The first bundle is back in the store but long over, so the search has to pass over it instead
  // of stopping at the first that costs tickets.
  Update({{.storeBundleId = kOffer, .resource = {RareTickets}, .resourceCost = {1}, .endTime = 1},
          {.storeBundleId = kOther, .resource = {RareTickets}, .resourceCost = {2}}});
  EXPECT_EQ(Store().PurchasableBundleByResource(RareTickets), Bundle(kOther)) << "which isn't over";
  // Empty when nothing on sale costs this resource, as with the equivalent that isn't sold below.
  EXPECT_FALSE(Store().PurchasableBundleByResource(Wood));
  EXPECT_EQ(Store().GetEquivalentBundle(kCrate), Bundle(kThird));
  EXPECT_FALSE(Store().GetEquivalentBundle(kHugeCrate));
}

TEST_F(StoreBundleStateTest, PricesWhatIsSoldInBundles) {
  // An effect tells how much of a resource an item gives: 100, 500 or 1000 Wood. Together with the
  // price of its bundle that makes the price of Wood. The item for Stone gives 0, so no number of
  // them would ever be enough.
  server.Push(Server::UpdateGameDefinitions{
      .resources = {{.type = Wood, .convertWithBundles = true},
                    {.type = Stone, .convertWithBundles = true},
                    {.type = Duration, .convertWithBundles = true},
                    {.type = kHourglass,
                     .behaviour = ResourceClasses::SpeedUp,
                     .premiumCostMultiplier = 2.5,
                     .premiumCostExponent = 1}},
      .resourceEffects = {{.type = kCrate, .resourceType = {Wood}, .amount = {100}},
                          {.type = kLargeCrate, .resourceType = {Wood}, .amount = {500}},
                          {.type = kHugeCrate, .resourceType = {Wood}, .amount = {1000}},
                          {.type = kHourglass, .resourceType = {Duration}, .amount = {60}},
                          {.type = Iron, .resourceType = {Stone}, .amount = {0}}}});
  auto crate = [](StoreBundles id, Resources item, int price) {
    return Record{.storeBundleId = id,
                  .resource = {Gold},
                  .resourceCost = {price},
                  .inventoryEquivalent = item};
  };
  // Sent neither by size nor by price, so the prices below can't depend on the order of the
  // bundles.
  Update({crate(kThird, kHugeCrate, 70), crate(kOffer, kCrate, 10), crate(kOther, kLargeCrate, 40),
          crate(StoreBundles(304), Iron, 1)});
  struct Case {
    Resources type;
    float amount;
    int price;
  };
  // The largest crate is taken as often as it fits, and the smallest one that covers the rest is
  // added. 1200 Wood are one for 70 and, for the last 200, one of 500 for 40, which makes 110;
  // 3001 are three for 210 and one for 10. Three hourglasses at 2.5 are 7.5, so 8. Nothing or less
  // costs nothing, and the large amount has to be worked out without a step for each crate's worth
  // of Wood.
  for (const Case& c :
       {Case{Wood, 1200, 110}, Case{Wood, 500, 40}, Case{Wood, 1, 10}, Case{Wood, 3000, 210},
        Case{Wood, 3001, 220}, Case{Wood, 0, 0}, Case{Wood, -5, 0}, Case{Duration, 30, 2},
        Case{kHourglass, 3, 8}, Case{Wood, 1e9f, 70'000'000}}) {
    EXPECT_EQ(PremiumPrice::Of(c.type, c.amount), c.price) << c.amount;
  }
  // What the only bundle for it does not give has no price, rather than none.
  EXPECT_THROW(PremiumPrice::Of(Stone, 1), std::invalid_argument);
}

TEST_F(MapPageTest, TheGoldStoreOpensForGold) {
  // The page has to exist before it can be shown.
  WritePage("s_dialog_gold_store", "Dialog");
  StoreBundleState::ShowGoldStore();
  const auto* parameters = Shown<StorePageParameters>(GuiPageIdentifier::s_dialog_gold_store);
  ASSERT_TRUE(parameters);
  EXPECT_EQ(parameters->DefaultFilter, StoreBundleItemTypes::Gold);
}

/// What the local world sells, as its players find it.
TEST_F(StateTest, TheWorldsStoreSellsForGoldAndForNothingElse) {
  // Runs on StateTest itself, as the fixture above would have emptied the store. The frames let
  // the world's offers arrive.
  Frames(2);
  const Ref<StoreBundleDefinition> offer =
      StoreBundleState::Instance->StoreBundles[StoreBundles::HeroRenamePack];
  ASSERT_TRUE(offer);
  // Waits for the result before it returns, because the callback writes to a local variable. The
  // amount to spend is the price of one piece, though two are bought.
  auto buy = [&](Resources currency) {
    std::optional<bool> success;
    StorePurchase::Instance->Buy(
        {.storeBundleId = StoreBundles::HeroRenamePack,
         .quantity = 2,
         .spendResources = {{.type = currency, .amount = offer->GetCost(currency)}}},
        {kNoOwner, [&](const StorePurchase::Result& result) { success = result.success; }});
    EXPECT_TRUE(Until([&] { return success.has_value(); }));
    return success;
  };
  const int gold = Me().GetResourceCurrentAmount(Gold);
  // Refused, and nothing may be taken for it: the Gold below is counted from before both
  // purchases.
  EXPECT_EQ(buy(Wood), false);
  EXPECT_EQ(buy(Gold), true);
  // Both pieces came from one purchase, and the Gold below went down by twice the price.
  EXPECT_EQ(Me().GetResourceCurrentAmount(HeroRenameToken), 2);
  const int left = gold - 2 * offer->GetCost(Gold);
  EXPECT_EQ(Me().GetResourceCurrentAmount(Gold), left);

  const auto stone = Resources(CRCUtils::GenerateInt("StoneCrate"));
  GameServer4X::Send(Server::RequestResourcePurchase{.resourceType = stone, .quantity = 3});
  EXPECT_TRUE(Until([&] { return Me().GetResourceCurrentAmount(stone) == 3; }));
  // The world takes just what PremiumPrice works out on the client, so the price that is shown is
  // the one that is paid.
  EXPECT_EQ(Me().GetResourceCurrentAmount(Gold), left - PremiumPrice::Of(stone, 3));
}

TEST_F(StoreBundleStateTest, NewDefinitionsTakeTheOffersOfTheOldOnesAway) {
  // Sends definitions under a version and returns the ids of all offers that the store holds a
  // frame later.
  const auto define = [this](std::string version, std::vector<Record> offers) {
    server.Push(Server::UpdateGameDefinitions{.hash = std::move(version),
                                              .storeBundles = std::move(offers)});
    Frames(1);
    std::vector<StoreBundles> left;
    for (const auto& [id, offer] : Store().StoreBundles) left.push_back(id);
    return left;
  };
  const Record old{.storeBundleId = kOffer, .isPromoted = true};
  EXPECT_THAT(define("first", {old, {.storeBundleId = kOther}}), ElementsAre(kOffer, kOther));
  // Now both offers have come by an update of the store as well, the second one already known from
  // the definitions. That protects them when the definitions change.
  Update({{.storeBundleId = kOther}, {.storeBundleId = kThird}});  // for this player
  EXPECT_EQ(define("", {}).size(), 3u) << "a part of them takes nothing away";
  EXPECT_EQ(Store().PromotedBundles.size(), 1u);
  // The new version no longer has the first offer, which came from definitions alone, so it goes.
  // The second isn't in it either but stays, as the update has named it.
  EXPECT_THAT(define("second", {{.storeBundleId = kThird}}), ElementsAre(kOther, kThird));
  // The offer was promoted, so it has to leave that list along with the store.
  EXPECT_THAT(Store().PromotedBundles, IsEmpty());
  EXPECT_THAT(define("third", {}), ElementsAre(kOther, kThird));
  // The removal also ends the protection. When the third offer comes back with the next
  // definitions it depends on them like any other, and goes when the fifth version leaves it out.
  Update({}, {kOther, kThird});
  EXPECT_THAT(define("fourth", {old, {.storeBundleId = kThird}}), testing::SizeIs(2));
  EXPECT_THAT(define("fifth", {old}), ElementsAre(kOffer)) << "what it has taken back is as any";
}

// The server has changed the offers since it sent the definitions.
TEST_F(StoreBundleStateTest, ARemovedOfferStaysAwayWhenTheOverridesAreReset) {
  // Hides the constant of the same name above. Being static, it can be used in the lambda without
  // a capture.
  static constexpr auto kOffer = StoreBundles(4711);
  const auto isOffered = [this] {
    Frames(3);
    return bool(StoreBundleState::Instance->StoreBundles[kOffer]);
  };
  server.Push(
      Server::UpdateGameDefinitions{.hash = "h1", .storeBundles = {{.storeBundleId = kOffer}}});
  EXPECT_TRUE(isOffered());
  // Only the update of the store takes the offer away; the definitions that were sent before still
  // contain it.
  server.Push(Server::UpdateStoreBundles{.storeBundlesRemoved = {kOffer}});
  EXPECT_FALSE(isOffered());
  // Goes back to those definitions. The offer in them must not return, as the removal came later
  // and still holds.
  server.Push(Server::GameDefinitionsOverrides{.resetDefinitions = true});
  EXPECT_FALSE(isOffered());
}

}  // namespace
