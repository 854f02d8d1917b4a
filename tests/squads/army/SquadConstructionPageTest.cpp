/*
 * Plays the army page like a player: it opens the page, drags cards between inventory and squads,
 * taps buttons, and then looks at the squads in SquadState and at the messages that reached the
 * server. Changes to squads are kept in SquadDrafts and go out as ConfigureSquads, which the arena
 * tests hold back or refuse to see what the page does meanwhile. Widgets are addressed by name, so
 * CardIn() and In() first give the wanted one a name that is unique. A Lift() leaves the finger
 * down and needs a Drop() or finger.Up() after it.
 */
#include "squads/army/SquadConstructionPage.h"

#include "engine/platform/Log.h"
#include "engine/widgets/Toggle.h"
#include "enums/CardTypes.h"
#include "enums/CommanderStates.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "model/StateTest.h"
#include "model/arena/ArenaState.h"
#include "model/bases/BaseState.h"
#include "model/cards/Commander.h"
#include "model/cards/SynthesisParameters.h"
#include "model/squads/SquadConstructionPageParameters.h"
#include "model/squads/SquadState.h"
#include "protocol/Arena.h"
#include "protocol/Bases.h"
#include "protocol/Cards.h"
#include "squads/army/SquadConfigurator.h"
#include "squads/army/SquadDrafts.h"
#include "squads/inventory/InventoryPage.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/scrolling/ScrollRectSnap.h"
#include "views/cards/CardDetailDialog.h"
#include "views/cards/CardView.h"
#include "views/squads/UnitRenameDialog.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;
using enum SquadGridTypes;

/// With the army of the local world: s1, s2 and s4 are in the city, s3 is on the docked ark.
class SquadConstructionPageTest : public StateTest {
 protected:
  SquadConstructionPageTest() {
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
  }

  void Open(const SquadConstructionPageParameters& parameters = {}) {
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_card_inventory_page, parameters});
    ASSERT_TRUE(Opens());
  }
  // Tells whether the page became the current one, then runs another second (20 x 0.05) in either
  // case, so that tests don't touch it while it is still opening.
  bool Opens() {
    const bool isOpen = Until([] {
      return MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_card_inventory_page;
    });
    Frames(20, 0.05);
    return isOpen;
  }
  SquadConstructionPage& Page() { return The<SquadConstructionPage>("army_page"); }
  static Squad& Get(const std::string& id) { return *SquadState::Instance->Squads[id]; }

  // Lists the places of the base that is shown, in their order: a squad by its id, a place without
  // one by the level it is locked to, such as "level 4".
  std::vector<std::string> Shown() {
    std::vector<std::string> ids;
    for (const Ref<SquadPlace>& place : Page().squads->Items()) {
      ids.push_back(place->Squad ? place->Squad->SquadId
                                 : "level " + std::to_string(place->LockedLevel));
    }
    return ids;
  }

  // These give a widget a name of its own, and return that.
  std::string CardIn(const std::string& part, const std::string& id) {
    for (const Handle<CardView>& view :
         Named(part).GetAllInChildren<CardView>(SceneObject::Inactive::Skipped)) {
      if (view->Item() && view->Item()->InventoryId == id) {
        return view->Object().name = id + " in " + part;
      }
    }
    ADD_FAILURE() << id << " is not in " << part;
    return part;
  }
  // Counts squads from 1, while the views count from 0. The part is renamed, for example to
  // "rename 1", and its old name is gone then, so ask for a part of one view just once in a test.
  std::string In(SquadConfiguratorList& list, int number, const std::string& part) {
    SceneObject& object = *list.Views()[std::size_t(number - 1)].Object().Find(part);
    return object.name = part + " " + std::to_string(number);
  }
  std::string Slot(int squad, const std::string& slot) { return In(*Page().squads, squad, slot); }
  std::string SquadButton(int squad) { return In(*Page().squadButtons, squad, "squad_button"); }

  // The finger rests on the card for half a second before it moves, and stays down at the end.
  void Lift(const std::string& card) {
    finger.Down(On(card));
    Frames(10, 0.05);
  }
  void Drop(const std::string& place) {
    // The frames between moving and letting go give the page time to notice what is under the
    // finger.
    finger.Move(On(place));
    Frames(2);
    finger.Up();
    Frames(2);
  }
  // Waits for the question, gives it a second to open, and returns when no dialog is left, so that
  // the next touch reaches the page again.
  void Confirm() {
    EXPECT_TRUE(Until([] {
      return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_confirmation;
    }));
    Frames(20, 0.05);
    Tap("ok");
    EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  }
};

