/*
 * Listens to the log from OnStart on and records asserts and exceptions. Each one sets the flag,
 * but a new stack is needed to reach the handlers and the file.
 */
#include "diagnostics/ErrorHandler.h"

#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"

MEMBERS(ErrorHandler)

Global<bool> ErrorHandler::ErrorHasOccured;
Global<Event<const std::string&, const std::string&>> ErrorHandler::ExceptionHandlers;

void ErrorHandler::OnStart() { Log::Written += {this, &ErrorHandler::HandleLog}; }

void ErrorHandler::HandleLog(const LogLine& line) {
  if (line.kind != LogLine::Assert && line.kind != LogLine::Exception) return;
  ErrorHasOccured = true;
  // The stack alone decides: the same stack with another message counts as a repeat.
  if (!stacks_.insert(line.stack).second) return;
  ExceptionHandlers(line.text, line.stack);
  Files::Append(Folders::persistentData / "exception_log.txt",
                Format("{0}\n{1:dddd, MMMM dd, yyyy h:mm:ss tt}\n{2}\n{3}\n", std::string(25, '='),
                       DateTime::Now(), line.text, line.stack));
}
