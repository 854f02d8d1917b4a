/*
 * Checks the numbers on the store's badges against offers and stocks that the tests push
 * themselves. A badge keeps its own total and also writes it to NotificationState under its
 * notificationType, which is shared by the whole client, so both places are read. The first two
 * tests clear the world's own offers beforehand, because these would be counted too. They also set
 * up their badges on a sleeping object, which wakes when the fields are complete.
 */
#include "views/store/StoreNotification.h"

#include "enums/StoreBundles.h"
#include "model/StateTest.h"
#include "model/store/StoreBundleState.h"
#include "protocol/Resources.h"
#include "protocol/Store.h"

namespace {

using enum NotificationBadges;

TEST_F(StateTest, BadgesCountTheStoresOffers) {
  Frames(1);
  SessionEvents::_onShutdown();  // without what the world sells
  SceneObject& object = SceneObject::New("badges");
  object.SetActive(false);
  // The null pointer only carries the type: it lets the compiler deduce T, which spares the clumsy
  // syntax for calling a lambda with explicit template arguments.
  auto add = [&]<class T>(T*) -> T& {
    T& one = object.Add<T>();
    one.IncludeDiscounted = one.IncludePromoted = true;
    return one;
  };
  auto& group = add((StoreNotificationGroup*)nullptr);  // hears of changes before the others
  auto& wood = add((ResourceTypeNotification*)nullptr);
  auto& others = add((StoreBundleItemTypeNotification*)nullptr);
  auto& rest = add((AnyOtherItemTypeNotification*)nullptr);
  wood.resources = {Resources::Wood};
  wood.notificationType = WoodPacksOffer;
  others.itemTypes = {StoreBundleItemTypes::DrawPack};
  // Turns the choice round: it counts the types that are not DrawPack.
  others.invert = true;
  // The group adds up the totals of these two and doesn't look for offers that both have counted:
  // 2 + 3 = 5. As it hears of a change first, it must still end up with their new totals and not
  // the old ones.
  group.notifications = {&wood, &others};
  group.notificationType = AnyItemOffer;
  object.SetActive(true);

  server.Push(Server::UpdateStoreBundles{
      .storeBundlesUpdated = {
          {.storeBundleId = StoreBundles(1),  // counts twice
           .content = {int(Resources::Wood)},
           .isPromoted = true,
           .discountPercent = 5},
          {.storeBundleId = StoreBundles(2), .content = {999}, .isPromoted = true},
          {.storeBundleId = StoreBundles(3), .isPromoted = true}}});
  Frames(1);
  // Only the first offer holds wood. It is promoted and discounted, and counts once for each.
  EXPECT_EQ(wood.NotificationTotalCount, 2);
  EXPECT_EQ(others.NotificationTotalCount, 3);
  EXPECT_EQ(rest.NotificationTotalCount, 1);  // the one without contents
  EXPECT_EQ(*NotificationState::UnseenNotifications[WoodPacksOffer], 2);
  EXPECT_EQ(*NotificationState::UnseenNotifications[AnyItemOffer], 5);
  // Emptying the store has to take the badges back to zero as well, here without a frame in
  // between.
  SessionEvents::_onShutdown();
  EXPECT_EQ(*NotificationState::UnseenNotifications[AnyItemOffer], 0);
}

/// Who follows the badge of a tab finds there what it counts.
TEST_F(StateTest, ABadgeOfTheItemStoreCountsWhatItsTabLists) {
  // The world's offers must have arrived before they are cleared; if they came later, they would
  // be counted with those of the test.
  ASSERT_TRUE(Until([] { return !StoreBundleState::Instance->StoreBundles.empty(); }));
  SessionEvents::_onShutdown();  // without what the world sells
  const auto offer = [](int id, std::vector<Resources> content) {
    Server::StoreBundleDefinition bundle{.storeBundleId = StoreBundles(id), .isPromoted = true};
    for (Resources one : content) bundle.content.push_back(int(one));
    // Every content needs a quantity at the same position, so each gets 1.
    bundle.quantity.assign(content.size(), 1);
    return bundle;
  };
  server.Push(Server::UpdateStoreBundles{
      .storeBundlesUpdated = {offer(1, {Resources::Gold}),
                              offer(2, {Resources::Wood, Resources::Stone}),
                              offer(3, {Resources::Wood})}});
  SceneObject& object = SceneObject::New("badges");
  object.SetActive(false);
  for (const ItemStoreTabs tab : {ItemStoreTabs::Wood, ItemStoreTabs::Items}) {
    auto& badge = object.Add<ItemStoreTabNotification>();
    badge.tab = tab;
    badge.IncludePromoted = true;
    badge.notificationType = tab == ItemStoreTabs::Wood ? WoodPacksOffer : ItemsOffer;
  }
  object.SetActive(true);
  Frames(1);
  // The Wood tab counts only offer 3, which holds nothing but wood. Offer 2 mixes wood with stone
  // and belongs to Items.
  EXPECT_EQ(*NotificationState::UnseenNotifications[WoodPacksOffer], 1);
  EXPECT_EQ(*NotificationState::UnseenNotifications[ItemsOffer], 1);  // gold has its own place
}

TEST_F(StateTest, ABadgeTellsHowManyPacksThePlayerCanPayFor) {
  Frames(1);
  auto& badge = SceneObject::New("badge").Add<StoreBundleItemTypeAffordNotification>();
  badge.notificationType = MonsterPacksAfford;
  badge.storeBundleTypesToCheckCanAfford = {StoreBundleItemTypes::DrawPackType1};
  // The badge has to count again when the silver changes, not only when the offers do.
  badge.resourcesToMonitor = {Resources::Silver};
  auto own = [&](Resources type, int amount) {
    server.Push(Server::UpdatePlayerResources{
        .resources = {{.type = type, .amount = amount, .lastUpdate = In(0)}}});
  };
  // One short of the price of 10, so neither pack can be paid.
  own(Resources::Silver, 9);
  auto pack = [](int id, Resources currency) {
    return Server::StoreBundleDefinition{.storeBundleId = StoreBundles(id),
                                         .resource = {currency},
                                         .resourceCost = {10},
                                         .storeBundleSubType = StoreBundleItemTypes::DrawPackType1};
  };
  server.Push(Server::UpdateStoreBundles{
      .storeBundlesUpdated = {pack(1, Resources::Silver), pack(2, Resources::Silver)}});
  EXPECT_EQ(badge.NotificationTotalCount, 0);
  own(Resources::Silver, 10);
  // Each pack is judged by itself: 10 silver would buy just one of them, but both count.
  EXPECT_EQ(*NotificationState::UnseenNotifications[MonsterPacksAfford], 2);
  server.Push(Server::UpdateStoreBundles{.storeBundlesRemoved = {StoreBundles(1)}});
  EXPECT_EQ(badge.NotificationTotalCount, 1);
}

}  // namespace