TEST_F(SquadConstructionPageTest, CardsAreDraggedIntoSquadsAndOut) {
  Open({.SquadId = "s2"});
  Lift(CardIn("monsters", "m12"));
  Drop(Slot(2, "back_middle"));
  EXPECT_EQ(Get("s2").SquadCards[BackMiddle], "m12");
  // Just the squad that was changed is sent, not the whole army.
  EXPECT_EQ(server.Next<Server::ConfigureSquads>().squads.size(), 1u);
  Lift(CardIn("squads", "m12"));
  Drop("monsters");
  // Unlike putting a card in, taking this one out has to be confirmed.
  Confirm();
  EXPECT_FALSE(Get("s2").ContainsCard("m12"));
  // The grid may fill up some frames after the squad has changed, so the count is awaited.
  EXPECT_TRUE(Until([this] { return Page().monsterInventoryPage->CardCount == 5; }));
}

TEST_F(SquadConstructionPageTest, ACommanderWhoIsNotHiredYetIsOffered) {
  Open({.CardType = CardTypes::Commander, .SquadId = "s2"});  // the others lead a squad already
  Frames(20, 0.05);
  for (const auto& view : Named("commanders").GetAllInChildren<CardView>()) {
    // The name is qualified because the using enum above brings in SquadGridTypes::Commander.
    const auto commander = RefCast<::Commander>(view->Item());
    if (!commander || commander->CommanderState == CommanderStates::Hired) continue;
    Lift(CardIn("commanders", commander->InventoryId));
    break;
  }
  Drop(Slot(2, "commander"));
  // Dropping him opens his details with the offer to hire him; the squad stays as it was, so
  // nothing is sent.
  EXPECT_TRUE(Until([] { return bool(Usable("details/hire")); }));
  EXPECT_FALSE(world.game.Take<Server::ConfigureSquads>());
}

TEST_F(SquadConstructionPageTest, ACardThatIsHeldOverASquadLeadsThere) {
  Open();
  Lift(CardIn("squads", "m6"));
  finger.Move(On(SquadButton(2)));
  // Three seconds over the button, with the card still held, turn the list to that squad. Pages
  // count from 0, so squad 2 is page 1.
  Frames(60, 0.05);
  EXPECT_EQ(Page().squadList->CurrentPage, 1);
  Drop(Slot(2, "front_top"));
  EXPECT_EQ(Get("s2").SquadCards[FrontTop], "m6");
  // The cards trade places: m3 now stands where m6 was taken from.
  EXPECT_EQ(Get("s1").SquadCards[BackMiddle], "m3");
}

TEST_F(SquadConstructionPageTest, ThePlayerGoesFromBaseToBase) {
  Open({.SquadId = "s3"});
  EXPECT_THAT(Shown(), ElementsAre("s3", "s5"));
  EXPECT_THAT(*Page().BaseName, HasSubstr("Gull"));
  std::string errors;
  // Collects errors from the log, as changing the base could go wrong without a visible sign.
  Log::Written += {kNoOwner, [&](const LogLine& line) {
                     if (line.kind >= LogLine::Error) errors += line.text + "\n";
                   }};
  Tap("next_base");
  Tap("next_base");
  Frames(5);
  EXPECT_EQ(errors, "");
  EXPECT_THAT(Shown(), ElementsAre("s1", "s2", "s4", "level 4")) << "the first follows the last";
  Tap(SquadButton(3));
  Frames(20, 0.05);
  EXPECT_TRUE(Page().ShowsCommanders) << "whom the squad needs first";
  Tap(SquadButton(4));
  Frames(20, 0.05);
  // The fourth place holds no squad but a lock, and its button leads to the city, where the level
  // can be raised.
  Tap(In(*Page().squads, 4, "unlock"));
  EXPECT_TRUE(
      Until([] { return MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_city_map; }));
}

