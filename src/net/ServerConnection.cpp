#include "net/ServerConnection.h"

#include "core/LoadingScreen.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/VNOutput.h"
#include "diagnostics/telemetry/MetricsCollector.h"
#include "diagnostics/telemetry/NavigationCollector.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "net/Client.h"
#include "net/NetworkReachabilityDetector.h"
#include "net/ServerTime.h"
#include "net/websocket/WebSocketLogger.h"
#include "protocol/Session.h"

ENUM_MEMBERS(ServerConnection::ConnectionType, Chat, Game)

using Server::CloseReason;

Global<Callback<void(ServerConnection::Reauthorised)>> ServerConnection::RenewAccessToken(
    +[](Reauthorised answer) { answer(CloseReason::Unauthorized); });
Global<Event<CloseReason>> ServerConnection::_onAccountRefused;

namespace {

constexpr TimeSpan kBeforeNetworkFailure{35 * TimeSpan::kSecond};
constexpr TimeSpan kBeforeAckWarning{8 * TimeSpan::kSecond};
constexpr TimeSpan kMaximumSuspendDuration{30 * TimeSpan::kSecond};
constexpr int kMsBeforeLatencyWarning = 3000;

}  // namespace

ServerConnection::ServerConnection(ConnectionType type, DispatchTable handlers)
    : Type(type), client_(std::make_unique<Client>(std::move(handlers))) {
  client_->OnOpen += {this, &ServerConnection::OnSocketOpen};
  client_->OnClose += {this, &ServerConnection::OnSocketClose};
  client_->OnError += {this, [this](const WebSocketException& error) {
                         MetricsCollector::ServerConnectionError(Type, error);
                       }};
  NetworkReachabilityDetector::_onSocketConnectivityChanged +=
      {this, &ServerConnection::OnSocketConnectivityChanged};
}

ServerConnection::~ServerConnection() = default;

void ServerConnection::ConnectToServer(const std::string& serverUrl) {
  reconnecting_ = reauthorised_ = lost_ = false;
  reconnectCounter_ = 0;
  mayReconnect_ = true;
  if (client_->IsConnected()) {
    VNOutput::LogError(Format("Cannot connect to {0} while connection to {1} is still {2}",
                              serverUrl, client_->Url(), client_->ConnectionState()));
    return;
  }
  client_->SetServer(MakeWebSocketUri(serverUrl), EnumName(Type) + "_client_log.txt");
  Connect();
}

void ServerConnection::Connect() {
  try {
    client_->Connect();
  } catch (const std::exception& error) {
    MetricsCollector::ServerConnectionError(Type, error);
    lost_ = true;
  }
}

void ServerConnection::Send(Packet packet, AckHandler acknowledged, Login login) {
  SendQueue& queue = login == Login::Needed ? sendQueue_ : loginQueue_;
  queue.push_back({std::move(packet), std::move(acknowledged)});
}

void ServerConnection::UpdateConnection() {
  client_->DispatchPump();
  if (std::exchange(lost_, false)) AttemptReconnectOrDisconnect();
  SendNext();
  UpdateReconnect();
  if (!reconnecting_ && client_->LongestWaitingAck() > kBeforeNetworkFailure) ForceDisconnect(true);
}

/// One message a frame, those of the login first.
void ServerConnection::SendNext() {
  if (client_->ConnectionState() != WebSocket::State::Connected) return;
  SendQueue& queue = loginQueue_.empty() && LoginComplete ? sendQueue_ : loginQueue_;
  if (queue.empty()) return;
  SendQueueEntry next = std::move(queue.front());
  queue.pop_front();
  client_->SendPacket(std::move(next.packet), std::move(next.acknowledged));
}

void ServerConnection::FlushSendQueue() { Drop(sendQueue_); }

void ServerConnection::Drop(SendQueue& queue) {
  for (SendQueueEntry& entry : std::exchange(queue, {})) {
    Guarded([&] { return Format("Dropping {0}", entry.packet.name); },
            [&] { entry.acknowledged(-1, -1); });
  }
}

void ServerConnection::OnSocketOpen() {
  mayReconnect_ = true;
  reconnecting_ = LoginComplete = false;
  MetricsCollector::ConnectedToServer(Type);
  _onSocketOpen();
}

void ServerConnection::OnSocketClose(int code, const std::string& reason) {
  MetricsCollector::DisconnectedFromServer(Type, code, reason);
  NavigationCollector::OnDisconnected();
  // The next login begins anew; all else waits for it.
  Drop(loginQueue_);
  client_->FlushPendingAcks();
  ActOnClose(CloseReason(code));
}

void ServerConnection::ActOnClose(CloseReason reason) {
  switch (reason) {
    case CloseReason::Unauthorized:
      // A token that the server had taken was not refused: it has run out.
      if (LoginComplete) reauthorised_ = false;
      return AttemptReauthorization();
    case CloseReason::AccountRemoved:
    case CloseReason::AccountBanned:
      _onAccountRefused(reason);
      break;
    default:
      if (reason >= CloseReason::IncompatibleVersion && reason <= CloseReason::UnknownClientBuild) {
        break;
      }
      reauthorised_ = false;
      reconnectTime_ = 0;
      return AttemptReconnectOrDisconnect();
  }
  _onUnrecoverableDisconnect(reason);
}

