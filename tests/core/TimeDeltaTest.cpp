/*
 * Checks that the independent step follows real frame time at time scale 0 and counts a two-second
 * frame as 0.1.
 */
#include "core/TimeDelta.h"

#include "support/EngineTest.h"

namespace {

class TimeDeltaTest : public EngineTest {};

TEST_F(TimeDeltaTest, TheIndependentStepIgnoresTheTimeScaleAndLongPauses) {
  Clock::timeScale = 0;
  Frames(1, 0.016);
  EXPECT_FLOAT_EQ(TimeDelta::Independent(), 0.016f);
  Frames(1, 2);
  EXPECT_FLOAT_EQ(TimeDelta::Independent(), 0.1f);
}

}  // namespace
