#include "session/GameSequence.h"

#include "assets/BundleDownload.h"
#include "core/ResourceUtils.h"
#include "definitions/GameDefinitions.h"
#include "diagnostics/ApplicationUtils.h"
#include "diagnostics/native/NativePlugin.h"
#include "diagnostics/native/Plugin.h"
#include "engine/objects/Members.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "enums/HeroAvatars.h"
#include "net/Client.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "net/SessionEvents.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"
#include "texts/Language.h"
#include "texts/StringTable.h"

MEMBERS(GameSequence)

namespace {

using Login = GameServer4X::Login;

/// East of UTC is positive.
int TimezoneOffsetMinutes() {
  DateTime now = ServerTime::CurrentTime();
  return int((now.ToLocalTime() - now).TotalMinutes());
}

/// What the player is told when the server ends the connection with this code.
ConnectionErrors ErrorOf(Server::CloseReason reason) {
  using enum ConnectionErrors;
  static constexpr ConnectionErrors kErrors[] = {UnknownError,
                                                 IncompatibleVersion,
                                                 Unauthorized,
                                                 Unverified,
                                                 MultipleLogIns,
                                                 ServerGoingDown,
                                                 NotAcceptingConnections,
                                                 AccountRemoved,
                                                 AccountBanned,
                                                 AccountOverride,
                                                 TooManyConnections,
                                                 ClientReportedWrongHash,
                                                 ClientHasIncorrectTag,
                                                 ClientNotEnabled,
                                                 UnknownClientBuild};
  std::size_t index = std::size_t(reason) - std::size_t(Server::CloseReason::UnknownError);
  return index < std::size(kErrors) ? kErrors[index] : UnknownError;
}

}  // namespace

void GameSequence::OnCreate() {
  MonoSingleton::OnCreate();
  if (Instance != this) return;
  Handle<ServerConnection> connection = GameServer4X::Connection();
  connection->_onSocketOpen += {this, &GameSequence::OnSocketOpen};
  connection->_onUnrecoverableDisconnect += {this, &GameSequence::OnUnrecoverableDisconnect};
  GameServer4X::_onAuthorised += {this, &GameSequence::OnAuthorised};
  BundleDownload::_onBundlesReadyToDownload += {this, &GameSequence::RequestInitialData};
}

void GameSequence::OnSocketOpen() {
  Server::AuthRequest request{.AccessToken = AuthenticationManager::Instance->AccessToken(),
                              .ProtoHash = std::string(Server::ProtoHash),
                              .BundleId = Application::identifier,
                              .PlatformId = ResourceUtils::GetPlatformIdentifier(),
                              .buildCode = ApplicationUtils::BuildCode(),
                              .platform = "Android",
                              .language = Language::GetLanguage(LanguagePurpose::UI),
                              .timezoneOffsetMinutes = TimezoneOffsetMinutes(),
                              .osVersion = Device::facts.operatingSystem,
                              .deviceModel = NativePlugin::GetDeviceModel(),
                              .deviceLocale = VNPlugin::Plugin::GetDeviceLocale(),
                              .deviceId = AuthenticationManager::DeviceIdentifier(),
                              .appVersion = ApplicationUtils::Version()};
  GameServer4X::Send(request, {}, Login::NotNeeded);
}

void GameSequence::OnAuthorised() { BundleDownload::Instance->RequestAssetList(); }

void GameSequence::RequestInitialData() {
  ServerTime::RequestServerClockSync();
  if (!minimalReconnectAllowed_) GameDefinitions::LoadFromCache();
  Server::RequestInitialData request{.language = Language::GetLanguage(LanguagePurpose::UI),
                                     .reconnect = std::exchange(minimalReconnectAllowed_, false),
                                     .definitionsHash = GameDefinitions::Hash,
                                     .stringsHash = StringTable::Hash,
                                     .avatarId = HeroAvatars::Default,
                                     .timezoneOffsetMinutes = TimezoneOffsetMinutes()};
  GameServer4X::Send(request, {this, &GameSequence::HandleDataRequestCallback}, Login::NotNeeded);
}

void GameSequence::HandleDataRequestCallback(int, int status) {
  Handle<ServerConnection> connection = GameServer4X::Connection();
  if (status == 0) {
    minimalReconnectAllowed_ = connection->LoginComplete = true;
    if (!std::exchange(gameEntered_, true)) SessionEvents::_onGameEntered();
  } else if (connection->GetClient().ConnectionState() != WebSocket::State::Closed) {
    connection->ForceDisconnect(false);
  }
}

void GameSequence::OnUnrecoverableDisconnect(Server::CloseReason reason) {
  minimalReconnectAllowed_ = gameEntered_ = false;
  SessionEvents::_onShutdown();
  AuthenticationManager::Instance->ShowMessageAndRestartAuth(ErrorOf(reason));
}
