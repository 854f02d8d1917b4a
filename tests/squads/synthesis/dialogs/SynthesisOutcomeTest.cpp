// The player hears what came of a synthesis, and tries a failed one again.
#include "engine/language/CRCUtils.h"
#include "engine/widgets/Selectable.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/SynthesisParameters.h"
#include "model/entities/Entity.h"
#include "protocol/Cards.h"
#include "protocol/Entities.h"
#include "squads/synthesis/dialogs/SynthesisAnimationPage.h"
#include "squads/synthesis/dialogs/SynthesisOutcomeView.h"
#include "support/LateNews.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/settings/GraphicsSettingManager.h"
#include "world/Luck.h"
#include "world/game/Cards.h"

namespace {

using Page = GuiPageIdentifier;

// Starts at the inventory page with the first skill of card "m9" set to be enhanced. A test then
// calls Enhance with a fresh toad and reads the result from the view named "outcome". With the
// synthesis animation on, the outcome stands on the page s_menu_synthesis_animation; with it off,
// it comes as the dialog that IsTold waits for.
class SynthesisOutcomeTest : public StateTest {
 protected:
  SynthesisOutcomeTest() {
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
    MenuSystem::MoveToPage(
        {Page::s_menu_card_inventory_page,
         SynthesisParameters{
             .Type = SynthesisType::Enhance, .Card = Card("m9"), .Skill = Card("m9")->Skills[0]}});
    EXPECT_TRUE(IsAt(Page::s_menu_card_inventory_page));
  }
  static Ref<Monster> Card(const std::string& id) {
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)[id];
  }
  // The card goes into the world's stock first and is then pushed under the same id, so that
  // server and client agree on the sacrifice. The client's monster is looked up right after the
  // push, with no frames between.
  Ref<Monster> AddToad() {
    const Server::Card& card =
        world.Shared<Cards>().Add({.cardId = CRCUtils::GenerateInt("MireToad"), .statLevel = 1});
    server.Push(Server::UpdateInventoryState{.cardsAdded = {card}});
    return Card(*card.id);
  }
  // The draw has to be set before the request: 0 succeeds, 1 fails. It stays set afterwards, so a
  // test that wants its retry to succeed must set Luck::drawn again. On return the request has
  // been answered.
  void Enhance(const Ref<Monster>& sacrifice, bool succeeds) {
    Luck::drawn = succeeds ? 0.0f : 1.0f;
    SynthesisState::Instance->Request(SynthesisType::Enhance, Card("m9"), sacrifice,
                                      Card("m9")->Skills[0], false);
    EXPECT_TRUE(Until([] { return !SynthesisState::Instance->IsRequesting(); }));
  }
  bool IsTold() {
    return Until(
        [] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_synthesis_retry; });
  }
  bool IsAt(Page page) {
    return Until([=] { return MenuSystem::CurrentlyOpenPage() == page; });
  }
  // The assertion ends only this helper; the test that called it goes on. The 30 frames of 0.1 add
  // up to 3 seconds, because a tap that comes too early is not taken as an answer.
  void TapThere(const std::string& name) {
    ASSERT_TRUE(Until([&] {
      const Handle<SceneObject> found = Search(name, SceneObject::Inactive::Skipped);
      return found && found->Get<Selectable>()->CanBeUsed();
    })) << name;
    Frames(30, 0.1);  // until he sees it
    Tap(name);
  }
};

TEST_F(SynthesisOutcomeTest, AFailureIsTriedAgainForGold) {
  const LateNews late;
  GraphicsSettingManager::Instance->EnableSynthesisAnimation = false;
  // Read before both attempts: the success adds one level and the retry another, hence level + 2
  // at the end.
  const int level = Card("m9")->Skills[0]->Level();
  Enhance(AddToad(), true);
  ASSERT_TRUE(IsTold());
  EXPECT_TRUE(The<SynthesisOutcomeView>("outcome").Success);
  EXPECT_TRUE(Until([this] { return The<SynthesisOutcomeView>("outcome").SoulsGained > 0; }));
  TapThere("outcome/ok");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  Enhance(AddToad(), false);
  ASSERT_TRUE(IsTold());
  // The reference is kept over the retry, so the later check of Success reads the same view, now
  // showing the second outcome.
  const auto& dialog = The<SynthesisOutcomeView>("outcome");
  EXPECT_TRUE(dialog.CanRetry);
  EXPECT_EQ(dialog.RetryCost.Value().Type, Resources::Gold);
  EXPECT_GT(dialog.RetryChancePercent, 90);
  // Enhance has left the draw at 1, with which the retry would fail as well.
  Luck::drawn = 0.0f;
  TapThere("outcome/retry");
  TapThere("question/ok");
  EXPECT_TRUE(Until([&] { return Card("m9")->Skills[0]->Level() == level + 2; }));
  EXPECT_TRUE(Until([&] { return *dialog.Success; }));
  EXPECT_TRUE(IsTold());
}