void ServerConnection::AttemptReconnectOrDisconnect() {
  if (!mayReconnect_) return _onUnrecoverableDisconnect(CloseReason::UnknownError);
  bool isLoading = GameFacts::OpenMenuPage() == GuiPageIdentifier::s_menu_loading_page;
  if (isLoading && !LoadingScreen::Current->HasError()) {
    LoadingScreen::Current->SetError(ConnectionErrors::ConnectionLost);
  }
  if (reconnectTime_ <= 0) reconnectTime_ = float(++reconnectCounter_);
}

void ServerConnection::UpdateReconnect() {
  bool waits = reconnectTime_ > 0 && mayReconnect_;
  if (!waits || NetworkReachabilityDetector::NetworkUnreachableTime > 0) return;
  reconnectTime_ = std::max(reconnectTime_ - Clock::RealDeltaTime(), 0.0f);
  if (reconnectTime_ > 0 || client_->IsConnected()) return;
  reconnecting_ = true;
  Connect();
}

void ServerConnection::ForceDisconnect(bool allowReconnect) {
  mayReconnect_ = reconnecting_ = allowReconnect;
  reconnectCounter_ = 0;
  reconnectTime_ = 0;
  if (client_->Url().empty()) return;
  client_->Close();
  // A connection that was open tells of its end itself.
  lost_ = client_->ConnectionState() == WebSocket::State::Closed;
}

void ServerConnection::ForceReconnect() {
  if (client_->Url().empty()) return;
  if (client_->IsConnected()) return ForceDisconnect(true);
  mayReconnect_ = reconnecting_ = true;
  reconnectCounter_ = 1;
  reconnectTime_ = 0;
  Connect();
}

void ServerConnection::AttemptReauthorization() {
  if (std::exchange(reauthorised_, false)) {
    return _onUnrecoverableDisconnect(CloseReason::Unauthorized);
  }
  RenewAccessToken({this, [this](std::optional<CloseReason> refused) {
                      if (refused) return _onUnrecoverableDisconnect(*refused);
                      reauthorised_ = true;
                      Connect();
                    }});
}

void ServerConnection::OnSocketConnectivityChanged(bool reachable) {
  if (reachable) ForceReconnect();
}

void ServerConnection::OnPause(bool paused) {
  if (!paused) return Resume();
  pausedWhileConnected_ = client_->ConnectionState() == WebSocket::State::Connected;
  pausedWhileReconnecting_ = reconnecting_;
  pausedAt_ = DateTime::UtcNow();
}

void ServerConnection::Resume() {
  bool longAway = DateTime::UtcNow() - pausedAt_ > kMaximumSuspendDuration;
  if (pausedWhileConnected_ && SuspendTimeoutEnabled && longAway) {
    _onResumeReconnect();
    ForceDisconnect(true);
  } else if (pausedWhileConnected_) {
    if (Type == ConnectionType::Game) ServerTime::RequestServerClockSync();
  } else if (pausedWhileReconnecting_) {
    _onResumeReconnect();
    ForceReconnect();
  }
}

void ServerConnection::SetupLog() {
  DateTime now = DateTime::Now();
  std::filesystem::path folder = Folders::temporaryCache / "NetworkLogs" / ToText(now, "ddMMyy");
  std::filesystem::create_directories(folder);
  WebSocketLogger::SetLogFile(folder / ("network" + ToText(now, "HHmmss") + ".txt"));
  WebSocketLogger::SetLogLevel(WebSocketLogger::LogLevel::Debug);
}

ServerConnection::Warning ServerConnection::HighestWarning() const {
  bool late = client_->LongestWaitingAck() > kBeforeAckWarning;
  const Warning warnings[] = {
      {WarningTypes::Latency, reconnecting_ ? 0 : client_->Latency() / kMsBeforeLatencyWarning},
      {WarningTypes::Reconnect, reconnecting_ ? reconnectCounter_ : 0},
      {WarningTypes::FailedAck, late && !reconnecting_},
      {WarningTypes::NetworkReach, int(NetworkReachabilityDetector::NetworkUnreachableTime)}};
  Warning highest;
  for (const Warning& warning : warnings) {
    if (warning.level > highest.level) highest = warning;
  }
  return highest;
}

Strings ServerConnection::WarningMessage(WarningTypes type) {
  switch (type) {
    case WarningTypes::Latency:
      return Strings::NETWORK_SLOW_CONNECTION;
    case WarningTypes::NetworkReach:
      return Strings::NETWORK_REACHABILITY_LOST;
    case WarningTypes::Reconnect:
      return Strings::NETWORK_RECONNECTING;
    case WarningTypes::FailedAck:
      return Strings::NETWORK_NO_SERVER_ACK;
    case WarningTypes::None:
      return Strings::NONE;
  }
  return Strings::NONE;
}
