/*
 * Checks that game time follows the server once a sync is answered, and that unix times in
 * milliseconds survive the trip through DateTime. Until the answer comes, the time is the device's
 * own. Afterwards, setting the device's clock must no longer move it.
 */
#include "net/ServerTime.h"

#include "core/TimeUtils.h"
#include "net/GameServer4X.h"
#include "protocol/Session.h"
#include "support/EngineTest.h"

namespace {

class ServerTimeTest : public EngineTest {};

TEST_F(ServerTimeTest, FollowsTheServersClock) {
  SceneObject& server = SceneObject::New("server");
  server.Add<GameServer4X>();
  server.Add<ServerTime>();
  DateTime::SetUtcNow(TimeUtils::FromUnixTime(1'000'000));
  EXPECT_EQ(ServerTime::CurrentTimeMS(), 1'000'000);

  EXPECT_FALSE(ServerTime::HasUnixTimeBeenPassed(1'000'001));
  EXPECT_TRUE(ServerTime::IsActive(1'000'000, 1'000'001));
  // The start of the span counts as active, its end does not.
  EXPECT_FALSE(ServerTime::IsActive(999'999, 1'000'000));

  ServerTime::RequestServerClockSync();
  EXPECT_EQ(GameServer4X::Connection()->SendQueueSize(), 1);
  EXPECT_FALSE(ServerTime::IsTimeSynced);
  constexpr double kWhileTheTestRuns = 50'000;
  Frames(1, 200);                         // the answer is long on its way
  // The expected time is the server's 2'000'000'000 plus 100'000 ms, half of a 200-second round
  // trip. The tolerance of 50'000 ms is smaller than that half and than a day's 86'400'000 ms, so
  // leaving out the one or letting in the other fails.
  for (const int hours : {0, 24, -24}) {  // the device's clock is set, before the answer and after
    DateTime::SetUtcNow(DateTime::UtcNow() + TimeSpan::FromHours(hours));
    GameServer4X::_onSyncClocks({.clientTime = 1'000'000, .serverTime = 2'000'000'000});
    DateTime::SetUtcNow(DateTime::UtcNow() + TimeSpan::FromHours(hours));
    EXPECT_TRUE(ServerTime::IsTimeSynced);
    EXPECT_NEAR(double(ServerTime::CurrentTimeMS()), 2'000'100'000, kWhileTheTestRuns) << hours;
  }
}

TEST_F(ServerTimeTest, UnixTimesComeBackTheSame) {
  for (std::int64_t time :
       {0l, -1l, 1'520'259'720'000l, -62'135'596'800'000l, 253'402'300'799'999l}) {
    EXPECT_EQ(TimeUtils::ToUnixTime(TimeUtils::FromUnixTime(time)), time);
  }
  EXPECT_EQ(ToText(TimeUtils::FromUnixTime(-1), "o"), "1969-12-31T23:59:59.9990000Z");
}

}  // namespace
