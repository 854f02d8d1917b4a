#pragma once

class Component;

/// Calls the per-frame hooks of the components that have them, lowest order first.
class ComponentSteps {
 public:
  static void Add(Component& component);
  static void Remove(Component& component);
  /// OnStart of those that are new, then OnUpdate of all.
  static void RunUpdates();
  static void RunLateUpdates();
};
