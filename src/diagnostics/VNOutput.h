#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// The log of the client: every line starts with the number of its frame.
class VNOutput {
 public:
  /// For developers: other builds leave these lines out.
  static void Log(std::string_view message);
  static void LogWarning(std::string_view message);

  /// For every failure that somebody should learn of: it becomes a crash log, and in development
  /// builds a line on the console. `crashLogType` heads its message.
  static void LogError(std::string_view message, std::string_view crashLogType = "LogError");

  /// "1.50KB"
  static std::string FormatMemorySize(std::int64_t size);

  /// Development builds can write everything that is logged here to a file, too. It begins anew
  /// each time; a name given meanwhile continues the log in another file.
  static void SetLoggingEnabled(bool enable, const std::string& filename = {});
  static bool LogToFileEnabled();
};
