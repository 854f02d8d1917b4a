#pragma once

#include <exception>
#include <string>

/// Who called whom, for logs: a function a line, innermost first, with file and line number where
/// the build knows them.
class CallStack {
 public:
  /// Of the code that asks.
  static std::string Here();
  /// Of the place where an error was thrown. Empty when too many others were thrown since.
  static std::string Of(const std::exception_ptr& error);
};
