/*
 * Drives the store's pages, dialogs and card overlay against a server that the test plays itself.
 * The fixture loads the interface and waits for the store's offers. A test then opens the hub, a
 * dialog or the overlay, pushes server messages or presses buttons, and polls with Until for the
 * state that should follow. Objects are found by their names in the scene, and their fields are
 * read directly. Clock jumps and counted frames stand in for waiting, so the order of pushes,
 * skips and checks matters.
 */
#include "store/StoreHub.h"

#include "engine/widgets/ScrollView.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/EntityState.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreDialogParameters.h"
#include "model/store/StoreHubParameters.h"
#include "protocol/Definitions.h"
#include "protocol/Store.h"
#include "store/CardDrawAllDialog.h"
#include "store/CardDrawRevealOverlay.h"
#include "store/ItemStorePage.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/scrolling/Carousel.h"
#include "ui/widgets/SubPages.h"
#include "views/store/StoreBundleView.h"

namespace {

using enum GuiPageIdentifier;

class StoreHubTest : public StateTest {
 protected:
  // The size is the one that the card layout test compares its corners with. Waiting for the
  // offers matters too: some tests search StoreBundles for a pack straight away, without a wait of
  // their own.
  StoreHubTest() {
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
    EXPECT_TRUE(Until([] { return !StoreBundleState::Instance->StoreBundles.empty(); }));
  }
  // Returns only after the menu system reports the hub as open, so callers can read its fields at
  // once. Without parameters the hub is opened with no particular part named.
  StoreHub& Open(const GuiPageParameters& parameters = {}) {
    MenuSystem::MoveToPage({s_menu_store_hub, parameters});
    EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_store_hub; }));
    return The<StoreHub>("store_hub");
  }
};

TEST_F(StoreHubTest, AnOfferOfTheDayLeavesAtItsEnd) {
  const StoreHub& hub = Open();
  Server::StoreBundleDefinition offer{.storeBundleId = StoreBundles(1)};
  offer.content = {std::int32_t(Resources::Wood)};
  offer.quantity = {5};
  offer.isFeatured = true;
  // The offer ends 30 seconds from now and Skip(31) passes that moment by one second. No message
  // is pushed in between, so the client itself must drop the offer when its time is up.
  offer.endTime = In(30);
  server.Push(Server::UpdateStoreBundles{.storeBundlesUpdated = {offer}});
  // Reads OtherBundles afresh at each call, so one check serves for both the arrival and the
  // departure. The offer is flagged as featured, yet it is expected in this list.
  const auto isThere = [&] {
    return std::ranges::any_of(
        *hub.OtherBundles, [](const auto& one) { return one->storeBundleId == StoreBundles(1); });
  };
  EXPECT_TRUE(Until(isThere));
  Skip(31);
  EXPECT_TRUE(Until([&] { return !isThere(); }));
}

TEST_F(StoreHubTest, FeaturedPacksTakeTurnsBesideTheOtherOffers) {
  const StoreHub& hub = Open();
  const Carousel& packs = The<Carousel>("turning");
  ASSERT_TRUE(Until([&] { return packs.ContentCount == 2; }));
  EXPECT_EQ(hub.FeaturedBundles->size(), 2u);
  // Nothing is touched before this wait, so the carousel has to move on to its second pack by
  // itself.
  EXPECT_TRUE(Until([&] { return packs.ContentIndex == 1; }));
  EXPECT_TRUE(Named("offers/others").ActiveInHierarchy());
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GlobalSettings::SplitFeaturedBundles, .value = "false"}}});
  // Carries no bundles, so the carousel's growth from two packs to four comes from offers that the
  // client already had, divided anew under the setting pushed just before.
  server.Push(Server::UpdateStoreBundles{});
  EXPECT_TRUE(Until([&] { return packs.ContentCount == 4; }));
  EXPECT_FALSE(Named("offers/others").ActiveInHierarchy());
}

