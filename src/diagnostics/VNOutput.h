#pragma once

#include <string>
#include <string_view>

/// The log of the client: every line starts with the number of its frame.
class VNOutput {
 public:
  static void Log(std::string_view message);
  static void LogWarning(std::string_view message);
  /// For every failure that somebody should learn of. `crashLogType` heads its message.
  static void LogError(std::string_view message, std::string_view crashLogType = "LogError");
};
