/*
 * Keeps the kind of build that logging goes by; it is Development until ReadSettings has run.
 */
#include "diagnostics/VNBuildConfiguration.h"

#include "core/EnumUtils.h"
#include "engine/platform/Settings.h"

using Build = VNBuildConfiguration::Build;
ENUM_MEMBERS(Build, Development, QA, Distribution, Beta)

Global<Build> VNBuildConfiguration::Current(Build::Development);

void VNBuildConfiguration::ReadSettings() {
  Current = EnumUtils::SafeParse(Settings::Text("build"), Build::Development);
}
