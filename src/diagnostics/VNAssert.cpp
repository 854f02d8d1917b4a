/*
 * Handles failed checks by build: development logs an assert with its stack, QA makes a crash
 * report, and others do nothing. The test is an ordinary argument, evaluated in all builds.
 */
#include "diagnostics/VNAssert.h"

#include "diagnostics/CrashReporter.h"
#include "diagnostics/VNBuildConfiguration.h"
#include "engine/platform/CallStack.h"
#include "engine/platform/Log.h"

void VNAssert::True(bool test, std::string_view message, std::string_view assertType) {
  if (test) return;
  if (VNBuildConfiguration::Current == VNBuildConfiguration::Build::Development) {
    Log::Write({LogLine::Assert, std::string(message), CallStack::Here()});
  } else if (VNBuildConfiguration::Current == VNBuildConfiguration::Build::QA) {
    CrashReporter::ReportError(message, assertType);
  }
}
