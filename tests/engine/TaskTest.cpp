/*
 * Runs coroutines as tasks of a component and checks when they go on, how errors travel and what
 * stopping them releases. Starting a task runs it up to its first wait, and the frames then carry
 * it further. The tasks add words to one string, which the tests compare and often empty between
 * frames. A handle to a task turns false once the task is over.
 */
#include "engine/values/Task.h"

#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"
#include "support/EngineTest.h"

namespace {

class TaskTest : public EngineTest {
 public:
  class Worker : public Component {};
  SceneObject& object = SceneObject::New("worker");
  // The worker is made from the object, so the object must be declared before it.
  Worker& worker = object.Add<Worker>();
  std::string steps;

  // Both parameters are taken by value because the coroutine goes on after this call has returned.
  Task Waits(Wait wait, std::string done) {
    co_await std::move(wait);
    steps += done;
  }
  Task Inner(bool fail) {
    steps += "in ";
    co_await NextFrame();
    if (fail) throw std::runtime_error("inner");
    steps += "out ";
  }
};

TEST_F(TaskTest, TheFirstStepRunsInsideTheStartingCall) {
  auto quick = [](std::string& steps) -> Task {
    steps += "done";
    co_return;
  };
  EXPECT_FALSE(worker.StartTask(quick(steps)));
  EXPECT_EQ(steps, "done");
}

TEST_F(TaskTest, EachWaitEndsOnItsOwnClock) {
  bool open = false;
  // Game time runs at half speed, so a frame of 0.25 brings 0.125. The real second is over after
  // four frames and the scaled one after eight. The fixed step needs the long frames at the end.
  Clock::timeScale = 0.5f;
  worker.StartTask(Waits(NextFrame(), "frame "));
  worker.StartTask(Waits(Seconds(0), "zero "));
  worker.StartTask(Waits(Seconds(1), "scaled "));
  worker.StartTask(Waits(RealSeconds(1), "real "));
  worker.StartTask(Waits(EndOfFrame(), "end "));
  worker.StartTask(Waits(FixedStep(), "fixed"));
  worker.StartTask(Waits(Until([&] { return open; }), "condition "));
  Frames(1, 0.25);
  EXPECT_EQ(std::exchange(steps, ""), "frame zero end ");
  Frames(3, 0.25);
  EXPECT_EQ(std::exchange(steps, ""), "real ");
  open = true;
  Frames(4, 0.25);
  EXPECT_EQ(std::exchange(steps, ""), "condition scaled ");
  Frames(2, 20);
  EXPECT_EQ(steps, "fixed");
}

TEST_F(TaskTest, AwaitsOtherTasksWithTheirErrors) {
  auto outer = [](TaskTest& test, bool fail) -> Task {
    co_await test.Inner(false);
    try {
      co_await test.Inner(fail);
    } catch (const std::exception& e) {
      test.steps += e.what();
    }
    test.steps += " outer";
  };
  worker.StartTask(outer(*this, true));
  EXPECT_EQ(std::exchange(steps, ""), "in ");
  // The first inner task ends in this frame, and the outer one goes on at once and starts the
  // second, so "out" and "in" fall together.
  Frames(1);
  EXPECT_EQ(std::exchange(steps, ""), "out in ");
  Frames(1);
  EXPECT_EQ(std::exchange(steps, ""), "inner outer");
  TaskHandle alone = worker.StartTask(Inner(false));
  worker.StartTask(Waits(Ended(alone), "ended"));
  Frames(1);
  EXPECT_EQ(steps, "in out ended");
}

TEST_F(TaskTest, AnErrorEndsTheTaskAndIsLogged) {
  TaskHandle task = worker.StartTask(Inner(true));
  Frames(1);
  EXPECT_FALSE(task);
  ASSERT_EQ(logged.size(), 1u);
  // The log entry names the object as well as the error.
  EXPECT_NE(logged[0].find("worker"), std::string::npos);
  EXPECT_NE(logged[0].find("inner"), std::string::npos);
}

TEST_F(TaskTest, StoppingReleasesWhatTheTaskHolds) {
  auto held = std::make_shared<int>(1);
  // The unnamed pointer lives in the coroutine's frame, so the count of "held" returns to 1 only
  // when that frame has been freed.
  auto hold = [](std::shared_ptr<int>, std::function<void()> act) -> Task {
    co_await NextFrame();
    act();
    co_await NextFrame();
    ADD_FAILURE() << "a stopped task went on";
  };
  TaskHandle byHandle = worker.StartTask(hold(held, [] {}));
  byHandle.Stop();
  EXPECT_EQ(held.use_count(), 1);
  // Here the task stops itself while it is running. It may finish its current step but must not
  // get past the next wait.
  worker.StartTask(hold(held, [this] { worker.StopAllTasks(); }));
  Frames(1);
  EXPECT_EQ(held.use_count(), 1);
  bool looked = false;
  auto waits = [](std::shared_ptr<int>, std::function<bool()> met) -> Task {
    co_await Until(std::move(met));
    ADD_FAILURE() << "a task went on that its own condition had stopped";
  };
  // The condition says no the first time and stops its own task the second time. It then still
  // reads the pointer it holds, so it must stay alive until it returns.
  worker.StartTask(waits(held, [this, &looked, held = held] {
    if (std::exchange(looked, true)) worker.StopAllTasks();
    return held.use_count() == 0;
  }));
  Frames(1);
  EXPECT_EQ(held.use_count(), 1);
  worker.StartTask(hold(held, [this] { object.SetActive(false); }));
  Frames(1);
  EXPECT_EQ(held.use_count(), 1);
  // A component on an inactive object starts no task, and the handle is empty.
  EXPECT_FALSE(worker.StartTask(hold(held, [] {})));
  object.SetActive(true);
  worker.StartTask(hold(held, [this] { object.Destroy(); }));
  Frames(2);
  EXPECT_EQ(held.use_count(), 1);
}

}  // namespace
