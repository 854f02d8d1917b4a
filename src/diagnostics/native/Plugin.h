#pragma once

#include <string>

namespace VNPlugin {

/// What the device tells of itself.
class Plugin {
 public:
  static std::string GetDeviceLocale();
  /// In the form of the keys of the server's language table.
  static std::string GetDeviceCountryCode();
  static std::string GetDeviceRegion();

  /// The one on the screen.
  static bool IsKeyboardVisible();
  /// In pixels: what the keyboard and the device's bars leave free.
  static int GetVisibleFrameHeight();
};

}  // namespace VNPlugin
