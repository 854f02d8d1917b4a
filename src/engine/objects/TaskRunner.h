#pragma once

#include "engine/values/Task.h"

/// Runs the tasks of all components, in the order in which they were started.
class TaskRunner {
 public:
  static TaskHandle Start(Component& owner, Task task);
  static void StopAll(const Component& owner);

  /// Steps everything whose wait is over: between the update and the late update of a frame.
  static void RunDue();
  static void RunFixedStep();
  static void RunFrameEnd();
};
