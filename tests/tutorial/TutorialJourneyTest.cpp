/*
 * Leads a player through the tutorials of a local world on the game's own pages, and checks that
 * he gets to the right page, that his progress counts and that trouble with the server never
 * leaves him locked. A test sets the player's state in the world before Start or StartAnew,
 * because that is when the client takes it up. It then follows the guide: Listen goes through the
 * speeches, while TouchElement, DragIntoSquad and AttackFirstLand do what is shown. Holding,
 * refusing or cutting on world.game puts the trouble between two of these steps.
 */
#include "enums/Entities.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/FTUETypes.h"
#include "enums/Monsters.h"
#include "enums/TileStates.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "model/map/MapFacts.h"
#include "model/map/Tile.h"
#include "protocol/Reports.h"
#include "protocol/Squads.h"
#include "protocol/TutorialProgress.h"
#include "session/SessionTest.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/guide/GuideObjects.h"
#include "ui/gestures/GestureMonitor.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/UIElementRepository.h"
#include "views/cards/CardView.h"
#include "world/game/Battles.h"
#include "world/game/Holdings.h"
#include "world/game/Players.h"
#include "world/game/Tutorials.h"

namespace {

/// The tutorials of the local world, as a new player goes through them.
class TutorialJourneyTest : public SessionTest {
 protected:
  // Goes through the choice of the hero and returns once the phase after it is active, so tests
  // begin with the first guided lesson. A failed ASSERT in this and the other helpers ends only
  // the helper; the test itself runs on.
  void BeginAsNewPlayer() {
    world.isNewToPlayers = true;
    Start();
    ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
    TapOnceThere("avatar_card");
    TapOnceThere("start");
    ASSERT_TRUE(Until([] {
      return FTUEManager::IsFTUEActive() && FTUEManager::Phase != FTUEPhaseTypes::CreatePlayer;
    }));
  }

  // Fits phases that bring the player to the main map, since it waits for that page.
  void BeginWith(FTUEPhaseTypes phase) {
    world.Shared<Players>().Me().ftuePhaseType = phase;
    Start();
    ASSERT_TRUE(Reaches(Page::s_menu_main_map));
  }
  /// The tile, "Attack", his squad, and "Attack" again.
  void AttackFirstLand() {
    for (int touch = 0; touch < 4; ++touch) {
      // Taps whatever is lit and not a named element. The two frames after the tap let it take
      // effect, so that the same light is less likely to be taken for the next one.
      ASSERT_TRUE(Until([] { return Points(); }));
      Frames(20, 0.05);
      Tap(Guide().touchable->lit->Object());
      Frames(2, 0.05);
    }
  }
  /// What marketing hears.
  bool IsToldCompleted() const {
    // A file that is not there yet reads as empty, which means not told.
    const std::string told = Files::Read(folder / "outside_services.txt").value_or("");
    return told.find("tutorial_completion") != told.npos;
  }

