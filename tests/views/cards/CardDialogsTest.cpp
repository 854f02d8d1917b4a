// What players do with their cards, by touches.
#include "enums/CardTypes.h"
#include "enums/CommanderStates.h"
#include "enums/Commanders.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/cards/CardDetailDialogParameters.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/CardStatsBreakdown.h"
#include "model/map/BookmarkState.h"
#include "protocol/Cards.h"
#include "protocol/Definitions.h"
#include "protocol/Snapshots.h"
#include "session/SessionTest.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/GuiPageLoader.h"
#include "views/cards/CardDetailDialog.h"
#include "views/cards/CardStatsView.h"
#include "views/cards/CardView.h"
#include "views/cards/SacrificeQuestion.h"
#include "views/requirements/RequirementView.h"

namespace {

// The tests run a whole session: each starts the client, enters the game and then works on cards
// that the server has given the player. Changes travel to the server and back, so results are
// awaited with Until and not read right after a tap.
class CardDialogsTest : public SessionTest {
 protected:
  using Group = CardInventoryState::Group;

  static Ref<Monster> Own(const std::string& id) {
    return CardInventoryState::Instance->GetMonsters(Group::Real)[id];
  }
  /// A commander who serves nobody yet.
  static Ref<Commander> ForHire() {
    // The filter lets everyone pass, and the search then takes the first who is marked IsFake. The
    // result is null if there is none, so callers assert it before use.
    const auto all = CardInventoryState::Instance->GetCommanders(CommanderFilterType::Unlocked,
                                                                 {kNoOwner, [] { return true; }});
    const auto free = std::ranges::find_if(all, [](const auto& one) { return one->IsFake; });
    return free == all.end() ? nullptr : *free;
  }
  void Open(const Ref<Card>& card, const std::vector<Ref<Card>>& cards = {}) {
    // The cards are copied into the lambda because the dialog may ask for them after this function
    // has returned. With the default empty list, the dialog gets a card without neighbours.
    CardDetailDialogParameters{.Card = card, .Cards = {kNoOwner, [cards] { return cards; }}}.Show();
    ASSERT_TRUE(Until([&] { return !GuiPageLoader::IsLoading() && !DialogSystem::Empty(); }));
    Frames(10, 0.05);
  }
  static int Owned(Resources type) { return PlayerState::me->GetResourceCurrentAmount(type); }
};

TEST_F(CardDialogsTest, ThePlayerStepsThroughHisMonstersAndMarksOne) {
  Start();
  ASSERT_TRUE(EntersGame());
  Open(Own("m2"), {Own("m1"), Own("m2"), Own("m3")});
  EXPECT_EQ(The<CardDetailDialog>("details").CardIndex, 1);
  EXPECT_EQ(*The<CardDetailDialog>("details").RaceAndCost, "Heath · Cost 6");
  EXPECT_TRUE(The<CardDetailDialog>("details").IsTired);
  TapOnceThere("next");
  // From place 1 of three, the first step leads to "m3" and the second wraps round to "m1".
  TapOnceThere("next");
  EXPECT_EQ(The<CardView>("card").Item(), Own("m1"));
  ASSERT_TRUE(Own("m1")->IsFavourite);
  TapOnceThere("favourite");
  // The end of NetworkBusy is awaited too, so that the change has been answered and is not merely
  // on its way.
  EXPECT_TRUE(Until([] { return !Own("m1")->IsFavourite && !Own("m1")->NetworkBusy; }));
}

TEST_F(CardDialogsTest, WhoeverLeavesTheListLeavesHisPlaceToTheNext) {
  Start();
  ASSERT_TRUE(EntersGame());
  std::vector<Ref<Card>> listed{Own("m1"), Own("m2"), Own("m3")};
  // Unlike Open, this hands over the list by reference, so that the erasure below reaches the
  // dialog when it asks again.
  CardDetailDialogParameters{.Card = Own("m2"), .Cards = {kNoOwner, [&] { return listed; }}}.Show();
  ASSERT_TRUE(Shows(Page::s_dialog_monster_details));
  listed.erase(listed.begin() + 1);
  // The update is empty; it serves to make the dialog ask for its cards anew.
  world.game.Push(Server::UpdateInventoryState{});
  EXPECT_TRUE(Until([this] { return The<CardDetailDialog>("details").NumCards == 2; }));
  // "m3" has moved up to place 1, which "m2" held. The step must lead to him; counting on from the
  // old place would pass him by and wrap to "m1".
  TapOnceThere("next");
  EXPECT_EQ(The<CardView>("card").Item(), Own("m3"));
}

TEST_F(CardDialogsTest, PointsAreSpentOnceAndTakenBackForATokenOrGold) {
  Start();
  ASSERT_TRUE(EntersGame());
  const Ref<Monster> stag = Own("m2");
  Open(stag);
  TapOnceThere("points");
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_stat_points; }));
  Frames(20, 0.05);
  ASSERT_EQ(The<CardStatsView>("stat_points").PointsAvailable, 3);
  // There is one tap more than there are points. The fourth must do nothing, so taking one back
  // leaves 3 - 1 = 2, and applying them leaves 1 of the 3 points unspent.
  for (int i = 0; i < 4; ++i) Tap("attack_points/add");
  Tap("attack_points/take");
  EXPECT_EQ(The<CardStatsView>("stat_points").TotalPointsAssigned, 2);
  TapOnceThere("apply");
  ASSERT_TRUE(Until([&] { return stag->Stats[Stats::StatPoints] == 1; }));
  // The points dialog has to be gone first, because the next tap is meant for the details beneath
  // it.
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() != Page::s_dialog_stat_points; }));

  // This way back is paid for with a reset token: the points return to 3 and exactly one token is
  // used up.
  const int resets = Owned(Resources::CardStatsReset);
  TapOnceThere("points");
  TapOnceThere("take_back");
  TapOnceThere("use");
  TapOnceThere("question/ok");
  EXPECT_TRUE(Until([&] { return stag->Stats[Stats::StatPoints] == 3; }));
  EXPECT_EQ(Owned(Resources::CardStatsReset), resets - 1);

  // There is none left: the next time it takes gold.
  auto shows = [&](Page page) {
    ASSERT_TRUE(Until([=] { return DialogSystem::CurrentlyOpenPage() == page; }));
    Frames(20, 0.05);
  };
  shows(Page::s_dialog_stat_points);
  Tap("attack_points/add");
  TapOnceThere("apply");
  ASSERT_TRUE(Until([&] { return stag->Stats[Stats::StatPoints] == 2; }));
  shows(Page::s_dialog_monster_details);
  const int gold = Owned(Resources::Gold);
  TapOnceThere("points");
  TapOnceThere("take_back");
  TapOnceThere("buy");
  // Paying with gold takes two questions in a row, and both have a button called "ok". It is
  // therefore looked up inside the page that is expected and pressed at its centre, so the other
  // page's button cannot be hit.
  for (Page question : {Page::s_dialog_confirmation, Page::s_dialog_purchase_confirm}) {
    shows(question);
    const Handle<SceneObject> ok = GuiPageLoader::GetLoadedPage(question)->Object().Find("ok");
    ASSERT_TRUE(ok);
    const RectTransform& place = *ok->GetTransform().AsRect();
    finger.Down(place.LocalToWorld().Point(place.LocalRect().Centre()).XY());
    // A frame passes between down and up, so that the press and the release are handled one after
    // the other.
    Frames(1);
    finger.Up();
    Frames(1);
  }
  EXPECT_TRUE(Until([&] { return stag->Stats[Stats::StatPoints] == 3; }));
  // Only a fall in gold is asked for, so the test holds whatever the price is.
  EXPECT_LT(Owned(Resources::Gold), gold);
}

