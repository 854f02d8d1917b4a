#pragma once

#include <string>
#include <string_view>

/// Addresses, keys and switches that belong to a build or a device and not to the code. The first
/// of these that has one of that name counts: the environment, as VESHMOOR_<name>; settings.json in
/// the persistent folder; settings.json in the content.
class Settings {
 public:
  /// Empty where nothing sets it.
  static std::string Text(std::string_view name);
  static bool Flag(std::string_view name) { return Text(name) == "true"; }
};
