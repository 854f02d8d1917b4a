/*
 * Follows an object in a scene that takes part in one phase: it wakes with the phase, counts steps
 * and is told when the phase ends or starts over. Steps are raised by direct calls to the actions,
 * by messages of the server or by a timeout. Objects are set up while inactive and switched on
 * afterwards, so that their fields are filled before they act.
 */
#include "tutorial/FTUEPhaseController.h"

#include "TutorialTest.h"
#include "enums/Entities.h"
#include "protocol/Entities.h"
#include "protocol/Store.h"
#include "tutorial/FTUEActions.h"
#include "tutorial/FTUEWaitOnServer.h"

namespace {

/// A part of a scene that takes part in the first phase, without commands.
class FTUEPhaseControllerTest : public TutorialTest {
 protected:
  FTUEPhaseControllerTest() {
    Define({.type = FTUETypes::Intro, .enforced = true}, {{kFirst, {}}, {kSecond, {}}});
    // The controller belongs to the first phase alone, so entering kSecond has to end it.
    yard.phases = {kFirst};
    yard.onEnded += {kNoOwner, [this] { ++ended; }};
    yard.Object().SetActive(false);
  }
  FTUEWaitOnServer& WaitFor(FTUEWaitOnServer::MessageType message) {
    SceneObject& object = SceneObject::New("wait", &yard.GetTransform());
    // The object stays inactive until the test has set its fields. Switching it on is what starts
    // the wait.
    object.SetActive(false);
    auto& wait = object.Add<FTUEWaitOnServer>();
    wait.messageType = message;
    return wait;
  }

  SceneObject& city = SceneObject::New("city");
  // The order of these members matters: yard needs the transform of city, and actions is added to
  // the object of yard.
  FTUEPhaseController& yard =
      SceneObject::New("yard", &city.GetTransform()).Add<FTUEPhaseController>();
  FTUEActions& actions = yard.Object().Add<FTUEActions>();
  int ended = 0;
};

TEST_F(FTUEPhaseControllerTest, AppearsWithItsPhaseAndFollowsItsSteps) {
  // -1 stands for a controller whose phase is not running, and 0 for its first step.
  EXPECT_EQ(yard.CurrentStep, -1);
  PutInto(kFirst);
  EXPECT_TRUE(yard.Object().ActiveSelf());
  EXPECT_EQ(yard.CurrentStep, 0);
  actions.IncrementCurrentStep();
  EXPECT_EQ(yard.CurrentStep, 1);
  // With no command to name, the step is reported by the path of the object in the scene.
  EXPECT_EQ(server.Next<Server::FTUEStepIncremented>().stepContent, "city/yard");

  world.game.Refuse<Server::RequestFTUETransitionTo>();
  actions.IncrementCurrentPhase(true);
  // This checks just that there is a request to look at. Its value turns false when the server has
  // refused.
  EXPECT_TRUE(actions.CompletingPhase);
  EXPECT_TRUE(Until([this] { return !*actions.CompletingPhase; }));
  EXPECT_TRUE(Until([this] { return yard.CurrentStep == 0; })) << "the phase begins anew";
  // The refusal counts as one end, because the phase begins anew, and the move to kSecond below
  // makes it two.
  EXPECT_EQ(ended, 1) << "with all that the scenes show of it";
  PutInto(kSecond);
  EXPECT_EQ(yard.CurrentStep, -1);
  EXPECT_EQ(ended, 2);
}

TEST_F(FTUEPhaseControllerTest, TheServerDoesAStep) {
  PutInto(kFirst);
  FTUEWaitOnServer& building = WaitFor(FTUEWaitOnServer::MessageType::EntityUpdated);
  building.observedEntity = Entities::Sawmill;
  building.Object().SetActive(true);
  // A castle is not the observed entity, so the step stays at 0.
  server.Push(Server::UpdateEntityState{.entities = {{.id = "c1", .type = Entities::Castle}}});
  EXPECT_EQ(yard.CurrentStep, 0);
  // Two sawmills arrive in one message, yet the step rises by one, and the waiting object switches
  // itself off.
  server.Push(Server::UpdateEntityState{.entities = {{.id = "s1", .type = Entities::Sawmill},
                                                     {.id = "s2", .type = Entities::Sawmill}}});
  EXPECT_EQ(yard.CurrentStep, 1);
  EXPECT_FALSE(building.Object().ActiveSelf());

  FTUEWaitOnServer& cards = WaitFor(FTUEWaitOnServer::MessageType::CardsDrawn);
  cards.timeout = 1;
  cards.timeoutResponse = FTUEWaitOnServer::TimeoutResponse::MoveToNextStep;
  cards.Object().SetActive(true);
  // A purchase that failed does not count as drawn cards. The step changes to 2 later, through the
  // timeout.
  server.Push(Server::StoreBundlePurchaseResult{.success = false});
  EXPECT_EQ(yard.CurrentStep, 1);
  EXPECT_TRUE(Until([this] { return yard.CurrentStep == 2; })) << "it has waited for long enough";
  // The timeout has passed, but a message still counts. With this flag set, the successful
  // purchase completes the phase instead of raising the step.
  cards.markPhaseAsCompleted = true;
  server.Push(Server::StoreBundlePurchaseResult{.success = true});
  EXPECT_TRUE(Enters(kSecond));
}

}  // namespace