TEST_F(CardDialogsTest, WhereAStatComesFromIsAskedOfTheServer) {
  Start();
  ASSERT_TRUE(EntersGame());
  const auto stag = RefCast<Monster>(Own("m2"));
  // The breakdown is set back to local data first. Otherwise one that had come from the server
  // earlier would satisfy the wait at once.
  stag->ResetStatsBreakdownToLocalData();
  DialogSystem::ShowPage(
      {Page::s_dialog_stat_breakdown, CardStatBreakdownDialogParameters{stag, Stats::Attack}});
  EXPECT_TRUE(Until([&] { return !stag->StatsBreakdown->IsLocal(); }));
}

TEST_F(CardDialogsTest, ASharedCardIsShownToOthers) {
  Start();
  ASSERT_TRUE(EntersGame());
  std::string hash;
  GameServer4X::_onSnapshotCardResult +=
      {kNoOwner, [&](const auto& result) { hash = result.cardSnapshotHash.value_or(""); }};
  Open(Own("m1"));
  TapOnceThere("share");
  ASSERT_TRUE(Until([&] { return !hash.empty(); }));
  // The details of the player's own card are closed before the shared one is requested, since both
  // use the same page and the wait below could not tell them apart.
  DialogSystem::CloseAllPages();
  ASSERT_TRUE(Until([] { return DialogSystem::Empty(); }));
  BookmarkState::Instance->RequestCardSnapshot(hash, CardTypes::Monster);
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_monster_details; }));
  Frames(10, 0.05);
  EXPECT_TRUE(The<CardView>("card").IsSnapshot);
  EXPECT_FALSE(The<CardDetailDialog>("details").IsEditable);
  const auto own = RefCast<Monster>(Own("m1")),
             shared = RefCast<Monster>(The<CardView>("card").Item());
  // The shared card is built from the snapshot and not taken from the inventory, so its skills are
  // compared with those of the original.
  EXPECT_EQ(shared->Skills.size(), own->Skills.size());
  EXPECT_GT(shared->GetSingleStatBreakdown(Stats::Attack).Total, own->GetStat(Stats::Attack))
      << "it has grown with its levels";
}

