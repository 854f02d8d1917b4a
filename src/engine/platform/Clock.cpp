/*
 * Advance moves all the clocks on from one measured step, and the getters only read what it left.
 */
#include "engine/platform/Clock.h"

#include <algorithm>
#include <cmath>

#include "engine/language/DateTime.h"

namespace {

constexpr double kLongestFrame = 10, kLongestTouchFrame = 0.1, kFixedStep = 10;

struct Times {
  double time = 0, real = 0, touch = 0;
  double delta = 0, realDelta = 0, touchDelta = 0;
  int frames = 0;
};
Global<Times> times;

}  // namespace

Global<float> Clock::timeScale(1);

double Clock::Time() { return times.time; }
float Clock::DeltaTime() { return float(times.delta); }
double Clock::RealTime() { return times.real; }
float Clock::RealDeltaTime() { return float(times.realDelta); }
double Clock::TouchTime() { return times.touch; }
float Clock::TouchDeltaTime() { return float(times.touchDelta); }
int Clock::FrameCount() { return times.frames; }
// Compares the tens before and after the frame: from 19.9 to 20.1 the floor goes from 1 to 2.
bool Clock::FixedStepBegins() {
  return std::floor(times.time / kFixedStep) > std::floor((times.time - times.delta) / kFixedStep);
}

// With 12 s at time scale 0.5, real time gains 12, touch time 0.1 and scaled time 10 * 0.5 = 5. A
// negative step counts as 0.
void Clock::Advance(double realSeconds) {
  times.realDelta = std::max(realSeconds, 0.0);
  times.real += times.realDelta;
  times.touchDelta = std::min(times.realDelta, kLongestTouchFrame);
  times.touch += times.touchDelta;
  times.delta = std::min(times.realDelta, kLongestFrame) * timeScale;
  times.time += times.delta;
  ++times.frames;
  DateTime::AdvanceSetClock(TimeSpan::FromSeconds(times.realDelta));
}
