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

  ServerTime::RequestServerClockSync();
  EXPECT_EQ(GameServer4X::Connection()->SendQueueSize(), 1);
  EXPECT_FALSE(ServerTime::IsTimeSynced);
  Frames(1, 0.2);
  DateTime::SetUtcNow(TimeUtils::FromUnixTime(1'000'201));
  GameServer4X::_onSyncClocks({.clientTime = 1'000'000, .serverTime = 1'010'101});
  EXPECT_TRUE(ServerTime::IsTimeSynced);
  EXPECT_EQ(ServerTime::CurrentTimeMS(), 1'010'201);
  EXPECT_FALSE(ServerTime::HasUnixTimeBeenPassed(1'010'202));
  EXPECT_TRUE(ServerTime::IsActive(1'010'201, 1'010'202));
  EXPECT_FALSE(ServerTime::IsActive(1'010'200, 1'010'201));

  // The device's clock is corrected by an hour while the answer is on its way.
  ServerTime::RequestServerClockSync();
  Frames(1, 0.2);
  DateTime::SetUtcNow(TimeUtils::FromUnixTime(4'600'401));
  GameServer4X::_onSyncClocks({.clientTime = 1'000'201, .serverTime = 1'010'301});
  EXPECT_EQ(ServerTime::CurrentTimeMS(), 1'010'401);
}

TEST_F(ServerTimeTest, UnixTimesComeBackTheSame) {
  for (std::int64_t time :
       {0l, -1l, 1'520'259'720'000l, -62'135'596'800'000l, 253'402'300'799'999l}) {
    EXPECT_EQ(TimeUtils::ToUnixTime(TimeUtils::FromUnixTime(time)), time);
  }
  EXPECT_EQ(ToText(TimeUtils::FromUnixTime(-1), "o"), "1969-12-31T23:59:59.9990000Z");
}

}  // namespace
