/*
 * Fills bindable texts that describe the installation: language, device, build, world, servers and
 * assets. OnEnable subscribes to the three sources that can change meanwhile and then fills
 * everything once; whichever of them reports, Refresh reads all values again. Only StoreURL is
 * left out of that, being read from the settings on enabling.
 */
#include "assets/CurrentAssetList.h"
#include "core/BuildTime.h"
#include "core/device/SupportedDevices.h"
#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "diagnostics/ApplicationUtils.h"
#include "diagnostics/native/NativePlugin.h"
#include "diagnostics/native/Plugin.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "engine/platform/Settings.h"
#include "engine/values/EnumInfo.h"
#include "enums/Languages.h"
#include "net/GameServer4X.h"
#include "session/AuthenticationManager.h"
#include "session/ServerURL.h"
#include "texts/Language.h"

namespace {

/// What support asks a player about his installation.
class ApplicationInfo : public Component {
 public:
  Bindable<std::string> DeviceLanguage;  // of the interface, as it calls itself
  /// With it support finds a guest's account.
  Bindable<std::string> DeviceIdentifier;
  Bindable<std::string> DeviceRegion, DeviceType, DeviceModel;
  Bindable<std::string> BuildTime, BuildVersion;
  Bindable<std::string> World, AuthServer, AssetPath;
  Bindable<std::string> StoreURL;  // of the setting "storePage"

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};

}  // namespace

MEMBERS(ApplicationInfo, DeviceLanguage, DeviceIdentifier, DeviceRegion, DeviceType, DeviceModel,
        BuildTime, BuildVersion, World, AuthServer, AssetPath, StoreURL)

void ApplicationInfo::OnEnable() {
  Listen(GameServer4X::ServerName, &ApplicationInfo::Refresh);
  Listen(ServerURL::_onURLsChanged, &ApplicationInfo::Refresh);
  Listen(CurrentAssetList::_onDownloadPathUpdated, &ApplicationInfo::Refresh);
  StoreURL = Settings::Text("storePage");
  Refresh();
}

void ApplicationInfo::Refresh() {
  const Languages language = Language::GetLanguage(LanguagePurpose::UI);
  // A language without a definition is shown by the name of its enum value, so the field isn't
  // left blank.
  const Ref<LanguageDefinition> definition = GameDefinitions::LanguageDefinitions[language];
  DeviceLanguage = definition ? definition->name : EnumName(language);
  // While there is no manager the field keeps what it had; a later Refresh can still fill it. The
  // same holds for DeviceType below.
  if (AuthenticationManager::Instance) {
    DeviceIdentifier = AuthenticationManager::Instance->DeviceIdentifier;
  }
  DeviceRegion = VNPlugin::Plugin::GetDeviceRegion();
  BuildTime = BuildTime::BuildTimeString();
  BuildVersion = ApplicationUtils::BuildVersionAndCode();
  World = *GameServer4X::ServerName;
  AuthServer = ServerURL::ServerRoot;
  if (SupportedDevices::Instance) {
    DeviceType = EnumName(SupportedDevices::Instance->CurrentDeviceType());
  }
  DeviceModel = NativePlugin::GetDeviceModel();
  // One copy serves both the test and the value, so the two can't disagree. An empty path means
  // nothing has been downloaded, which is said in words.
  const std::string assets = CurrentAssetList::DownloadPath();
  AssetPath = assets.empty() ? "No Assets Downloaded" : assets;
}
