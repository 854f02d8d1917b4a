#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

enum class Languages : std::int32_t;

/// What support asks a player about his installation.
class ApplicationInfo : public Component {
 public:
  Bindable<Languages> DeviceLanguage;
  /// With it support finds a guest's account.
  Bindable<std::string> DeviceIdentifier;
  Bindable<std::string> DeviceRegion, DeviceType, DeviceModel;
  Bindable<std::string> BuildTime, BuildVersion;
  Bindable<std::string> AuthServer, AssetPath;
  Bindable<std::string> StoreURL;  // of the setting "storePage"

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};
