/*
 * Follows interstitials from the server's push through the queue to the record of the view that
 * goes back. The definitions say for each kind where it may show, in which dialog and with what
 * priority. Entering a menu gives the queue its chance, and closing or clicking the dialog leads
 * to the record. That something stays away cannot be waited for, so 100 frames of 0.05, five
 * seconds, go by instead. The fixture pushes its definitions before the game is entered, and later
 * pushes add to them.
 */
#include "views/interstitials/InterstitialManager.h"

#include "engine/language/CRCUtils.h"
#include "enums/EventStates.h"
#include "enums/InterstitialTypes.h"
#include "model/MapPageTest.h"
#include "net/SessionEvents.h"
#include "protocol/Definitions.h"
#include "protocol/Equipment.h"
#include "protocol/Player.h"
#include "protocol/Quests.h"
#include "ui/pages/TutorialFacts.h"
#include "views/interstitials/InterstitialButtons.h"

namespace {

using enum InterstitialTypes;
using Page = GuiPageIdentifier;
using Update = Server::UpdateInterstitialState;
constexpr auto kQuest = Quests(301);

/// Two kinds show in the city, each in a dialog of its own; maintenance shows anywhere.
class InterstitialManagerTest : public MapPageTest {
 protected:
  // The menus and dialogs need these pages before they can open. A test that goes to another menu
  // writes that page itself.
  InterstitialManagerTest() {
    for (const char* menu : {"s_menu_city_map", "s_menu_main_map"}) WritePage(menu, "Menu");
    for (const char* page :
         {"s_dialog_general_info", "s_dialog_hero_level_up", "s_dialog_vip_rules"}) {
      WritePage(page, "Dialog");
    }
    SessionEvents::_onShutdown();  // without what the world gave at the login
    server.Push(Server::UpdateGameDefinitions{
        .interstitialTypes = {{.type = LevelUp,
                               .showInCity = true,
                               .priority = 2,
                               .dialog = Page::s_dialog_hero_level_up},
                              {.type = NewbieMilestone,
                               .showInCity = true,
                               .priority = 1,
                               .dialog = Page::s_dialog_vip_rules,
                               .perSessionLimit = 1},
                              {.type = Maintenance,
                               .showAnywhere = true,
                               .priority = 9,
                               .dialog = Page::s_dialog_general_info}}});
    SessionEvents::_onGameEntered();
  }
  // Waits until the menu is really open, since the move takes frames. Whatever is pushed or
  // checked next would otherwise still meet the old menu.
  void Enter(Page page) {
    MenuSystem::MoveToPage({page});
    EXPECT_TRUE(Until([=] { return MenuSystem::CurrentlyOpenPage() == page; }));
  }
  // True only when the dialog is the current page, not merely open. It polls, so false comes only
  // after the wait has run out.
  bool Shows(Page dialog) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == dialog; });
  }
};

// "b" comes before "a" although it was pushed later, since its priority is 2 against 1. "c" stays
// away, because its kind may show only once in a session.
TEST_F(InterstitialManagerTest, OneFollowsTheOtherWhereTheyBelong) {
  server.Push(Update{.added = {{.id = "a", .type = NewbieMilestone},
                               {.id = "b", .type = LevelUp},
                               {.id = "c", .type = NewbieMilestone}}});
  // Both kinds belong to the city, so nothing may show on the map.
  Enter(Page::s_menu_main_map);
  Frames(100, 0.05);
  EXPECT_TRUE(DialogSystem::Empty());
  Enter(Page::s_menu_city_map);
  ASSERT_TRUE(Shows(Page::s_dialog_hero_level_up));
  // 29 frames of 0.1 are 2.9 seconds. The record gives about 3 for them, so msViewedFor counts
  // seconds.
  Frames(29, 0.1);
  DialogSystem::CloseCurrentPage();
  auto view = server.Next<Server::RecordInterstitialView>();
  EXPECT_EQ(view.id, "b");
  EXPECT_NEAR(view.msViewedFor, 3, 1);
  EXPECT_TRUE(view.dismissed);
  EXPECT_TRUE(view.resurface);

  ASSERT_TRUE(Shows(Page::s_dialog_vip_rules));
  // A click settles the matter: unlike the one closed above, this one was not dismissed and does
  // not come back.
  InterstitialInteraction().OnClick();
  view = server.Next<Server::RecordInterstitialView>();
  EXPECT_EQ(view.id, "a");
  EXPECT_FALSE(view.dismissed);
  EXPECT_FALSE(view.resurface);

  // No more of that kind in a session, and none comes back with the next push.
  server.Push(Update{});
  Enter(Page::s_menu_main_map);
  Enter(Page::s_menu_city_map);
  Frames(100, 0.05);
  EXPECT_TRUE(DialogSystem::Empty());
}