TEST_F(SquadConstructionPageTest, AnArkLeadsToItsSquads) {
  // Takes an ark that exists and changes only its entityId and its number of squads. The page is
  // opened with that entityId, not with the base id "b4".
  Server::Base ark = BaseState::Instance->GetBase("b4")->ToServerData();
  ark.entityId = "heron";
  ark.maximumAllowableSquads = 4;
  server.Push(Server::UpdateBaseStates{.bases = {ark}});
  Open({.DefaultBaseId = "heron"});
  EXPECT_THAT(*Page().BaseName, HasSubstr("Heron"));
  // Two squads out of four allowed leave two places, which are shown as locked.
  EXPECT_THAT(Shown(), ElementsAre("s6", "s7", "level 1", "level 2"));
}

TEST_F(SquadConstructionPageTest, TheCardThatThePlayerLookedAtLastIsInSight) {
  Open();
  const Ref<Monster> card = Get("s2").GetMonsters().front();
  // The flag decides: with false the list stays at the first squad, with true it goes to the one
  // that holds the card.
  CardDetailDialog::_onCloseCardDetailDialog(card, false);
  EXPECT_EQ(Page().squadList->CurrentPage, 0);
  CardDetailDialog::_onCloseCardDetailDialog(card, true);
  EXPECT_EQ(Page().squadList->CurrentPage, 1);
}

TEST_F(SquadConstructionPageTest, ThePlayerComesBackToTheSquadThatHeEdits) {
  Open();
  Tap(SquadButton(2));
  Frames(20, 0.05);
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_unit_transfer});
  ASSERT_TRUE(Until(
      [] { return MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_unit_transfer; }));
  // No squad is named on the way back, and none was when the page was first opened, so the page
  // itself must have kept the second one.
  MenuSystem::MoveToPreviousPage();
  ASSERT_TRUE(Opens());
  EXPECT_EQ(Page().squadList->CurrentPage, 1);
}

TEST_F(SquadConstructionPageTest, ThePlayerNamesASquad) {
  Open();
  Tap(In(*Page().squads, 1, "rename"));
  ASSERT_TRUE(Until(
      [] { return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_unit_rename; }));
  // Calls what the dialog would call with the name, so nothing has to be typed.
  GuiPageLoader::GetLoadedPage(GuiPageIdentifier::s_dialog_unit_rename)
      ->Parameters()
      .As<UnitRenameDialogParameters>()
      ->SetNameCallback("Grey cloaks");
  EXPECT_EQ(Get("s1").Name, "Grey cloaks");
}

TEST_F(SquadConstructionPageTest, TheSquadOfTheArenaIsSentBeforeItFights) {
  // Without a commander the squad can't fight, which gives the test a state to start from.
  Get("arena").SquadCards.Remove(Commander);
  ArenaState::Instance->ShowCampaignContestUnitScreen();
  ASSERT_TRUE(Opens());
  EXPECT_THAT(Shown(), ElementsAre("arena"));
  EXPECT_FALSE(Page().CanFight) << "nobody leads it";
  // Gives the squad of the arena a unit again, after that of s1. Keep() then makes it a draft,
  // which is still to be sent.
  ArenaState::Instance->SetCampaignContestUnit(Get("s1"));
  SquadDrafts::Instance->Keep(Get("arena"));
  Frames(2);
  EXPECT_TRUE(Page().CanFight);
  const Ref<Monster> monster = Get("arena").GetMonsters().front();
  // Troops in production bar the fight just like a missing commander, and setting them back to 0
  // lifts that.
  monster->Stats.Set(Stats::TroopsInProduction, 5);
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_general_info});
  EXPECT_TRUE(Until([this] { return !Page().CanFight; })) << "it trains";
  monster->Stats.Set(Stats::TroopsInProduction, 0);
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_general_info);
  EXPECT_TRUE(Until([this] { return Page().CanFight && DialogSystem::Empty(); }));
  Frames(20, 0.05);
  Tap("fight");
  // The entry names the squad only by its id, so the server needs the new cards before it.
  server.Next<Server::ConfigureSquads>();
  EXPECT_EQ(server.Next<Server::EnterArenaCampaign>().squadId, "arena");
}

