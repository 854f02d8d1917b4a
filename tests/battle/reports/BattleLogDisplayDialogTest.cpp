/*
 * Opens the dialog for battle reports with lists of log ids and checks how it pages, what it lays
 * out, and how it hands over to the replay and returns. The parameters carry the ids, a total
 * count and callbacks through which the dialog turns to whoever opened it. The tests enter the
 * game before they show the page, and wait for titles, positions or flags because the content of a
 * report arrives later than the dialog itself. Watching empties the dialog stack, so the report
 * has to be restored afterwards from what was remembered.
 */
#include "battle/reports/BattleLogDisplayDialog.h"

#include "battle/replay/BattlePlayback.h"
#include "engine/objects/RectTransform.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/ScrollView.h"
#include "enums/BattleLogInfoTypes.h"
#include "enums/ReportTypes.h"
#include "enums/Resources.h"
#include "protocol/BattleLog.h"
#include "protocol/Snapshots.h"
#include "session/SessionTest.h"
#include "views/cards/CardView.h"

namespace {

class BattleLogDisplayDialogTest : public SessionTest {
 protected:
  static bool IsWatching() {
    const auto playback = Scenes::FindFirst<BattlePlayback>();
    return playback && playback->IsPlaying;
  }
  // Needs a dialog in the scene, since the result of the search is used at once; the tests open
  // the page before they call this.
  static bool CanWatch() { return Scenes::FindFirst<BattleLogDisplayDialog>()->CanWatch; }
  bool Shows(const std::string& title) {
    return Until([&] {
      const auto dialog = Scenes::FindFirst<BattleLogDisplayDialog>();
      // All three must hold at once: a dialog can be found while another page is on top, and its
      // title may still belong to the battle before.
      return dialog && DialogSystem::CurrentlyOpenPage() == Page::s_dialog_battle_report &&
             *dialog->Title == title;
    });
  }
};

TEST_F(BattleLogDisplayDialogTest, ABattleIsReadWatchedAndReadAgain) {
  Start();
  ASSERT_TRUE(EntersGame());
  int pagesAskedFor = 0;
  BattleLogDisplayDialogParameters reports(std::vector<std::string>{"forest", "nest"});
  // Three are announced but two ids are given, so the step beyond the second battle cannot be
  // served from the list.
  reports.totalLogCount = 3;
  reports.onNextPage = {kNoOwner, [&] { ++pagesAskedFor; }};
  DialogSystem::ShowPage({Page::s_dialog_battle_report, reports});
  ASSERT_TRUE(Shows("The forest is yours"));
  EXPECT_EQ(*TextOf("position")->text, "1 / 3");
  TapOnceThere("next");
  // The position is awaited instead of a title, as the title of the second battle is first learned
  // below.
  ASSERT_TRUE(Until([this] { return *TextOf("position")->text == "2 / 3"; }));
  ASSERT_TRUE(Until(CanWatch));
  // Kept as a plain copy, to recognise the same battle after paging away and after the replay.
  const std::string second = Scenes::FindFirst<BattleLogDisplayDialog>()->Title;
  EXPECT_FALSE(The<DynamicListView<CardView>>("attackers").Items().empty());
  EXPECT_FALSE(The<DynamicListView<CardView>>("defenders").Items().empty());
  EXPECT_NE(second, "The forest is yours");
  TapOnceThere("next");  // whoever opened the dialog turns his page
  // The callback counts and delivers nothing, so the dialog stays at the second battle.
  EXPECT_EQ(pagesAskedFor, 1);
  TapOnceThere("previous");  // none has come: on from the battle that is shown
  // Had the dialog moved on to the missing third, a step back would give "2 / 3" here.
  ASSERT_TRUE(Until([this] { return *TextOf("position")->text == "1 / 3"; }));
  TapOnceThere("next");
  ASSERT_TRUE(Shows(second));
  ASSERT_TRUE(Until(CanWatch));

  TapOnceThere("watch");
  ASSERT_TRUE(Until(IsWatching));
  EXPECT_TRUE(DialogSystem::Empty());
  // Also from the report of its own replay.
  TapOnceThere("to_result");
  // The report is now read inside the replay; watching from there must start the replay once more
  // and leave no dialog over it.
  TapOnceThere("read");
  TapOnceThere("report/watch");
  ASSERT_TRUE(Until([] { return IsWatching() && DialogSystem::Empty(); }));
  // Plays twenty frames of 0.05 seconds, one second in all, before it is closed midway.
  Frames(20, 0.05);
  TapOnceThere("controls/close");
  EXPECT_TRUE(Shows(second));
  // The menu page beneath was not exchanged by either of the two replays.
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_city_map);
}

