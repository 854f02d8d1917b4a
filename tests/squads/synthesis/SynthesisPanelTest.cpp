/*
 * Plays the fusion of monsters on the army page, from the choice of cards to what the player sees
 * of the result. Open leads to the page, with parameters straight to the panel; the grid then
 * offers only cards that fit the next place. Try sends an attempt, whose outcome comes as a dialog
 * or, with the animation enabled, on a menu page. The tests follow cards, skills and pages through
 * this, also when news arrives in between or the player goes back.
 */
#include "squads/synthesis/SynthesisPanel.h"

#include "engine/language/CRCUtils.h"
#include "engine/widgets/Text.h"
#include "enums/GuiPageIdentifier.h"
#include "model/cards/BattleSkill.h"
#include "model/cards/SynthesisParameters.h"
#include "model/entities/Entity.h"
#include "protocol/Cards.h"
#include "protocol/Entities.h"
#include "squads/CardsPageTest.h"
#include "squads/synthesis/dialogs/SynthesisOutcome.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/settings/GraphicsSettingManager.h"
#include "views/cards/CardDetailDialog.h"
#include "world/Luck.h"
#include "world/game/Cards.h"
#include "world/game/Holdings.h"

namespace {

using enum GuiPageIdentifier;

// Of the local world: m2 and m13 are stags, m9 and m14 toads. m2 and m9 are in squads.
class SynthesisPanelTest : public CardsPageTest {
 protected:
  SynthesisPanelTest() {
    // Set before the page is loaded, so that it is laid out for this size.
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
  }
  void Open(const GuiPageParameters& parameters = {}) {
    MenuSystem::MoveToPage({s_menu_card_inventory_page, parameters});
    ASSERT_TRUE(Shows(s_menu_card_inventory_page));
  }
  // Looks among menus and dialogs alike, since an outcome can be either. The frames after it pass
  // in any case, before the test touches the page.
  bool Shows(GuiPageIdentifier page) {
    const bool shows = Until([&] {
      return MenuSystem::CurrentlyOpenPage() == page || DialogSystem::CurrentlyOpenPage() == page;
    });
    Frames(20, 0.05);
    return shows;
  }
  /// The player gets another one.
  std::string Add(const std::string& kind) {
    // The world has to own the card as well as the player: the push tells the player's side, and
    // the world's own record is what an attempt works on.
    const Server::Card& card =
        world.Shared<Cards>().Add({.cardId = CRCUtils::GenerateInt(kind), .statLevel = 1});
    server.Push(Server::UpdateInventoryState{.cardsAdded = {card}});
    return *card.id;
  }
  /// A premium attempt succeeds in the local world.
  void Try() {
    Tap("try_premium");
    ASSERT_TRUE(Shows(s_dialog_purchase_confirm));
    EXPECT_EQ(*The<Text>("question/title").text, "Fusion");
    Tap("ok");
  }
  SynthesisPanel& Panel() { return The<SynthesisPanel>("synthesis_panel"); }
};

TEST_F(SynthesisPanelTest, AToadIsGivenUpForAnother) {
  // Without the animation the outcome comes as the retry dialog on the same page.
  GraphicsSettingManager::Instance->EnableSynthesisAnimation = false;
  const std::string added = Add("MireToad");
  Open();
  Tap("fusion");
  Frames(2);
  EXPECT_TRUE(SynthesisState::Instance->IsActive);
  EXPECT_EQ(Shown(), "m14 ") << "which has another of its kind, and a skill that can rise";
  TapCard("m14");
  Frames(2);
  EXPECT_EQ(Shown(), added + " ");
  TapCard(added);
  EXPECT_TRUE(Panel().IsReady);
  Frames(2);
  // Read before the attempt, to be compared with the level after it.
  const int level = Owned("m14")->Skills[0]->Level();
  Try();
  EXPECT_TRUE(Shows(s_dialog_synthesis_retry)) << "tells what came of it";
  EXPECT_FALSE(Owned(added));
  EXPECT_EQ(Owned("m14")->Skills[0]->Level(), level + 1);
  DialogSystem::CloseAllPages();
  Frames(20, 0.05);
  // The sacrifice is used up and m9 is in a squad, so m14 cannot go on and leaves the panel.
  EXPECT_FALSE(Panel().HasCard) << "there is no other toad for it";
  Tap("close_synthesis");
  EXPECT_FALSE(SynthesisState::Instance->IsActive);
  Frames(2);
  EXPECT_EQ(Shown(), "m1 m11 m13 m12 m14 ");
}

/// Then there was no result to see of another try.
TEST_F(SynthesisPanelTest, TheQuestionAboutAFailureKeepsThePlayerThere) {
  GraphicsSettingManager::Instance->EnableSynthesisAnimation = false;
  // Has to be set before the attempt, which draws from it.
  Luck::drawn = 1;
  const std::string added = Add("MireToad");
  Open(SynthesisParameters{.Card = Owned("m14")});
  TapCard(added);
  Frames(2);
  Try();
  ASSERT_TRUE(Shows(s_dialog_synthesis_retry));
  Hit(Key::Back);
  Frames(10, 0.05);
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), s_dialog_synthesis_retry);
  EXPECT_TRUE(SynthesisState::Instance->IsActive);
}

