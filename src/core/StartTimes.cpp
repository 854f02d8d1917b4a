#include "core/StartTimes.h"

#include <unistd.h>

#include <ctime>
#include <sstream>

#include "engine/language/Format.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/values/EnumInfo.h"

ENUM_MEMBERS(StartTimes::Stage, ProgramRuns, FirstPicture, ScenesLoaded, ServersKnown, SignedIn,
             Connected, AssetsReady, LoggedIn, GameEntered, CityShown)

namespace {

Global<int> reached;  // a bit for each stage

/// In seconds, to a hundredth.
double AgeOfProcess() {
  // The 20th field behind the program's name, which may hold spaces, is when it was started.
  std::string status = Files::Read("/proc/self/stat").value_or("");
  std::istringstream fields(status.substr(status.rfind(')') + 1));
  std::string field;
  for (int i = 0; i < 20; ++i) fields >> field;
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  double startedAt = Parse<double>(field).value_or(0) / double(sysconf(_SC_CLK_TCK));
  return double(now.tv_sec) + double(now.tv_nsec) / 1e9 - startedAt;
}

}  // namespace

void StartTimes::Reached(Stage stage) {
  int bit = 1 << int(stage);
  if (reached & bit) return;
  reached = reached | bit;
  Log::Info(Format("Start: {0} after {1:F2} s", stage, AgeOfProcess()));
}
