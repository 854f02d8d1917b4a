/*
 * Plays short lists of commands through a phase and compares the strings that its events leave
 * behind. Three coroutines registered here stand for a step that skips, one that fails and one
 * that listens. Play builds the records, subscribes to the events, begins the phase, lets frames
 * pass and ends it, so the order of the strings is the order of the events.
 */
#include "tutorial/FTUEGuidedPhase.h"

#include "engine/objects/SceneObject.h"
#include "enums/FTUECommandTypes.h"
#include "support/EngineTest.h"
#include "tutorial/GuidedProcess.h"

namespace {

using Types = FTUECommandTypes;

constexpr Types kSkipNext{101}, kFail{102}, kListen{103};
Event<> something;
int heard = 0;

Task SkipNext(GuidedProcess& step) {
  step.processor.SkipNextStep();
  co_return;
}
Task Fail(GuidedProcess&) {
  co_await NextFrame();
  throw std::runtime_error("gate missing");
}
Task Listen(GuidedProcess& step) {
  // The step itself is given as the owner of the handler. That ties the subscription to the step,
  // which the last test relies on.
  something += {&step, [] { ++heard; }};
  something();
  co_await NextFrame();
}
// The list stands at namespace scope, so the three steps are registered before a test runs.
const GuidedSteps kSteps{{kSkipNext, SkipNext}, {kFail, Fail}, {kListen, Listen}};

class FTUEGuidedPhaseTest : public EngineTest {
 protected:
  struct Command {
    Types type;
    std::string name;
    bool testOnly = false;
  };

  /// What the phase tells while it plays.
  std::vector<std::string> Play(const std::vector<Command>& commands) {
    std::vector<FTUECommandDefinition> list;
    for (const Command& command : commands) {
      Server::FTUECommandDefinition record;
      record.type = command.type;
      record.sceneElementName = command.name;
      record.testOnly = command.testOnly;
      list.emplace_back(record);
    }
    std::vector<std::string> told;
    auto& phase = SceneObject::New("phase").Add<FTUEGuidedPhase>();
    phase.OnStepDone += {kNoOwner, [&](int index, const std::string& content) {
                           told.push_back(std::to_string(index) + " " + content);
                         }};
    // The handlers hold references to the local list, and the phase is ended before the list is
    // returned, so that the cleaning up is still recorded.
    phase.OnPhaseDone += {kNoOwner, [&] { told.push_back("done"); }};
    phase.OnFailed += {kNoOwner, [&](const std::string& error, const std::string& content) {
                         told.push_back(error + " in " + content);
                       }};
    phase.OnCleanUp += {kNoOwner, [&] { told.push_back("cleaned up"); }};
    phase.Begin(list);
    // Steps may take several frames, as Fail throws one frame after it began. A longer list of
    // commands may need more than these ten.
    Frames(10);
    phase.End();
    return told;
  }
};

using Told = std::vector<std::string>;

TEST_F(FTUEGuidedPhaseTest, ReportsEachCommandAndGoesOnWithTheNext) {
  EXPECT_EQ(Play({{Types::WaitForSeconds}, {Types::WaitForSeconds, "", true}, {Types::Test}}),
            (Told{"0 WaitForSeconds", "1 WaitForSeconds", "2 Test", "done", "cleaned up"}));
  // A command without a step is logged once and still reported as done, so the phase goes on to
  // its end.
  EXPECT_EQ(logged.size(), 1u) << "nothing acts out \"Test\"";
}

TEST_F(FTUEGuidedPhaseTest, JumpsAndSkips) {
  // The jump is reported with the index of its target: the tag stands at 2, so "2 GoToCommandTag"
  // is told and the failing command at 1 does not run.
  EXPECT_EQ(Play({{Types::GoToCommandTag, "end"}, {kFail}, {Types::SetCommandTag, "end"}}),
            (Told{"2 GoToCommandTag", "done", "cleaned up"}));
  // A tag that does not exist leaves the order as it is: index 0 is reported and the next command
  // follows.
  EXPECT_EQ(Play({{Types::GoToCommandTag, "nowhere"}, {Types::SetCommandTag, "end"}}),
            (Told{"0 GoToCommandTag", "1 SetCommandTag", "done", "cleaned up"}));
  EXPECT_EQ(Play({{kSkipNext}, {kFail}}).back(), "cleaned up");
  EXPECT_EQ(Play({{Types::CompleteFTUEPhase}, {kFail}}), (Told{"done", "cleaned up"}));
}

TEST_F(FTUEGuidedPhaseTest, NothingFollowsAFailure) {
  const Told told = Play({{kFail}, {Types::WaitForSeconds}});
  ASSERT_EQ(told.size(), 2u);
  // The message of the exception comes first. "gate missing in " has 16 characters, and the text
  // after it describes the command.
  EXPECT_EQ(told[0].substr(0, 16), "gate missing in ");
}

TEST_F(FTUEGuidedPhaseTest, WhatAStepListensToEndsWithIt) {
  heard = 0;
  // The step raises the event once while it listens, which makes heard 1. Raising it again after
  // the step has ended must leave it there.
  Play({{kListen}, {Types::WaitForSeconds}});
  something();
  EXPECT_EQ(heard, 1);
}

}  // namespace