/// The news of its end may come later.
TEST_F(SynthesisPanelTest, WhatWasSacrificedIsNotOfferedAgain) {
  GraphicsSettingManager::Instance->EnableSynthesisAnimation = false;
  const std::string first = Add("MireToad"), second = Add("MireToad");
  // Only the result is pushed and not the removal of the card, so the player still owns the first
  // toad. It must not be offered all the same; the second one is.
  world.game.On<Server::Synthesis>([](auto& client, const auto& request) {
    client.Push(Server::SynthesisResult{.destinationCardId = request.enhanceCardId,
                                        .sourceCardId = request.sacrificeCardId,
                                        .skillId = request.skillId});
  });
  Open(SynthesisParameters{.Card = Owned("m14")});
  TapCard(first);
  Frames(2);
  Try();
  ASSERT_TRUE(Shows(s_dialog_synthesis_retry));
  EXPECT_EQ(Shown(), second + " ");
}

TEST_F(SynthesisPanelTest, AfterTheAnimationTheSameSkillCanRiseFurther) {
  Add("MireToad");
  const Ref<Monster> toad = Owned("m9");
  // m9 is in a squad and so not in the grid, but it can be brought along as a parameter. A tap on
  // its place does not take it out.
  Open(SynthesisParameters{.Card = toad, .Skill = toad->Skills[0]});
  Tap("improved/card");
  EXPECT_TRUE(Panel().HasCard) << "it was chosen before";
  TapCard("m14");
  Frames(2);
  Try();
  ASSERT_TRUE(Shows(s_menu_synthesis_animation));
  EXPECT_FALSE(SynthesisState::Instance->IsActive);
  MenuSystem::MoveToPreviousPage();
  ASSERT_TRUE(Shows(s_menu_card_inventory_page));
  EXPECT_TRUE(Panel().HasCard);
  EXPECT_FALSE(Panel().HasSacrifice);
  // The toad added at the start, with the id that the world gave it; m14 is used up.
  EXPECT_EQ(Shown(), "n1 ");
  Tap("close_synthesis");
  EXPECT_TRUE(Shows(s_dialog_monster_details)) << "from where the player came";
  EXPECT_TRUE(Scenes::FindFirst<CardDetailDialog>()->HasNeighbours) << "and can go on to the others";
}

// Every news of a card brings its skills anew.
TEST_F(SynthesisPanelTest, TheChosenSkillStaysChosenAsLongAsItCanRise) {
  const std::string sacrifice = Add("HeathStag");
  Open(SynthesisParameters{.Card = Owned("m13"), .Skill = Owned("m13")->Skills[1]});
  TapCard(sacrifice);
  // The record is the same as before, but it brings new skill objects. The choice has to find its
  // skill among them, or the panel would not be ready any more.
  server.Push(Server::UpdateInventoryState{.cardsAdded = {world.Shared<Cards>().At("m13")}});
  EXPECT_TRUE(Panel().IsReady);
  Panel().TryStandard();
  // The ids count from one, so this is Skills[1], which was chosen.
  EXPECT_EQ(server.Next<Server::Synthesis>().skillId, "m13/2");
  Server::Entity highest = world.Shared<Holdings>().At("m13/2");
  highest.level = Owned("m13")->Skills[1]->Entity()->MaxLevel();
  // At its highest level the skill cannot rise, so the choice moves to another one. The sacrifice
  // is let go, so that the player has to agree to this anew.
  server.Push(Server::UpdateEntityState{.entities = {highest}});
  EXPECT_FALSE(Panel().HasSacrifice) << "the player sees that another skill would rise";
}

TEST_F(SynthesisPanelTest, APromotionNamesWhatTheMonsterBecomes) {
  const std::string sacrifice = Add("PaleStag");
  Open(SynthesisParameters{.Card = Owned("m13")});
  EXPECT_FALSE(Panel().IsVariant);
  TapCard(sacrifice);
  EXPECT_TRUE(Named("promotion").ActiveInHierarchy());
  EXPECT_EQ(*The<Text>("promotion/value").text, "Pale Stag");
}

