#include "tutorial/FTUEManager.h"

#include "TutorialTest.h"
#include "model/tutorial/TutorialStart.h"
#include "protocol/Session.h"
#include "tutorial/FTUETrigger.h"
#include "ui/gestures/GestureMonitor.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/TutorialFacts.h"

namespace {

class FTUEManagerTest : public TutorialTest {
 protected:
  /// Covered, and nothing beside the interface hears the player either.
  bool IsCovered() {
    const Handle<SceneObject> cover = Search("tutorial_cover", SceneObject::Inactive::Skipped);
    EXPECT_EQ(bool(cover), !GestureMonitor::Instance->recognising);
    return bool(cover);
  }
};

TEST_F(FTUEManagerTest, LeadsFromPhaseToPhase) {
  Define({.type = FTUETypes::Intro, .enforced = true},
         {{kFirst, {{.type = Types::WaitForSeconds}, {.type = Types::WaitForSeconds}}},
          {kSecond, {{.type = Types::WaitForPhaseComplete}}},
          {kLast, {}}});
  EXPECT_FALSE(TutorialFacts::Runs());
  PutInto(kFirst);
  EXPECT_TRUE(FTUEManager::Phase == kFirst && IsCovered() && TutorialFacts::BlocksInterface());
  for (const int step : {0, 1}) {
    const auto told = server.Next<Server::FTUEStepIncremented>();
    EXPECT_EQ(told.stepIndex, step);
    EXPECT_EQ(told.ftuePhaseType, kFirst);
    EXPECT_EQ(told.stepContent, "WaitForSeconds");
  }
  EXPECT_TRUE(Enters(kSecond));
  EXPECT_TRUE(IsCovered());
  PutInto(kLast);
  EXPECT_TRUE(TutorialFacts::InEnforcedFTUE());
  EXPECT_FALSE(IsCovered()) << "nothing leads the player here";

  std::vector<FTUETypes> completed;
  TutorialStart::OnTutorialComplete +=
      {kNoOwner, [&](FTUETypes type) { completed.push_back(type); }};
  for (int i = 0; i < 2; ++i) {
    PushMe([](Server::Player& me) {
      me.ftuePhaseType = FTUEPhaseTypes::None;
      me.ftueTypesCompleted = {FTUETypes::Intro};
    });
  }
  EXPECT_FALSE(TutorialFacts::Runs());
  EXPECT_EQ(completed, std::vector{FTUETypes::Intro});
}

}  // namespace
