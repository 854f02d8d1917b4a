#include "net/ServerTime.h"

#include "core/TimeUtils.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Uptime.h"
#include "net/GameServer4X.h"
#include "protocol/Session.h"

MEMBERS(ServerTime)

Global<bool> ServerTime::IsTimeSynced;
Global<DateTime> ServerTime::deviceStart_;
Global<std::int64_t> ServerTime::frameClock_;

namespace {

std::int64_t RealTimeMS() { return std::int64_t(Clock::RealTime() * 1000); }

}  // namespace

DateTime ServerTime::CurrentTime() {
  return IsTimeSynced ? deviceStart_ + Uptime() : DateTime::UtcNow();
}

std::int64_t ServerTime::CurrentTimeMS() { return DateTimeToUnixTime(CurrentTime()); }

std::int64_t ServerTime::DateTimeToUnixTime(DateTime time) {
  return (time - TimeUtils::Epoch).ticks / TimeSpan::kMillisecond;
}

void ServerTime::RequestServerClockSync() {
  std::int64_t now = DateTimeToUnixTime(DateTime::UtcNow());
  frameClock_ = now - RealTimeMS();
  GameServer4X::Send(Server::SyncClocks{.clientTime = now}, {}, GameServer4X::Login::NotNeeded);
}

void ServerTime::OnCreate() {
  MonoSingleton::OnCreate();
  GameServer4X::_onSyncClocks += {this, &ServerTime::SyncClocks};
}

void ServerTime::SyncClocks(const Server::SyncClocks& answer) {
  if (answer.clientTime == 0) return;  // it was not asked for the time
  // The server is taken to have read its clock half-way through the round trip. The device's clock
  // may have been set meanwhile, so it can't tell how long that took.
  std::int64_t sentAt = answer.clientTime - frameClock_;
  std::int64_t halfTrip = std::max<std::int64_t>(RealTimeMS() - sentAt, 0) / 2;
  deviceStart_ = TimeUtils::FromUnixTime(answer.serverTime + halfTrip) - Uptime();
  IsTimeSynced = true;
}

bool ServerTime::IsActive(DateTime start, DateTime end) {
  DateTime now = CurrentTime();
  return now >= start && now < end;
}

bool ServerTime::IsActive(std::int64_t start, std::int64_t end) {
  return IsActive(TimeUtils::FromUnixTime(start), TimeUtils::FromUnixTime(end));
}
