#pragma once

#include <coroutine>
#include <exception>
#include <functional>

#include "engine/values/Counted.h"
#include "engine/values/Handle.h"

class Component;
class TaskState;

/// Work spread over frames: a coroutine that a component runs with StartTask.
///
///   Task Door::Open() {
///     animator->Play("opening");
///     co_await Seconds(0.5f);
///     blocker->SetActive(false);
///   }
///
/// Its parameters are copied into it, so take them by value: what a reference points to is gone by
/// the next step. Awaiting another task runs it to its end first, with its errors. What a task
/// holds is released when it ends or is stopped.
///
/// GCC 12 frees twice what a lambda inside a co_await holds: capture only references and plain
/// values there, or make the Wait before.
class Task {
 public:
  struct promise_type;
  using Frame = std::coroutine_handle<promise_type>;

  explicit Task(Frame frame) : frame_(frame) {}
  Task(Task&& other) noexcept : frame_(std::exchange(other.frame_, {})) {}
  ~Task() {
    if (frame_) frame_.destroy();
  }

  Frame Coroutine() const { return frame_; }

 private:
  Frame frame_;
};

/// What holders of a started task share with those who run it.
struct StartedTask : Counted {
  virtual ~StartedTask() = default;
  virtual void Stop() = 0;
  bool over = false;
};

/// A started task. Reads as missing once it has ended, also when it ended inside the starting call.
class TaskHandle {
 public:
  TaskHandle() = default;
  explicit TaskHandle(CountedPtr<StartedTask> task) : task_(std::move(task)) {}

  explicit operator bool() const { return task_ && !task_->over; }  // still runs
  /// The task makes no further step; one that stops itself finishes the step it is in.
  void Stop() const {
    if (task_) task_->Stop();
  }

 private:
  CountedPtr<StartedTask> task_;
};

/// What a task waits for.
struct Wait {
  enum Kind { Frame, Time, RealTime, FrameEnd, FixedStep, Condition, OtherTask } kind = Frame;
  double seconds = 0;
  std::function<bool()> condition;
  TaskHandle task;
};

inline Wait NextFrame() { return {}; }
/// Scaled by Clock::timeScale; 0 or less lasts until the next frame.
inline Wait Seconds(double seconds) { return {.kind = Wait::Time, .seconds = seconds}; }
inline Wait RealSeconds(double seconds) { return {.kind = Wait::RealTime, .seconds = seconds}; }
/// After this frame was drawn.
inline Wait EndOfFrame() { return {.kind = Wait::FrameEnd}; }
/// See Clock::FixedStepBegins.
inline Wait FixedStep() { return {.kind = Wait::FixedStep}; }
/// Looks at once, and then once per frame.
inline Wait Until(std::function<bool()> condition) {
  return {.kind = Wait::Condition, .condition = std::move(condition)};
}
/// The end of a task that runs on its own, however it ends.
inline Wait Ended(TaskHandle task) { return {.kind = Wait::OtherTask, .task = std::move(task)}; }

struct Task::promise_type {
  struct FinalAwaiter {
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(Frame finished) noexcept;
    void await_resume() noexcept {}
  };
  Task get_return_object() { return Task(Frame::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  FinalAwaiter final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  struct WaitAwaiter {
    promise_type& promise;
    Wait wait;
    bool await_ready() const;
    void await_suspend(std::coroutine_handle<>);
    void await_resume() const {}
  };
  struct TaskAwaiter {
    promise_type& promise;
    Task inner;
    bool await_ready() const { return false; }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<>);
    void await_resume() const;
  };
  WaitAwaiter await_transform(Wait wait) { return {*this, std::move(wait)}; }
  TaskAwaiter await_transform(Task task) { return {*this, std::move(task)}; }

  TaskState* state = nullptr;  // the started task that this coroutine is a part of
  Frame outer;                 // the coroutine that awaits this one
  std::exception_ptr error;
};