TEST_F(SquadConstructionPageTest, ASquadThatTheServerRefusesDoesNotFight) {
  ArenaState::Instance->ShowCampaignContestUnitScreen();
  ASSERT_TRUE(Opens());
  Frames(20, 0.05);
  // Has to be set before the tap, which sends the draft.
  world.game.Refuse<Server::ConfigureSquads>();
  ArenaState::Instance->SetCampaignContestUnit(Get("s1"));
  SquadDrafts::Instance->Keep(Get("arena"));
  Tap("fight");
  EXPECT_TRUE(Until([] {
    return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_general_info;
  })) << "the player hears of it";
  EXPECT_FALSE(world.game.Take<Server::EnterArenaCampaign>());
}

TEST_F(SquadConstructionPageTest, WhoLeavesThePageMeanwhileStaysOutOfTheArena) {
  ArenaState::Instance->ShowCampaignContestUnitScreen();
  ASSERT_TRUE(Opens());
  // Holds the draft back, so that the page is still waiting when the player leaves it.
  world.game.Hold<Server::ConfigureSquads>();
  ArenaState::Instance->SetCampaignContestUnit(Get("s1"));
  SquadDrafts::Instance->Keep(Get("arena"));
  Tap("fight");
  EXPECT_TRUE(Page().IsArenaEnteringBattle);
  MenuSystem::MoveToPreviousPage();
  ASSERT_TRUE(Until([] { return MenuSystem::Empty(); }));
  world.game.Release();
  // Empty drafts show that the held message went through. The second after that gives an entry the
  // time to be sent, as its absence would prove nothing right away.
  EXPECT_TRUE(Until([] { return SquadDrafts::Instance->IsEmpty(); }));
  Frames(20, 0.05);
  EXPECT_FALSE(world.game.Take<Server::EnterArenaCampaign>());
}

TEST_F(SquadConstructionPageTest, WhoIsDraggedOutOfTheArenaLosesNoTroops) {
  ArenaState::Instance->ShowCampaignContestUnitScreen();
  ASSERT_TRUE(Opens());
  // A card of the arena squad is listed in the inventory as well, so m1 can be lifted from either.
  // Only the drag that starts in the squad takes it out.
  Lift(CardIn("monsters", "m1"));
  Drop("monsters");
  EXPECT_TRUE(Get("arena").ContainsCard("m1")) << "it never left the inventory";
  Lift(CardIn("squads", "m1"));
  Drop("monsters");
  EXPECT_FALSE(Get("arena").ContainsCard("m1"));
  // No question is asked here, while a squad of the city would need Confirm().
  EXPECT_TRUE(DialogSystem::Empty());
}

TEST_F(SquadConstructionPageTest, CardsTakeTheRoomOfTheSquads) {
  const auto showsSquads = [this] {
    return bool(Search("squads", SceneObject::Inactive::Skipped));
  };
  Open();
  Tap("monsters/widen");
  EXPECT_FALSE(showsSquads());
  Lift(CardIn("monsters", "m12"));
  EXPECT_EQ(Named("dragged").GetAllInChildren<CardView>().size(), 0u) << "no squad could take it";
  // Letting go may open a dialog for the card, so the test waits for pages that load and closes
  // what is open.
  finger.Up();
  Frames(5);
  ASSERT_TRUE(Until([] { return !GuiPageLoader::IsLoading(); }));
  DialogSystem::CloseAllPages();
  Frames(20, 0.05);
  Tap("commander_tab");
  EXPECT_TRUE(showsSquads()) << "each grid has its own size";
  // This tab shows the grid of monsters, which is still wide; the one of commanders never was.
  Tap("selection_tab");
  EXPECT_FALSE(showsSquads());
  Tap("monster_tab");
  Tap("monsters/narrow");
  EXPECT_TRUE(showsSquads());
}