TEST_F(CardDialogsTest, TroopsAreTrainedFromTheDetails) {
  Start();
  ASSERT_TRUE(EntersGame());
  const Ref<Monster> boar = Own("m8");
  Open(boar);
  TapOnceThere("produce");
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_monster_production; }));
  TapOnceThere("train");
  // Troops in production alone would not do: the card must also be free again after the answer.
  EXPECT_TRUE(Until([&] { return boar->TroopsInProduction() > 0 && !boar->NetworkBusy; }));
}

TEST_F(CardDialogsTest, ALockedCommanderTellsWhatHeAsksFor) {
  Start();
  ASSERT_TRUE(EntersGame());
  const auto all = CardInventoryState::Instance->GetCommanders(CommanderFilterType::All, {});
  const auto locked = std::ranges::find_if(all, [](const auto& one) { return one->IsLocked(); });
  ASSERT_NE(locked, all.end());
  Open(*locked);
  EXPECT_FALSE(UsableWidget("hire"));
  EXPECT_FALSE(UsableWidget("share")) << "there is nothing to share yet";
  // The list must start with the commander's own first prerequisite, so the needs shown are really
  // his.
  const auto needs = The<RequirementListView>("needs").Items();
  ASSERT_FALSE(needs.empty());
  EXPECT_EQ(needs.front().entityType, (*locked)->Prerequisites.front().entityType);
}

TEST_F(CardDialogsTest, ACommanderIsHiredAndLetGo) {
  Start();
  ASSERT_TRUE(EntersGame());
  const int points = Owned(Resources::CommanderPoints);
  const Ref<Commander> free = ForHire();
  ASSERT_TRUE(free);
  // The kind is noted because the hired commander is looked up by it. The entry offered for hire
  // need not be the object that the inventory holds afterwards.
  const Commanders kind = free->CardId();
  Open(free);
  TapOnceThere("hire");
  auto hired = [&] { return CardInventoryState::Instance->GetCommanderByType(kind); };
  // Hiring raises the commander points, so their rise shows that the server's answer is in.
  // Letting him go must bring them back to exactly the number noted at the start.
  ASSERT_TRUE(Until([&] { return hired() && Owned(Resources::CommanderPoints) > points; }));
  // The open dialog has to move from the offer to the hired commander by itself; the release that
  // follows acts on the card shown there.
  ASSERT_TRUE(Until([&] { return The<CardView>("card").Item() == hired(); }));
  EXPECT_EQ(The<CardDetailDialog>("details").CommanderPointsCurrent,
            Owned(Resources::CommanderPoints));
  TapOnceThere("release");  // it stands where "hire" stood
  // Cancelling comes first, to show that the question can be declined and asked again.
  TapOnceThere("question/cancel");
  TapOnceThere("release");
  TapOnceThere("question/ok");
  EXPECT_TRUE(Until([&] { return Owned(Resources::CommanderPoints) == points; }));
}

