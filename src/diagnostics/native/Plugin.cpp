/*
 * Passes questions about the device to one native class and returns its answers unchanged, storing
 * nothing in between.
 */
#include "diagnostics/native/Plugin.h"

#include "engine/objects/NativeClass.h"

namespace VNPlugin {
namespace {
// This text and the method names below must match the native side, since the compiler cannot check
// them.
const NativeClass PluginClass("com.keldra.ashenreach3.VNPluginInterface");
}

std::string Plugin::GetDeviceLocale() { return PluginClass.Call<std::string>("GetDeviceLocale"); }
std::string Plugin::GetDeviceCountryCode() {
  return PluginClass.Call<std::string>("GetDeviceCountryCode");
}
std::string Plugin::GetDeviceRegion() { return PluginClass.Call<std::string>("GetDeviceRegion"); }
bool Plugin::IsKeyboardVisible() { return PluginClass.Call<bool>("IsKeyboardVisible"); }
int Plugin::GetVisibleFrameHeight() { return PluginClass.Call<int>("GetVisibleFrameHeight"); }

}  // namespace VNPlugin
