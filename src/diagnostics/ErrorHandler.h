#pragma once

#include <set>

#include "core/MonoSingleton.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

struct LogLine;

/// Keeps the errors that nobody caught and the assertions that failed in "exception_log.txt", each
/// place in the code once in a run. The file stays on the device.
class ErrorHandler : public MonoSingleton<ErrorHandler> {
 public:
  static Global<bool> ErrorHasOccured;
  /// The message and its call stack.
  static Global<Event<const std::string&, const std::string&>> ExceptionHandlers;

 protected:
  void OnStart() override;

 private:
  void HandleLog(const LogLine& line);

  std::set<std::string> stacks_;  // that were written
};
