#pragma once

#include <string_view>

/// Checks of what must hold anyhow, in development and QA builds. One that fails is logged like an
/// error.
class VNAssert {
 public:
  static void True(bool test, std::string_view message, std::string_view assertType = "Assert");
};
