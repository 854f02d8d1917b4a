/*
 * Drives the coroutines that components start. Each started task has one TaskState, which holds
 * the outermost coroutine, the innermost one that goes on next and the wait that holds it up.
 * Awaiting a wait stores it in the state; awaiting another task moves current inwards, and the end
 * of that task moves it out again. The Run methods pick states by their wait and step them, while
 * ended ones stay in the list until RunDue sweeps them out.
 */
#include "engine/objects/TaskRunner.h"

#include <unordered_map>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Log.h"
#include "engine/values/TypeName.h"

class TaskState : public StartedTask {
 public:
  TaskState(Component& owner, Task task) : owner(&owner), root(std::move(task)) {
    current = root->Coroutine();
    current.promise().state = this;
  }

  void Begin(Wait next, Task::Frame waiting) {
    wait = std::move(next);
    current = waiting;
    frame = Clock::FrameCount();
    // Measured on the clock that IsDue compares with: a wait of 2 seconds begun at 10 is due at
    // 12. Other kinds never read it.
    due = wait.seconds + (wait.kind == Wait::RealTime ? Clock::RealTime() : Clock::Time());
  }

  bool IsDue() {
    if (over || running) return false;
    if (wait.kind == Wait::OtherTask) return !wait.task;
    // A wait for another task may end within the same frame, but those below last until a later
    // one, even a wait of 0 seconds.
    if (frame == Clock::FrameCount()) return false;
    switch (wait.kind) {
      case Wait::Frame:
        return true;
      case Wait::Time:
        return Clock::Time() >= due;
      case Wait::RealTime:
        return Clock::RealTime() >= due;
      case Wait::Condition:
        return ConditionHolds();
      // Fixed steps and frame ends come here, as RunFixedStep and RunFrameEnd step those without
      // asking IsDue.
      default:
        return false;
    }
  }

  void Step() {
    if (over || running) return;
    // The coroutine may cause the lists to drop this state while it runs, so one reference is held
    // to the end.
    CountedPtr<TaskState> keep = this;
    running = true;
    current.resume();
    running = false;
    // A task that was stopped during its own step has over set already, and so skips this and logs
    // no error.
    if (!over && root->Coroutine().done()) {
      if (auto error = root->Coroutine().promise().error) Log::Exception(Where(), error);
      over = true;
    }
    if (over) Release();
  }

  void Stop() override {
    if (over) return;
    over = true;
    // A running coroutine must not be destroyed. In that case only over is set, and Step or
    // ConditionHolds releases it afterwards.
    if (!running) Release();
  }

  Component* owner;
  std::optional<Task> root;
  Task::Frame current;  // the innermost coroutine, which goes on next
  Wait wait;
  double due = 0;
  int frame = 0;  // in which the wait began
  bool running = false;

 private:
  /// The condition may stop the task that waits for it.
  bool ConditionHolds() {
    running = true;
    bool holds = false;
    try {
      holds = wait.condition();
    } catch (...) {
      Log::Exception(Where(), std::current_exception());
      // A condition that throws ends its task, or it would throw again on each look.
      over = true;
    }
    running = false;
    if (over) Release();
    return holds && !over;
  }
  void Release() {
    wait = {};
    root.reset();
  }
  std::string Where() const { return owner->Name() + " (" + TypeName(typeid(*owner)) + "), task"; }
};

