#pragma once

#include <filesystem>

#include "engine/language/Format.h"

/// The sockets' diagnostic log, for any thread. Silent until it is given a file. It tells what
/// happens on a connection and how long messages are, never what they say.
class WebSocketLogger {
 public:
  enum class LogLevel { Trace, Debug, Info, Warn, Error, Fatal };

  /// Begins the file anew; an empty path ends the log.
  static void SetLogFile(const std::filesystem::path& file);
  static void SetLogLevel(LogLevel lowest);

  template <class... Args>
  static void Log(LogLevel level, std::string_view format, const Args&... args) {
    if (Wants(level)) Write(level, Format(format, args...));
  }

 private:
  static bool Wants(LogLevel level);
  static void Write(LogLevel level, const std::string& line);
};
