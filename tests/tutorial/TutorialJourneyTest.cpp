#include "enums/Entities.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/FTUETypes.h"
#include "model/entities/EntityState.h"
#include "protocol/TutorialProgress.h"
#include "session/SessionTest.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/guide/GuideObjects.h"
#include "ui/pages/UIElementRepository.h"

namespace {

/// The tutorials of the local world, as a new player goes through them.
class TutorialJourneyTest : public SessionTest {
 protected:
  void BeginAsNewPlayer() {
    world.isNewToPlayers = true;
    Start();
    ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
    TapOnceThere("avatar_card");
    TapOnceThere("start");
    ASSERT_TRUE(Until([] { return FTUEManager::IsFTUEActive(); }));
  }

  static GuideObjects& Guide() {
    return *FTUEManager::Instance->GetUIBlocker().Get<GuideObjects>();
  }
  static bool Speaks() { return Guide().advanceSpeech->Object().ActiveInHierarchy(); }
  static bool Points() { return Guide().touchable->lit->Object().ActiveInHierarchy(); }
  /// Goes on until the guide wants something else to be touched, or has no more to say.
  void Listen() {
    while (Until([] { return !FTUEManager::IsFTUEActive() || Speaks() || Points(); }) &&
           FTUEManager::IsFTUEActive() && Speaks()) {
      Frames(10, 0.05);
      Tap("advance_speech/go_on");
      Frames(5, 0.05);
    }
  }
  void TouchElement(const char* name) {
    ASSERT_TRUE(Until([] { return Points(); })) << name;
    Frames(10, 0.05);
    Tap(*UIElementRepository::GetNamedElement(name));
  }
  /// All that a new player must do.
  void GoThroughTheBasics() {
    ASSERT_TRUE(Reaches(Page::s_menu_city_map));
    Listen();
    TouchElement("menu/world");
    ASSERT_TRUE(Reaches(Page::s_menu_main_map));
    Listen();
    EXPECT_TRUE(PlayerState::me->HasCompletedTutorial(FTUETypes::OnRails));
  }
  void TapElement(const char* name) {
    ASSERT_TRUE(Until([=] {
      const Handle<SceneObject> element = UIElementRepository::GetNamedElement(name);
      return element && element->ActiveInHierarchy() && !GlobalSpinner::BlocksTouches();
    })) << name;
    Frames(10, 0.05);
    Tap(*UIElementRepository::GetNamedElement(name));
  }
};

TEST_F(TutorialJourneyTest, OnlyWhatIsLitReacts) {
  BeginAsNewPlayer();
  Listen();
  for (const char* other : {"menu/army", "menu/store"}) {
    TapElement(other);
    Frames(20, 0.05);
    EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_city_map);
  }
  GoThroughTheBasics();
  TapElement("menu/army");
  EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() != Page::s_menu_main_map; }));
  for (const std::string& line : logged) EXPECT_FALSE(line.starts_with("Error")) << line;
}

TEST_F(TutorialJourneyTest, ABreakOfTheLineBeginsThePhaseAgain) {
  BeginAsNewPlayer();
  for (const bool isShort : {true, false}) {
    Listen();
    world.keepsSessions = isShort;
    world.game.Cut();
    EXPECT_TRUE(Until([] { return FTUEManager::IsFTUEActive() && Speaks(); }));
  }
  GoThroughTheBasics();
}

TEST_F(TutorialJourneyTest, WhatIsNewIsExplainedUnlessTheLineBreaks) {
  BeginAsNewPlayer();
  GoThroughTheBasics();
  TapElement("menu/city");
  ASSERT_TRUE(Reaches(Page::s_menu_city_map));
  Frames(40, 0.05);
  Tap("EventBoard");
  TapElement("building/unlock");
  ASSERT_TRUE(Until([] { return FTUEManager::IsFTUEActive() && Speaks(); }));
  world.game.Cut();
  ASSERT_TRUE(Until([] { return !FTUEManager::IsFTUEActive(); }));
  ASSERT_TRUE(EntersGame());
  TapElement("menu/store");
  EXPECT_TRUE(Reaches(Page::s_menu_store_hub));
}

}  // namespace