namespace {

using States = std::vector<CountedPtr<TaskState>>;
Global<States> tasks;
/// The same ones, for those who stop all of theirs.
Global<std::unordered_map<const Component*, States>> tasksOf;

void Forget(const TaskState& state) {
  auto own = tasksOf.find(state.owner);
  // StopAll may have taken out the owner's whole entry before.
  if (own == tasksOf.end()) return;
  std::erase_if(own->second, [&](const auto& one) { return one.get() == &state; });
  if (own->second.empty()) tasksOf.erase(own);
}

/// Those that are looked at now, while others come and go. Every round uses the memory of the last.
Global<States> memory;
struct Round {
  // A round inside another finds memory empty and simply allocates its own. The states are held by
  // counted pointers, so none is freed while the round goes on.
  States states = std::move(memory);
  ~Round() {
    states.clear();
    memory = std::move(states);
  }
};

template <class Due>
bool StepThose(const Due& due) {
  Round now;
  for (const auto& state : tasks) {
    // Chosen first and stepped afterwards, so tasks started by a step don't join this round and
    // tasks is not changed while it is walked.
    if (!state->over && due(*state)) now.states.push_back(state);
  }
  for (const auto& state : now.states) state->Step();
  return !now.states.empty();
}

bool WaitsForEndedTask(TaskState& state) {
  return state.wait.kind == Wait::OtherTask && state.IsDue();
}

}  // namespace

std::coroutine_handle<> Task::promise_type::FinalAwaiter::await_suspend(Frame finished) noexcept {
  promise_type& promise = finished.promise();
  // The outermost coroutine has nobody to return to, so control goes back to Step. Otherwise the
  // awaiting coroutine goes on at once, within the same step.
  if (!promise.outer) return std::noop_coroutine();
  promise.state->current = promise.outer;
  return promise.outer;
}

bool Task::promise_type::WaitAwaiter::await_ready() const {
  // A condition that already holds, or a task that has already ended, does not suspend at all.
  return (wait.kind == Wait::Condition && wait.condition()) ||
         (wait.kind == Wait::OtherTask && !wait.task);
}

void Task::promise_type::WaitAwaiter::await_suspend(std::coroutine_handle<>) {
  promise.state->Begin(std::move(wait), Frame::from_promise(promise));
}

std::coroutine_handle<> Task::promise_type::TaskAwaiter::await_suspend(std::coroutine_handle<>) {
  promise_type& next = inner.Coroutine().promise();
  // If A awaits B, B gets A as its outer and becomes current, then runs straight away. When B
  // ends, FinalAwaiter makes A current again.
  next.outer = Frame::from_promise(promise);
  next.state = promise.state;
  promise.state->current = inner.Coroutine();
  return inner.Coroutine();
}

void Task::promise_type::TaskAwaiter::await_resume() const {
  // Passes an error outwards one task at a time. If none catches it, it reaches the root, where
  // Step logs it.
  if (auto error = inner.Coroutine().promise().error) std::rethrow_exception(error);
}

TaskHandle TaskRunner::Start(Component& owner, Task task) {
  CountedPtr<TaskState> state = new TaskState(owner, std::move(task));
  // Entered in both lists before the first step, so that StopAll already finds the task during it.
  // That step runs up to the first wait before Start returns.
  tasks.push_back(state);
  tasksOf[&owner].push_back(state);
  state->Step();
  return TaskHandle(CountedPtr<StartedTask>(state.get()));
}

void TaskRunner::StopAll(const Component& owner) {
  // The entry is taken out before its tasks are stopped, so new ones go into a fresh entry, which
  // the next pass finds.
  while (auto own = tasksOf.extract(&owner)) {  // what a task held may start others as it goes
    for (const auto& state : own.mapped()) state->Stop();
  }
}

void TaskRunner::RunDue() {
  {
    // The block ends this round early, so that the rounds below can use its memory.
    Round now;
    now.states.assign(tasks.begin(), tasks.end());
    for (const auto& state : now.states) {
      if (state->IsDue()) state->Step();
    }
  }
  // Repeated for chains: if A has just ended, B waiting for it goes on in one pass, and C waiting
  // for B in the next, all in the same frame.
  while (StepThose(WaitsForEndedTask)) {
  }
  std::erase_if(tasks, [](const auto& state) {
    if (state->over) Forget(*state);
    return state->over;
  });
}

void TaskRunner::RunFixedStep() {
  StepThose([](TaskState& state) { return state.wait.kind == Wait::FixedStep; });
}

void TaskRunner::RunFrameEnd() {
  StepThose([](TaskState& state) { return state.wait.kind == Wait::FrameEnd; });
}
