#pragma once

#include <functional>

#include "core/MonoSingleton.h"
#include "engine/values/Callback.h"

/// Runs an action later, for code that is no component or may be disabled by then. The actions stop
/// with the scene object that holds this component.
class CoroutineUtils : public MonoSingleton<CoroutineUtils> {
 public:
  using Action = Callback<void()>;
  using Condition = Callback<bool()>;

  /// After so many seconds of game time.
  static TaskHandle Delay(Action action, double seconds);
  static void OnNextFrame(Action action);
  /// After this frame was drawn.
  static void OnFrameEnd(Action action);
  static void OnFixedUpdate(Action action);
  /// Once, as soon as the condition holds: it looks at once, then every frame.
  static TaskHandle OnPredicateActive(Action action, Condition condition);
  /// The same for what follows from an order: the server's news, by which the condition holds, may
  /// come before their acknowledgement or after it. Where none come, it acts after a while.
  static TaskHandle OnceTold(Action action, Condition isTold);
  /// Now and every frame for as long as the condition holds.
  static TaskHandle Predicate(Action action, Condition condition);
  static void StopUtilCoroutine(const TaskHandle& task) { task.Stop(); }
};

/// Runs an action again and again, the first time after so many seconds: for StartTask, with whose
/// component it ends.
Task Every(double seconds, std::function<void()> action);