  // Needs a living FTUEManager, as it goes through its blocker without asking whether there is
  // one.
  static GuideObjects& Guide() {
    return *FTUEManager::Instance->GetUIBlocker().Get<GuideObjects>();
  }
  static bool Speaks() { return Guide().advanceSpeech->Object().ActiveInHierarchy(); }
  static bool Points() { return Guide().touchable->lit->Object().ActiveInHierarchy(); }
  /// Goes on until the guide wants something else to be touched, or has no more to say.
  void Listen() {
    // Waiting ends when the tutorial is over, when the guide speaks or points, or when gestures
    // are free again. Without the last, a phase that leaves the player to himself would be waited
    // for in vain.
    const auto isMyTurn = [] {
      return !FTUEManager::IsFTUEActive() || Speaks() || Points() ||
             GestureMonitor::Instance->recognising;
    };
    // Until has to come first, since it lets time pass and the other two judge the state it ends
    // in. If nothing happens in time the loop just stops, without a failure, so callers must check
    // for themselves where they have got to.
    while (Until(isMyTurn) && FTUEManager::IsFTUEActive() && Speaks()) {
      Frames(10, 0.05);
      Tap("advance_speech/go_on");
      Frames(5, 0.05);
    }
  }
  // Waits until the guide points at something, but does not compare that with the name. A tap on
  // an element that is not lit is swallowed, and shows only in what the test expects next.
  void TouchElement(const char* name) {
    ASSERT_TRUE(Until([] { return Points(); })) << name;
    Frames(10, 0.05);
    Tap(*UIElementRepository::GetNamedElement(name));
  }
  bool Completes(FTUETypes type) {
    return Until([=] { return PlayerState::me->HasCompletedTutorial(type); });
  }
  // Takes the first visible card of this monster. The finger rests for half a second, 10 frames of
  // 0.05, before it moves to the place in the squad and a quarter after it.
  void DragIntoSquad(Monsters monster) {
    ASSERT_TRUE(Until([] { return Guide().draggingHand->Object().ActiveInHierarchy(); }));
    Frames(40, 0.05);
    const auto cards = Scenes::FindAll<CardView>(SceneObject::Inactive::Skipped);
    const auto card =
        std::ranges::find(cards, monster, [](const auto& view) { return *view->Monster; });
    ASSERT_NE(card, cards.end());
    finger.Down(On((*card)->Object()));
    Frames(10, 0.05);
    finger.Move(On("squad_place/back_middle"));
    Frames(5, 0.05);
    finger.Up();
  }
  // For touches the guide does not ask for: it waits for the element itself and for spinners to
  // let touches through, not for a light. The element is looked up again for the tap, because the
  // page may have made it anew in the frames between.
  void TapElement(const char* name) {
    ASSERT_TRUE(Until([=] {
      const Handle<SceneObject> element = UIElementRepository::GetNamedElement(name);
      return element && element->ActiveInHierarchy() && !GlobalSpinner::BlocksTouches();
    })) << name;
    Frames(10, 0.05);
    Tap(*UIElementRepository::GetNamedElement(name));
  }
};

TEST_F(TutorialJourneyTest, ANewPlayerGoesFromHisCityToHisFirstBattle) {
  BeginAsNewPlayer();
  Listen();
  for (const char* other : {"menu/army", "menu/store"}) {
    TapElement(other);
    // One second, in which a page opened by mistake would have the time to show.
    Frames(20, 0.05);
    EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_city_map) << "only what is lit reacts";
  }
  TouchElement("menu/world");
  ASSERT_TRUE(Reaches(Page::s_menu_main_map));
  Listen();
  TouchElement("menu/army");
  ASSERT_TRUE(Reaches(Page::s_menu_card_inventory_page));
  DragIntoSquad(Monsters::EmberDrake);
  ASSERT_TRUE(Reaches(Page::s_menu_main_map));
  // The tile is tapped by its light; what comes after it on the way to the attack has names.
  ASSERT_TRUE(Until([] { return Points(); }));
  Frames(10, 0.05);
  Tap(Guide().touchable->lit->Object());
  for (const char* lit : {"tile/attack", "squad_selection/1", "squad_selection/attack"}) {
    TouchElement(lit);
  }
  ASSERT_TRUE(Reaches(Page::s_menu_battle_anamatic));
  Listen();
  EXPECT_TRUE(Completes(FTUETypes::OnRails));
  EXPECT_TRUE(IsToldCompleted());
  TapOnceThere("close");
  ASSERT_TRUE(Reaches(Page::s_menu_main_map));
  // The tile may not be known yet when the map opens, so it is checked for being there before its
  // owner is read.
  EXPECT_TRUE(Until([] {
    return MapFacts::GetTile(42, 26) && MapFacts::GetTile(42, 26)->OccupiedBy == TileStates::Mine;
  }));
  TapElement("menu/city");
  EXPECT_TRUE(Reaches(Page::s_menu_city_map));
  for (const std::string& line : logged) EXPECT_FALSE(line.starts_with("Error")) << line;
}

TEST_F(TutorialJourneyTest, TheGameCanPlayItselfFromTheChoiceOfTheHeroOn) {
  FTUEManager::TestMode = true;
  world.isNewToPlayers = true;
  Start();
  // The main map stands here twice because the lesson about the squad leads away from it and back.
  // If a page is not reached, the phase printed tells where it got stuck.
  for (const Page page :
       {Page::s_menu_initial_player_info, Page::s_menu_city_map, Page::s_menu_main_map,
        Page::s_menu_card_inventory_page, Page::s_menu_main_map, Page::s_menu_battle_anamatic}) {
    ASSERT_TRUE(Reaches(page)) << int(*FTUEManager::Phase);
  }
  EXPECT_TRUE(Until([] { return PlayerState::me->HasCompletedTutorial(FTUETypes::OnRails); }));
  for (const std::string& line : logged) EXPECT_FALSE(line.starts_with("Error")) << line;
}

TEST_F(TutorialJourneyTest, ABreakOfTheLineBeginsThePhaseAgain) {
  BeginAsNewPlayer();
  // First the session outlives the break and the client can take it up again, then it does not.
  for (const bool isShort : {true, false}) {
    // All speeches are heard before the line is cut, so a guide who speaks afterwards must have
    // begun the phase again.
    Listen();
    world.keepsSessions = isShort;
    world.game.Cut();
    EXPECT_TRUE(Until([] { return FTUEManager::IsFTUEActive() && Speaks(); }));
  }
  Listen();
  TouchElement("menu/world");
  EXPECT_TRUE(Reaches(Page::s_menu_main_map));
}

