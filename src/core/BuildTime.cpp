/*
 * Reads the build's details from text files in the program's folder at each call, so
 * Folders::program must be set first.
 */
#include "core/BuildTime.h"

#include "core/TimeUtils.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"

std::string BuildTime::BuildTimeString() {
  return Files::Read(Folders::program / "buildTime.txt").value_or("");
}

std::string BuildTime::BuildNumber() {
  return Files::Read(Folders::program / "buildNumber.txt").value_or("1");
}

std::int64_t BuildTime::BuildTimeMS() {
  std::optional<DateTime> time = ParseDate(BuildTimeString(), "dd/MM/yyyy HH:mm");
  // 0 stands for no readable date, not for 1970.
  return time ? TimeUtils::ToUnixTime(*time) : 0;
}
