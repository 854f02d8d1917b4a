#pragma once

#include "engine/values/Global.h"

class Component;

/// Calls the per-frame hooks of the components that have them.
class ComponentSteps {
 public:
  static void Add(Component& component);
  static void Remove(Component& component);
  /// Leaves a component out of a hook that it does not override; `wanted` is its mark for it.
  static void Drop(bool& wanted);
  /// OnStart of those that are new, then OnUpdate of all.
  static void RunUpdates();
  static void RunLateUpdates();
  /// Forgets those that were removed. Must run before they are freed.
  static void CleanUp();

 private:
  template <void (Component::*hook)(), bool Component::*wanted>
  class List;
  struct Lists;

  static void Begin(Component& component);

  static Global<Lists> lists_;
};
