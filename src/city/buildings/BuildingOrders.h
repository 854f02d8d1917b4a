#pragma once

#include "engine/values/Ref.h"

class Entity;

/// What the player orders for the buildings of his city. Where it costs gold, he is asked first.
/// His stock and the slot show it at once, and are put back when the server refuses.
struct BuildingOrders {
  /// In the slot where `planned` would stand.
  static void Build(const Ref<Entity>& planned, bool instant);
  static void Upgrade(const Ref<Entity>& building, bool instant);
  /// Also clears away what stands in the way.
  static void Remove(const Ref<Entity>& building, bool instant);
};
