#pragma once

#include "engine/values/Global.h"

/// The frame's clocks, in seconds since the start. They stand still during a frame. The window
/// drives them by the real clock, a test by steps of its own.
class Clock {
 public:
  static double Time();
  static float DeltaTime();
  /// Unaffected by the time scale.
  static double RealTime();
  static float RealDeltaTime();
  /// Real time in which a frame counts 0.1 s at most, however long the device was busy: for
  /// whatever measures a finger, and for what the player shall see move.
  static double TouchTime();
  static float TouchDeltaTime();
  static int FrameCount();
  /// Every 10 scaled seconds there is a frame in which the next fixed step begins.
  static bool FixedStepBegins();

  /// 0 stops everything that counts scaled time.
  static Global<float> timeScale;

  /// Only for the frame loop.
  static void Advance(double realSeconds);
};
