/*
 * Each entry goes through Log::Write, first to the console and then to the listeners of Written;
 * exceptions get their text from Describe and their stack from CallStack.
 */
#include "engine/platform/Log.h"

#include <cstdio>

#include "engine/platform/CallStack.h"
#include "engine/values/TypeName.h"

Global<Event<const LogLine&>> Log::Written;

void Log::Fault(std::string text) {
  Write({LogLine::Exception, std::move(text), CallStack::Here()});
}

void Log::Exception(const std::string& where, std::exception_ptr error) {
  Write({LogLine::Exception, where + ": " + Describe(error), CallStack::Of(error)});
}

std::string Log::Describe(const std::exception_ptr& error) {
  // Rethrowing is the way to learn the type behind an exception_ptr; a null one must not come
  // here.
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return TypeName(typeid(e)) + ": " + e.what();
  } catch (...) {
    return "an error of unknown kind";
  }
}

void Log::Write(LogLine line) {
  // In the order of LogLine::Kind, which is the index.
  static constexpr const char* kNames[] = {"",
                                           "Warning: ", "Error: ", "Assertion failed: ", "Error: "};
  std::fprintf(line.kind == LogLine::Info ? stdout : stderr, "%s%s\n", kNames[line.kind],
               line.text.c_str());
  try {
    Written(line);
  } catch (const std::exception& error) {  // must not reach those who log
    std::fprintf(stderr, "Error: while logging: %s\n", error.what());
  }
}
