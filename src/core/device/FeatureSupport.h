#pragma once

#include "core/device/SupportedDevices.h"

/// What the game shows and does on devices that can do it.
class FeatureSupport : public MonoSingleton<FeatureSupport> {
 public:
  enum class FeatureType {
    MediumQualitySetting,
    HighQualitySetting,
    HighEndCityView,
    HighEndMapView,
    HighEndUI,
    AggressiveMemoryManagement,
    ModerateMemoryManagement,
    NoMemoryManagement,
    PixelPerfect,
    MediumCityView,
    LowCityView,
    RealtimeLighting
  };

  struct Feature {
    FeatureType feature{};
    std::vector<SupportedDevices::Type> supportedDevices;
  };
  std::vector<Feature> features;  ///< what is not in it, no device has

  /// How much is drawn, so that weak devices keep pace.
  struct Quality {
    std::string name;
    float particles = 1;  ///< the share of them that is shown
  };
  /// "Mobile High", "Mobile Medium" and "Mobile Low": the quality features tell which one counts.
  std::vector<Quality> qualities;

  static bool IsFeatureSupported(FeatureType feature);
  static void EnableFeature(FeatureType feature) { Switch(feature, true); }
  static void DisableFeature(FeatureType feature) { Switch(feature, false); }

 protected:
  void OnCreate() override;
  int Order() const override { return -1; }  // others ask it when they are created

 private:
  static void Switch(FeatureType feature, bool on);
  void ChooseQuality() const;

  std::vector<FeatureType> supported_;
};