TEST_F(SynthesisOutcomeTest, NoOtherTryIsOfferedOnceResearchHasRaisedTheSkill) {
  Enhance(AddToad(), false);
  ASSERT_TRUE(IsAt(Page::s_menu_synthesis_animation));
  const auto& outcome = The<SynthesisOutcomeView>("outcome");
  EXPECT_TRUE(outcome.CanRetry);
  const Ref<Entity> song = Card("m9")->Skills[0]->Entity();
  // The skill reaches its highest level while the failed outcome is still open. CanRetry is read
  // straight after the push, so it must follow without a frame in between.
  server.Push(Server::UpdateEntityState{
      .entities = {{.id = song->ID, .type = song->Type, .level = song->MaxLevel()}}});
  EXPECT_FALSE(outcome.CanRetry);
  TapThere("outcome/ok");
  EXPECT_TRUE(IsAt(Page::s_menu_card_inventory_page));
}

TEST_F(SynthesisOutcomeTest, AFailureIsGivenUp) {
  GraphicsSettingManager::Instance->EnableSynthesisAnimation = false;
  Enhance(AddToad(), false);
  TapThere("outcome/give_up");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  // Closing the dialog is not enough: the server has to be told that the attempt is given up.
  server.Next<Server::SynthesisCancel>();
}

TEST_F(SynthesisOutcomeTest, ThePlayerSeesItHappenAndTriesAgain) {
  Enhance(AddToad(), true);
  TapThere("outcome/ok");
  ASSERT_TRUE(IsAt(Page::s_menu_card_inventory_page));
  // The second run goes through the same page after a success, so nothing of the first outcome may
  // linger: a retry must be on offer again.
  Enhance(AddToad(), false);
  ASSERT_TRUE(IsAt(Page::s_menu_synthesis_animation));
  const auto& outcome = The<SynthesisOutcomeView>("outcome");
  EXPECT_TRUE(outcome.CanRetry);
  Luck::drawn = 0.0f;
  TapThere("outcome/retry");
  TapThere("question/ok");
  EXPECT_TRUE(Until([&] { return *outcome.Success; }));
  EXPECT_FALSE(outcome.CanRetry);
  TapThere("outcome/ok");
  EXPECT_TRUE(IsAt(Page::s_menu_card_inventory_page));
}

/// His finger is still where he has begun the fusion.
TEST_F(SynthesisOutcomeTest, NobodyAnswersBeforeHeSeesWhatCameOfIt) {
  Enhance(AddToad(), false);
  ASSERT_TRUE(IsAt(Page::s_menu_synthesis_animation));
  // Taps without the wait of TapThere and tells whether the attempt is gone. The first call comes
  // too early and must leave the attempt alone; the same tap works 3 seconds later.
  const auto giveUp = [this] {
    Tap("outcome/give_up");
    Frames(2);
    return !SynthesisState::Instance->Attempt();
  };
  EXPECT_FALSE(giveUp());
  Frames(30, 0.1);
  EXPECT_TRUE(giveUp());
}

TEST_F(SynthesisOutcomeTest, AfterTheAnimationThereIsOneMoreTry) {
  const Ref<Monster> sacrifice = AddToad();
  Enhance(sacrifice, false);
  TapThere("outcome/retry");
  TapThere("question/ok");
  ASSERT_TRUE(Until([] { return SynthesisState::Instance->IsRequesting(); }));
  // The answer is handed in directly while the retry is still pending. It again says
  // FailureWithRetry, yet the view must not offer a third try, so the limit cannot come from the
  // result alone.
  SynthesisState::_onResult({.Type = SynthesisType::Enhance,
                             .Card = Card("m9"),
                             .Sacrifice = sacrifice,
                             .SkillId = Card("m9")->Skills[0]->EntityId()},
                            SynthesisResult::FailureWithRetry);
  Frames(20, 0.05);
  EXPECT_FALSE(The<SynthesisOutcomeView>("outcome").Success);
  EXPECT_FALSE(The<SynthesisOutcomeView>("outcome").CanRetry);
}

}  // namespace