/// Its page may be loaded anew after another dialog has covered it.
TEST_F(InterstitialManagerTest, OneThatWasCoveredIsToldOnce) {
  WriteContent("scenes/s_dialog_hero_level_up.json", R"({"objects": [{"name": "page", "rect": {},
      "components": {"Canvas": {}, "GuiPage": {"unloadWhenHidden": true}}}]})");
  server.Push(Update{.added = {{.id = "a", .type = LevelUp}}});
  Enter(Page::s_menu_city_map);
  ASSERT_TRUE(Shows(Page::s_dialog_hero_level_up));
  // Covering the first dialog hides and so unloads its page. That must not count as closing, so no
  // record goes out before the click.
  DialogSystem::ShowPage({Page::s_dialog_vip_rules});
  ASSERT_TRUE(Shows(Page::s_dialog_vip_rules));
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Shows(Page::s_dialog_hero_level_up));
  EXPECT_FALSE(world.game.Take<Server::RecordInterstitialView>());
  InterstitialInteraction().OnClick();
  EXPECT_FALSE(server.Next<Server::RecordInterstitialView>().resurface);
  Enter(Page::s_menu_main_map);
  Enter(Page::s_menu_city_map);
  Frames(100, 0.05);
  EXPECT_TRUE(DialogSystem::Empty());
}

// On the way back from the events only the news of an event shows. The other kind stays in the
// queue until the city is entered from elsewhere.
TEST_F(InterstitialManagerTest, WhoComesBackHearsOfHisEventsAlone) {
  WritePage("s_menu_events", "Menu");
  server.Push(Server::UpdateGameDefinitions{
      .interstitialTypes = {
          {.type = EventMilestone, .showInCity = true, .dialog = Page::s_dialog_vip_rules}}});
  // The event has to be known, or its milestone would be passed over.
  server.Push(Server::UpdateEvents{.events = {{.eventId = "lanterns"}}});
  Enter(Page::s_menu_city_map);
  Frames(100, 0.05);
  Server::Interstitial medal{.id = "a", .type = EventMilestone};
  medal.eventMilestoneData = Server::EventMilestoneInterstitialData{
      .milestoneData = Server::UpdateEventMilestone{
          .participation = Server::EventParticipation{.eventId = "lanterns"}}};
  // Pushed while the city is open, but the move to the events follows at once, before a dialog can
  // show.
  server.Push(Update{.added = {medal, {.id = "b", .type = LevelUp}}});
  Enter(Page::s_menu_events);
  Enter(Page::s_menu_city_map);
  ASSERT_TRUE(Shows(Page::s_dialog_vip_rules));
  DialogSystem::CloseCurrentPage();
  Frames(100, 0.05);
  EXPECT_TRUE(DialogSystem::Empty());
  Enter(Page::s_menu_main_map);
  Enter(Page::s_menu_city_map);
  EXPECT_TRUE(Shows(Page::s_dialog_hero_level_up));
}

/// Otherwise nothing would ever show again.
TEST_F(InterstitialManagerTest, WhatMayNotOpenHoldsNothingUp) {
  DialogSystem::SuppressPages({Page::s_dialog_hero_level_up});
  server.Push(
      Update{.added = {{.id = "a", .type = LevelUp}, {.id = "b", .type = NewbieMilestone}}});
  Enter(Page::s_menu_city_map);
  ASSERT_TRUE(Shows(Page::s_dialog_vip_rules));
  // "a" was passed over and not dropped, so it gets its turn as soon as its dialog may open again.
  DialogSystem::UnsuppressPages();
  DialogSystem::CloseCurrentPage();
  EXPECT_TRUE(Shows(Page::s_dialog_hero_level_up));
}