TEST_F(StoreHubTest, WhoIsLedToAPartFindsTheOneThatHeLeftWhenHeComesBack) {
  StoreHub& hub = Open(StoreHubParameters{StoreHubPages::Items, ItemStoreTabs::Chests});
  EXPECT_EQ(hub.storePages->Current, int(StoreHubPages::Items));
  EXPECT_EQ(hub.itemStorePage->tabs->Current, int(ItemStoreTabs::Chests));
  // Leaves the part that the parameters asked for. The way back must then lead to Boosts; if the
  // hub applied its opening parameters again, it would show Items.
  Press("boosts_tab");
  MenuSystem::MoveToPage({s_menu_card_inventory_page});
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_card_inventory_page; }));
  MenuSystem::MoveToPreviousPage();
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_store_hub; }));
  EXPECT_EQ(hub.storePages->Current, int(StoreHubPages::Boosts));
}

/// Another dialog hides the store, as every question does before gold is spent.
TEST_F(StoreHubTest, WhoLacksSomethingFindsHisPlaceAgainAndNothingOfTheLastUpgrade) {
  // Forty offers make the wood tab long enough to scroll. In a list that fits on the screen, a
  // kept position could not be told from a reset one.
  Server::UpdateStoreBundles offers;
  for (int i = 1; i <= 40; ++i) {
    offers.storeBundlesUpdated.push_back({.storeBundleId = StoreBundles(i),
                                          .content = {std::int32_t(Resources::Wood)},
                                          .quantity = {i}});
  }
  server.Push(offers);
  const auto shows = [this](GuiPageIdentifier page) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == page; });
  };
  const Ref<Entity> castle = EntityState::Instance->EntitiesById["c1"];
  // The castle is passed along with the tab, and this is what lets the store mark wood as lacking.
  // The later call without an entity must clear that mark.
  DialogSystem::ShowPage(
      {s_dialog_general_store, ItemStorePageParameters{ItemStoreTabs::Wood, castle}});
  ASSERT_TRUE(shows(s_dialog_general_store));
  auto& store = The<ItemStorePage>("item_store");
  EXPECT_TRUE(store.HasShortfall[ItemStoreTabs::Wood]);
  Frames(3);
  // The frames before this line let the list be laid out, and those after it let the new position
  // take effect before it is measured.
  store.scrollView->SetVerticalPosition(0.4f);
  Frames(3);
  // Measures where the content lies, in its own units, so a list that was rebuilt at its start
  // shows up as a difference.
  const auto place = [&] { return store.scrollView->content->LocalPosition().y; };
  const float before = place();
  GeneralInfoDialog::ShowAtOnce({Strings::MENU_ERROR, Strings::MENU_ERROR});
  ASSERT_TRUE(shows(s_dialog_general_info));
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(shows(s_dialog_general_store));
  Frames(3);
  EXPECT_NEAR(place(), before, 1);
  Press("stone");
  EXPECT_GT(std::abs(place() - before), 1) << "another tab begins at its start";

  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(shows(None));
  // The same store object is used again, this time for iron and without an entity. A mark left
  // from the castle's visit would still be set for wood.
  DialogSystem::ShowPage({s_dialog_general_store, ItemStorePageParameters{ItemStoreTabs::Iron}});
  ASSERT_TRUE(shows(s_dialog_general_store));
  EXPECT_FALSE(store.HasShortfall[ItemStoreTabs::Wood]);
}

TEST_F(StoreHubTest, ThePlayerSeesHowLikelyCardsAre) {
  // Needs a pack with more than one tier, since the test switches from the draw of ten to the
  // single draw.
  const auto pack = StoreBundleState::Instance->StoreBundles.FindValue(
      [](const auto& one) { return one->isDrawPack && one->Tiers.size() > 1; });
  DialogSystem::ShowPage({s_dialog_card_gatcha_breakdown, CardDrawAllDialogParameters{pack}});
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_card_gatcha_breakdown; }));
  auto& dialog = The<CardDrawAllDialog>("pack_chances");
  ASSERT_TRUE(Until([&] { return bool(*dialog.CardDrawTier); }));
  EXPECT_EQ(dialog.CardDrawTier.Value()->DrawQuantity, 10) << "the largest draw first";
  // The chances of one tier are percentages that together make 100; the tolerance leaves room for
  // rounding.
  float sum = 0;
  for (const CardChance& one : dialog.CardDrawTier.Value()->CardChances)
    sum += one.ChancePercentage;
  EXPECT_NEAR(sum, 100, 0.1);
  ASSERT_TRUE(Until([&] { return dialog.listView->Views().size() == 2; }));
  Frames(10, 0.05);
  Tap(dialog.listView->SortedViews()[1].Object());
  EXPECT_EQ(dialog.CardDrawTier.Value()->DrawQuantity, 1);
}

