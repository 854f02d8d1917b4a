/*
 * Plays through the quest dialog: its tabs of quest sets, the list of the chosen set, and the
 * quest selected in it. The tests push quests as the server would, touch tabs and rows, and read
 * the result from the page and its views. Choosing a quest or leaving a set changes what counts as
 * seen, so the order of the steps matters for the numbers expected.
 */
#include "events/quests/QuestPage.h"

#include "definitions/QuestDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "events/quests/QuestSetView.h"
#include "events/quests/QuestStateWidget.h"
#include "model/PagesTest.h"
#include "model/quests/QuestPageParameters.h"
#include "model/quests/QuestState.h"
#include "protocol/Quests.h"
#include "views/quests/QuestView.h"

namespace {

using Page = GuiPageIdentifier;

class QuestPageTest : public PagesTest {
 protected:
  static QuestState& State() { return *QuestState::Instance; }
  // Without parameters the page picks the set itself. The check for the dialog is an EXPECT
  // because an ASSERT can't be used in a function that returns a value.
  QuestPage& Open(const GuiPageParameters& parameters = {}) {
    DialogSystem::ShowPage({Page::s_dialog_quests, parameters});
    EXPECT_TRUE(Shows(Page::s_dialog_quests));
    Frames(10, 0.05);
    return *GuiPageLoader::GetLoadedPage(Page::s_dialog_quests)->Object().Get<QuestPage>();
  }
  /// The views of sets stand in the tabs.
  QuestSetView& Tab(QuestSets set) {
    // The view found is dereferenced at once, so the set must have a tab in the open dialog.
    return *The<DynamicListView<QuestSetView>>("tabs").FindView(
        [set](const QuestSetView& view) { return view.Set == set; });
  }
  // Works only for a quest of the set that is shown, as the others have no row.
  QuestView& Row(const Ref<Quest>& quest) {
    return *The<QuestListView>("quest_list").FindView([&](const QuestView& view) {
      return view.Item() == quest;
    });
  }
  // Replaces the whole daily set, so an empty vector clears it. An UpdateQuestState, by contrast,
  // changes the quests that it names.
  void Push(std::vector<Server::Quest> quests) {
    server.Push(Server::UpdateDailyQuests{.quests = std::move(quests), .set = QuestSets::Daily});
  }
};

TEST_F(QuestPageTest, WhatThePlayerLeavesCountsAsSeen) {
  const auto& badge = SceneObject::New("badge").Add<QuestStateWidget>();
  // Both counts are taken before the dialog opens, since opening it already marks a quest as seen.
  const int all = badge.UnseenQuestCount;
  const int daily = State().CountUnseenQuests(QuestSets::Daily);
  // With a single daily quest, selecting it would leave none unseen, and the steps below couldn't
  // be told apart.
  ASSERT_GT(daily, 1);
  QuestPage& page = Open(QuestPageParameters{QuestSets::Daily});
  EXPECT_EQ(page.Quests->size(), std::size_t(daily));
  EXPECT_EQ(page.SelectedQuest, page.Quests->front());
  EXPECT_TRUE(Row(page.SelectedQuest).IsSelected);
  // The page selects the first quest by itself, and that one counts as seen at once.
  EXPECT_EQ(Tab(QuestSets::Daily).UnseenQuestCount, daily - 1);

  Tap(Tab(QuestSets::Tharnum).Object());
  Frames(2);
  EXPECT_EQ(page.CurrentSet->get()->questSet, QuestSets::Tharnum);
  // Leaving the daily set marks all of its quests as seen, and the first quest of the next set is
  // selected. With 3 daily quests the badge thus falls by 3 + 1 = 4.
  EXPECT_EQ(badge.UnseenQuestCount, all - daily - 1);
  DialogSystem::CloseCurrentPage();
  // Closing the dialog counts as leaving the set too.
  EXPECT_EQ(State().CountUnseenQuests(QuestSets::Tharnum), 0);
  Open();
  // The set shown last comes back when the page is opened without parameters.
  EXPECT_TRUE(Tab(QuestSets::Tharnum).IsSelected);
}

TEST_F(QuestPageTest, TheHeadingTellsOfTheSetThatIsShown) {
  Open(QuestPageParameters{QuestSets::Tharnum});
  const auto& heading = The<QuestSetView>("content/set");
  // Starts with another set than the one the page was opened with, so that already the first touch
  // has to change the heading.
  for (const QuestSets set : {QuestSets::Daily, QuestSets::Tharnum, QuestSets::Alliance}) {
    Tap(Tab(set).Object());
    Frames(2);
    EXPECT_EQ(heading.Set, set);
    EXPECT_EQ(heading.IsTimed, set != QuestSets::Tharnum);
  }
}

TEST_F(QuestPageTest, WhatIsClaimedGoesAndTheNextIsChosen) {
  // These two serve only for their definitions; the quests pushed below have server ids of their
  // own.
  const Ref<Quest> some = State().FindQuestById(Quests(CRCUtils::GenerateInt("DailyBuild")));
  const Ref<Quest> other = State().FindQuestById(Quests(CRCUtils::GenerateInt("DailySale")));
  Push({{.questId = some->QuestID, .completed = true, ._id = "done"},
        {.questId = other->QuestID, ._id = "next"}});
  QuestPage& page = Open(QuestPageParameters{QuestSets::Daily});
  EXPECT_EQ(Tab(QuestSets::Daily).QuestsToClaimCount, 1);
  EXPECT_EQ(page.SelectedQuest->get()->ServerID, "done");

  // The choice stays while the list does.
  Tap(*Row(State().Quests["next"]).Object().Find("title"));
  Frames(2);
  EXPECT_EQ(page.SelectedQuest->get()->ServerID, "next");
  // Only the progress changes, to 1 of 3, and this must not move the choice back to the first
  // quest.
  server.Push(Server::UpdateQuestState{
      .quests = {{.questId = other->QuestID, .target = 3, .progress = 1, ._id = "next"}}});
  EXPECT_EQ(page.SelectedQuest->get()->ServerID, "next");

  // Once claimed, a quest leaves the list. The choice is on the other one and stays there.
  server.Push(Server::UpdateQuestState{
      .quests = {{.questId = some->QuestID, .completed = true, .claimed = true, ._id = "done"}}});
  EXPECT_EQ(page.Quests->size(), 1u);
  EXPECT_EQ(page.SelectedQuest->get()->ServerID, "next");
  // With the set empty there is nothing to choose, so the selection is null and the list shows its
  // notice instead.
  Push({});
  EXPECT_FALSE(*page.SelectedQuest);
  EXPECT_TRUE(Named("quest_list/empty").ActiveInHierarchy());
}

TEST_F(QuestPageTest, WhoJoinsAnAllianceCanCollectItsRewards) {
  // Sets the alliance and raises the event that tells the open page of it. An empty id means no
  // alliance.
  const auto join = [](const std::string& alliance) {
    PlayerState::me->AllianceId = alliance;
    PlayerState::_onUpdateMe();
  };
  // Kept before it is cleared, so that the player can join the same alliance again later.
  const std::string alliance = PlayerState::me->AllianceId;
  join("");
  const Ref<Quest> quest = State().FindQuestById(Quests(CRCUtils::GenerateInt("AllianceBuild")));
  server.Push(Server::UpdateDailyQuests{
      .quests = {{.questId = quest->QuestID, .completed = true, ._id = "done"}},
      .set = QuestSets::Alliance});
  Open(QuestPageParameters{QuestSets::Alliance});
  // Looks for the row at each call, as the list may have given the quest another view in between.
  const auto canCollect = [&] {
    return Row(State().Quests["done"]).Object().Find("collect")->ActiveInHierarchy();
  };
  EXPECT_FALSE(canCollect());
  EXPECT_TRUE(Row(State().Quests["done"]).LacksAlliance) << "and the player doesn't read why";
  EXPECT_TRUE(Named("right/join").ActiveInHierarchy());
  join(alliance);
  // The dialog stays open the whole time, so the button must appear through the event alone.
  EXPECT_TRUE(canCollect());
  EXPECT_FALSE(Named("right/join").ActiveInHierarchy());
}

}  // namespace
