#pragma once

#include "engine/values/Callback.h"
#include "engine/values/Global.h"

enum class Resources : std::int32_t;

/// What the player pays in gold for so much of a resource. Time is priced as seconds of
/// `Resources::Duration`.
struct PremiumPrice {
  /// Whether the store has it at all: hero points, for example, can only be earned.
  static bool Exists(Resources resource);
  /// 0 for a resource that is not defined, and below 0 for an amount below 0.
  static int Of(Resources resource, float amount);

  /// The price of the store's offers that cover an amount, for resources that are sold that way.
  /// The store fills it in.
  static Global<Callback<int(Resources resource, float amount)>> OfBundles;
};