/// The player has done what the page showed him, and the server has not heard of it.
TEST_F(TutorialJourneyTest, WhatIsDoneCountsAlsoWhenTheLineBreaks) {
  BeginAsNewPlayer();
  world.Shared<Players>().Me().ftuePhaseType = FTUEPhaseTypes::GatherThePack;
  StartAnew();
  ASSERT_TRUE(Reaches(Page::s_menu_card_inventory_page));
  // Keeps the request for the next phase from being answered, so the drag is done on the page but
  // not in the world.
  world.game.Hold<Server::RequestFTUETransitionTo>();
  DragIntoSquad(Monsters::EmberDrake);
  Frames(20, 0.05);
  world.keepsSessions = true;
  world.game.Cut();
  // The request is let go only after the client has noticed the break; sooner, its answer might
  // still arrive over the old line and the test would show nothing.
  ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
  world.game.Release();
  EXPECT_TRUE(Reaches(Page::s_menu_main_map));
}

TEST_F(TutorialJourneyTest, ARefusalDoesNotCatchThePlayerInFrontOfADoneLesson) {
  BeginAsNewPlayer();
  auto& tutorials = world.Shared<Tutorials>();
  world.Shared<Players>().Me().ftuePhaseType = FTUEPhaseTypes::GatherThePack;
  StartAnew();
  ASSERT_TRUE(Reaches(Page::s_menu_card_inventory_page));
  // The count lives in the lambda, which is why it is mutable. The first request is refused and
  // later ones are answered as usual, so the client has to ask a second time without another
  // touch.
  world.game.On<Server::RequestFTUETransitionTo>(
      [&tutorials, requests = 0](auto& client, const auto& request) mutable {
        if (++requests == 1) throw PacketServer::Refusal(1);
        tutorials.GoTo(client, request.ftuePhaseType);
      });
  DragIntoSquad(Monsters::EmberDrake);
  EXPECT_TRUE(Reaches(Page::s_menu_main_map));
  // Both requests must have come in: the refused one and the one that was granted.
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(world.game.Take<Server::RequestFTUETransitionTo>());
}

TEST_F(TutorialJourneyTest, TheNextPlayerIsFree) {
  BeginAsNewPlayer();
  Listen();
  ASSERT_TRUE(Until([] { return Points(); }));
  // Whoever logs in next has no tutorial before him, so a cover that is still there could only be
  // a leftover of the last player.
  world.Shared<Players>().Me().ftuePhaseType = FTUEPhaseTypes::None;
  GameSequence::Instance->ManualDisconnect(/*forceGuestLogin=*/true);
  ASSERT_TRUE(Until([] { return !FTUEManager::IsFTUEActive(); }));
  ASSERT_TRUE(EntersGame());
  TapElement("menu/store");
  EXPECT_TRUE(Reaches(Page::s_menu_store_hub));
  // A tutorial that stops because the player leaves must not be reported as completed.
  EXPECT_FALSE(IsToldCompleted()) << "he has only left";
}

TEST_F(TutorialJourneyTest, AMarchThatNeverBeginsLeavesThePlayerFree) {
  // Set before the game starts, so that it is in place when the fourth touch sends the squad.
  world.game.Refuse<Server::AttackMoveSquad>();
  BeginWith(FTUEPhaseTypes::FirstBattle);
  AttackFirstLand();
  TapOnceThere("message/ok");
  // The attack can no longer succeed in this phase, so the cover has to stop catching touches and
  // the map must be movable again.
  EXPECT_TRUE(Until([] { return !Guide().blocker->catchesTouches; }));
  EXPECT_TRUE(GestureMonitor::Instance->recognising);
}

/// The guide would have him attack his own land.
TEST_F(TutorialJourneyTest, ARefusalDoesNotSendThePlayerToWhatHeHasTaken) {
  BeginWith(FTUEPhaseTypes::FirstBattle);
  auto& tutorials = world.Shared<Tutorials>();
  // The attack itself succeeds and the first request for the next phase fails. No touch follows
  // the four of the attack, so the battle page can only come from the client asking again.
  world.game.On<Server::RequestFTUETransitionTo>(
      [&tutorials, requests = 0](auto& client, const auto& request) mutable {
        if (++requests == 1) throw PacketServer::Refusal(1);
        tutorials.GoTo(client, request.ftuePhaseType);
      });
  AttackFirstLand();
  EXPECT_TRUE(Reaches(Page::s_menu_battle_anamatic));
}