TEST_F(BattleLogDisplayDialogTest, WhereNobodyFoughtThereIsNothingToWatch) {
  Start();
  ASSERT_TRUE(EntersGame());
  // A list of one battle, and one without a fight: the replay is not offered and a note stands in
  // its place.
  DialogSystem::ShowPage({Page::s_dialog_battle_report,
                          BattleLogDisplayDialogParameters(std::vector<std::string>{"silence"})});
  ASSERT_TRUE(Shows("Nobody fought for your frontier base"));
  EXPECT_FALSE(CanWatch());
  EXPECT_TRUE(Named("no_fight").ActiveInHierarchy());
  EXPECT_EQ(*TextOf("subtitle")->text, "Corvane of the Mirefolk\nThe defender was protected.");
}

TEST_F(BattleLogDisplayDialogTest, AWholeListIsARound) {
  TestServer server{world.game};
  Start();
  ASSERT_TRUE(EntersGame());
  BattleLogDisplayDialogParameters reports(std::vector<std::string>{"forest", "nest", "gate"});
  // Here the total equals the number of ids, so the ends are joined: back from 1 leads to 3, on
  // from 3 leads to 1.
  reports.totalLogCount = 3;
  DialogSystem::ShowPage({Page::s_dialog_battle_report, reports});
  ASSERT_TRUE(Shows("The forest is yours"));
  TapOnceThere("previous");
  ASSERT_TRUE(Shows("Your frontier base was taken"));
  TapOnceThere("next");
  ASSERT_TRUE(Shows("The forest is yours"));
  TapOnceThere("keep");
  // The request names the report, "r1", and not the log id "forest" with which the dialog was
  // opened.
  EXPECT_EQ(server.Next<Server::SnapshotBattleLog>().reportId, "r1");
}

// Other reports stand between them, and new ones may have come since they were listed.
TEST_F(BattleLogDisplayDialogTest, ABattleIsFoundWhereverItStandsInItsList) {
  Start();
  ASSERT_TRUE(EntersGame());
  BattleLogDisplayDialogParameters reports("forest");
  // The index and the total are deliberately of no use: the callback supplies the list, and the
  // place is found by looking for "forest" in it.
  reports.logIndex = 1;
  reports.totalLogCount = 0;
  reports.getBattleLogIds = {kNoOwner, [](BattleLogDisplayDialogData& data) {
                               data.logIds = {"gate", "nest", "forest"};
                             }};
  DialogSystem::ShowPage({Page::s_dialog_battle_report, reports});
  ASSERT_TRUE(Shows("The forest is yours"));
  // "forest" is the third of the three ids, although the index given at the start was 1.
  EXPECT_EQ(*TextOf("position")->text, "3 / 3");

  // The only one is no list, also after it was watched.
  DialogSystem::CloseCurrentPage();
  // Built from a single id without a list, so there is nothing to page through.
  DialogSystem::ShowPage({Page::s_dialog_battle_report, BattleLogDisplayDialogParameters("nest")});
  ASSERT_TRUE(Until(CanWatch));
  TapOnceThere("watch");
  ASSERT_TRUE(Until(IsWatching));
  TapOnceThere("close");
  // The restored dialog is awaited first, because the check that follows reads it directly.
  ASSERT_TRUE(Until(CanWatch));
  EXPECT_FALSE(Scenes::FindFirst<BattleLogDisplayDialog>()->CanPage);
}

TEST_F(BattleLogDisplayDialogTest, LeadsToWhereTheBattleWas) {
  Start();
  ASSERT_TRUE(EntersGame());
  // The nest was fought over in the city and the forest out on the map, so the same button has to
  // choose between two menu pages.
  for (const auto& [log, page] :
       {std::pair("nest", Page::s_menu_city_map), std::pair("forest", Page::s_menu_main_map)}) {
    DialogSystem::ShowPage({Page::s_dialog_battle_report, BattleLogDisplayDialogParameters(log)});
    TapOnceThere("show_me");
    EXPECT_TRUE(Until([&] {
      return MenuSystem::CurrentlyOpenPage() == page && DialogSystem::Empty();
    })) << log
        << ": nothing lies over the place";
  }
}

