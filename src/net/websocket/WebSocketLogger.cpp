/*
 * Keeps one log file and one lowest level for the whole process; Wants reads only atomics, so a
 * line that is not wanted takes no lock.
 */
#include "net/websocket/WebSocketLogger.h"

#include <atomic>
#include <fstream>
#include <mutex>

ENUM_MEMBERS(WebSocketLogger::LogLevel, Trace, Debug, Info, Warn, Error, Fatal)

namespace {

using LogLevel = WebSocketLogger::LogLevel;

std::atomic<LogLevel> lowestLevel = LogLevel::Debug;
std::atomic<bool> hasFile = false;

std::mutex mutex;  // guards the two below
std::filesystem::path currentFile;
std::ofstream output;

}  // namespace

void WebSocketLogger::SetLogFile(const std::filesystem::path& file) {
  std::lock_guard lock(mutex);
  // Opening the current file again would cut away the lines it already has.
  if (file == currentFile) return;
  currentFile = file;
  output = file.empty() ? std::ofstream() : std::ofstream(file);
  hasFile = !file.empty();
}

void WebSocketLogger::SetLogLevel(LogLevel lowest) { lowestLevel = lowest; }

bool WebSocketLogger::Wants(LogLevel level) { return hasFile && level >= lowestLevel; }

void WebSocketLogger::Write(LogLevel level, const std::string& line) {
  std::lock_guard lock(mutex);
  // std::endl flushes, so each line reaches the file even if the program crashes later.
  output << Format("[{0}] {1}", level, line) << std::endl;
}
