/*
 * Works out once, at creation, which features the device's tier has, and sets the particle density
 * to match. Other code then asks IsFeatureSupported, as the two components at the end do when they
 * are created. Features can be switched later, but what was decided at creation stays as it was.
 */
#include "core/device/FeatureSupport.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/particles/ParticleSystem.h"

using FeatureType = FeatureSupport::FeatureType;
using Feature = FeatureSupport::Feature;
using Quality = FeatureSupport::Quality;

MEMBERS(FeatureSupport, features, qualities)
MEMBERS(Feature, feature, supportedDevices)
MEMBERS(Quality, name, particles)
ENUM_MEMBERS(FeatureType, MediumQualitySetting, HighQualitySetting, HighEndCityView, HighEndMapView,
             HighEndUI, AggressiveMemoryManagement, ModerateMemoryManagement, NoMemoryManagement,
             PixelPerfect, MediumCityView, LowCityView, RealtimeLighting)

void FeatureSupport::OnCreate() {
  // Comes first because it sets Instance, through which Switch and IsFeatureSupported reach the
  // list.
  MonoSingleton::OnCreate();
  // SupportedDevices has the lower Order, -2 against -1, so that it is there by now.
  const SupportedDevices::Type device = SupportedDevices::Instance->CurrentDeviceType();
  for (const Feature& one : features) {
    Switch(one.feature, std::ranges::count(one.supportedDevices, device) > 0);
  }
  ChooseQuality();
}

// High wins over medium if a device has both. A name that is not in qualities leaves the density
// unchanged.
void FeatureSupport::ChooseQuality() const {
  const std::string_view name = IsFeatureSupported(FeatureType::HighQualitySetting) ? "Mobile High"
                                : IsFeatureSupported(FeatureType::MediumQualitySetting)
                                    ? "Mobile Medium"
                                    : "Mobile Low";
  const auto quality = std::ranges::find(qualities, name, &Quality::name);
  if (quality != qualities.end()) ParticleSystem::density = quality->particles;
}

bool FeatureSupport::IsFeatureSupported(FeatureType feature) {
  // Before there is an instance, every feature counts as unsupported.
  return Instance && std::ranges::count(Instance->supported_, feature) > 0;
}

void FeatureSupport::Switch(FeatureType feature, bool on) {
  if (!Instance) return;
  // Erasing first keeps a feature from being listed twice when it is switched on again.
  std::erase(Instance->supported_, feature);
  if (on) Instance->supported_.push_back(feature);
}

namespace {

/// Removes its object on devices that can't do something.
class GameObjectDestroyer : public Component {
 public:
  FeatureType requiredFeature = FeatureType::HighEndCityView;

 protected:
  void OnCreate() override {
    // Takes away the whole scene object, not just this component.
    if (!FeatureSupport::IsFeatureSupported(requiredFeature)) Object().Destroy();
  }
};
MEMBERS(GameObjectDestroyer, requiredFeature)

/// Switches components on where the device can do something, and off elsewhere.
class ComponentSupport : public Component {
 public:
  FeatureType feature = FeatureType::HighEndCityView;
  std::vector<Handle<Component>> components;

 protected:
  void OnCreate() override {
    const bool isSupported = FeatureSupport::IsFeatureSupported(feature);
    for (const Handle<Component>& one : components) {
      // Entries may be empty or their component gone.
      if (one) one->SetEnabled(isSupported);
    }
  }
};
MEMBERS(ComponentSupport, feature, components)

}  // namespace
