#pragma once

#include <string>
#include <string_view>

#include "engine/language/DateTime.h"
#include "engine/language/Dictionary.h"

/// The traffic of one connection in a file of the cache folder, for whoever looks for a fault: what
/// came and went, how large it was and how long it took, never what it said. A line that can't be
/// written is lost.
class ClientLogger {
 public:
  /// Begins the file anew.
  void LogStart(const std::string& fileName);

  void LogSend(std::string_view message, std::size_t size, int messageId);
  /// The duration is that of the handler's call.
  void LogRecv(std::string_view message, std::size_t size, TimeSpan duration);
  void LogAck(int messageId);

 private:
  struct Sent {
    std::string operation;
    DateTime at;
  };

  void Log(std::string_view direction, std::string_view operation, std::size_t size,
           TimeSpan duration);
  void LogFirstTimeout();

  std::string fileName_;
  DateTime started_;
  Dictionary<int, Sent> unacknowledged_;
};
