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
Global<Callback<std::string()>> ServerConnection::AccessToken;
Global<Event<CloseReason>> ServerConnection::_onAccountRefused;

namespace {

constexpr TimeSpan kBeforeNetworkFailure{35 * TimeSpan::kSecond};
constexpr TimeSpan kBeforeAckWarning{8 * TimeSpan::kSecond};
constexpr TimeSpan kMaximumSuspendDuration{30 * TimeSpan::kSecond};
constexpr int kMsBeforeLatencyWarning = 3000;
constexpr double kBeforeTokenIsProven = 60;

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

bool ServerConnection::ConnectToServer(const std::string& serverUrl) {
  std::string url = MakeWebSocketUri(serverUrl);
  if (client_->IsConnected()) {
    VNOutput::LogError(Format("Cannot connect to {0} while connection to {1} is still {2}",
                              serverUrl, client_->Url(), client_->ConnectionState()));
    return url == client_->Url();
  }
  reconnecting_ = mayReconnect_ = awaitsToken_ = reauthorised_ = lost_ = false;
  // What was left from an earlier session is not this player's, or not for this world.
  client_->FlushPendingAcks();
  if (!client_->Url().empty()) FlushSendQueue();
  reconnectCounter_ = 0;
  reconnectTime_ = 0;
  mayReconnect_ = true;
  client_->SetServer(url, EnumName(Type) + "_client_log.txt");
  Connect();
  return true;
}

bool ServerConnection::IsLoggedIn() const {
  return LoginComplete && client_->ConnectionState() == WebSocket::State::Connected;
}

bool ServerConnection::IsOver() const {
  return !mayReconnect_ && !lost_ && client_->ConnectionState() == WebSocket::State::Closed;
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
  SendQueue& queue = login == Login::NotNeeded ? loginQueue_ : sendQueue_;
  queue.push_back({std::move(packet), std::move(acknowledged), login});
}

void ServerConnection::UpdateConnection() {
  pausedAt_ = DateTime::UtcNow();  // unless another frame follows
  client_->DispatchPump();
  if (std::exchange(asksForTime_, false)) ServerTime::RequestServerClockSync();
  if (std::exchange(lost_, false)) AttemptReconnectOrDisconnect();
  if (IsLoggedIn()) {
    reconnectCounter_ = 0;
    TellOfLost();
  }
  SendNext();
  UpdateReconnect();
  const bool isConnected = client_->ConnectionState() == WebSocket::State::Connected;
  if (isConnected && client_->LongestWaitingAck() > kBeforeNetworkFailure) ForceDisconnect(true);
}

/// One message a frame, those of the login first.
void ServerConnection::SendNext() {
  if (client_->ConnectionState() != WebSocket::State::Connected) return;
  SendQueue& queue = loginQueue_.empty() && LoginComplete ? sendQueue_ : loginQueue_;
  if (queue.empty()) return;
  SendQueueEntry next = std::move(queue.front());
  queue.pop_front();
  if (next.login == Login::Needed) next.acknowledged = ToldAfterLogin(std::move(next.acknowledged));
  client_->SendPacket(std::move(next.packet), std::move(next.acknowledged));
}

void ServerConnection::FlushSendQueue() {
  for (SendQueueEntry& entry : std::exchange(sendQueue_, {})) {
    if (entry.login == Login::AnyPlayer) {
      sendQueue_.push_back(std::move(entry));
    } else {
      lostMessages_.push_back({-1, std::move(entry.acknowledged)});
    }
  }
  if (mayReconnect_) return;
  // Nobody may ask anew on behalf of the next player.
  for (const LostMessage& lost : std::exchange(lostMessages_, {})) Tell({-1, lost.acknowledged});
}

AckHandler ServerConnection::ToldAfterLogin(AckHandler acknowledged) {
  return {this, [this, acknowledged = std::move(acknowledged)](int messageId, int status) {
            if (!IsLost(status)) return acknowledged(messageId, status);
            lostMessages_.push_back({messageId, acknowledged});
          }};
}

void ServerConnection::Tell(const LostMessage& lost) {
  Guarded([] { return std::string("A lost message"); },
          [&] { lost.acknowledged(lost.messageId, -1); });
}

/// The game server takes the login first, and then tells what has become of everything. What it is
/// asked after that, it answers after that. The chat's login is complete only when all is told.
void ServerConnection::TellOfLost() {
  if (lostMessages_.empty()) return;
  const AckHandler tell{this, [this, all = std::exchange(lostMessages_, {})](int, int status) {
                          if (IsLost(status)) {
                            lostMessages_.insert(lostMessages_.begin(), all.begin(), all.end());
                          } else {
                            for (const LostMessage& lost : all) Tell(lost);
                          }
                        }};
  if (Type == ConnectionType::Chat) return tell(-1, 0);
  client_->SendPacket(Server::SyncClocks(), tell);
}

void ServerConnection::OnSocketOpen() {
  mayReconnect_ = true;
  reconnecting_ = LoginComplete = false;
  openedAt_ = Clock::RealTime();
  // Nothing goes before the login's own first message. Who hears of a failure here ends the
  // connection, so nobody does.
  loginQueue_.clear();
  MetricsCollector::ConnectedToServer(Type);
  _onSocketOpen();
}

void ServerConnection::OnSocketClose(int code, const std::string& reason) {
  Log::Info(Format("The {0} server's connection has ended: {1} {2}", Type, code, reason));
  MetricsCollector::DisconnectedFromServer(Type, code, reason);
  NavigationCollector::OnDisconnected();
  // The next login begins anew; all else waits for it.
  for (SendQueueEntry& entry : std::exchange(loginQueue_, {})) {
    Tell({-1, std::move(entry.acknowledged)});
  }
  client_->FlushPendingAcks();
  ActOnClose(CloseReason(code));
}

void ServerConnection::ActOnClose(CloseReason reason) {
  switch (reason) {
    case CloseReason::Unauthorized:
      if (mayReconnect_) return AttemptReauthorization();
      break;
    case CloseReason::AccountRemoved:
    case CloseReason::AccountBanned:
      _onAccountRefused(reason);
      break;
    default:
      if (reason >= CloseReason::IncompatibleVersion && reason <= CloseReason::UnknownClientBuild) {
        break;
      }
      if (awaitsToken_) return;  // to connect with it
      reauthorised_ = false;
      reconnectTime_ = 0;
      return AttemptReconnectOrDisconnect();
  }
  End(reason);
}

/// The session is over, and what it still had to say with it.
void ServerConnection::End(CloseReason reason) {
  mayReconnect_ = reconnecting_ = awaitsToken_ = false;
  reconnectTime_ = 0;
  FlushSendQueue();
  lost_ = false;  // whoever heard of a lost message may have ended the connection, too
  _onUnrecoverableDisconnect(reason);
}

void ServerConnection::AttemptReconnectOrDisconnect() {
  if (!mayReconnect_) return End(CloseReason::UnknownError);
  bool isLoading = GameFacts::OpenMenuPage() == GuiPageIdentifier::s_menu_loading_page;
  if (isLoading && !LoadingScreen::Current->HasError()) {
    LoadingScreen::Current->SetError(ConnectionErrors::ConnectionLost);
  }
  if (reconnectTime_ > 0) return;
  reconnectTime_ = float(++reconnectCounter_);
  Log::Info(Format("Connecting to the {0} server again in {1} s", Type, reconnectTime_));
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
  awaitsToken_ = false;
  if (!allowReconnect) reconnectCounter_ = 0;
  reconnectTime_ = 0;
  if (client_->Url().empty()) return;
  client_->Close();
  // A connection that was open tells of its end itself.
  lost_ = client_->ConnectionState() == WebSocket::State::Closed;
}

void ServerConnection::ForceReconnect() {
  // With a new token it will connect by itself.
  if (!mayReconnect_ || awaitsToken_) return;
  if (client_->IsConnected()) return ForceDisconnect(true);
  reconnecting_ = true;
  reconnectCounter_ = 1;
  reconnectTime_ = 0;
  Connect();
}

void ServerConnection::AttemptReauthorization() {
  // A token that has served for a while was not refused: it has run out.
  bool served = LoginComplete && Clock::RealTime() - openedAt_ > kBeforeTokenIsProven;
  if (std::exchange(reauthorised_, false) && !served) {
    if (Type == ConnectionType::Game) _onAccountRefused(CloseReason::Unauthorized);
    // A server may say so in a message, and leave the connection as it is.
    return client_->IsConnected() ? ForceDisconnect(false) : End(CloseReason::Unauthorized);
  }
  awaitsToken_ = true;
  RenewAccessToken({this, [this](std::optional<CloseReason> refused) {
                      // By now the connection may have been ended or begun anew.
                      if (!std::exchange(awaitsToken_, false)) return;
                      if (refused) return End(*refused);
                      reauthorised_ = true;
                      Connect();
                    }});
}

void ServerConnection::OnSocketConnectivityChanged(bool reachable) {
  if (reachable) ForceReconnect();
}

void ServerConnection::OnPause(bool paused) {
  paused ? MetricsCollector::ApplicationPaused() : MetricsCollector::ApplicationResumed();
  if (!paused) return Resume();
  pausedWhileConnected_ = client_->ConnectionState() == WebSocket::State::Connected;
  pausedWhileReconnecting_ = reconnecting_;
}

/// On a phone the program has stood still, and nobody knows what became of the line. Behind another
/// window the game has gone on, and so has whatever was done about the line.
void ServerConnection::Resume() {
  if (IsOver()) return;
  bool longAway = DateTime::UtcNow() - pausedAt_ > kMaximumSuspendDuration;
  if (longAway && (pausedWhileReconnecting_ || (pausedWhileConnected_ && SuspendTimeoutEnabled))) {
    _onResumeReconnect();
    ForceReconnect();
  } else if (!client_->IsConnected()) {
    ForceReconnect();  // he need not wait for the next attempt
  } else if (Type == ConnectionType::Game) {
    asksForTime_ = true;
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
  const bool isLate = client_->LongestWaitingAck() > kBeforeAckWarning;
  // Also before the first attempt, for which the player may have to wait.
  const bool isAway = reconnecting_ || reconnectTime_ > 0;
  const Warning warnings[] = {
      {WarningTypes::Latency, isAway ? 0 : client_->Latency() / kMsBeforeLatencyWarning},
      {WarningTypes::Reconnect, isAway ? std::max(reconnectCounter_, 1) : 0},
      {WarningTypes::FailedAck, isLate && !isAway},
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