TEST_F(SynthesisPanelTest, WhoeverIsOfferedCanLearnASkill) {
  // No card is given, so the grid first shows who can learn, and after the tap on m13 who can
  // teach him.
  Open(SynthesisParameters{.Type = SynthesisType::Acquire});
  EXPECT_EQ(Shown(), "m1 m13 ") << "others have no open place for one";
  TapCard("m13");
  Frames(2);
  EXPECT_EQ(Shown(), "m14 ");
  EXPECT_EQ(*The<Text>("skill/title").text, "In place of Howl 1");
}

TEST_F(SynthesisPanelTest, WhereNoMonsterFitsItSaysWhatWould) {
  // The only ram. It lacks a partner for the first type and a place for the second, and the hint
  // has to change with the type.
  const std::string ram = Add("CairnRam");
  Open(SynthesisParameters{.Type = SynthesisType::Enhance, .Card = Owned(ram)});
  EXPECT_EQ(Shown(), "");
  EXPECT_THAT(*Panel().Hint, testing::HasSubstr("another monster of the same kind"));
  Tap("acquire");
  EXPECT_EQ(Shown(), "");
  EXPECT_THAT(*Panel().Hint, testing::HasSubstr("no open skill place"));
  // The drake has learned both a guard's skill and a song.
  Open(SynthesisParameters{.Type = SynthesisType::Acquire, .Card = Owned("m1")});
  // With these two gone nobody is left to teach m1, so the hint names the kinds of skill that
  // would do.
  for (const char* singer : {"m13", "m14"}) {
    server.Push(Server::UpdateInventoryState{.cardsRemoved = {singer}});
  }
  Frames(2);
  EXPECT_EQ(Shown(), "");
  EXPECT_THAT(*Panel().Hint, testing::HasSubstr("Guard / Song"));
}

// From wherever a skill leads to the panel, even from there.
TEST_F(SynthesisPanelTest, ThereIsOneArmyPageOnTheWayBack) {
  const Ref<Monster> stag = Owned("m2");
  MenuSystem::MoveToPage({s_menu_city_map});
  ASSERT_TRUE(Shows(s_menu_city_map));
  for (const SynthesisType type : {SynthesisType::Enhance, SynthesisType::Acquire}) {
    // The second call comes while the army page is already open and must not put another on the
    // way back: one step from there leads to the city.
    SynthesisParameters{.Type = type, .Card = stag}.Show();
    ASSERT_TRUE(Shows(s_menu_card_inventory_page));
  }
  MenuSystem::MoveToPreviousPage();
  EXPECT_TRUE(Shows(s_menu_city_map));
}

TEST_F(SynthesisPanelTest, TutorialsShowASuccessThatNeverWas) {
  const Ref<Monster> toad = Owned("m9");
  Open(SynthesisParameters{.Card = toad, .Skill = toad->Skills[0]});
  // Nothing is shown without a sacrifice. With m14 chosen it is, whatever the setting says, and
  // m14 is still owned afterwards as nothing was really tried.
  Panel().ShowFakeAnimation();
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), s_menu_card_inventory_page) << "one card alone";
  TapCard("m14");
  GraphicsSettingManager::Instance->EnableSynthesisAnimation = false;  // it is to be seen here
  Panel().ShowFakeAnimation();
  EXPECT_TRUE(Shows(s_menu_synthesis_animation));
  EXPECT_TRUE(Owned("m14"));
  const auto* outcome =
      GuiPageLoader::GetLoadedPage(s_menu_synthesis_animation)->Parameters().As<SynthesisOutcome>();
  EXPECT_GT(outcome->Attempt.SoulsGained(), 0);
}

TEST_F(SynthesisPanelTest, WhatFailedEarlierCanBeTriedAgain) {
  const Ref<Monster> toad = Owned("m9");
  // With the type, both cards and the skill given, the attempt starts by itself and the animation
  // follows.
  Open(SynthesisParameters{.Type = SynthesisType::Enhance,
                           .Card = toad,
                           .Sacrifice = Owned("m14"),
                           .Skill = toad->Skills[0]});
  EXPECT_TRUE(Shows(s_menu_synthesis_animation));
  MenuSystem::MoveToPreviousPage();
  ASSERT_TRUE(Shows(s_menu_card_inventory_page));
  // Time enough for a second attempt to start, if coming back to the page would set off the same
  // parameters again.
  Frames(20, 0.05);
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), s_menu_card_inventory_page) << "only once";
}

}  // namespace
