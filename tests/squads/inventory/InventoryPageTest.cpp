/*
 * Plays the page of the player's monsters by touches: looking, sorting, giving cards up and
 * offering them to somebody else. The constructor shows the page, the tests tap cards or call the
 * page, and Shown() gives the ids in the order of the grid, each followed by a space. The grid
 * follows a change some frames later, so Frames stands before most checks. Cards leave only after
 * a confirmation and the server's answer.
 */
#include "squads/inventory/InventoryPage.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "enums/GuiPageIdentifier.h"
#include "protocol/Cards.h"
#include "saving/PropertyStore.h"
#include "squads/CardsPageTest.h"
#include "ui/pages/DialogSystem.h"

namespace {

// Of the local world: m1 is a favourite; m1 and m11 to m14 are in no squad but the arena's.
class InventoryPageTest : public CardsPageTest {
 protected:
  // The size limits how many cards are seen at once, which the scrolling tests need. The name is
  // the first part of the paths that are tapped.
  InventoryPageTest() {
    ShowPage(
        R"({ "template": "card_inventory", "name": "monsters", "rect": { "left": 0, "top": 0, "width": 700, "height": 700 } })");
  }
  InventoryPage& Inventory() { return The<InventoryPage>("monsters"); }
  /// More than the grid has room for.
  void OwnMany() {
    // Forty more of the kind of m12, x0 to x39, which come as news from the server like any other
    // card.
    Server::UpdateInventoryState more;
    for (int i = 0; i < 40; ++i) {
      more.cardsAdded.push_back({.id = "x" + std::to_string(i),
                                 .cardId = std::int32_t(Owned("m12")->CardId()),
                                 .statLevel = 1});
    }
    server.Push(more);
    Frames(5);
  }
  void OpenSorting() {
    Tap("monsters/sort");
    ASSERT_TRUE(Until([] {
      return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_units_sorting;
    }));
    Frames(20, 0.05);
  }
};

TEST_F(InventoryPageTest, ThePlayerLooksAtHisMonsters) {
  EXPECT_EQ(Shown(), "m1 m11 m13 m12 m14 ");
  // Counts those in squads too, m1 to m14, while the grid shows five.
  EXPECT_EQ(Inventory().CardsOwned, 14);
}

TEST_F(InventoryPageTest, TheGridFollowsToTheCardLookedAtLast) {
  OwnMany();
  ASSERT_TRUE(Shown().starts_with("m1 "));
  TapCard("m1");
  ASSERT_TRUE(Until([] {
    return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_monster_details;
  }));
  Frames(20, 0.05);
  // m1 is the first card, so one step back goes round to the last, which lies below the part of
  // the grid that is seen.
  Press("previous");  // round to the last one
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Until([] { return DialogSystem::Empty(); }));
  Frames(20, 0.05);
  // The space belongs to the search: without it, m11 would be taken for m1.
  EXPECT_EQ(Shown().find("m1 "), std::string::npos) << Shown();
}

TEST_F(InventoryPageTest, InAnotherOrderAndOnAnotherTabTheFirstOnesAreSeen) {
  OwnMany();
  auto& grid = The<ScrollView>("monsters/grid");
  grid.ScrollToEnd();
  OpenSorting();
  Tap("first/order");
  Tap("sorting/ok");
  ASSERT_TRUE(Until([] { return DialogSystem::Empty(); }));
  Frames(3);
  // 1 is the top of the grid, and the end lies near 0.
  EXPECT_EQ(grid.VerticalPosition(), 1);
  grid.ScrollToEnd();
  // Makes sure that the grid has left the top again; otherwise the last check would hold without
  // any scrolling back.
  ASSERT_LT(grid.VerticalPosition(), 0.5f);
  Inventory().ShowSelection();
  Frames(3);
  EXPECT_EQ(grid.VerticalPosition(), 1);
}

TEST_F(InventoryPageTest, TheirOrderLastsUntilTheNextStart) {
  OpenSorting();
  Tap("first/order");
  Tap("sorting/ok");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  Frames(2);
  // Not the former list read backwards: m11 and m1 change places at the end, while m13, m12 and
  // m14 keep their order among themselves.
  EXPECT_EQ(Shown(), "m13 m12 m14 m11 m1 ");

  // A copy of the page and a new load of the properties take the place of a restart. The copy
  // needs a name of its own, so that Shown can tell it from the first page.
  SceneObject& next = SceneObject::Clone(Inventory().Object(), Inventory().GetTransform().Parent());
  next.name = "next";
  PropertyStore::Load();
  Frames(2);
  EXPECT_EQ(Shown("next"), "m13 m12 m14 m11 m1 ");
}

TEST_F(InventoryPageTest, HeGivesSomeUp) {
  Inventory().ShowSelection();
  Frames(2);
  EXPECT_EQ(Shown(), "m11 m13 m12 m14 ") << "no favourites";
  EXPECT_FALSE(The<Button>("discard").interactable);
  TapCard("m11");
  TapCard("m12");
  // The second tap lets m12 go again, so m11 and m13 remain: two are counted, and just these two
  // are given up.
  TapCard("m12");
  TapCard("m13");
  EXPECT_EQ(Inventory().selectedCardCount, 2);
  Tap("discard");
  EXPECT_TRUE(Until([] {
    return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_confirmation;
  }));
  Frames(20, 0.05);
  Tap("ok");
  EXPECT_TRUE(Until([] { return !Owned("m11") && !Owned("m13"); }));
  EXPECT_TRUE(Until([&] { return !Inventory().cardsBusy; }));
  EXPECT_EQ(Inventory().selectedCardCount, 0);
  Frames(2);
  EXPECT_EQ(Shown(), "m12 m14 ");
}

TEST_F(InventoryPageTest, WhatIsRefusedStays) {
  Inventory().ShowSelection();
  Frames(2);
  TapCard("m11");
  world.game.Refuse<Server::DiscardCards>();
  Inventory().DiscardSelection();
  EXPECT_TRUE(Until([] {
    return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_confirmation;
  }));
  Frames(20, 0.05);
  Tap("ok");
  // Busy from the tap until the answer. A refusal has to end this for the page and for the card
  // itself, or m11 could not be used again.
  EXPECT_TRUE(Inventory().cardsBusy);
  EXPECT_TRUE(Until([&] { return !Inventory().cardsBusy; }));
  EXPECT_TRUE(Owned("m11"));
  EXPECT_FALSE(Owned("m11")->NetworkBusy);
}

TEST_F(InventoryPageTest, SomebodyTakesWhatIsTapped) {
  std::string taken;
  // While cards are offered, a tap is told here and opens no details. The filter leaves out m12,
  // which is back after StopOffering.
  Inventory().Taken += {kNoOwner, [&](const Ref<Card>& card) { taken += card->InventoryId; }};
  Inventory().OfferCards({kNoOwner, [](const Card& card) { return card.InventoryId != "m12"; }},
                         Owned("m1"));
  Frames(2);
  EXPECT_EQ(Shown(), "m1 m11 m13 m14 ");
  TapCard("m13");
  EXPECT_EQ(taken, "m13");
  EXPECT_TRUE(DialogSystem::Empty());
  Inventory().StopOffering();
  Frames(2);
  EXPECT_EQ(Shown(), "m1 m11 m13 m12 m14 ");
}

}  // namespace
