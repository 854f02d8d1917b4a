#pragma once

#include <string>

namespace VNPlugin {

/// Where the device is at home.
class Plugin {
 public:
  static std::string GetDeviceLocale();
  /// In the form of the keys of the server's language table.
  static std::string GetDeviceCountryCode();
  static std::string GetDeviceRegion();
};

}  // namespace VNPlugin
