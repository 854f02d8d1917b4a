#include "battle/reports/BattleLogDisplayDialog.h"

#include "battle/replay/BattlePlayback.h"
#include "engine/objects/Scenes.h"
#include "session/SessionTest.h"

namespace {

class BattleLogDisplayDialogTest : public SessionTest {
 protected:
  bool Shows(const std::string& title) {
    return Until([&] {
      const auto dialog = Scenes::FindFirst<BattleLogDisplayDialog>();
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
  reports.totalLogCount = 3;
  reports.onNextPage = {kNoOwner, [&] { ++pagesAskedFor; }};
  DialogSystem::ShowPage({Page::s_dialog_battle_report, reports});
  ASSERT_TRUE(Shows("The forest is yours"));
  EXPECT_EQ(*TextOf("position")->text, "1 / 3");
  TapOnceThere("next");
  ASSERT_TRUE(Until([this] { return *TextOf("position")->text == "2 / 3"; }));
  ASSERT_TRUE(Until([] { return *Scenes::FindFirst<BattleLogDisplayDialog>()->CanWatch; }));
  const std::string second = Scenes::FindFirst<BattleLogDisplayDialog>()->Title;
  EXPECT_NE(second, "The forest is yours");
  TapOnceThere("next");  // whoever opened the dialog turns his page
  EXPECT_EQ(pagesAskedFor, 1);

  TapOnceThere("watch");
  ASSERT_TRUE(Until([] {
    const auto playback = Scenes::FindFirst<BattlePlayback>();
    return playback && playback->IsPlaying;
  }));
  EXPECT_TRUE(DialogSystem::Empty());
  TapOnceThere("close");
  EXPECT_TRUE(Shows(second));
}

TEST_F(BattleLogDisplayDialogTest, WhatIsNoLongerKeptSaysSo) {
  Start();
  ASSERT_TRUE(EntersGame());
  DialogSystem::ShowPage(
      {Page::s_dialog_battle_report, BattleLogDisplayDialogParameters("unknown")});
  EXPECT_TRUE(Until([this] {
    const Handle<SceneObject> missing = Search("missing", SceneObject::Inactive::Skipped);
    return bool(missing);
  }));
}

}  // namespace
