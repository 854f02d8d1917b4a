#pragma once

#include "engine/values/Callback.h"

class Entity;

/// What residences gather until the player collects it. The server counts for itself: here it is
/// worked out for showing.
struct Crystals {
  static int Available(const Entity& residence);
  /// The server gives no fewer.
  static bool AreEnough(int crystals);
  static double SecondsPerStep();

  /// The player collects them, and they haven't come yet.
  static bool AreOnTheirWay(const Entity& residence);
  /// `answered` hears what became of it.
  static void Collect(const Entity& residence, int estimated,
                      const Callback<void(int status)>& answered);
};
