// The page of what the player has and is given.
#include "engine/language/CRCUtils.h"
#include "engine/widgets/ScrollView.h"
#include "enums/Resources.h"
#include "model/PagesTest.h"
#include "model/gifts/GiftState.h"
#include "model/notifications/NotificationState.h"
#include "protocol/Resources.h"
#include "protocol/Rewards.h"
#include "ui/widgets/SubPages.h"
#include "views/cards/CardView.h"
#include "views/resources/ResourceInventoryView.h"

namespace {

using enum GuiPageIdentifier;

// The id is computed from the name when compiling, and matches the type that the rows and the
// stock use.
constexpr auto kChest = Resources(CRCUtils::GenerateInt("RiverChest"));

class InventoryPageTest : public PagesTest {
 protected:
  // The chests come with the server's first news. Waiting for them here lets each test read the
  // stock and look for the row without a wait of its own.
  InventoryPageTest() {
    EXPECT_TRUE(Until([] { return PlayerState::StockOf(kChest) > 0; }));
  }
  // Finds only rows that are active, so the tab with the items must be open. The handle is empty
  // if no row has the type; check it before use where that can happen.
  Handle<ResourceInventoryView> RowOf(Resources type) {
    for (const auto& row : Scenes::FindAll<ResourceInventoryView>(SceneObject::Inactive::Skipped)) {
      if (row->ResourceType == type) return row;
    }
    return {};
  }
};

TEST_F(InventoryPageTest, WhatThePlayerHasIsUsedAndExplainedThere) {
  OpenPage(s_menu_player_inventory);
  ASSERT_TRUE(RowOf(kChest));
  RowOf(kChest)->ShowItemDetails();
  ASSERT_TRUE(Shows(s_dialog_loot_info));
  EXPECT_TRUE(Until([this] { return bool(Search("loot_row", SceneObject::Inactive::Skipped)); }))
      << "what may be in it";
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Shows(None));
  // Read before the use, since the number decides which way the page goes and what must be left.
  const int chests = PlayerState::StockOf(kChest);
  RowOf(kChest)->UseItem();
  // With several chests a dialog comes first, and its button uses one; a single chest is opened at
  // once. Either way the stock falls by one.
  if (chests > 1) Press("consume/use");
  EXPECT_TRUE(Shows(s_dialog_loot_chest_reward));
  EXPECT_EQ(PlayerState::StockOf(kChest), chests - 1);
}

TEST_F(InventoryPageTest, TicketsLeadToTheirCardsAndBoostsSayWhatTheyDontGoWith) {
  const auto harvest = Resources(CRCUtils::GenerateInt("HarvestTonic")),
             battle = Resources(CRCUtils::GenerateInt("BattleTonic"));
  server.Push(Server::UpdatePlayerResources{
      .resources = {{.type = Resources::RareTickets, .amount = 1}, {.type = battle, .amount = 1}}});
  // A harvest boost is already running, so the battle boost can't be used along with it.
  PushMe([&](Server::Player& me) { me.activeBuffs = {{.type = harvest, .endTime = In(900)}}; });
  OpenPage(s_menu_player_inventory);
  RowOf(Resources::RareTickets)->UseItem();
  EXPECT_TRUE(Shows(s_dialog_premium_bundle_details));
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Shows(None));
  RowOf(battle)->UseItem();
  EXPECT_TRUE(Shows(s_dialog_general_info));
  // The refusal must not cost the item.
  EXPECT_EQ(PlayerState::StockOf(battle), 1);
}

