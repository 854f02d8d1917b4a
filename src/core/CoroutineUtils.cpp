/*
 * Wraps an action in a small coroutine that waits for a time, a frame or a condition, and starts
 * it on the one CoroutineUtils component. Each public method picks the wait and hands it to Start,
 * which needs Instance to be set.
 */
#include "core/CoroutineUtils.h"

#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"

MEMBERS(CoroutineUtils)

namespace {

Task RunAfter(Wait wait, CoroutineUtils::Action action) {
  co_await std::move(wait);
  action();
}

/// A condition that went away with its owner was never met.
Task RunOnce(CoroutineUtils::Action action, CoroutineUtils::Condition condition) {
  // The lambda may refer to the parameter because the coroutine's frame keeps it during the wait.
  co_await Until([&] { return !condition || condition(); });
  if (condition) action();
}

Task RunWhile(CoroutineUtils::Action action, CoroutineUtils::Condition condition) {
  // Looked at before each run, so a condition that is false at the start means no action at all.
  while (condition()) {
    action();
    co_await NextFrame();
  }
}

TaskHandle Start(Task task) { return CoroutineUtils::Instance->StartTask(std::move(task)); }

}  // namespace

TaskHandle CoroutineUtils::Delay(Action action, double seconds) {
  return Start(RunAfter(Seconds(seconds), std::move(action)));
}
void CoroutineUtils::OnNextFrame(Action action) { Start(RunAfter(NextFrame(), std::move(action))); }
void CoroutineUtils::OnFrameEnd(Action action) { Start(RunAfter(EndOfFrame(), std::move(action))); }
void CoroutineUtils::OnFixedUpdate(Action action) {
  Start(RunAfter(FixedStep(), std::move(action)));
}
TaskHandle CoroutineUtils::OnPredicateActive(Action action, Condition condition) {
  return Start(RunOnce(std::move(action), std::move(condition)));
}
TaskHandle CoroutineUtils::OnceTold(Action action, Condition isTold) {
  constexpr double kLongest = 5;
  const double latest = Clock::RealTime() + kLongest;
  // Ordered at real time 100, the action runs at the first look from 105 on, even if isTold still
  // gives false.
  return OnPredicateActive(std::move(action), {kNoOwner, [latest, isTold = std::move(isTold)] {
                                                 return isTold() || Clock::RealTime() >= latest;
                                               }});
}
TaskHandle CoroutineUtils::Predicate(Action action, Condition condition) {
  return Start(RunWhile(std::move(action), std::move(condition)));
}

Task Every(double seconds, std::function<void()> action) {
  for (;;) {
    co_await Seconds(seconds);
    action();
  }
}
