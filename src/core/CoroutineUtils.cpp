#include "core/CoroutineUtils.h"

#include "engine/objects/Members.h"

MEMBERS(CoroutineUtils)

namespace {

Task RunAfter(Wait wait, CoroutineUtils::Action action) {
  co_await std::move(wait);
  action();
}

Task RunWhile(CoroutineUtils::Action action, CoroutineUtils::Predicate condition) {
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
TaskHandle CoroutineUtils::OnPredicateActive(Action action, Predicate condition) {
  return Start(
      RunAfter(Until([condition] { return !condition || condition(); }), std::move(action)));
}
TaskHandle CoroutineUtils::WhilePredicate(Action action, Predicate condition) {
  return Start(RunWhile(std::move(action), std::move(condition)));
}
