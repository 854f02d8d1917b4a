/*
 * Drives the quest recommendation through server pushes and simulated frames. The fixture puts a
 * button, an animator and the view on one object, and Push then changes the quest state that the
 * view follows. When the shown quest is completed, the view holds on to it while the animation
 * plays and locks the button, and only later moves on to the next quest. The other tests cover the
 * cases without that wait.
 */
#include "views/CurrentQuestRecommendation.h"

#include "engine/animation/Animator.h"
#include "engine/content/ContentFile.h"
#include "engine/widgets/Button.h"
#include "enums/QuestSets.h"
#include "model/StateTest.h"
#include "model/quests/QuestState.h"
#include "protocol/Definitions.h"
#include "protocol/Quests.h"

namespace {

constexpr auto kFirst = Quests(101), kSecond = Quests(102), kVip = Quests(103);

class CurrentQuestRecommendationTest : public StateTest {
 protected:
  CurrentQuestRecommendationTest() {
    SessionEvents::_onShutdown();  // without what the world gave at the login
    PushMe([](Server::Player&) {});
    // The lowest priority number is recommended first, so kFirst comes before kSecond. kVip
    // belongs to a set that counts only for a VIP player.
    server.Push(Server::UpdateGameDefinitions{
        .quests = {{.questId = kFirst, .priority = 1},
                   {.questId = kSecond, .priority = 2},
                   {.questId = kVip, .priority = 3, .set = QuestSets::Vip}}});
    SceneObject& object = SceneObject::New("recommendation");
    button = &object.Add<Button>();
    animator = &object.Add<Animator>();
    animator->controller = &animations;
    view = &object.Add<CurrentQuestRecommendation>();
    view->completedQuestAnimator = animator;
    view->recommendedQuestButton = button;
    view->animationName = "done";
    // With the "done" state's length of 2 seconds this puts the change of quest at 2 - 0.5 = 1.5
    // seconds.
    view->updateQuestAnimationOffset = -0.5f;
  }
  void Push(const std::vector<Server::Quest>& quests) {
    server.Push(Server::UpdateQuestState{.quests = quests});
  }
  // An empty string means that no quest is recommended.
  std::string Shown() const {
    const Ref<Quest> quest = view->RecommendedQuest;
    return quest ? quest->ServerID : "";
  }
  const ContentFile file{
      {"quest.json", R"({ "states": { "still": {}, "done": { "length": 2 } } })"}};
  // Built from the file's value, so it has to be declared after the file: members are initialised
  // in the order of their declaration.
  AnimatorController animations{file.Value()};
  Handle<Button> button;
  Handle<Animator> animator;
  Handle<CurrentQuestRecommendation> view;
};

TEST_F(CurrentQuestRecommendationTest, ACompletedQuestStaysUntilItsAnimationHasEnded) {
  Push({{.questId = kFirst, ._id = "first"}, {.questId = kSecond, ._id = "second"}});
  EXPECT_EQ(Shown(), "first");
  EXPECT_TRUE(view->RecommendationAvailable);
  Push({{.questId = kFirst, .completed = true, ._id = "first"}});
  EXPECT_EQ(Shown(), "first");
  EXPECT_FALSE(button->interactable);
  Frames(10, 0.1);
  // One second has passed, short of 1.5, and claiming the quest doesn't cut the wait short. After
  // ten more frames, at 2 seconds, the second quest is shown while the button is still locked.
  Push({{.questId = kFirst, .completed = true, .claimed = true, ._id = "first"}});
  EXPECT_EQ(Shown(), "first");
  Frames(10, 0.1);
  EXPECT_EQ(Shown(), "second");
  EXPECT_FALSE(button->interactable);
  Frames(25, 0.1);
  EXPECT_TRUE(button->interactable);
}

TEST_F(CurrentQuestRecommendationTest, WithoutAnythingToDoItTellsWhatCanBeCollected) {
  Push({{.questId = kVip, .completed = true, ._id = "vip"}});
  EXPECT_EQ(Shown(), "");
  EXPECT_FALSE(view->MustClaimQuests);
  // The quest is counted even while the player isn't VIP; only MustClaimQuests waits for that.
  EXPECT_EQ(view->QuestsToClaimCount, 1);
  Me().IsVip = true;
  // IsVip was written straight into the model, so the event has to be raised by hand.
  PlayerState::_onUpdateMe();
  EXPECT_TRUE(view->MustClaimQuests);
}

TEST_F(CurrentQuestRecommendationTest, DisabledItMovesOnAtOnce) {
  Push({{.questId = kFirst, ._id = "first"}, {.questId = kSecond, ._id = "second"}});
  Push({{.questId = kFirst, .completed = true, ._id = "first"}});
  // No frames run between this and the check, so the change can't depend on the animation.
  view->SetEnabled(false);
  EXPECT_EQ(Shown(), "second");
}

TEST_F(CurrentQuestRecommendationTest, AnotherPlayerHasNotCompletedItJustNow) {
  Push({{.questId = kFirst, ._id = "first"}});
  // Without this the completed kFirst would look like the quest shown a moment ago, and its
  // animation would hold back the second one.
  SessionEvents::_onShutdown();
  Push({{.questId = kFirst, .completed = true, ._id = "his first"},
        {.questId = kSecond, ._id = "his second"}});
  EXPECT_EQ(Shown(), "his second");
  EXPECT_TRUE(button->interactable);
}

}  // namespace
