#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/MonoSingleton.h"

/// How much the device can do. Known models have their tier in the scene, the others go by what
/// their machine reports.
class SupportedDevices : public MonoSingleton<SupportedDevices> {
 public:
  enum class Type { AndroidUltraLow, AndroidLow, AndroidMid, AndroidHi };

  struct KnownModels {
    Type type{};
    std::vector<std::string> models;  // parts of their names
  };
  std::vector<KnownModels> knownModels;  ///< the first that fits counts
  int ultraLowMemoryCutOff = 300;        ///< megabytes

  Type CurrentDeviceType() const;

  /// The kind of compressed textures that the graphics processor can read, as the server's bundles
  /// are called by it: "etc" where it reports none.
  static std::string TextureFamily();

 protected:
  int Order() const override { return -2; }  // FeatureSupport asks it when it is created

 private:
  std::optional<Type> TypeOfModel(std::string_view model) const;
};
