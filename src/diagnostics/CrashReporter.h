#pragma once

#include "core/MonoSingleton.h"

struct LogLine;

/// Turns errors into crash logs: those that are reported, and those that nobody caught. Those of
/// earlier runs are sent to the crash-report service when the program starts with a network.
class CrashReporter : public MonoSingleton<CrashReporter> {
 public:
  /// In development builds, and while there is no reporter, it is a line on the console.
  static void ReportError(std::string_view errorMessage, std::string_view errorType = "Error");

  static std::string GetAppBuildCode();
  static std::string GetAppVersion();

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void OnHandleLog(const LogLine& line);
};
