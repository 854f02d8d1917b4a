/*
 * Tests the rows and lists of the player's inventory and what can be done from them: using,
 * discarding, choosing an amount, counting up. The fixture pushes a small set of resource
 * definitions; Own sets a stock, ViewOf or Shown puts a single view or a whole list over it, and
 * the tests read properties or catch the requests sent. Definitions come before stocks, because
 * what is listed and counted depends on a type's flag, class and restriction. The last test uses
 * another fixture and goes through the opened inventory page.
 */
#include "enums/EquipmentSlots.h"
#include "enums/FlagTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LootCategories.h"
#include "enums/ResourceRestrictionTypes.h"
#include "enums/Resources.h"
#include "model/GivenOnceTest.h"
#include "model/StateTest.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/EquipmentState.h"
#include "model/notifications/NotificationState.h"
#include "protocol/Definitions.h"
#include "protocol/Equipment.h"
#include "protocol/Resources.h"
#include "protocol/Store.h"
#include "ui/flights/ResourceAttractionManager.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "views/heroes/EquipmentView.h"
#include "views/resources/AnimatedResourceInventoryView.h"
#include "views/resources/ResourceView.h"
#include "views/spending/ConsumeMultipleDialog.h"
#include "views/store/ItemUse.h"

namespace {

using enum ResourceClasses;
using testing::ElementsAre;
using Info = ResourceInventoryInfo;
using Page = GuiPageIdentifier;

constexpr auto kCrate = Resources(801), kIngot = Resources(802), kHidden = Resources(803),
               kHelm = Resources(804), kBoots = Resources(805), kTicket = Resources(806),
               kGrain = Resources(807);

class ResourceInventoryViewTest : public StateTest {
 protected:
  ResourceInventoryViewTest() {
    Frames(1);
    // The types that lack this flag, such as the hidden pack, can be owned and used but are not
    // listed.
    const std::vector<Server::Flag> shown{{.type = FlagTypes::ShowInInventory, .value = true}};
    server.Push(Server::UpdateGameDefinitions{
        .resources =
            {{.type = kCrate,
              .behaviour = Pack,
              .maxAmount = -1,
              .flag = shown,
              .sortOrder = 1,
              .discardable = true},
             {.type = kIngot,
              .behaviour = CraftingMaterial,
              .flag = shown,
              .sortOrder = 2,
              .hasLevels = true},
             {.type = kHidden, .behaviour = Pack},
             {.type = kHelm, .behaviour = HeroEquippable, .flag = shown, .sortOrder = 3},
             {.type = kBoots, .behaviour = HeroEquippable, .flag = shown, .sortOrder = 4},
             {.type = kGrain, .behaviour = Renewable, .resourceRate = 7200, .maxAmount = 9000}},
        .resourceEffects = {{.type = kCrate, .resourceType = {Resources::Wood}, .amount = {5}}},
        .resourceClasses = {{.type = Pack, .consumable = true}},
        .heroEquipment = {{.type = kHelm, .slot = EquipmentSlots::Head},
                          {.type = kBoots, .slot = EquipmentSlots::Feet}}});
  }
  // Levels holds one count for each level, beginning with level 1: {2, 0, 5} means two of level 1,
  // none of level 2 and five of level 3, which together make the amount of 7.
  void Own(Resources type, int amount, std::vector<std::int32_t> levels = {}) {
    server.Push(Server::UpdatePlayerResources{
        .resources = {
            {.type = type, .amount = amount, .lastUpdate = In(0), .levels = std::move(levels)}}});
  }
  template <class View>
  View& ViewOf(Resources type) {
    SceneObject& object = SceneObject::New("entry");
    // The object sleeps until the type is set, so that the view already knows its resource when it
    // wakes; added to an active object, it would start without one.
    object.SetActive(false);
    View& view = object.Add<View>();
    view.resourceType = type;
    object.SetActive(true);
    return view;
  }
  /// What the list shows, as (type, level).
  template <class List>
  std::vector<std::pair<Resources, int>> Shown(const std::function<void(List&)>& setUp = {}) {
    SceneObject& object = SceneObject::New("list");
    List& list = object.Add<List>();
    list.ViewPrefab = &SceneObject::New("row").template Add<ResourceInventoryView>();
    // Restrictions have to be in place before SetItems, which is where the list gets what it
    // filters.
    if (setUp) setUp(list);
    std::vector<Ref<Info>> all;
    for (const auto& [type, stock] : Me().GetResources()) {
      // What the player owns from the start is left out by number. This works because the
      // constants run from 801 to 807 without a gap; a type outside that range would be missing
      // from each result.
      if (int(type) >= int(kCrate) && int(type) <= int(kGrain)) all.push_back(stock);
    }
    list.SetItems(all);
    std::vector<std::pair<Resources, int>> shown;
    for (const Ref<Info>& item : list.Items()) {
      // A list may hold an empty entry, which is a null item and comes out as (Resources(), 0).
      shown.emplace_back(item ? item->Type : Resources(), item ? item->Level : 0);
    }
    return shown;
  }
};

TEST_F(ResourceInventoryViewTest, ThereIsAlwaysSomeTimeToTheNextUnit) {
  Own(kGrain, 1000);  // it has just been counted
  const ResourceInventoryView& view = ViewOf<ResourceInventoryView>(kGrain);
  // At 7200 an hour a unit takes half a second, so less than a second is left; the view rounds
  // this up to one and does not show zero.
  EXPECT_EQ(*view.TimeToNextWhole, TimeSpan::FromSeconds(1));
}

TEST_F(ResourceInventoryViewTest, ListsShowWhatThePlayerHasByClassLevelAndPiece) {
  Own(kHidden, 5);
  Own(kCrate, 2);
  Own(kIngot, 7, {2, 0, 5});
  using Plain = ResourceInventoryListView;
  // The hidden pack lacks the flag, and the ingots, which have levels, do not appear in the plain
  // list.
  EXPECT_THAT(Shown<Plain>(), ElementsAre(std::pair(kCrate, 0)));
  EXPECT_TRUE(Shown<Plain>([](Plain& list) { list.excludeClasses = {Pack}; }).empty());
  EXPECT_TRUE(Shown<Plain>([](Plain& list) { list.restrictToClasses = {Shield}; }).empty());

  using Levelled = LevelledResourceInventoryListView;
  struct Case {
    int lowest, highest, expanded;
    std::vector<int> levels;
  };
  // The player has levels 1 and 3. A bound of -1 sets no limit. Expanding adds levels he has none
  // of: up to 2 it fills the gap and gives 1, 2, 3, and up to 5 it goes on past what he owns.
  for (const Case& c : {Case{-1, -1, 0, {1, 3}}, Case{-1, -1, 2, {1, 2, 3}}, Case{3, -1, 0, {3}},
                        Case{-1, 1, 0, {1}}, Case{-1, -1, 5, {1, 2, 3, 4, 5}}}) {
    std::vector<int> levels;
    for (const auto& [type, level] : Shown<Levelled>([&](Levelled& list) {
           list.MinLevel = c.lowest;
           list.MaxLevel = c.highest;
           list.expandUpToLevel = c.expanded;
         })) {
      levels.push_back(level);
    }
    EXPECT_EQ(levels, c.levels);
  }

  server.Push(Server::UpdateEquipmentState{
      .equipmentAdded = {{.equipmentId = "a", .level = 1, .type = kHelm},
                         {.equipmentId = "b", .level = 3, .type = kHelm},
                         {.equipmentId = "c", .level = 2, .type = kBoots}}});
  // The pieces alone are not enough, because Shown starts from the stocks. The list then makes a
  // row for each piece, so a stock of 2 helms becomes one row of level 1 and one of level 3.
  Own(kHelm, 2);
  Own(kBoots, 1);
  using Pieces = EquipmentResourceInventoryListView;
  EXPECT_THAT(Shown<Pieces>(),
              ElementsAre(std::pair(kHelm, 1), std::pair(kHelm, 3), std::pair(kBoots, 2)));
  // When a slot is required but none has been set, nothing is shown instead of everything.
  EXPECT_TRUE(Shown<Pieces>([](Pieces& list) { list.requiresSlotRestriction = true; }).empty());
  EXPECT_THAT(Shown<Pieces>([](Pieces& list) {
                list.includeEmptyEntry = true;
                list.SetSlotRestriction(EquipmentSlots::Feet);
              }),
              ElementsAre(std::pair(Resources(), 0), std::pair(kBoots, 2)));
}

TEST_F(ResourceInventoryViewTest, WhatIsMeantForOthersIsNeitherListedNorCounted) {
  const auto badge = [] {
    return *NotificationState::UnseenNotifications[NotificationBadges::UnseenInventoryItems];
  };
  Own(kCrate, 1);
  // One crate is counted at this moment; taking it away leaves what the badge counts besides. Two
  // crates must then bring it to others + 2, or leave it at others when they are not meant for the
  // player.
  const int others = badge() - 1;
  for (const auto& [restriction, isMeant] :
       {std::pair(ResourceRestrictionTypes(), true), {ResourceRestrictionTypes::Disabled, false}}) {
    server.Push(Server::UpdateGameDefinitions{
        .resources = {{.type = kCrate,
                       .behaviour = Pack,
                       .flag = {{.type = FlagTypes::ShowInInventory, .value = true}},
                       .restriction = restriction}}});
    // The stock is sent again after the definition, so that it is counted under the new
    // restriction.
    Own(kCrate, 2);
    EXPECT_EQ(Shown<ResourceInventoryListView>().size(), isMeant ? 1 : 0);
    EXPECT_EQ(badge(), isMeant ? others + 2 : others);
  }
}

TEST_F(ResourceInventoryViewTest, OneIsUsedAtOnceAndOfSeveralThePlayerChooses) {
  auto& view = ViewOf<ResourceInventoryView>(kCrate);
  view.UseItem();  // there is none
  EXPECT_FALSE(GlobalSpinner::BlocksTouches());
  Own(kCrate, 1);
  EXPECT_EQ(view.CurrentAmount, 1);
  EXPECT_TRUE(view.Usable && view.IsFull);
  // While the request is held the use stays unfinished, so the busy state can be seen and the view
  // destroyed before the answer.
  world.game.Hold<Server::RequestConsumeResources>();
  view.UseItem();
  EXPECT_TRUE(view.UsingItem);
  EXPECT_TRUE(GlobalSpinner::BlocksTouches());
  view.Object().Destroy();  // the wait ends all the same
  Frames(1);
  world.game.Release();
  EXPECT_EQ(server.Next<Server::RequestConsumeResources>().resources.at(0).type, kCrate);
  EXPECT_TRUE(Until([] { return !GlobalSpinner::BlocksTouches(); }));

  Own(kCrate, 3);
  // The first view is gone, so a new one stands for the row; it must not be caught in the use that
  // has ended.
  auto& next = ViewOf<ResourceInventoryView>(kCrate);
  EXPECT_TRUE(Until([&] { return !next.UsingItem; }));
  next.UseItem();
  // With three in stock nothing is sent yet: the newest page asks how many, and offers the whole
  // stock.
  const GuiPageData page = DialogSystem::GetAllPageDatas().back();
  ASSERT_TRUE(page.parameters.As<ConsumeMultipleDialogParameters>());
  EXPECT_EQ(page.parameters.As<ConsumeMultipleDialogParameters>()->ResourceToConsume,
            ResourceAmount(kCrate, 3));
}

/// In a tunnel, for example, where nothing keeps him from opening another.
TEST_F(ResourceInventoryViewTest, WhatEachOfTwoPacksHeldIsToldOnce) {
  Own(kCrate, 1);
  Own(kHidden, 1);
  // The packs hold different amounts, 5 and 7 wood, so the two answers are not alike.
  world.game.On<Server::RequestConsumeResources>([](auto& client, const auto& request) {
    const int amount = request.resources.at(0).type == kCrate ? 5 : 7;
    client.Push(
        Server::ConsumeResourcesResult{.resources = {{.type = Resources::Wood, .amount = amount}}});
  });
  ItemUse::Use({{kCrate, 1}});
  ItemUse::Use({{kHidden, 1}});
  EXPECT_TRUE(Until(HearsAnswers()));
  // There is one page for each pack. If both uses took each answer for their own, there would be
  // four.
  EXPECT_EQ(DialogSystem::GetAllPageDatas().size(), 2);
}

TEST_F(ResourceInventoryViewTest, WhatIsThrownAwayIsWhatThePlayerWasAskedAbout) {
  Own(kCrate, 1);
  Own(kIngot, 2, {2});
  auto& view = SceneObject::New("row").Add<ResourceInventoryView>();
  const auto show = [&](Resources type) { view.SetItem(Me().GetInventoryInfo(type)); };
  show(kCrate);
  view.Discard();
  show(kIngot);  // the row is used again while he thinks
  // For a single crate a plain confirmation is enough. Its action must have kept the crate it
  // asked about, since the row holds ingots by now.
  DialogSystem::GetAllPageDatas().back().parameters.As<ConfirmationDialogParameters>()->okAction();
  auto request = server.Next<Server::DiscardResources>();
  EXPECT_EQ(request.type, kCrate);
  EXPECT_EQ(request.amount, 1);

  Own(kCrate, 3);
  show(kCrate);
  view.Discard();
  const GuiPageData page = DialogSystem::GetAllPageDatas().back();
  const auto* question = page.parameters.As<ConsumeMultipleDialogParameters>();
  ASSERT_TRUE(question && question->Discarding);
  question->ConsumedCallback(0);  // he keeps them: the server would take that for all
  question->ConsumedCallback(2);
  // The next request to arrive is the one for 2, which shows that the choice of 0 has sent
  // nothing.
  EXPECT_EQ(server.Next<Server::DiscardResources>().amount, 2);
}

TEST_F(ResourceInventoryViewTest, TicketsAreOfUseOnceTheyPayForADraw) {
  using Bundle = Server::StoreBundleDefinition;
  server.Push(Server::UpdateGameDefinitions{
      .resources = {{.type = kTicket, .category = LootCategories::PremiumDrawTickets}}});
  Own(kTicket, 2);
  struct Case {
    Bundle offer;
    bool isEnough;
  };
  // The player has 2 tickets. A price of 3 is too high, but a discount price of 2 counts in its
  // place. A draw pack is priced by its tiers, and one within reach is enough: 10 is too much, yet
  // the tier that costs 1 makes the tickets useful.
  for (const Case& c :
       {Case{{.resource = {kTicket}, .resourceCost = {3}}, false},
        Case{{.resource = {kTicket}, .resourceCost = {3}, .discountCost = {2}}, true},
        Case{{.isDrawPack = true, .tiers = {{.resource = kTicket, .resourceCost = 3}}}, false},
        Case{{.isDrawPack = true,
        .tiers = {{.tierId = 1, .resource = kTicket, .resourceCost = 10},
                  {.tierId = 2, .resource = kTicket, .resourceCost = 1}}},
             true}}) {
    Bundle offer = c.offer;
    // The id stays the same, so each offer replaces the last; otherwise the affordable second one
    // would spoil the third case.
    offer.storeBundleId = StoreBundles(1);
    server.Push(Server::UpdateStoreBundles{.storeBundlesUpdated = {offer}});
    Frames(2);
    EXPECT_EQ(ViewOf<ResourceInventoryView>(kTicket).CanAfford, c.isEnough);
  }
}

TEST_F(ResourceInventoryViewTest, ACounterRisesWhenTheIconsSetOut) {
  Own(kGrain, 1000);
  auto& counter = ViewOf<AnimatedResourceInventoryView>(kGrain);
  EXPECT_EQ(counter.CurrentAmount, 1000);
  Own(kGrain, 1002);  // what it grows by in a second
  EXPECT_EQ(counter.CurrentAmount, 1002);

  // Two gains, of 100 and of 50, wait side by side, and the counter stays at 1002 until icons set
  // out.
  Own(kGrain, 1102);
  Own(kGrain, 1152);
  EXPECT_EQ(counter.CurrentAmount, 1002);
  ResourceEmitter::onResourceEmission(kGrain);
  // One emission sets free one gain, the oldest first. Counting takes about a second, so after 0.5
  // seconds half of the 100 has been added: 1002 + 50 = 1052. The tolerance of 11 leaves room for
  // about one frame, which is worth 10.
  Frames(5, 0.1);
  EXPECT_NEAR(counter.CurrentAmount, 1052, 11);
  Frames(7, 0.1);
  EXPECT_EQ(counter.CurrentAmount, 1102);
  ResourceEmitter::onResourceEmission(kGrain);
  Frames(12, 0.1);
  EXPECT_EQ(counter.CurrentAmount, 1152);

  Own(kGrain, 1052);  // paid
  // A loss waits for no icon: the counter starts down at once.
  EXPECT_TRUE(counter.IsAnimating());
  Frames(12, 0.1);
  EXPECT_EQ(counter.CurrentAmount, 1052);

  Own(kGrain, 2000);  // bought: no icon comes
  // Without an emission the gain is still held back after 4 seconds, but 2.5 seconds later it has
  // been counted in full, so the wait for icons has a limit.
  Frames(40, 0.1);
  EXPECT_EQ(counter.CurrentAmount, 1052);
  Frames(25, 0.1);
  EXPECT_EQ(counter.CurrentAmount, 2000);
}

/// The row above goes, since he has thrown away all of that before.
TEST_F(GivenOnceTest, WhatIsThrownAway) {
  OpenPage(GuiPageIdentifier::s_menu_player_inventory);
  Press("materials_tab");
  const Resources ingot = Item("IronIngot");
  const auto throwAway = [&] {
    for (const auto& row : Scenes::FindAll<ResourceInventoryView>(SceneObject::Inactive::Skipped)) {
      const bool isMeant = row->ResourceType == ingot && row->Level == 2;
      // The presses below find their row by name. Names are given anew at each call, because a row
      // may show another item by then and must lose the old name.
      row->Object().name = isMeant ? "ingots" : "others";
    }
    PressIfLet("ingots/discard");
    PressIfLet("consume/discard");
  };
  // The first request is held, so the second try falls into the time when its answer is still
  // missing.
  world.game.Hold<Server::DiscardResources>();
  throwAway();
  // The stock changes between the two tries, so the rows shift while the first request is on its
  // way.
  world.Shared<Stock>().Discard(ingot, 1, 0);
  server.Push(world.Shared<Stock>().Changes());
  throwAway();
  world.game.Release();
  // Both tries mean the same ingots, so they may count as one discard only.
  EXPECT_EQ(Given<Server::DiscardResources>(), 1);
}

}  // namespace
