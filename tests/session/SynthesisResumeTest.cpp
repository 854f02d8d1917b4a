/*
 * Runs a client against a simulated game server and checks how a synthesis that was broken off is
 * taken up again. In three tests the server reports discarded cards, whose discardEnhance and
 * discardTargetSkillId decide what follows: a cancel, the inventory page, the animation or the
 * retry dialog. The last test starts a synthesis itself and loses its second request on the way.
 * Messages take time, so the tests wait for one state before they cause the next.
 */
#include "session/SynthesisResume.h"

#include "SessionTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/SynthesisParameters.h"
#include "model/cards/SynthesisState.h"
#include "protocol/Cards.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/settings/GraphicsSettingManager.h"
#include "world/Luck.h"
#include "world/game/Cards.h"

namespace {

class SynthesisResumeTest : public SessionTest {};

TEST_F(SynthesisResumeTest, LeadsBackToWhatCanBeRetried) {
  WritePage("s_menu_card_inventory_page");
  Cards& cards = world.Shared<Cards>();
  Server::Card toad = cards.At("m14");
  toad.discardTargetSkillId = cards.At("m9").skillIds.at(0);  // of another one
  // Remembers the cancel once it was seen, so that the condition below doesn't take from the queue
  // again.
  bool isGivenUp = false;
  Start();
  ASSERT_TRUE(EntersGame());
  // It can't copy what that one has already.
  world.game.Push(Server::UpdateDiscardedCards{.cardsDiscarded = {toad}});
  EXPECT_TRUE(
      Until([&] { return isGivenUp = isGivenUp || world.game.Take<Server::SynthesisCancel>(); }));
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_city_map);

  // Of two unfinished ones the first is gone on with.
  toad.discardEnhance = true;
  // Mirrors the toad, so that the ids tell which was chosen: the toad gives "m9 m14", as its skill
  // belongs to m9; this one would give "m14 m9".
  Server::Card second = cards.At("m9");
  second.discardEnhance = true;
  second.discardTargetSkillId = cards.At("m14").skillIds.at(0);
  world.game.Push(Server::UpdateDiscardedCards{.cardsDiscarded = {toad, second}});
  ASSERT_TRUE(Reaches(Page::s_menu_card_inventory_page));
  const auto* synthesis = GuiPageLoader::GetLoadedPage(Page::s_menu_card_inventory_page)
                              ->Parameters()
                              .As<SynthesisParameters>();
  ASSERT_TRUE(synthesis);
  EXPECT_EQ(synthesis->Card->InventoryId + " " + synthesis->Sacrifice->InventoryId, "m9 m14");
  EXPECT_EQ(synthesis->Skill->EntityId(), toad.discardTargetSkillId);
}

// The monster that was given up for it stays away until it is gone on with.
TEST_F(SynthesisResumeTest, IsOfferedAgainWhenTheServerHasForgottenTheSession) {
  Cards& cards = world.Shared<Cards>();
  Server::Card toad = cards.At("m14");
  toad.discardEnhance = true;
  toad.discardTargetSkillId = cards.At("m9").skillIds.at(0);
  // Queued before Start(), so the report comes with the initial state and not as a later push.
  world.initialState.push_back(
      [=](auto& client) { client.Push(Server::UpdateDiscardedCards{.cardsDiscarded = {toad}}); });
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_synthesis_animation));
  bool isForgotten = false;
  SessionEvents::_onShutdown += {kNoOwner, [&] { isForgotten = true; }};
  // Must be set before the cut, or the client could come back to its old session.
  world.keepsSessions = false;
  world.game.Cut();
  // IsLoggedIn() alone might still speak of the old login, so the shutdown has to be seen as well.
  ASSERT_TRUE(Until([&] { return isForgotten && IsLoggedIn(); }));
  EXPECT_TRUE(Reaches(Page::s_menu_synthesis_animation));
}

TEST_F(SynthesisResumeTest, ABreakOfTheLineLeavesTheDecisionToThePlayer) {
  Cards& cards = world.Shared<Cards>();
  Server::Card toad = cards.At("m14");
  toad.discardEnhance = true;
  toad.discardTargetSkillId = cards.At("m9").skillIds.at(0);
  Start();
  ASSERT_TRUE(EntersGame());
  // With the animation off, the same report leads to the retry dialog instead of the animation
  // page.
  GraphicsSettingManager::Instance->EnableSynthesisAnimation = false;
  world.game.Push(Server::UpdateDiscardedCards{.cardsDiscarded = {toad}});
  ASSERT_TRUE(Shows(Page::s_dialog_synthesis_retry));
  for (const bool wasAsleep : {false, true}) {
    if (wasAsleep) GameServer4X::Connection()->_onResumeReconnect();  // and is led to the city
    world.game.Cut();
    // The loss of the login is awaited first, or the next wait could end before the line broke.
    ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
    ASSERT_TRUE(Until([this] { return IsLoggedIn(); }));
    EXPECT_TRUE(Shows(Page::s_dialog_synthesis_retry)) << wasAsleep;
  }
}

TEST_F(SynthesisResumeTest, AnotherTryThatNeverArrivedIsOfferedAgain) {
  Start();
  ASSERT_TRUE(EntersGame());
  GraphicsSettingManager::Instance->EnableSynthesisAnimation = false;
  const auto& cards = CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real);
  const Ref<Monster> toad = cards["m9"];
  MenuSystem::MoveToPage({Page::s_menu_card_inventory_page});
  ASSERT_TRUE(Reaches(Page::s_menu_card_inventory_page));
  // With this draw the first attempt ends in the retry dialog.
  Luck::drawn = 1;
  SynthesisState::Instance->Request(SynthesisType::Enhance, toad, cards["m14"], toad->Skills[0],
                                    false);
  ASSERT_TRUE(Shows(Page::s_dialog_synthesis_retry));
  // Held from before the retry, so that the cut comes while the request is under way and no answer
  // to it gets back.
  world.game.Hold<Server::Synthesis>();
  SynthesisState::Instance->Retry();
  ASSERT_TRUE(Until([this] { return world.game.IsHolding(); }));
  world.game.Cut();
  ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
  EXPECT_TRUE(Until([] { return !SynthesisState::Instance->IsRequesting(); }));
  EXPECT_TRUE(Until([] { return SynthesisState::Instance->Attempt().has_value(); }));
  EXPECT_TRUE(Shows(Page::s_dialog_synthesis_retry));
  EXPECT_FALSE(DialogSystem::PageIsOpen(Page::s_dialog_general_info)) << "he sees what came of it";
}

}  // namespace
