/*
 * Puts the hero into one state after another and checks what his page then says and offers. Most
 * changes are pushed as server data, pass through the client's player state and reach the widgets
 * from there, so a test pushes first and then reads or waits. Prices and stock are arranged to
 * decide whether he can be brought back. The final test uses another fixture, which deals with a
 * request being given twice.
 */
#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"
#include "enums/HeroStates.h"
#include "enums/Resources.h"
#include "enums/StoreItems.h"
#include "model/GivenOnceTest.h"
#include "model/PagesTest.h"
#include "model/heroes/HeroInfo.h"
#include "protocol/Definitions.h"
#include "protocol/Player.h"
#include "views/heroes/HeroView.h"
#include "world/game/Stock.h"

namespace {

class HeroPageTest : public PagesTest {};

TEST_F(HeroPageTest, AFallenHeroIsBroughtBackForGoldThatThePlayerHas) {
  OpenPage(GuiPageIdentifier::s_menu_hero);
  EXPECT_FALSE(Usable("resurrect"));
  // Used twice, because the resurrection in between sets him free again.
  const auto fall = [this] {
    PushMe([](Server::Player& me) { me.heroInfo->heroState = HeroStates::Sacrificed; });
  };
  fall();
  const int gold = PlayerState::StockOf(Resources::Gold);
  Press("resurrect");
  EXPECT_TRUE(Until([] { return Me().HeroInfo->HeroState == HeroStates::Free; }));
  EXPECT_TRUE(Until([&] { return PlayerState::StockOf(Resources::Gold) == gold - 150; }));

  // Takes exactly what is left: of 1000 gold, 850 remain after the price of 150, and this brings
  // them to 0.
  Me().ProcessTransaction({{Resources::Gold, gold - 150}});
  // The event is raised by hand so that its listeners learn of the stock that was changed here.
  PlayerState::_onUpdatePlayerResources();
  fall();
  // The button is also unusable for a hero who has not fallen, so a check made too early would
  // prove nothing; these frames let the page take in the new state.
  Frames(20, 0.05);
  EXPECT_FALSE(Usable("resurrect"));
}

TEST_F(HeroPageTest, HeComesBackForWhateverThePriceIsIn) {
  // The price becomes one wood, and the gold is then spent to the last piece, so a page that
  // looked at gold would not let him be brought back.
  server.Push(Server::UpdateGameDefinitions{
      .storeItems = {{.type = StoreItems::ResurrectHero, .currency = Resources::Wood, .cost = 1}}});
  Me().ProcessTransaction({{Resources::Gold, PlayerState::StockOf(Resources::Gold)}});
  PushMe([](Server::Player& me) { me.heroInfo->heroState = HeroStates::Sacrificed; });
  OpenPage(GuiPageIdentifier::s_menu_hero);
  EXPECT_TRUE(Usable("resurrect"));
}

TEST_F(HeroPageTest, ItNamesWhoHoldsOrHasSacrificedHim) {
  server.Push(Server::UpdatePlayerData{.players = {{.name = "Sten", .playerId = "sten"}}});
  OpenPage(GuiPageIdentifier::s_menu_hero);
  // Writes the name into the field that belongs to the state, conqueror for Captured and
  // sacrificer otherwise, and reads the title without any further wait.
  const auto tells = [this](const std::string& widget, HeroStates state, const std::string& who) {
    PushMe([&](Server::Player& me) {
      me.heroInfo->heroState = state;
      (state == HeroStates::Captured ? me.heroInfo->conqueror : me.heroInfo->sacrificer) = who;
    });
    return *The<Text>(widget).text;
  };
  // The data holds the id "sten", while the title has the name from the player data pushed above.
  EXPECT_EQ(tells("returns/title", HeroStates::Sacrificed, "sten"), "Sacrificed by Sten");
  // With 24 characters the name makes the title long enough to press on the links below it.
  const std::string longName = "Thessaly Blackwaterfords";
  server.Push(Server::UpdatePlayerData{.players = {{.name = longName, .playerId = "thessaly"}}});
  EXPECT_EQ(tells("returns/title", HeroStates::Sacrificed, "thessaly"),
            "Sacrificed by " + longName);
  // The layout needs its frames before the rectangles are measured.
  Frames(2);
  // Both edges are taken in the page's own coordinates: with its bottom at -300, a button that
  // ends at -290 fits and one at -310 does not.
  const RectTransform& page = *The<HeroView>("state").GetTransform().AsRect();
  EXPECT_GE(RectTransform::Of(The<Button>("links/profile")).RectIn(page).Min().y,
            page.LocalRect().Min().y)
      << "all links keep their room";
  EXPECT_EQ(tells("returns/title", HeroStates::Sacrificed, ""), "Your hero has fallen.");
  EXPECT_EQ(tells("captor/title", HeroStates::Captured, "sten"), "Held by Sten");
  // Here the player has a subjugator as well, which the pushes before did not set, and the camp
  // leads to the city map.
  PushMe([](Server::Player& me) {
    me.heroInfo->heroState = HeroStates::Captured;
    me.heroInfo->conqueror = "sten";
    me.subjugator = Server::Subjugator{.subjugatorId = "sten", .isPlayer = true};
  });
  Press("held/camp");
  EXPECT_TRUE(
      Until([] { return MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_city_map; }));
}

TEST_F(HeroPageTest, ExperienceRaisesTheHero) {
  const int points = PlayerState::StockOf(Resources::HeroPoints);
  // The step from 3 to 4 is what the 300 points of experience are for, so from another level the
  // rest would mean nothing.
  ASSERT_EQ(Me().HeroInfo->HeroLevel, 3);
  world.Shared<Stock>().Give({{.type = Resources::HeroXP, .amount = 300}});
  EXPECT_TRUE(Shows(GuiPageIdentifier::s_dialog_hero_level_up));
  EXPECT_EQ(Me().HeroInfo->HeroLevel, 4);
  EXPECT_EQ(PlayerState::StockOf(Resources::HeroPoints), points + 2);
}

/// Nobody asks him first: two quick taps are enough.
TEST_F(GivenOnceTest, AFallenHeroIsBroughtBackOnce) {
  PushMe([](Server::Player& me) { me.heroInfo->heroState = HeroStates::Sacrificed; });
  // The second tap follows without waiting for the hero to be free again.
  GiveTwice<Server::RequestResurrectHero>([this] {
    OpenPage(GuiPageIdentifier::s_menu_hero);
    PressIfLet("resurrect");
    PressIfLet("resurrect");
  });
}

}  // namespace
