// The pages that show a pack of cards, by touches.
#include "views/store/BundleDetailsDialog.h"

#include "engine/language/CRCUtils.h"
#include "enums/Resources.h"
#include "model/cards/CardInventoryState.h"
#include "model/store/StoreBundleState.h"
#include "protocol/Definitions.h"
#include "protocol/Resources.h"
#include "session/SessionTest.h"
#include "ui/settings/GraphicsSettingManager.h"
#include "views/cards/CardView.h"
#include "views/store/StoreBundleView.h"

namespace {

using enum Resources;
using testing::ElementsAre;

/// What is sold for 3 tickets is "3t", for 5 gold "5g", and at a discount "3t!".
std::string Tiers(Server::StoreBundleDefinition pack) {
  // Set on the copy, so that the cases below needn't repeat it. Each tier adds a space after
  // itself, which is why the expected texts end with one.
  pack.isDrawPack = true;
  std::string tiers;
  for (const auto& tier : BundleDetailsDialog::TiersOf(*New<StoreBundleDefinition>(pack))) {
    tiers += std::to_string(tier->drawQuantity) + (tier->resource == Gold ? "g" : "t") +
             (tier->discountActive ? "! " : " ");
  }
  return tiers;
}

class BundleDetailsDialogTest : public SessionTest {
 protected:
  /// Drawn cards are listed, without the animation.
  void EnterStore() {
    // ASSERT needs a function that returns void, and it leaves only this helper, not the test that
    // called it.
    Start();
    ASSERT_TRUE(EntersGame());
    GraphicsSettingManager::Instance->EnableCardDrawAnimation = false;
    StoreBundleView::ShowDetailsOf(Pack("CommonCards"));
  }
  using Tier = Server::StoreBundlePremiumTier;

  // The ids are numbers computed from names, so a pack of the local world can be called by its
  // name here.
  static StoreBundles Pack(const char* name) { return StoreBundles(CRCUtils::GenerateInt(name)); }
  static std::size_t CountCards() {
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real).size();
  }
};

TEST_F(BundleDetailsDialogTest, OffersASingleCardAndTheLargestDrawThatThePlayerCanPayFor) {
  Start();
  ASSERT_TRUE(EntersGame());
  // The prices are built around what the player really owns: silver + 1 is just too much, and with
  // more than 100 the prices from 1 to 10 can be paid.
  const int silver = PlayerState::StockOf(Silver);
  ASSERT_GT(silver, 100);
  // The reduced price equals the full one, so a discount changes whether a tier is listed and
  // never whether it can be paid.
  auto draw = [](int count, Resources currency, int cost, bool isReduced = false) {
    return Tier{.drawQuantity = count,
                .resource = currency,
                .resourceCost = cost,
                .discountActive = isReduced,
                .discountCost = cost};
  };
  const std::int64_t past = 1, future = 4102444800000;
  // In the first pack the draws of 1, 5 and 10 can all be paid with silver, so the 10 and the
  // single one stay and the 5 goes. In the second the 10 is too dear and goes, while the single
  // card stays though it is too dear as well. A discounted tier stays even if it can't be paid,
  // and larger draws come before smaller ones. Gold comes last, and in a premium pack it is listed
  // only until the premium time ends.
  const struct {
    Server::StoreBundleDefinition pack;
    const char* tiers;
  } cases[] = {
      {{.tiers = {draw(1, Silver, 1), draw(5, Silver, 5), draw(10, Silver, 10), draw(1, Gold, 9)}},
       "10t 1t 1g "},
      {{.tiers = {draw(1, Silver, silver + 1), draw(10, Silver, silver + 1), draw(3, Gold, 9)}},
       "1t 3g "},
      {{.tiers = {draw(2, Silver, silver + 1, true), draw(1, Silver, 1)}}, "2t! 1t "},
      {{.tiers = {draw(2, Silver, silver + 1, true), draw(5, Silver, 1)}}, "5t 2t! "},
      {{.isPremiumDrawPack = true,
        .tiers = {draw(1, Silver, silver + 1), draw(1, Gold, 9)},
        .premiumEndTime = future},
       "1t 1g "},
      {{.isPremiumDrawPack = true,
        .tiers = {draw(1, Silver, silver + 1), draw(1, Gold, 9)},
        .premiumEndTime = past},
       "1t "},
  };
  for (const auto& [pack, tiers] : cases) EXPECT_EQ(Tiers(pack), tiers);
}

TEST_F(BundleDetailsDialogTest, ThePlayerLooksAtPacksAndDrawsFromOne) {
  EnterStore();
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_bundle_details; }));
  // The preview cards arrive after the page has opened, so the test waits for them before it turns
  // to another pack.
  ASSERT_TRUE(Until([&] { return !The<StoreBundleView>("pack").LoadingCards; }));
  // Holding the definition itself lets the test see that "previous" leads back to the very same
  // pack.
  const Ref<StoreBundleDefinition> first = The<StoreBundleView>("pack").Item();
  TapOnceThere("next");
  EXPECT_NE(The<StoreBundleView>("pack").Item(), first);
  TapOnceThere("previous");
  EXPECT_EQ(The<StoreBundleView>("pack").Item(), first);

  // Counted before the tap, since the cards may arrive before or after the page of results opens;
  // hence two separate waits.
  const std::size_t cards = CountCards();
  TapOnceThere("ticket");
  EXPECT_TRUE(Until([&] { return CountCards() > cards; }));
  EXPECT_TRUE(Until(
      [] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_card_draw_results_page; }));
  TapOnceThere("drawn/card_view");  // looks at what he has drawn
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_monster_details; }));
  // Closing the details uncovers the results again, and their "ok" leads back to the pack.
  DialogSystem::CloseCurrentPage();
  TapOnceThere("drawn/ok");

  // What is no longer sold can't be looked at.
  EXPECT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_bundle_details; }));
  // Raised on the client directly, as if the server had sent it. The page shows the removed pack,
  // so it has to close and leave no page behind.
  GameServer4X::_onUpdateStoreBundles(
      Server::UpdateStoreBundles{.storeBundlesRemoved = {Pack("CommonCards")}});
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
}

/// Whether the server refuses it or the line breaks.
TEST_F(BundleDetailsDialogTest, NoPageWaitsForCardsThatDontCome) {
  const auto opens = [this](Page page) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == page; });
  };
  EnterStore();
  // A refusal comes as an answer, so the player is told why and gets back to the pack, where he
  // can try again.
  world.game.Refuse<Server::RequestStoreBundlePurchase>();
  TapOnceThere("ticket");
  ASSERT_TRUE(opens(Page::s_dialog_general_info)) << "says why";
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(opens(Page::s_dialog_bundle_details));

  // Now the request stays without an answer. The page of results opens before the cards are there,
  // and cutting the line must not leave it waiting: the player reads a message, and after that no
  // page is open.
  world.game.Hold<Server::RequestStoreBundlePurchase>();
  TapOnceThere("ticket");
  ASSERT_TRUE(opens(Page::s_dialog_card_draw_results_page));
  world.game.Cut();
  ASSERT_TRUE(opens(Page::s_dialog_general_info)) << "the answer was lost";
  DialogSystem::CloseCurrentPage();
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
}

}  // namespace
