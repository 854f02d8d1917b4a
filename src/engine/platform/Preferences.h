#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Small texts by name that stay on the device, in one file of the persistent folder. A damaged
/// file is set aside with a line in the log, never overwritten.
class Preferences {
 public:
  static bool Has(std::string_view name) { return Get(name).has_value(); }
  static std::optional<std::string> Get(std::string_view name);
  static void Set(std::string_view name, std::string value);
  static void Remove(std::string_view name);
  /// Writes what changed since the last time; the frame loop does so too, and the program's end.
  static void Save();
};