TEST_F(StoreHubTest, APremiumPackTellsHowLongItIsSoldForGold) {
  const auto pack = StoreBundleState::Instance->StoreBundles.FindValue(
      [](const auto& one) { return one->isPremiumDrawPack; });
  DialogSystem::ShowPage({s_dialog_premium_bundle_details, BundleDetailsParameters{pack}});
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_premium_bundle_details; }));
  const auto& view = The<StoreBundleView>("pack");
  // Both are needed: the view must know that there is an end, and that end must still lie ahead by
  // the server's clock.
  EXPECT_TRUE(view.HasEndTime);
  EXPECT_GT(*view.EndTime, ServerTime::CurrentTime());
}

/// Cards that are only shown have no ids.
TEST_F(StoreHubTest, WhoDoesNothingSeesAllCardsTurnOver) {
  // The overlay is opened without a purchase, so the test hands it the cards itself through
  // FilterCards.
  OverlaySystem::ShowPage({s_overlay_card_draw_animation});
  ASSERT_TRUE(Until([] { return OverlaySystem::IsOpen(s_overlay_card_draw_animation); }));
  auto& draw = The<CardDrawRevealOverlay>("draw");
  std::vector<Ref<Card>> cards;
  for (const auto& [id, monster] :
       CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)) {
    // Takes at most six of the player's own monsters as patterns. He must own at least six, or the
    // wait for six revealed cards would run out.
    if (cards.size() < 6) cards.push_back(Monster::InPack(monster->CardId(), true));
  }
  draw.FilterCards(cards);
  // Nobody touches anything between FilterCards and here, so the overlay must open the pack and
  // turn the cards by its own timeouts.
  EXPECT_TRUE(Until([&] { return draw.NumberOfCardsRevealed == 6; }));
  EXPECT_TRUE(Until([&] { return *draw.NextStep == "Go on"; }));
  draw.GoOn();
  EXPECT_FALSE(OverlaySystem::IsOpen(s_overlay_card_draw_animation));
}

TEST_F(StoreHubTest, ManyCardsFitOnTheScreenAndTurnOverAtOnce) {
  OverlaySystem::ShowPage({s_overlay_card_draw_animation});
  ASSERT_TRUE(Until([] { return OverlaySystem::IsOpen(s_overlay_card_draw_animation); }));
  auto& draw = The<CardDrawRevealOverlay>("draw");
  // One overlay is filled again for each count, so the grid has to adapt its layout each time. The
  // last round leaves 30 cards face down for the steps after the loop.
  for (const int count : {1, 6, 10, 30}) {
    draw.FilterCards(std::vector(std::size_t(count), Ref<Card>(Monster::InPack(Monsters(), true))));
    draw.OpenPack();
    Frames(2);
    // The upper edge of the button. Heights grow upwards here, so a card's lower left corner must
    // lie above this line and its upper right corner within 1280 by 720.
    const float button = On("draw/next", {0.5f, 1}).y;
    for (const RevealableCard& card : draw.cardGrid->Views()) {
      const Vector2 corner = On(card.Object(), {0, 0}), other = On(card.Object(), {1, 1});
      EXPECT_TRUE(corner.x > 0 && corner.y > button && other.x < 1280 && other.y < 720) << count;
    }
  }
  // Each GoOn does something else: the first starts turning the cards one by one, so fewer than 3
  // of 30 are open after two frames, and the second turns over the rest at once.
  draw.GoOn();
  Frames(2);
  EXPECT_LT(draw.NumberOfCardsRevealed, 3) << "one after the other";
  draw.GoOn();
  EXPECT_EQ(draw.NumberOfCardsRevealed, 30);
  // This third call comes right after the cards were turned and must not close the overlay. Only
  // when the label reads "Go on" does the next call close it.
  draw.GoOn();
  EXPECT_TRUE(OverlaySystem::IsOpen(s_overlay_card_draw_animation)) << "nobody has seen them yet";
  ASSERT_TRUE(Until([&] { return *draw.NextStep == "Go on"; }));
  draw.GoOn();
  EXPECT_FALSE(OverlaySystem::IsOpen(s_overlay_card_draw_animation));
}

}  // namespace
