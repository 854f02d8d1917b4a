#pragma once

#include <exception>
#include <string>

#include "engine/values/Event.h"
#include "engine/values/Global.h"

struct LogLine {
  enum Kind { Info, Warning, Error, Assert, Exception } kind;
  std::string text;
  std::string stack;
};

/// The engine's log: the console, and whoever listens. For the frame's thread.
class Log {
 public:
  static void Info(std::string text) { Write({LogLine::Info, std::move(text), {}}); }
  static void Warning(std::string text) { Write({LogLine::Warning, std::move(text), {}}); }
  static void Error(std::string text) { Write({LogLine::Error, std::move(text), {}}); }
  /// A mistake of the program that it survives, with the call stack: it becomes a crash log.
  static void Fault(std::string text);
  /// An error that nobody caught; `where` names the object and what it was doing.
  static void Exception(const std::string& where, std::exception_ptr error);
  /// "MissingReference: There is no Text here, or no longer"
  static std::string Describe(const std::exception_ptr& error);
  static void Write(LogLine line);

  static Global<Event<const LogLine&>> Written;
};

/// Runs one hook, step or listener, so that an error in it is logged and the frame goes on.
template <class Where, class Run>
void Guarded(const Where& where, const Run& run) {
  try {
    run();
  } catch (...) {
    Log::Exception(where(), std::current_exception());
  }
}
