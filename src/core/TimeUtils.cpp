#include "core/TimeUtils.h"

#include "net/ServerTime.h"

DateTime TimeUtils::FromUnixTime(std::int64_t milliseconds) {
  return Epoch + TimeSpan::FromMilliseconds(double(milliseconds));
}

std::int64_t TimeUtils::ToUnixTime(DateTime time) {
  return RoundToInt<std::int64_t>((time - Epoch).TotalMilliseconds());
}

bool TimeUtils::IsActiveOnServer(DateTime start, DateTime end) {
  DateTime now = ServerTime::CurrentTime();
  return now >= start && now < end;
}

bool TimeUtils::IsActiveOnServer(std::int64_t start, std::int64_t end) {
  return IsActiveOnServer(FromUnixTime(start), FromUnixTime(end));
}