// Long names, four kinds of loot, and lines that fill several rows.
TEST_F(BattleLogDisplayDialogTest, AllOfALongReportCanBeRead) {
  TestServer server{world.game};
  Start();
  ASSERT_TRUE(EntersGame());
  const std::string words = "The wolves of the outer marches howl until nobody can hear himself; ";
  Server::BattleLogReport battle{.battleLogId = "long", .attackerPlayerId = "1"};
  battle.attackerName = battle.attackerAllianceName = "Wanderer of the Ember Hollows";
  battle.defenderName = battle.defenderAllianceName = "Keepers of the Last Lantern Watch";
  battle.title = Server::OptionallyLocalisedString{.content = "A long one"};
  battle.subTitle = Server::OptionallyLocalisedString{.content = words + words};
  battle.unfinished = true;
  // The root entry carries no text and so gets no row; its two children make the two rows expected
  // further down.
  Server::BattleLog log{.id = "long", .log = Server::BattleLogEntry(), .logHash = "long"};
  for (const BattleLogInfoTypes type : {BattleLogInfoTypes::Round, BattleLogInfoTypes::Caster}) {
    Server::BattleLogEntry entry{.type = type};
    entry.output = Server::OptionallyLocalisedString{.content = words + words};
    log.log->children.push_back(entry);
  }
  for (const Resources kind : {Resources::Wood, Resources::Stone, Resources::Iron, Resources::Mana})
    log.loot.push_back({kind, 1'250'000});
  log.report = Server::Report{.type = ReportTypes::BattleLog, .battleLogReport = battle};
  // Pushed before the dialog opens, so that the id "long" can be resolved.
  server.Push(log);
  DialogSystem::ShowPage({Page::s_dialog_battle_report, BattleLogDisplayDialogParameters("long")});
  ASSERT_TRUE(Shows("A long one"));
  Frames(20, 0.05);  // until it has come in
  // Skipping inactive objects leaves out rows that exist but are not displayed.
  const auto rows = Scenes::FindAll<BattleLogEntryView>(SceneObject::Inactive::Skipped);
  ASSERT_EQ(rows.size(), 2u);
  for (const auto& row : rows) {
    const Handle<Text> text = row->Object().GetInChildren<Text>(SceneObject::Inactive::Skipped);
    // A row lower than its wrapped text would let the text run into the next row.
    EXPECT_GE(RectTransform::Of(*row).Size().y, text->PreferredHeight()) << "lines keep apart";
  }
  // The battle is marked as unfinished, so it must be called neither won nor lost.
  EXPECT_TRUE(Search("undecided", SceneObject::Inactive::Skipped));
  EXPECT_FALSE(Search("lost", SceneObject::Inactive::Skipped));
  // Drags from 0.2 to 1.3 of the height of the summary in twelve steps, with a frame after each so
  // that the movement is seen as a drag and not as a leap.
  finger.Down(On("summary", {0.5f, 0.2f}));
  for (int i = 0; i < 12; ++i) {
    finger.Move(On("summary", {0.5f, 0.2f + 0.1f * float(i)}));
    Frames(1);
  }
  finger.Up();
  // The list may glide on after the finger is lifted; a position read too early would not match
  // the later one.
  Frames(30, 0.05);  // it comes to rest
  const float read = The<ScrollView>("summary").VerticalPosition();
  // Close to 0 means that the end of the text was reached, so nothing of it stays out of view.
  EXPECT_LT(read, 0.1f);
  TapOnceThere("reward_more");
  ASSERT_TRUE(SessionTest::Shows(Page::s_dialog_resource_list));
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Shows("A long one"));
  Frames(20, 0.05);
  // The list of loot lay over the report meanwhile; coming back must not throw the reader to the
  // top.
  EXPECT_NEAR(The<ScrollView>("summary").VerticalPosition(), read, 0.01f) << "he reads on there";
}

TEST_F(BattleLogDisplayDialogTest, WhatIsNoLongerKeptSaysSo) {
  Start();
  ASSERT_TRUE(EntersGame());
  DialogSystem::ShowPage(
      {Page::s_dialog_battle_report, BattleLogDisplayDialogParameters("unknown")});
  EXPECT_TRUE(Until([this] {
    // An unknown id must lead to a visible note, so an inactive one does not count.
    const Handle<SceneObject> missing = Search("missing", SceneObject::Inactive::Skipped);
    return bool(missing);
  }));
}

}  // namespace