/// They show once the event is known.
TEST_F(InterstitialManagerTest, NewsOfAnUnknownEventArePassedOver) {
  // LevelUp is pushed without a priority, so the event news would come before it if they could
  // show.
  server.Push(Server::UpdateGameDefinitions{
      .interstitialTypes = {
          {.type = EventEnd, .showInCity = true, .priority = 5, .dialog = Page::s_dialog_vip_rules},
          {.type = NewEvent, .showInCity = true, .priority = 4, .dialog = Page::s_dialog_vip_rules},
          {.type = LevelUp, .showInCity = true, .dialog = Page::s_dialog_hero_level_up}}});
  Server::Interstitial end{.id = "a", .type = EventEnd};
  end.eventMilestoneData = Server::EventMilestoneInterstitialData{
      .milestoneData = Server::UpdateEventMilestone{
          .participation = Server::EventParticipation{.eventId = "unknown"}}};
  const auto begun = [](const char* id, const char* event) {
    Server::Interstitial news{.id = id, .type = NewEvent};
    news.newEventStartedData =
        Server::NewEventStartedInterstitialData{.eventData = Server::Event{.eventId = event}};
    return news;
  };
  server.Push(Update{
      .added = {end, begun("b", "unknown"), begun("c", "past"), {.id = "d", .type = LevelUp}}});
  Enter(Page::s_menu_city_map);
  ASSERT_TRUE(Shows(Page::s_dialog_hero_level_up));
  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(server.Next<Server::RecordInterstitialView>().id, "d") << "nobody has seen the others";
  // Now the events are known: "past" is finished and "unknown" is not among them. All three are
  // over and are answered without a dialog, in the order of their priorities, 5 for "a" and 4 for
  // the others.
  server.Push(
      Server::UpdateEvents{.events = {{.eventId = "past", .eventState = EventStates::Finished}}});
  Enter(Page::s_menu_main_map);
  Enter(Page::s_menu_city_map);
  Frames(100, 0.05);
  for (const char* over : {"a", "b", "c"}) {
    EXPECT_EQ(server.Next<Server::RecordInterstitialView>().id, over) << "nothing is left of it";
  }
  EXPECT_TRUE(DialogSystem::Empty());
}

// The completed quest belongs to the city and waits there until the battle is left. Maintenance
// may show anywhere and so gets through.
TEST_F(InterstitialManagerTest, WhoWatchesABattleIsOnlyDisturbedForMaintenance) {
  WritePage("s_menu_battle_anamatic", "Menu");
  server.Push(Server::UpdateGameDefinitions{
      .interstitialTypes = {
          {.type = SpecialQuestComplete,
           .showInCity = true,
           .dialog = Page::s_dialog_hero_level_up},
          {.type = Maintenance, .showAnywhere = true, .dialog = Page::s_dialog_general_info}}});
  Enter(Page::s_menu_city_map);
  Enter(Page::s_menu_battle_anamatic);
  Server::Interstitial quest{.id = "a", .type = SpecialQuestComplete};
  quest.questCompletionData = Server::QuestCompletionInterstitialData{
      .quest = Server::Quest{.questId = Quests(CRCUtils::GenerateInt("RoofOverTheMoor"))}};
  server.Push(Update{.added = {quest}});
  Frames(100, 0.05);
  EXPECT_TRUE(DialogSystem::Empty());
  server.Push(Update{.added = {{.id = "b", .type = Maintenance}}});
  ASSERT_TRUE(Shows(Page::s_dialog_general_info));
  DialogSystem::CloseCurrentPage();
  Frames(100, 0.05);
  EXPECT_TRUE(DialogSystem::Empty());
  Enter(Page::s_menu_city_map);
  EXPECT_TRUE(Shows(Page::s_dialog_hero_level_up));
}

/// A tutorial that waits for it would wait forever.
TEST_F(InterstitialManagerTest, WhatCannotShowIsNotImportant) {
  InterstitialManager& manager = *InterstitialManager::Instance;
  bool isTutorial = true;
  // The flag is captured by reference, so setting it to false further down ends the tutorial for
  // the manager too.
  TutorialFacts::InEnforcedFTUE = {kNoOwner, [&] { return isTutorial; }};
  server.Push(Server::UpdateGameDefinitions{
      .interstitialTypes = {{.type = CastleQuestComplete,
                             .showInMap = true,
                             .dialog = Page::s_dialog_hero_level_up}}});
  server.Push(Update{.added = {{.id = "a", .type = CastleQuestComplete}}});
  // Two things stand in the way, the menu and the tutorial. Entering the map removes only the
  // first, and the answer turns true when both are gone.
  EXPECT_FALSE(manager.ImportantInterstitialsInQueue());
  Enter(Page::s_menu_main_map);
  EXPECT_FALSE(manager.ImportantInterstitialsInQueue());
  isTutorial = false;
  EXPECT_TRUE(manager.ImportantInterstitialsInQueue());
}

