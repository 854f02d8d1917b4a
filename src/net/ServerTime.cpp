#include "net/ServerTime.h"

#include "core/TimeUtils.h"
#include "engine/objects/Members.h"
#include "net/GameServer4X.h"
#include "protocol/Session.h"

MEMBERS(ServerTime)

Global<bool> ServerTime::IsTimeSynced;
Global<TimeSpan> ServerTime::adjustment_;

std::int64_t ServerTime::CurrentTimeMS() { return DateTimeToUnixTime(CurrentTime()); }

std::int64_t ServerTime::DateTimeToUnixTime(DateTime time) {
  return (time - TimeUtils::Epoch).ticks / TimeSpan::kMillisecond;
}

void ServerTime::RequestServerClockSync() {
  std::int64_t now = DateTimeToUnixTime(DateTime::UtcNow());
  GameServer4X::Send(Server::SyncClocks{.clientTime = now}, {}, GameServer4X::Login::NotNeeded);
}

void ServerTime::OnCreate() {
  MonoSingleton::OnCreate();
  GameServer4X::_onSyncClocks += {this, &ServerTime::SyncClocks};
}

void ServerTime::SyncClocks(const Server::SyncClocks& answer) {
  // The server is taken to have read its clock half-way through the round trip.
  std::int64_t now = DateTimeToUnixTime(DateTime::UtcNow());
  std::int64_t halfTrip = (now - answer.clientTime) / 2;
  adjustment_ = TimeSpan::FromMilliseconds(double(answer.serverTime + halfTrip - now));
  IsTimeSynced = true;
}

bool ServerTime::IsActive(DateTime start, DateTime end) {
  DateTime now = CurrentTime();
  return now >= start && now < end;
}

bool ServerTime::IsActive(std::int64_t start, std::int64_t end) {
  return IsActive(TimeUtils::FromUnixTime(start), TimeUtils::FromUnixTime(end));
}