TEST_F(SquadConstructionPageTest, MonstersThatWereMarkedAreForgottenWithThePage) {
  Open();
  // Taken once and read again after the page was closed and reopened, so this relies on the page
  // keeping its objects.
  const Bindable<int>& marked = Page().monsterInventoryPage->selectedCardCount;
  Tap("selection_tab");
  Tap(CardIn("monsters", "m12"));
  EXPECT_EQ(marked, 1);
  Tap("back");
  ASSERT_TRUE(Until([] { return MenuSystem::Empty(); }));
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_card_inventory_page});
  ASSERT_TRUE(Opens());
  EXPECT_EQ(marked, 0);
}

TEST_F(SquadConstructionPageTest, ASynthesisTakesThePlaceOfTheSquads) {
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_card_inventory_page,
                          SynthesisParameters{.Type = SynthesisType::Enhance}});
  ASSERT_TRUE(Opens());
  EXPECT_TRUE(Search("synthesis_panel/shown", SceneObject::Inactive::Skipped));
  EXPECT_FALSE(Search("squads", SceneObject::Inactive::Skipped));
  // The first step back only ends the synthesis and brings the four places of the city back; the
  // button after it leaves the page.
  Hit(Key::Back);
  Frames(5);
  EXPECT_TRUE(Search("squads", SceneObject::Inactive::Skipped));
  EXPECT_THAT(Shown(), SizeIs(4));
  Tap("back");
  EXPECT_TRUE(Until([] { return MenuSystem::Empty(); }));
}

TEST_F(SquadConstructionPageTest, WhereAllCommandersLeadSquadsThePlayerSeesWhoCouldJoinHim) {
  // Card ids are checksums of names, so the commander is found in the definitions by his.
  const std::int32_t calder = CRCUtils::GenerateInt("Calder");
  server.Push(Server::UpdateInventoryState{.cardsAdded = {{.id = "k4",
                                                           .cardId = calder,
                                                           .isCommander = true,
                                                           .commanderState = CommanderStates::Hired,
                                                           .statLevel = 1}}});
  Open({.SquadId = "s4"});
  // Goes to another squad and back: s4 is third in the city, after s1 and s2.
  Tap(SquadButton(1));
  Tap(SquadButton(3));
  const InventoryPage& commanders = *Page().commanderInventoryPage;
  EXPECT_EQ(commanders.CardCount, 1) << "he is free";
  Get("s4").SquadCards.Set(Commander, "k4");
  // The squad was changed directly in the state, so the page has to be told.
  SquadDrafts::Changed();
  EXPECT_THAT(*commanders.NothingHint, HasSubstr("All of yours lead squads"));
  Page().commanderInventoryPage->FilterCommandersUnlocked();
  EXPECT_THAT(*commanders.NothingHint, HasSubstr("All of yours lead squads"));

  // k4 leaves the squad before his card is taken away, so that no squad names a card that is gone.
  Get("s4").SquadCards.Clear();
  Get("s4").SquadCards.Set(FrontTop, "m12");
  server.Push(Server::UpdateInventoryState{.cardsRemoved = {"k4"}});
  Page().commanderInventoryPage->FilterCommandersAll();
  Frames(10, 0.05);
  std::vector<std::string> service;
  for (const auto& view : Named("commanders").GetAllInChildren<CardView>()) {
    if (view->Item()) service.push_back(*view->MessageText);
  }
  // Views come in no promised order, so only the texts are compared: three who lead, one for hire
  // and one still locked.
  EXPECT_THAT(service, testing::UnorderedElementsAre("Leads a squad", "Leads a squad",
                                                     "Leads a squad", "Available", "Locked"));
}

TEST_F(SquadConstructionPageTest, WhoIsHiredLeavesTheListOfThoseForHire) {
  Open();
  Tap("commander_tab");
  InventoryPage& commanders = *Page().commanderInventoryPage;
  commanders.FilterCommandersUnlocked();
  Frames(2);
  const int before = commanders.CardCount;
  // Without anyone for hire there would be nothing to tap below.
  ASSERT_GT(before, 0);
  for (const auto& view : Named("commanders").GetAllInChildren<CardView>()) {
    // All of them get the same name, as it doesn't matter which one is hired.
    if (view->Item()) view->Object().name = "for hire";
  }
  Tap("for hire");
  Press("hire");
  EXPECT_TRUE(Until([&] { return commanders.CardCount == before - 1; }));
}

}  // namespace
