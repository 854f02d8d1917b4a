#pragma once

#include "core/MonoSingleton.h"
#include "engine/language/DateTime.h"
#include "engine/values/Global.h"

namespace Server {
struct SyncClocks;
}

/// The game server's clock, by which everything in the game runs: the device's may be wrong, or set
/// at any time. Until the server has answered once, both are taken to agree.
class ServerTime : public MonoSingleton<ServerTime> {
 public:
  /// The server has answered at least once.
  static Global<bool> IsTimeSynced;

  static DateTime CurrentTime();
  /// In milliseconds since 1970, as messages count.
  static std::int64_t CurrentTimeMS();
  static bool HasUnixTimeBeenPassed(std::int64_t unixTime) { return CurrentTimeMS() >= unixTime; }
  /// Whether it is `start` or later, and before `end`.
  static bool IsActive(DateTime start, DateTime end);
  static bool IsActive(std::int64_t start, std::int64_t end);
  /// In whole milliseconds that have passed.
  static std::int64_t DateTimeToUnixTime(DateTime time);

  static void RequestServerClockSync();

 protected:
  void OnCreate() override;

 private:
  void SyncClocks(const Server::SyncClocks& answer);

  static Global<DateTime> deviceStart_;  // by the server's clock
  // What the device's clock was ahead of the frame's real clock, in milliseconds, at the last
  // request.
  static Global<std::int64_t> frameClock_;
};