TEST_F(InterstitialManagerTest, OneThatIsClosedBeforeItShowsMakesRoom) {
  server.Push(Update{.added = {{.id = "a", .type = LevelUp}}});
  Enter(Page::s_menu_city_map);
  // PageIsOpen already holds while the dialog is on its way, CurrentlyOpenPage only once it shows.
  // The closing has to fall between the two, and the next check makes sure that it does.
  ASSERT_TRUE(Until([] { return DialogSystem::PageIsOpen(Page::s_dialog_hero_level_up); }));
  ASSERT_NE(DialogSystem::CurrentlyOpenPage(), Page::s_dialog_hero_level_up);
  DialogSystem::CloseAllPages();
  Enter(Page::s_menu_main_map);
  // A manager that still waited for the closed dialog would show nothing here.
  server.Push(Update{.added = {{.id = "b", .type = LevelUp}}});
  Enter(Page::s_menu_city_map);
  EXPECT_TRUE(Shows(Page::s_dialog_hero_level_up));
}

TEST_F(InterstitialManagerTest, ImportantOnesShowAtOnceAlsoDuringATutorial) {
  TutorialFacts::InEnforcedFTUE = {kNoOwner, [] { return true; }};
  Enter(Page::s_menu_city_map);
  // The city is the right place for this kind, so it is the tutorial alone that keeps it back.
  server.Push(Update{.added = {{.id = "a", .type = LevelUp}}});
  Frames(100, 0.05);
  EXPECT_TRUE(DialogSystem::Empty());
  server.Push(Update{.added = {{.id = "b", .type = Maintenance}}});
  ASSERT_TRUE(Shows(Page::s_dialog_general_info));

  // What somebody asks for comes in front of it.
  InterstitialManager& manager = *InterstitialManager::Instance;
  EXPECT_TRUE(manager.ImportantInterstitialsInQueue());
  // Nothing of this kind is in the queue, so the call changes nothing and "b" stays where it is.
  EXPECT_FALSE(manager.ShowInterstitial(NewEvent));
  // Asked for by its kind, "a" shows in spite of the tutorial. It takes the place of "b", whose
  // record goes out with that.
  EXPECT_TRUE(manager.ShowInterstitial(LevelUp));
  EXPECT_EQ(server.Next<Server::RecordInterstitialView>().id, "b");
  ASSERT_TRUE(Shows(Page::s_dialog_hero_level_up));
  EXPECT_EQ(manager.CurrentInterstitial()->Id, "a");
}

TEST_F(InterstitialManagerTest, WhatIsOverMeanwhileIsAnsweredUnseen) {
  std::vector<Server::InterstitialDefinition> kinds;
  for (InterstitialTypes type : {CraftingComplete, JoinedAlliance, SpecialQuestComplete}) {
    kinds.push_back({.type = type, .showInCity = true, .dialog = Page::s_dialog_vip_rules});
  }
  server.Push(
      Server::UpdateGameDefinitions{.quests = {{.questId = kQuest}}, .interstitialTypes = kinds});
  // From these three messages the client knows that the player has no alliance, owns no equipment
  // and has claimed the quest. So each interstitial below has lost what it speaks of.
  server.Push(Server::UpdatePlayerData{.players = {{.isMe = true, .playerId = "1"}}});
  server.Push(Server::UpdateEquipmentState{});
  server.Push(
      Server::UpdateQuestState{.quests = {{.questId = kQuest, .claimed = true, ._id = "q"}}});
  Server::Interstitial piece{.id = "piece", .type = CraftingComplete},
      alliance{.id = "alliance", .type = JoinedAlliance},
      quest{.id = "quest", .type = SpecialQuestComplete};
  piece.craftingData = Server::CraftingInterstitialData{.equipmentIds = {"used up"}};
  alliance.allianceData =
      Server::AllianceInterstitialData{.allianceInfo = Server::Alliance{.allianceId = "left"}};
  quest.questCompletionData = Server::QuestCompletionInterstitialData{
      .quest = Server::Quest{.questId = kQuest, ._id = "q"}};
  server.Push(Update{.added = {piece, alliance, quest}});
  Enter(Page::s_menu_city_map);
  Frames(100, 0.05);
  EXPECT_TRUE(DialogSystem::Empty());
  // No kind was given a priority, so the answers come in the order of the push.
  for (const char* over : {"piece", "alliance", "quest"}) {
    EXPECT_EQ(server.Next<Server::RecordInterstitialView>().id, over);
  }
}

}  // namespace