TEST_F(CardDialogsTest, OtherDialogsKeepNoCommanderFromComingOrGoing) {
  Start();
  ASSERT_TRUE(EntersGame());
  const Ref<Commander> free = ForHire();
  ASSERT_TRUE(free);
  const Commanders kind = free->CardId();
  Open(free);
  // The answer is held until another dialog covers the details. They must take in the hired
  // commander while covered and show him once they are on top again.
  world.game.Hold<Server::HireCommander>();
  TapOnceThere("hire");
  DialogSystem::ShowPage({Page::s_dialog_vip_rules});
  ASSERT_TRUE(Shows(Page::s_dialog_vip_rules));
  world.game.Release();
  auto hired = [&] { return CardInventoryState::Instance->GetCommanderByType(kind); };
  ASSERT_TRUE(Until([&] { return bool(hired()); }));
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Shows(Page::s_dialog_commander_details));
  EXPECT_EQ(The<CardView>("card").Item(), hired());

  TapOnceThere("release");
  ASSERT_TRUE(Shows(Page::s_dialog_confirmation));
  // With this page queued behind the question, something other than the details comes next after
  // "ok". The release must go through all the same.
  DialogSystem::EnqueuePageAfterCurrent({Page::s_dialog_vip_rules});
  TapOnceThere("question/ok");
  // The lookup must still find him, since the result is used unchecked: letting a commander go
  // changes his state but keeps him in the inventory.
  EXPECT_TRUE(Until([&] { return hired()->CommanderState != CommanderStates::Hired; }));
}

TEST_F(CardDialogsTest, GoldSparesACommanderTheWayHome) {
  Start();
  ASSERT_TRUE(EntersGame());
  const Ref<Commander> odrun =
      CardInventoryState::Instance->GetCommanders(CardInventoryState::Group::Real)["k3"];
  ASSERT_TRUE(odrun);
  // The record carries the id and card of the commander that the player already has. Pushed as an
  // added card, it updates that commander, and so the reference taken above sees the new state.
  Server::Card record{.id = "k3",
                      .cardId = odrun->UniqueCardId,
                      .isCommander = true,
                      .productionEndTime = LocalWorld::Now() + 1000 * 1000,
                      .commanderState = CommanderStates::Releasing,
                      .statLevel = 1};
  // The time step is set here so that the price does not hang on other definitions. With a step of
  // 600 and an end 1000 * 1000 from now, the details must ask for 20 gold.
  world.game.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GlobalSettings::QuickReleaseTimeStepSeconds, .value = "600"}}});
  world.game.Push(Server::UpdateInventoryState{.cardsAdded = {record}});
  ASSERT_TRUE(Until([&] { return odrun->CommanderState == CommanderStates::Releasing; }));
  // The record is changed only after it was pushed as releasing, and before the handler below
  // copies it. The order matters: the copy is the server's answer, and it must say that the
  // commander is available.
  record.commanderState = CommanderStates::Available;
  world.game.On<Server::QuickReleaseCommander>([record](auto& client, const auto&) {
    client.Push(Server::UpdateInventoryState{.cardsAdded = {record}});
  });

  Open(odrun);
  EXPECT_EQ(The<CardDetailDialog>("details").QuickReleasePrice.Get<ResourceAmount>(),
            ResourceAmount::Gold(20));
  // While he is on his way, the ordinary release is hidden and "leave_at_once" is offered in its
  // place. That button must vanish in turn once he is available.
  EXPECT_FALSE(Named("release").ActiveInHierarchy());
  TapOnceThere("leave_at_once");
  TapOnceThere("question/ok");
  ASSERT_TRUE(Until([&] { return odrun->CommanderState == CommanderStates::Available; }));
  EXPECT_EQ(world.game.Take<Server::QuickReleaseCommander>()->cardId, odrun->CardId());
  EXPECT_TRUE(Until([&] { return !Named("leave_at_once").ActiveInHierarchy(); }));
}

