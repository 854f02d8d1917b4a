/*
 * Sorts the device into one of four tiers, by its model name if the scene lists it, otherwise by
 * memory, shader level, cores and graphics version. It also picks the texture family for bundles.
 */
#include "core/device/SupportedDevices.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/platform/Device.h"

using Type = SupportedDevices::Type;
using KnownModels = SupportedDevices::KnownModels;

MEMBERS(SupportedDevices, knownModels, ultraLowMemoryCutOff)
MEMBERS(KnownModels, type, models)
ENUM_MEMBERS(Type, AndroidUltraLow, AndroidLow, AndroidMid, AndroidHi)

Type SupportedDevices::CurrentDeviceType() const {
  const DeviceFacts& device = Device::facts;
  if (std::optional<Type> known = TypeOfModel(device.model)) return *known;
  if (device.memoryMegabytes < ultraLowMemoryCutOff) return Type::AndroidUltraLow;
  // With the default cut-off, 299 MB is ultra low and 300 to 1536 MB is low. With 2048 MB and
  // shader level 30, four cores give high; two cores with "3.0" give mid.
  if (device.memoryMegabytes <= 1536 || device.shaderLevel < 21) return Type::AndroidLow;
  const std::string& graphics = device.graphicsVersion;
  const bool isRecent =
      graphics.find("3.1") != graphics.npos || graphics.find("3.2") != graphics.npos;
  return device.cores > 3 || isRecent ? Type::AndroidHi : Type::AndroidMid;
}

std::optional<Type> SupportedDevices::TypeOfModel(std::string_view model) const {
  for (const KnownModels& known : knownModels) {
    for (const std::string& part : known.models) {
      // Any part of the name fits, so an empty entry would match every model.
      if (model.find(part) != model.npos) return known.type;
    }
  }
  return {};
}

std::string SupportedDevices::TextureFamily() {
  // The order decides when a device reports several.
  for (const char* family : {"pvrtc", "dxt", "atc", "astc", "etc2"}) {
    if (std::ranges::count(Device::facts.textureFormats, family)) return family;
  }
  return "etc";
}
