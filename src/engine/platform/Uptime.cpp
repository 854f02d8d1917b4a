/*
 * Reads the boot clock, cutting its nanoseconds to steps of 100.
 */
#include "engine/platform/Uptime.h"

#include <ctime>

TimeSpan Uptime() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return {time.tv_sec * TimeSpan::kSecond + time.tv_nsec / 100};
}