TEST_F(CardDialogsTest, OfTwoAlikeThePlayerSeesTheOneThatHeChose) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Both are made from one card id, so nothing but their identity tells them apart. A search by
  // card id would stop at the first and give place 0 instead of 1.
  const auto first = New<Monster>(Own("m1")->CardId()), second = New<Monster>(first->CardId());
  Open(second, {first, second});
  EXPECT_EQ(The<CardView>("card").Item(), second);
  EXPECT_EQ(The<CardDetailDialog>("details").CardIndex, 1);
}

TEST_F(CardDialogsTest, PointsThatWereNotAppliedAreForgotten) {
  Start();
  ASSERT_TRUE(EntersGame());
  Open(Own("m2"));
  // The check for 3 points is part of opening, so the second call is the real test: the point
  // assigned in between must not have been kept when the dialog was closed.
  auto open = [&] {
    TapOnceThere("points");
    ASSERT_TRUE(
        Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_stat_points; }));
    Frames(20, 0.05);
    EXPECT_EQ(The<CardStatsView>("stat_points").PointsAvailable, 3);
  };
  open();
  Tap("attack_points/add");
  EXPECT_EQ(The<CardStatsView>("stat_points").PointsAvailable, 2);
  DialogSystem::CloseCurrentPage();
  open();
}

TEST_F(CardDialogsTest, AFavouriteIsSacrificedOnlyAfterASecondQuestion) {
  Start();
  ASSERT_TRUE(EntersGame());
  const Ref<Monster> drake = Own("m1");
  ASSERT_TRUE(drake->IsFavourite);
  const std::string name = StringTable::GetString(drake->Labels[LabelTypes::Name]);
  const auto asked = [] {
    return DialogSystem::GetAllPageDatas().back().parameters.As<ConfirmationDialogParameters>();
  };
  int confirmed = 0;
  // The first question lists all the cards, which puts a comma after the drake's name. The second
  // names the favourite alone, between a colon and a full stop, and the other card must not appear
  // in it.
  AskToSacrifice({drake, Own("m14")}, {kNoOwner, [&] { ++confirmed; }});
  EXPECT_THAT(asked()->infoText.ToString(), testing::HasSubstr(name + ", "));
  // The action is copied before it is called, because it puts up the second question while it runs
  // and must not depend on the first one's parameters lasting that long. Nothing counts as
  // confirmed until the second action has run.
  Callback<void()>(asked()->okAction)();
  EXPECT_EQ(confirmed, 0);
  EXPECT_THAT(asked()->infoText.ToString(), testing::HasSubstr(": " + name + "."));
  Callback<void()>(asked()->okAction)();
  EXPECT_EQ(confirmed, 1);
}

TEST_F(CardDialogsTest, ACardThatIsNotTakenStaysUsable) {
  Start();
  ASSERT_TRUE(EntersGame());
  const Ref<Monster> toad = Own("m14");
  world.game.Refuse<Server::DiscardCards>();
  // Together with the refusal above, this delays the "no" until the release below. In between the
  // card is busy and the dialogs have closed.
  world.game.Hold<Server::DiscardCards>();
  Open(toad);
  TapOnceThere("discard");
  TapOnceThere("question/ok");
  ASSERT_TRUE(Until([&] { return bool(toad->NetworkBusy); }));
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  // The page is destroyed while its request is still open. The answer must free the card even
  // though the dialog that asked is gone; otherwise the card would stay busy for good.
  GuiPageLoader::UnloadPage(Page::s_dialog_monster_details);
  Frames(2);
  world.game.Release();
  EXPECT_TRUE(Until([&] { return !toad->NetworkBusy; }));
  // The refusal must leave the same object in the inventory, not a new one under the same id.
  EXPECT_EQ(Own("m14"), toad);
}

}  // namespace