TEST_F(TutorialJourneyTest, BetweenTwoPhasesABreakOfTheLineLeavesThePlayerFree) {
  BeginAsNewPlayer();
  Listen();
  world.game.Hold<Server::RequestFTUETransitionTo>();
  TouchElement("menu/world");
  Frames(10, 0.05);
  // While the answer is awaited the player is still held, which is right as long as the line
  // stands.
  EXPECT_FALSE(GestureMonitor::Instance->recognising);
  // Without this the client could log in again at once, and the time between the phases would be
  // over before anything could be checked.
  world.game.Hold<Server::AuthRequest>();
  world.game.Cut();
  EXPECT_TRUE(Until([] { return GestureMonitor::Instance->recognising; }));
  EXPECT_FALSE(FTUEManager::Instance->IsUIOverlayWanted());
  // Lets the held requests through. The login can then finish, and the tutorial takes hold of the
  // player again.
  world.game.Release();
  EXPECT_TRUE(Until([] { return FTUEManager::Instance->IsUIOverlayWanted(); }));
}

/// Each time the replay closed, the map behind it would open it again.
TEST_F(TutorialJourneyTest, ABattleThatIsNotKeptIsNotShown) {
  world.game.Refuse<Server::RequestBattleLog>();
  BeginWith(FTUEPhaseTypes::FirstVictory);
  ASSERT_TRUE(Until([] { return Speaks(); }));
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_main_map);
  EXPECT_TRUE(DialogSystem::Empty());
  Listen();
  EXPECT_TRUE(Completes(FTUETypes::OnRails));
  // The first Take finds the one request that was refused, the second finds none: the client did
  // not ask again for a battle it cannot get.
  EXPECT_TRUE(world.game.Take<Server::RequestBattleLog>());
  EXPECT_FALSE(world.game.Take<Server::RequestBattleLog>());
}

TEST_F(TutorialJourneyTest, WhoComesBackGoesOnWhereHeWas) {
  const std::pair<FTUEPhaseTypes, Page> cases[] = {
      {FTUEPhaseTypes::GatherThePack, Page::s_menu_card_inventory_page},
      {FTUEPhaseTypes::FirstBattle, Page::s_menu_main_map},
      {FTUEPhaseTypes::FirstVictory, Page::s_menu_battle_anamatic}};
  Start();
  // The game is started once and then anew for each case, so every phase is taken up by a client
  // that has already run.
  for (const auto& [phase, page] : cases) {
    world.Shared<Players>().Me().ftuePhaseType = phase;
    StartAnew();
    EXPECT_TRUE(Reaches(page));
    EXPECT_EQ(FTUEManager::Phase, phase);
  }
}

TEST_F(TutorialJourneyTest, TheVictoryIsShownAlsoWhenThePlayerWasAttackedSince) {
  Start();
  auto& battles = world.Shared<Battles>();
  Server::BattleLog attack = battles.At("frontier");
  // Makes this attack the latest battle. A client that simply showed the newest report would pick
  // it instead of the victory in the forest.
  attack.report->timeStamp = LocalWorld::Now();
  battles.Fight(attack);
  world.Shared<Players>().Me().ftuePhaseType = FTUEPhaseTypes::FirstVictory;
  StartAnew();
  ASSERT_TRUE(Reaches(Page::s_menu_battle_anamatic));
  const auto* shown = GuiPageLoader::GetLoadedPage(Page::s_menu_battle_anamatic)
                          ->Parameters()
                          .As<BattleLogDisplayDialogParameters>();
  EXPECT_EQ(shown->logData->logIds, std::vector<std::string>{"forest"});
}

TEST_F(TutorialJourneyTest, ThePlayersFirstLookAtHisArmyIsExplained) {
  // Lessons already completed are not given again, so the list is emptied to make the one about
  // the army due.
  world.Shared<Players>().Me().ftueTypesCompleted.clear();
  Start();
  ASSERT_TRUE(EntersGame());
  TapElement("menu/army");
  ASSERT_TRUE(Until([] { return FTUEManager::IsFTUEActive() && Speaks(); }));
  Listen();
  EXPECT_TRUE(Completes(FTUETypes::UnitTutorial));
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_card_inventory_page);
}

TEST_F(TutorialJourneyTest, WhatIsNewIsExplainedUnlessTheLineBreaks) {
  world.Shared<Players>().Me().ftueTypesCompleted.clear();
  // Goes through the buildings by reference, so the change reaches the world itself. At level 0
  // the board can still be unlocked, which is what sets off the lesson.
  for (Server::Entity& building : world.Shared<Holdings>().all) {
    if (building.type == Entities::EventBoard) building.level = 0;
  }
  Start();
  ASSERT_TRUE(EntersGame());
  Frames(40, 0.05);
  Tap("EventBoard");
  TapElement("building/unlock");
  ASSERT_TRUE(Until([] { return FTUEManager::IsFTUEActive() && Speaks(); }));
  world.game.Cut();
  // Unlike the first tutorial, this one does not begin again after the break, and the store must
  // open without any guide in the way.
  ASSERT_TRUE(Until([] { return !FTUEManager::IsFTUEActive(); }));
  ASSERT_TRUE(EntersGame());
  TapElement("menu/store");
  EXPECT_TRUE(Reaches(Page::s_menu_store_hub));
}

}  // namespace
