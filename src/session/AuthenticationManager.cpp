#include "session/AuthenticationManager.h"

#include "core/LoadingScreen.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/telemetry/MetricsCollector.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "net/GameServer4X.h"
#include "net/SessionEvents.h"
#include "protocol/Session.h"
#include "session/ServerURL.h"

MEMBERS(AuthenticationManager)

using Server::CloseReason;

namespace {

constexpr double kFirstRetryWaitTime = 4, kMaxRetryWaitTime = 30;
constexpr TimeSpan kTokenRetryMinimumInterval{30 * TimeSpan::kSecond};

/// The world that was used last, or the first that this client can join.
const WorldServer* DefaultWorld(const std::vector<WorldServer>& worlds) {
  const WorldServer* first = nullptr;
  for (const WorldServer& world : worlds) {
    if (!world.IsServerCompatible) continue;
    if (world.Path == GameServer4X::LastUsedServerURL) return &world;
    if (!first) first = &world;
  }
  return first;
}

ConnectionErrors ErrorOf(AuthStatus status) {
  switch (status) {
    case AuthStatus::ConnectionFailure:
      return ConnectionErrors::ConnectionFailure;
    case AuthStatus::MalformedResponse:
      return ConnectionErrors::MalformedResponse;
    case AuthStatus::ServerError:
      return ConnectionErrors::AuthServerError;
    case AuthStatus::InvalidClient:
      return ConnectionErrors::InvalidClient;
    case AuthStatus::InvalidGrant:
      return ConnectionErrors::InvalidGrant;
    case AuthStatus::InvalidRequest:
      return ConnectionErrors::InvalidRequest;
    case AuthStatus::AccountBanned:
      return ConnectionErrors::AccountBanned;
    default:
      return ConnectionErrors::UnknownError;
  }
}

/// Ends an attempt to log in.
struct Refusal {
  ConnectionErrors error;
};

void Check(AuthStatus status) {
  if (status != AuthStatus::Success) throw Refusal{ErrorOf(status)};
}

}  // namespace

std::string AuthenticationManager::DeviceIdentifier() { return Device::UniqueId(); }

void AuthenticationManager::OnCreate() {
  MonoSingleton::OnCreate();
  if (Instance != this) return;
  GameFacts::AuthServer = {kNoOwner,
                           [] { return std::optional<std::string>(ServerURL::ServerRoot); }};
  ServerConnection::RenewAccessToken = {this, &AuthenticationManager::RenewAccessToken};
  ServerConnection::_onAccountRefused += {this, [this] { tokens_ = {}; }};
  GameServer4X::_onInitialDataRequestResponse += {this, [this] {
                                                    connectionRetryWaitTime_ = kFirstRetryWaitTime;
                                                    SessionEvents::LoginProblem = std::nullopt;
                                                  }};
}

/// A client without an address to ask stays offline.
void AuthenticationManager::OnStart() {
  if (!Settings::Text("authentication_ServerList").empty()) BeginAuthentication();
}

void AuthenticationManager::BeginAuthentication() {
  MetricsCollector::BeginAuthentication();
  EndAttempts();
  StartTask(Authenticate());
}

Task AuthenticationManager::Authenticate() {
  ConnectionErrors error{};
  try {
    co_await ServerURL::LoadServerList();
    if (ServerURL::ServerRoot.empty()) throw Refusal{ConnectionErrors::NoAuthList};
    if (!IsAccessTokenValid()) co_await LogInAsGuest();
    co_await JoinWorld();
    co_return;
  } catch (const Refusal& refusal) {
    error = refusal.error;
  }
  ShowMessageAndRestartAuth(error);
}

Task AuthenticationManager::LogInAsGuest() {
  MetricsCollector::SendGuestLoginRequest(true);
  AuthServer::Response response = AuthServer::GuestLogin(DeviceIdentifier());
  co_await Web::Done(response);
  TokenResponse tokens;
  AuthStatus status = AuthServer::Read(*response, tokens);
  MetricsCollector::ReceivedGuestLoginResponse(status);
  Check(status);
  UpdateAccessToken(std::move(tokens));
}

Task AuthenticationManager::JoinWorld() {
  MetricsCollector::SendServerListRequest();
  AuthServer::Response response = AuthServer::ListWorlds(AccessToken());
  co_await Web::Done(response);
  std::vector<WorldServer> worlds;
  AuthStatus status = AuthServer::Read(*response, worlds);
  MetricsCollector::ReceivedServerListResponse(status);
  Check(status);
  if (worlds.empty()) throw Refusal{ConnectionErrors::GameServerDown};
  const WorldServer* world = DefaultWorld(worlds);
  if (!world) throw Refusal{ConnectionErrors::ProtocolIncompatible};
  GameServer4X::Instance->Connect(world->Path, world->Name);
}

void AuthenticationManager::ShowMessageAndRestartAuth(ConnectionErrors error) {
  Log::Warning(Format("The login has failed: {0}. The next attempt follows in {1} s.", error,
                      connectionRetryWaitTime_));
  SessionEvents::LoginProblem = error;
  LoadingScreen::Current->SetError(error);
  tokens_ = {};
  EndAttempts();
  StartTask(RestartLater());
}

/// Whoever waits for a token will be connected anew.
void AuthenticationManager::EndAttempts() {
  StopAllTasks();
  waiting_.clear();
}

Task AuthenticationManager::RestartLater() {
  co_await Seconds(connectionRetryWaitTime_);
  connectionRetryWaitTime_ = std::min(connectionRetryWaitTime_ + 1, kMaxRetryWaitTime);
  BeginAuthentication();
}

/// Several connections may ask at once: one new token is enough for all.
void AuthenticationManager::RenewAccessToken(Reauthorised answer) {
  if (waiting_.empty()) MetricsCollector::SendRefreshTokenRequest();
  if (DateTime::UtcNow() - receivedAt_ < kTokenRetryMinimumInterval) return answer({});
  waiting_.push_back(std::move(answer));
  if (waiting_.size() == 1) StartTask(RefreshTokens());
}

Task AuthenticationManager::RefreshTokens() {
  AuthServer::Response response = AuthServer::RefreshTokens(tokens_.RefreshToken);
  co_await Web::Done(response);
  TokenResponse tokens;
  AuthStatus status = AuthServer::Read(*response, tokens);
  MetricsCollector::ReceivedRefreshTokenResponse(status);
  std::optional<CloseReason> refused;
  if (status == AuthStatus::Success) {
    UpdateAccessToken(std::move(tokens));
  } else if (status == AuthStatus::InvalidGrant) {
    refused = CloseReason::Unauthorized;
  } else {
    refused = status == AuthStatus::AccountBanned ? CloseReason::AccountBanned
                                                  : CloseReason::UnknownError;
  }
  for (const Reauthorised& answer : std::exchange(waiting_, {})) answer(refused);
}

void AuthenticationManager::UpdateAccessToken(TokenResponse tokens) {
  tokens_ = std::move(tokens);
  receivedAt_ = DateTime::UtcNow();
}

bool AuthenticationManager::IsAccessTokenValid() const {
  TimeSpan age = DateTime::UtcNow() - receivedAt_;
  return !AccessToken().empty() && age < TimeSpan::FromSeconds(tokens_.ExpiresIn);
}