TEST_F(InventoryPageTest, WhatIsNewIsMarkedUntilThePlayerHasSeenIt) {
  // Looks up the count at each call, so it can be compared before and after the visit.
  const auto unseen = [] {
    return *NotificationState::UnseenNotifications[NotificationBadges::UnopenedPacks];
  };
  const int chests = PlayerState::StockOf(kChest);
  // The new amount is the old stock plus two, which gives at least two things not yet seen.
  server.Push(Server::UpdatePlayerResources{.resources = {{.type = kChest, .amount = chests + 2}}});
  EXPECT_GE(unseen(), 2);
  OpenPage(s_menu_player_inventory);
  EXPECT_TRUE(RowOf(kChest)->IsNew);
  // 30 frames of 0.05 are 1.5 seconds on the page, enough for the items to count as seen.
  Frames(30, 0.05);
  EXPECT_EQ(unseen(), 0);
  Press("gifts_tab");
  // The count falls while the player looks, but the mark on the row is checked only after he has
  // left the tab and come back.
  Press("items_tab");
  Frames(3);
  EXPECT_FALSE(RowOf(kChest)->IsNew);
}

TEST_F(InventoryPageTest, HoweverMuchIsInAGiftItCanBeClaimed) {
  constexpr auto kBadger = MonsterTypes(CRCUtils::GenerateInt("SettBadger"));
  Server::Gift gift{.id = "many", .cards = {kBadger, kBadger, kBadger}, .expiryTime = In(500'000)};
  // Seven resources on top of three cards make the row far larger than usual, which might push its
  // button out of reach.
  for (const char* name : {"Wood", "Stone", "Iron", "Mana", "Silver", "Gold", "RareTickets"}) {
    gift.contents.push_back({.type = Resources(CRCUtils::GenerateInt(name)), .amount = 12000});
  }
  // The other gifts are removed, so that the row's path below can mean only this gift and the
  // cards counted are its own.
  server.Push(
      Server::UpdateGiftState{.giftsAdded = {gift}, .giftsRemoved = {"g1", "g2", "g3", "g4"}});
  MenuSystem::MoveToPage({s_menu_player_inventory, GiftInboxPageParameters{.OpenGiftbox = true}});
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_player_inventory; }));
  Frames(10, 0.05);
  EXPECT_EQ(Scenes::FindAll<CardView>(SceneObject::Inactive::Skipped).size(), 3u);
  Tap("gift_row/claim");
  // The claim must reach the server, which shows that the button could really be touched.
  server.Next<Server::ClaimGift>();
}

TEST_F(InventoryPageTest, EachPageOfTheGiftsBeginsAtItsTop) {
  Server::UpdateGiftState many;
  // Fifty gifts are more than one page holds, so the buttons for turning pages have somewhere to
  // lead.
  for (int i = 0; i < 50; ++i) many.giftsAdded.push_back({.id = "many" + std::to_string(i)});
  server.Push(many);
  MenuSystem::MoveToPage({s_menu_player_inventory, GiftInboxPageParameters{.OpenGiftbox = true}});
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_player_inventory; }));
  Frames(10, 0.05);
  auto& list = The<ScrollView>("gifts");
  for (const char* button : {"inventory/next", "inventory/previous"}) {
    list.ScrollToEnd();
    // Makes sure that the list really left its top, where the position is 1. If it were too short
    // to scroll, the check after the button would prove nothing.
    ASSERT_LT(list.VerticalPosition(), 0.5f);
    Press(button);
    Frames(3);
    EXPECT_EQ(list.VerticalPosition(), 1) << button;
  }
}

TEST_F(InventoryPageTest, GiftsAreItsSecondPartAndWhoComesBackFindsTheOneThatHeLeft) {
  const GuiPageParameters gifts = GiftInboxPageParameters{.OpenGiftbox = true};
  MenuSystem::MoveToPage({s_menu_player_inventory, gifts});
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_player_inventory; }));
  const auto& tabs = The<SubPages>("inventory");
  // The parts are counted from 0: the items are 0, the gifts 1 and the plans 3.
  EXPECT_EQ(tabs.Current, 1);
  Press("plans_tab");
  OpenPage(s_menu_events);
  // Going back restores the part that was left, not the gifts that the page was first opened with.
  MenuSystem::MoveToPreviousPage();
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_player_inventory; }));
  EXPECT_EQ(tabs.Current, 3);
  OpenPage(s_menu_events);
  // Opening the page anew, without parameters, starts at the first part instead.
  OpenPage(s_menu_player_inventory);
  EXPECT_EQ(tabs.Current, 0);
}

}  // namespace
